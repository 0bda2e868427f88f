/*
 * Decides which day of the calendar can be taken and hands out its reward. The state is three
 * values in the saved game: the index last taken, its day and the streak. CollectReward checks
 * that the day is open, works out coins and streak from the old values, moves them on and then
 * generates the bundle. Days are compared as dates, so the hour doesn't matter.
 */
#include "rules/rewards/daily/DailyRewardManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/rewards/ChestRewardGenerator.h"

const DailyRewardSO& DailyRewardManager::GetCurrentDailyRewardSo() {
  static const DailyRewardSO none;
  static bool m_isReset = false;
  // The exchange stands last in the condition, so the one reset isn't used up before a game is
  // loaded.
  if (m_resetIndex && CurrentGame::gameData && !std::exchange(m_isReset, true)) {
    CurrentGame::gameData->lastDailyCollectIndex = -1;
    CurrentGame::gameData->lastDailyCollectDay = {};
    CurrentGame::gameData->ResetDailyRewardConsecutiveDays();
  }
  const DailyRewardSO* calendar = Assets::Load<DailyRewardSO>("DailyRewards");
  return calendar ? *calendar : none;
}

bool DailyRewardManager::IsOver() {
  const GameData* game = CurrentGame::gameData.get();
  // With 30 rewards it is over at index 29. An empty calendar gives -1, which an index of -1
  // already reaches, so nothing is offered.
  return game && game->lastDailyCollectIndex >= GetCurrentDailyRewardSo().GetNumberOfRewards() - 1;
}

bool DailyRewardManager::ThereIsNewReward() {
  const GameData* game = CurrentGame::gameData.get();
  return game && !IsOver() && CurrentGame::ServerTime().Date() > game->lastDailyCollectDay.Date();
}

bool DailyRewardManager::IsConsecutiveDay() {
  const GameData* game = CurrentGame::gameData.get();
  // Taken on the 10th, the 11th is 1 day on and keeps the streak; the 12th is 2 and breaks it.
  return game && (CurrentGame::ServerTime().Date() - game->lastDailyCollectDay.Date()).TotalDays() < 2;
}

DailyRewardManager::Today DailyRewardManager::GetTodayIndex() {
  int last = CurrentGame::gameData ? CurrentGame::gameData->lastDailyCollectIndex : -1;
  bool isNew = ThereIsNewReward();
  return {!isNew, isNew ? last + 1 : std::max(last, 0)};
}

// It is written down when a reward is taken: looking at the calendar changes nothing.
int DailyRewardManager::CurrentStreak() {
  const GameData* game = CurrentGame::gameData.get();
  if (!game || !IsConsecutiveDay()) return 0;
  // Adds 1 while today's reward is still to be taken: 2 stored days count as 3.
  return game->dailyConsecutiveDaysAccumulated + ThereIsNewReward();
}

DailyRewardManager::Streak DailyRewardManager::GetDaysStreak(bool isForUi) {
  // A streak of 6 is cut to 4 and gives 12 hard coins; players are shown 5 days.
  int days = std::min(CurrentStreak(), CONSECUTIVE_DAYS_LIMIT_QUANTITY);
  return {days + isForUi, days * HARD_COINS_BY_DAY_STREAK};
}

DailyRewardManager::Bundle DailyRewardManager::CollectReward(int dayIndex) {
  if (!ThereIsNewReward() || dayIndex != GetTodayIndex().index) return nullptr;
  GameData& game = *CurrentGame::gameData;
  Recipe recipe = GetCurrentDailyRewardSo().GetReward(dayIndex);
  // Replaces the recipe's own coins, in this copy and not in the calendar. Like the streak below,
  // it must come before the date is updated, as CurrentStreak compares with the stored day.
  recipe.hardCoinsContent = GetDaysStreak(false).hardCoins;
  for (auto* left : {&recipe.ramdomContent, &recipe.guaranteeForgeStone, &recipe.highlightedItem, &recipe.fixedItems})
    left->clear();
  game.dailyConsecutiveDaysAccumulated = CurrentStreak();
  game.UpdateDateFromDailyReward();
  game.UpdateIndexFromDailyReward();
  // Stored in the save that knows the day as taken.
  return ChestRewardGenerator::GenerateReward(recipe, game.GetFightersTweakedMetalevel(), "", true, true);
}

void DailyRewardManager::DebugClaimAllRewards() {
  if (!CurrentGame::gameData) return;
  CurrentGame::gameData->lastDailyCollectIndex = GetCurrentDailyRewardSo().GetNumberOfRewards() - 1;
  CurrentGame::gameData->lastDailyCollectDay = CurrentGame::ServerTime() - TimeSpan::Days(1);
  CurrentGame::gameData->dailyConsecutiveDaysAccumulated = CONSECUTIVE_DAYS_LIMIT_QUANTITY;
}
