#include "rules/matches/EntryCost.h"

#include "data/matches/MatchSnapshot.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"

Offer EntryCost::Of(const MatchSnapshot& match) {
  Offer offer;
  if (!match.costs.empty()) offer.cost = {match.costs.front()};
  return offer;
}

bool EntryCost::PayAhead(MatchSnapshot& match) {
  Offer price = Of(match);
  match.isPaid = price.CanBeTaken() &&
                 QevResourcesCollection::AllPositives(QevResourcesManager::Instance->TrySubstract(price.cost));
  return match.isPaid;
}

Offer EntryCost::OfferFirstRound(const MatchSnapshot& match) { return match.isPaid ? Offer() : Of(match); }

void EntryCost::OnFirstRound(const MatchSnapshot& match) {
  Offer offer = OfferFirstRound(match);
  if (!offer.cost.empty() && !offer.Take("Start Match", [] {}))
    Log::Error("[ERROR] Nobody could pay for the fight {0}", match.originalBaseMatchReference);
}

void EntryCost::GiveBack(const MatchSnapshot& match) {
  QevResourcesManager* resources = QevResourcesManager::Instance;
  if (!match.isPaid || !resources) return;
  for (auto& cost : Of(match).cost) resources->TryAdd(cost.type, cost.quantity, nullptr, true, false);
}
