#pragma once
#include "engine/base/date.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "engine/ui/token.h"
#include "rules/rewards/daily/DailyRewardManager.h"
#include "windows/common/QevWindow.h"
#include "windows/common/WindowDoor.h"
#include "windows/common/displays/CountingBadge.h"

// A day of the calendar.
class DailyRewardTemplate : public Component {
 public:
  static Event<int> OnClickDailyItem;
  void Initialize(int index, const DailyRewardManager::Recipe& reward, bool currentReward, bool consumed);
  void ToggleSelectedGlow(bool toggle);
  DESCRIBED_CLASS(DailyRewardTemplate)

 protected:
  void OnCreate() override;

 private:
  void OnClick(Object&) { OnClickDailyItem(m_index); }
  SurfaceButton& Card() const { return *Get<SurfaceButton>(); }
  Ref<Image> m_icon;
  Ref<Slot> m_rare;  // below the icon
  Ref<Text> m_day, m_quantity;
  Ref<Rect> m_checkBox, m_check;  // to be ticked today
  int m_index = 0;
  bool m_isToday = false;
};

// The calendar of daily rewards: what today's is, what comes, and until when the streak can be kept.
class DailyRewardWindow : public QevWindow {
 public:
  static constexpr const char* NEXT_DAILY_REWARD_TEXT = "NEXT_DAILY_REWARD_TEXT";
  static constexpr const char* LIMIT_TO_RAISE_STREAK = "LIMIT_TO_RAISE_STREAK";
  void Open() override;
  DESCRIBED_CLASS(DailyRewardWindow)

 protected:
  void OnCreate() override;
  void OnDisable() override;

 private:
  void Refresh();
  void Select(int index);
  void ShowStreak();
  void SetUpCountdown();
  void Tick();
  void OnConsume(Object&);

  RowList<DailyRewardTemplate> m_templates;
  Ref<Image> m_selectedItemImage;
  Ref<Rect> m_collectTime;
  Ref<Text> m_selectedItemTitle, m_selectedItemDesc, m_quantityText, m_dayStreak, m_bonusValue, m_collectText,
      m_collectTimer;
  Ref<VeltrinButton> m_consumeButton;
  int m_currentIndex = 0;
  DateTime m_currentDateTimer;  // when the countdown ends
  RoutineHandle countdown_;
};

// The way to the calendar, which ends with its last day.
class DailyRewardDoor : public WindowDoor {
 public:
  DESCRIBED_CLASS(DailyRewardDoor)

 protected:
  void OnEnable() override;
};

// Whether today's reward waits, on its badge.
class DailyRewardBadge : public CountingBadge {
 public:
  DESCRIBED_CLASS(DailyRewardBadge)

 protected:
  int Count() const override;
};
