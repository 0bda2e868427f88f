/*
 * Measures how much the player has earned within a time window, as a share from 0 to 1. Windows
 * and amounts live in the saved game, not in these assets; the code here only reads and resets
 * them. Reading a value first renews a window that has run out, so GetNormalizedValue can change
 * the game and ask for a save.
 */
#include "rules/items/loot/AbstractLimiterBehaviour.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"

DESCRIBE(AbstractLimiterBehaviour) {
  type.Base<DataAsset>();
  FIELDS(m_timeToResetInMinutes);
}
DESCRIBE(LimitedHardCoin) {
  type.Base<AbstractLimiterBehaviour>();
  FIELDS(m_rangeMin, m_rangeMax);
}
DESCRIBE(LimiterResource) {
  type.Base<AbstractLimiterBehaviour>();
  FIELDS(m_key, m_limit);
}

bool AbstractLimiterBehaviour::IsOver(const std::optional<DateTime>& start) const {
  if (!start || !start->IsSet()) return true;
  // The window still runs at exactly its length: 1440 minutes end only after more than 86400
  // seconds.
  return (CurrentGame::ServerTime() - *start).TotalSeconds() > m_timeToResetInMinutes * 60;
}

void LimitedHardCoin::CheckTimerReset() {
  if (IsOver(CurrentGame::gameData->timeToInitHardCoinsLimier)) ResetData();
}

void LimitedHardCoin::ResetData() {
  CurrentGame::gameData->timeToInitHardCoinsLimier = CurrentGame::ServerTime();
  CurrentGame::gameData->hardCoinEarnedSinceLimiterReset = 0;
  SaveSoon();
}

float LimitedHardCoin::GetNormalizedValue() {
  // Has to come before CheckTimerReset, which uses the game without asking.
  if (!CurrentGame::gameData) return 0;
  CheckTimerReset();
  int earned = CurrentGame::gameData->hardCoinEarnedSinceLimiterReset - m_rangeMin;
  if (earned < 1) return 0;
  // With 40 and 80, 60 coins give 20 / 40 = 0.5. Where the range is empty, the first coin above
  // the minimum gives 1.
  return m_rangeMax > m_rangeMin ? std::min(float(earned) / float(m_rangeMax - m_rangeMin), 1.0f) : 1;
}

void LimiterResource::CheckTimerReset() {
  auto& windows = CurrentGame::gameData->tokensOnLimit;
  // Asking contains first keeps the lookup from adding an empty window. After this call the key
  // has an entry.
  if (!windows.contains(m_key) || IsOver(windows[m_key].timeToInitLimier)) ResetData();
}

void LimiterResource::ResetData() {
  CurrentGame::gameData->tokensOnLimit[m_key] = {0, CurrentGame::ServerTime()};
  SaveSoon();
}

float LimiterResource::GetNormalizedValue() {
  if (!CurrentGame::gameData) return 0;
  CheckTimerReset();
  int received = CurrentGame::gameData->tokensOnLimit[m_key].quantity;
  // 1 of a limit of 4 gives 0.25; a limit of 0 or less counts as used up.
  return m_limit > 0 ? std::clamp(float(received) / float(m_limit), 0.0f, 1.0f) : 1;
}
