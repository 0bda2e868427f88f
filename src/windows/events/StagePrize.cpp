/*
 * Fills the rows for what an event's stages give: StagePrizes numbers the fight and makes one
 * StagePrize for each reward.
 */
#include "windows/events/StagePrize.h"

#include "engine/ui/text.h"
#include "engine/ui/token.h"
#include "windows/rewards/daily/PrizeSlot.h"

DESCRIBE(StagePrize) {
  type.Base<Component>();
  FIELDS(m_earnedCheck);
}
DESCRIBE(StagePrizes) {
  type.Base<Component>();
  FIELDS(fight, things);
}

void StagePrize::Initialize(const DailyRewardManager::RewardInfo& info, bool isEarned) {
  PrizeSlot::Show(*Get<Slot>(), info);
  m_earnedCheck->SetActive(isEarned);
}

void StagePrizes::Initialize(int stage, const DailyRewardManager::Recipe& reward, bool isEarned) {
  // Stage 0 is shown as fight 1.
  fight->text = Words::Key("SINGLE_PLAYER_EVENTS_COMBATS", {std::to_string(stage + 1)});
  // The check mark is the same on all things of a stage, as they are earned together.
  things.Show(DailyRewardManager::GetRewardInfos(reward),
              [&](StagePrize& prize, const DailyRewardManager::RewardInfo& info) { prize.Initialize(info, isEarned); });
}
