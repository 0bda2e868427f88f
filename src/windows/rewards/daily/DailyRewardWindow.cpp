/*
 * Shows the calendar of daily rewards, the chosen day's details, the streak and a countdown.
 * Refresh does it all: it shows the streak, selects today's reward and restarts the countdown, and
 * Tick calls it again when the time runs out. Select redraws every card from the manager's state,
 * so cards keep no choice of their own. Collecting hands the reward to PendingRewardsWindow.
 */
#include "windows/rewards/daily/DailyRewardWindow.h"

#include "data/player/CurrentGame.h"
#include "data/storage/SaveSoon.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "engine/paint/theme.h"
#include "engine/ui/button.h"
#include "windows/rewards/PendingRewardsWindow.h"

Event<int> DailyRewardTemplate::OnClickDailyItem;

DESCRIBE(DailyRewardTemplate) {
  type.Base<Component>();
  FIELDS(m_rare, m_icon, m_day, m_quantity, m_checkBox, m_check);
}
DESCRIBE(DailyRewardDoor) { type.Base<WindowDoor>(); }
DESCRIBE(DailyRewardBadge) { type.Base<CountingBadge>(); }
DESCRIBE(DailyRewardWindow) {
  type.Base<QevWindow>();
  FIELDS(m_templates, m_selectedItemImage, m_selectedItemTitle, m_selectedItemDesc, m_quantityText, m_dayStreak,
         m_bonusValue, m_collectTime, m_collectText, m_collectTimer, m_consumeButton);
}

void DailyRewardTemplate::OnCreate() { Get<VeltrinButton>()->OnClickEvent.Add(this, &DailyRewardTemplate::OnClick); }

// Sets up a card anew each time it is shown. A day that is consumed and isn't today's counts as
// gone and is dimmed; today's stays bright even after it was taken.
void DailyRewardTemplate::Initialize(int index, const DailyRewardManager::Recipe& reward, bool currentReward,
                                     bool consumed) {
  m_index = index;
  m_isToday = currentReward;
  auto info = DailyRewardManager::GetRewardInfo(reward);
  m_day->text = std::to_string(index + 1);
  // What each week ends with pulls the eye.
  bool endsWeek = index % 7 == 6, isGone = consumed && !currentReward;
  m_rare->rarity = int(info.rarity) + 1;
  // The two factors multiply: a gone day in the middle of a week ends at 0.45 * 0.5 = 0.225, a
  // gone last day of a week at 0.5.
  m_rare->alpha = (endsWeek ? 1 : 0.45f) * (isGone ? 0.5f : 1);
  if (endsWeek) m_day->colour = Theme::Get().colours.muted;  // on its light card, chosen or not
  m_icon->size = vec2(endsWeek ? 68 : 50);
  m_icon->icon = info.sprite;
  m_icon->tint = info.iconColor;
  m_icon->alpha = isGone ? 0.5f : 1;
  m_quantity->text = info.quantity > 1 ? "x" + Grouped(info.quantity) : "";
  // Today's card shows an empty box until its reward is taken; later days have no box at all.
  m_checkBox->object->SetActive(consumed || currentReward);
  m_check->object->SetActive(consumed);
  // The look must be set before ToggleSelectedGlow, which reads it to leave locked cards alone.
  Card().look = isGone ? SurfaceLook::Locked : SurfaceLook::Card;
  ToggleSelectedGlow(false);
  object->SetLocalScale(vec3(currentReward ? 1.1f : 1));
}

// Today's card is Picked whether chosen or not. A locked card changes only when it is chosen, and
// it gets its locked look back when Initialize runs again.
void DailyRewardTemplate::ToggleSelectedGlow(bool toggle) {
  if (Card().look == SurfaceLook::Locked && !toggle) return;
  Card().look = m_isToday ? SurfaceLook::Picked : toggle ? SurfaceLook::Chosen : SurfaceLook::Card;
}

void DailyRewardWindow::OnCreate() {
  QevWindow::OnCreate();
  m_consumeButton->OnClickEvent.Add(this, &DailyRewardWindow::OnConsume);
  DailyRewardTemplate::OnClickDailyItem.Add(this, &DailyRewardWindow::Select);
}

void DailyRewardWindow::Open() {
  QevWindow::Open();
  Refresh();
}

void DailyRewardWindow::OnDisable() {
  // The countdown stops with the window, so Tick doesn't refresh it while it is hidden; Open
  // starts it again through Refresh.
  countdown_.Stop();
  QevWindow::OnDisable();
}

void DailyRewardWindow::Refresh() {
  ShowStreak();
  Select(DailyRewardManager::GetTodayIndex().index);
  SetUpCountdown();
}

