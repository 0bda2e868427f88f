#pragma once
#include "core/trade/Offer.h"
#include "rules/city/Building.h"

// What one level of a building gives, and what the next would change; in the player's language.
struct BuildingFact {
  std::string messageKey, tooltipKey, icon;
  std::string value, next;  // next is empty where nothing changes
  float bonus = 0;          // a share, above 0 only
  bool isProduction = false;
};
std::vector<BuildingFact> FactsOf(const Building& building);

// The next step of a building as the player is offered it.
struct UpgradeOffer : Offer {
  bool allowed = false;
  int level = 0;          // now
  float reached = 0;      // of all levels
  float reachedNext = 0;  // the same after the step; no more at the last level
};
UpgradeOffer OfferUpgrade(Building& building);
// What else he should know before he pays, the gravest first; in rich text.
std::vector<std::string> NotesOn(const Building& building);

// A kind that the headquarters' next level allows, or allows more of.
struct UnlockedKind {
  const Building* kind = nullptr;
  int more = 0;
  bool isNew = false;
};
std::vector<UnlockedKind> UnlockedByNextHeadquarters(const Building& headquarters);
