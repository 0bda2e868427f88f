/*
 * Takes the price of a fight, either ahead of it or when its first round begins, and gives it back
 * when the fight does not take place. The snapshot's isPaid tells the two ways apart. A copy of
 * the costs in the saved game's ongoing match record stands for a price paid for a fight that has
 * not begun; GiveBackUnfought pays out from that copy, and each other end of the waiting clears
 * it.
 */
#include "rules/matches/EntryCost.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"

namespace {
// Only what tells of the price. The record's id is that of the last match that was written down.
void Remember(const MatchSnapshot& match) {
  if (!CurrentGame::gameData) return;
  auto& record = CurrentGame::gameData->onGoingMatch;
  if (!record) record = std::make_shared<OngoingMatch>();
  record->matchSnapshot = std::make_shared<MatchSnapshot>();
  record->matchSnapshot->costs = match.costs;
}
void Forget() {
  if (CurrentGame::gameData && CurrentGame::gameData->onGoingMatch)
    CurrentGame::gameData->onGoingMatch->matchSnapshot = nullptr;
}
}  // namespace

// Only the first entry of the costs counts; a match without costs gives an empty offer.
Offer EntryCost::Of(const MatchSnapshot& match) {
  Offer offer;
  if (!match.costs.empty()) offer.cost = {match.costs.front()};
  return offer;
}

bool EntryCost::PayAhead(MatchSnapshot& match) {
  match.isPaid = Of(match).Pay();
  // A free match leaves no trace in the saved game, as there would be nothing to give back.
  if (match.isPaid && !match.costs.empty()) Remember(match);
  return match.isPaid;
}

Offer EntryCost::OfferFirstRound(const MatchSnapshot& match) { return match.isPaid ? Offer() : Of(match); }

void EntryCost::OnFirstRound(const MatchSnapshot& match) {
  // From here on the price is spent. If the copy stayed, GiveBackUnfought would refund a fight
  // that was fought.
  Forget();
  Offer offer = OfferFirstRound(match);
  if (!offer.cost.empty() && !offer.Take("Start Match", [] {}))
    Log::Error("[ERROR] Nobody could pay for the fight {0}", match.originalBaseMatchReference);
}

void EntryCost::GiveBack(const MatchSnapshot& match) {
  if (match.isPaid) Of(match).PayOut();
  Forget();
}

void EntryCost::GiveBackUnfought() {
  auto paid = CurrentGame::gameData ? CurrentGame::gameData->onGoingMatch : nullptr;
  if (!paid || !paid->matchSnapshot) return;
  // Paid out before Forget, which drops the costs that are read here.
  Of(*paid->matchSnapshot).PayOut();
  Forget();
  SaveSoon();
}
