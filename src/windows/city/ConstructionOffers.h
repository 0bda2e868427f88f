#pragma once
#include "rules/city/Building.h"

// One kind of building in the catalogue.
struct ConstructionOffer {
  enum class State { Buildable, Locked, Full };  // Locked: a higher headquarters allows it, or one more
  const Building* kind = nullptr;
  State state = State::Buildable;
  int have = 0, most = 0;  // in the city, and that there can ever be
  int neededHq = 0;        // of what is locked
  bool isNew = false;      // the first of its kind
  bool isFree = false;
  bool isOfSeason = false;  // its token is a prize of a season
  Building::Costs costs;
  float seconds = 0;
};
// What can be built first, then what will be, then what never again.
std::vector<ConstructionOffer> OfferConstructions(BuildingCategories category);
