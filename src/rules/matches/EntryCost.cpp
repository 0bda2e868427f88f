#include "rules/matches/EntryCost.h"

#include "data/matches/MatchSnapshot.h"
#include "engine/base/log.h"

Offer EntryCost::Of(const MatchSnapshot& match) {
  Offer offer;
  if (!match.costs.empty()) offer.cost = {match.costs.front()};
  return offer;
}

bool EntryCost::PayAhead(MatchSnapshot& match) { return match.isPaid = Of(match).Pay(); }

Offer EntryCost::OfferFirstRound(const MatchSnapshot& match) { return match.isPaid ? Offer() : Of(match); }

void EntryCost::OnFirstRound(const MatchSnapshot& match) {
  Offer offer = OfferFirstRound(match);
  if (!offer.cost.empty() && !offer.Take("Start Match", [] {}))
    Log::Error("[ERROR] Nobody could pay for the fight {0}", match.originalBaseMatchReference);
}

void EntryCost::GiveBack(const MatchSnapshot& match) {
  if (match.isPaid) Of(match).PayOut();
}