void DailyRewardWindow::ShowStreak() {
  auto streak = DailyRewardManager::GetDaysStreak(true);
  // Only a streak above the limit reads as the maximum; one exactly at the limit still shows its
  // number.
  bool isLongest = streak.days > DailyRewardManager::CONSECUTIVE_DAYS_LIMIT_QUANTITY;
  m_dayStreak->text = isLongest ? Words::Key("_MAX") : Words(std::to_string(streak.days));
  m_bonusValue->text = (streak.hardCoins > 0 ? "+" : "") + std::to_string(streak.hardCoins);
  m_bonusValue->tone = streak.hardCoins > 0 ? Tone::Gain : Tone::Plain;
}

void DailyRewardWindow::Select(int index) {
  const DailyRewardSO& calendar = DailyRewardManager::GetCurrentDailyRewardSo();
  auto today = DailyRewardManager::GetTodayIndex();
  // The index is held within the calendar: with 28 rewards, 40 becomes 27. The inner max keeps the
  // upper bound from falling below zero when there are no rewards, as std::clamp needs.
  m_currentIndex = std::clamp(index, 0, std::max(0, calendar.GetNumberOfRewards() - 1));
  int day = 0;
  m_templates.Show(calendar.m_dailyRewards, [&](DailyRewardTemplate& card, const DailyRewardManager::Recipe& reward) {
    // Every day before today's index is drawn as consumed, today's only once it is taken.
    card.Initialize(day, reward, day == today.index, day < today.index || (day == today.index && today.consumed));
    // The glow comes after Initialize, which would reset it. The count goes up only after the
    // comparison, so both lines see the same day.
    if (day++ == m_currentIndex) card.ToggleSelectedGlow(true);
  });
  auto info = DailyRewardManager::GetRewardInfo(calendar.GetReward(m_currentIndex));
  m_selectedItemImage->icon = info.sprite;
  m_selectedItemImage->tint = info.iconColor;
  m_selectedItemTitle->text = Words::Key(info.titleKey);
  m_selectedItemDesc->text = info.descriptionKey.empty() ? Words() : Words::Key(info.descriptionKey);
  m_quantityText->text = "x" + Grouped(info.quantity);
  bool isNow = m_currentIndex == today.index && !today.consumed;
  bool isTaken = m_currentIndex < today.index || (m_currentIndex == today.index && today.consumed);
  int days = m_currentIndex - today.index;
  m_consumeButton->SetInteractable(isNow);
  // With today at index 4 and not taken, 4 offers to open, 3 reads as done and 6 says 2 days. The
  // number of days is used only for later days, so it is at least 1.
  m_consumeButton->Get<::Button>()->label = isNow     ? Words::Key("OPEN_CHEST")
                                            : isTaken ? Words::Key("SEASON_DONE")
                                                      : Words::Key("DAILY_IN_DAYS", {std::to_string(days)});
}

// Counts down to the next server midnight, either until the next reward or, if today's is still
// waiting, until the streak can no longer be raised. With the calendar over, or an untaken reward
// and no consecutive day, the timer is hidden.
void DailyRewardWindow::SetUpCountdown() {
  countdown_.Stop();
  bool consumed = DailyRewardManager::GetTodayIndex().consumed;
  bool runs = !DailyRewardManager::IsOver() && (consumed || DailyRewardManager::IsConsecutiveDay());
  m_collectTime->object->SetActive(runs);
  if (!runs) return;
  m_collectText->text = Words::Key(consumed ? NEXT_DAILY_REWARD_TEXT : LIMIT_TO_RAISE_STREAK);
  // Despite its name this holds the end of the countdown, the start of the next server day.
  m_currentDateTimer = CurrentGame::ServerTime().Date().AddDays(1);
  countdown_ = Every(1, [this] { Tick(); });
}

void DailyRewardWindow::Tick() {
  double seconds = (m_currentDateTimer - CurrentGame::ServerTime()).TotalSeconds();
  // At midnight the whole window is read anew, since today's index, the streak and the countdown's
  // text may all have changed.
  if (seconds <= 0) return Refresh();
  m_collectTimer->text = Veltrin::TaskManaging::Task::GetSpecialFormatedTime(float(seconds));
}

void DailyRewardWindow::OnConsume(Object&) {
  auto rewards = DailyRewardManager::CollectReward(m_currentIndex);
  // Nothing was collected, so there is neither a chest to open nor a change to save.
  if (!rewards) return;
  Of<PendingRewardsWindow>().Open(rewards);
  SaveSoon();
}

// Checked every second, so the door also disappears when the calendar ends while it is in view.
void DailyRewardDoor::OnEnable() {
  Every(1, [this] {
    if (DailyRewardManager::IsOver()) object->SetActive(false);
  });
}

int DailyRewardBadge::Count() const { return DailyRewardManager::ThereIsNewReward(); }
