/*
 * Shows the resources a mission gives as fixed rewards, or a claimed mark when there is nothing
 * left to take.
 */
#include "windows/rewards/RewardsModuleWorldMapMission.h"

#include "rules/matches/MatchRewards.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "rules/rewards/ResourceReward.h"

DESCRIBE(RewardsModuleWorldMapMission) {
  type.Base<Component>();
  FIELDS(rewards, claimed, rewardsMsg);
}

void RewardsModuleWorldMapMission::ConfigureRewards(const BaseMatch& mission, MatchDifficulties difficulty,
                                                    std::shared_ptr<::MatchSnapshot> match) {
  // Clearing comes before the early return below, so a reused module never keeps the rows of the
  // previous mission.
  CleanRewards();
  MatchSnapshot = std::move(match);
  MatchRewards::Bundle fixed = MatchRewards::LoadAllFixedRewards(*MatchSnapshot);
  // A mission without fixed rewards is treated like one already played at this difficulty.
  bool isTaken = !fixed->HasRewards() || mission.IsAlreadyPlayed(difficulty);
  claimed->SetActive(isTaken);
  rewardsMsg->text = Words::Key("REWARD_CLAIMED");
  if (isTaken) return;
  // Only resources get a row; other kinds of fixed rewards are left out here.
  for (auto& line : fixed->GetAllRewards())
    if (dynamic_cast<const ResourceReward*>(line->kind)) rewards.Add().SetReward(*line);
}
