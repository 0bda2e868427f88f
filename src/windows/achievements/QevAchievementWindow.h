#pragma once
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "rules/achievements/AchievementMission.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevResourceIconPair.h"

// One achievement: how far it is, or the reward that waits.
class QevAchievementInfo : public Component {
 public:
  enum class States { incomplete, complete, totallyComplete };  // a reward waits; nothing is left to reach
  static Event<> OnClamePrize;
  DESCRIBED_CLASS(QevAchievementInfo)

  void Initialize(const AchievementMission& mission);
  static States StateOf(const AchievementMission& mission);

 protected:
  void OnCreate() override;

 private:
  void OnReclaim(Object& source);
  const AchievementMission* myMission = nullptr;
  RowList<Image> stars;
  Ref<Text> title, desc;
  Ref<Bar> sliderHowMany;
  Ref<QevResourceIconPair> revenue;
  Ref<VeltrinButton> btnReclaim;
  Ref<Rect> goComplete;
};

// All achievements: rewards that wait first, then what is nearest, at the end what is done.
class QevAchievementWindow : public QevWindow {
 public:
  void Open() override;
  DESCRIBED_CLASS(QevAchievementWindow)

 protected:
  void OnCreate() override;

 private:
  static void GetListSort(std::vector<const AchievementMission*>& list);
  void RefreshOrder();
  void Refresh();
  std::vector<const AchievementMission*> achievements, shown_;  // as they stood at first; as they stand now
  Ref<Bar> completedAchievemetns;
  Ref<ScrollView> scroll;
  RowList<QevAchievementInfo> achievementsInfo;
};
