#include "rules/matches/EntryCost.h"

#include "data/matches/MatchSnapshot.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"

bool EntryCost::PayAhead(const Offer& mission) {
  return mission.CanBeTaken() &&
         QevResourcesCollection::AllPositives(QevResourcesManager::Instance->TrySubstract(mission.cost));
}

void EntryCost::OnFirstRound(const MatchSnapshot& match) {
  if (match.type == MatchTypes::CAMPAIGN || match.costs.empty()) return;
  if (!Offer{.cost = {match.costs.front()}}.Take("Start Match", [] {}))
    Log::Error("[ERROR] Nobody could pay for the fight {0}", match.originalBaseMatchReference);
}

void EntryCost::GiveBack(const MatchSnapshot& match) {
  if (match.type != MatchTypes::CAMPAIGN) return;
  if (QevResourcesManager* resources = QevResourcesManager::Instance)
    for (auto& cost : match.costs) resources->TryAdd(cost.type, cost.quantity, nullptr, true, false);
}
