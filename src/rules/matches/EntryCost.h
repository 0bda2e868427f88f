#pragma once
#include "core/trade/Offer.h"

struct MatchSnapshot;

// What it costs to fight: paid when the match is chosen, or, by who looked around first, when its first round begins.
class EntryCost {
 public:
  static Offer Of(const MatchSnapshot& match);
  // Not saved before the arena stands: a game that is killed on the way has the price still. False when it is missing.
  static bool PayAhead(MatchSnapshot& match);
  static Offer OfferFirstRound(const MatchSnapshot& match);  // whoever can't take it is not let in
  static void OnFirstRound(const MatchSnapshot& match);
  static void GiveBack(const MatchSnapshot& match);  // to whoever leaves before the fight
};
