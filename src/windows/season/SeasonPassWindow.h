#pragma once
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "windows/common/QevWindow.h"
#include "windows/common/floats/QevUIFloat.h"
#include "windows/season/SeasonPassRows.h"

class FighterDetailSkill;
class Image;
class QevBuyHardButton;

// The season: its missions, the way through its stages, and what waits at their end.
class SeasonPassWindow : public QevWindow {
 public:
  void Open() override;
  void OpenFromStack() override;  // where the player looked
  DESCRIBED_CLASS(SeasonPassWindow)

 protected:
  void OnCreate() override;

 private:
  bool Show();  // false when it can't be opened
  void Refresh();
  void ShowMissions();
  void ShowStages();
  void ShowFinalReward();
  void ShowFoot();
  void ScrollToNext();
  void SetTimer();
  void OnNextSeasonClicked(Object&);
  static bool IsPassOnItsWay();  // tells the player so

  Ref<Rect> m_regularState, m_endedState, m_timeLeft, track;
  Ref<Text> m_endedText, m_endText, m_scoreCounter, m_finalRewardName, m_finalRewardText;
  RowList<SeasonPassMissionUI> m_missions;
  RowList<SeasonPassStageRewardsUI> m_stageRewards;
  Ref<Bar> m_barSlider;
  Ref<ScrollView> m_scroll;
  Ref<Image> m_premiumImage, m_finalRewardImage;
  Ref<FighterDetailSkill> m_finalRewardSkill;
  Ref<Chip> m_finalRewardClassImage;
  Ref<Object> m_lockImage, m_finalRewardLock, m_vipImage;
  Ref<Badge> m_premiumMultiplier;
  Ref<VeltrinButton> m_nextSeasonButton, m_infoButton, m_getPassButton, m_vipButton;
  Ref<QevBuyHardButton> getAllRewards;
  RoutineHandle timer_;
  bool wasOver_ = false;
};

// Its rules.
class SeasonPassInfoWindow : public QevWindow {
 public:
  void Open() override;
  DESCRIBED_CLASS(SeasonPassInfoWindow)

 private:
  Ref<Text> m_duration;
};

// Beside the banner of achievements: tells there that a mission of the season is done.
class SeasonPassMissionCompletedUiNotification : public Component {
 public:
  DESCRIBED_CLASS(SeasonPassMissionCompletedUiNotification)

 protected:
  void OnCreate() override;
};

// Over the season's arch while something waits behind it.
class SeasonPassBuildingNotification : public QevUIFloat {
 public:
  DESCRIBED_CLASS(SeasonPassBuildingNotification)

 protected:
  void OnCreate() override;
};
