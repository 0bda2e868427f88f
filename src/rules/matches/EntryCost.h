#pragma once
#include "core/trade/Offer.h"

struct MatchSnapshot;

// What it costs to fight: paid when the match is chosen, or, by who looked around first, when its first round begins.
class EntryCost {
 public:
  static Offer Of(const MatchSnapshot& match);
  // False when it is missing. Until the fight begins the saved game knows what was paid.
  static bool PayAhead(MatchSnapshot& match);
  static Offer OfferFirstRound(const MatchSnapshot& match);  // whoever can't take it is not let in
  static void OnFirstRound(const MatchSnapshot& match);
  static void GiveBack(const MatchSnapshot& match);  // to whoever leaves before the fight
  static void GiveBackUnfought();                    // to whose game has ended while he still prepared for it
};
