#pragma once
#include "core/trade/Offer.h"

struct MatchSnapshot;

// What it costs to fight. Missions are paid when they are chosen; all other matches when their first round begins.
class EntryCost {
 public:
  static Offer OfferMission(const Offer::Amounts& costs) { return {.cost = costs}; }
  // Not saved before the arena stands: a game that is killed on the way has the price still. False when it is missing.
  static bool PayAhead(const Offer& mission);
  static void OnFirstRound(const MatchSnapshot& match);
  static void GiveBack(const MatchSnapshot& match);  // to whoever leaves a mission before the fight
};
