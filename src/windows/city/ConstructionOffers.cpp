/*
 * Turns the kinds of building in a category into a sorted list of offers for the catalogue.
 * OfferOf compares what stands in the city with what the headquarters allows and fills in state,
 * price and time. OfferConstructions leaves out what is finished with, then sorts by state and,
 * within a state, by Rank.
 */
#include "windows/city/ConstructionOffers.h"

#include "rules/city/CityManager.h"
#include "rules/city/buildings/DecorationBuilding.h"
#include "rules/city/buildings/TrainingBuilding.h"

namespace {
using State = ConstructionOffer::State;

// Finds the first headquarters level that allows one more. With 2 built and limits of 2, 2 and 3
// at levels 2 to 4, a search from 2 gives 4. The caller's current level has already failed this
// test, so 0 is free to mean that there is none.
int FindNeededHq(const Building& kind, int have, int from, int last) {
  for (int hq = from; hq <= last; ++hq)
    if (have < kind.GetMaxBuildings(hq)) return hq;
  return 0;
}

ConstructionOffer OfferOf(const CityManager& city, const Building& kind) {
  ConstructionOffer offer;
  // The last level is never below the present one, so the search has a valid range.
  int hq = CityTotals::GetHqLevel(), last = std::max(city.totals.GetMaxHqLevel(), hq);
  offer.kind = &kind;
  offer.have = city.entities.GetCountBuildingInCity(kind);
  const auto& allowed = kind.GetBuildTaskProperty()->maxAllowedForHQLevel;
  offer.most = allowed.empty() ? 0 : allowed.back();
  auto* training = dynamic_cast<const TrainingBuilding*>(&kind);
  offer.isFree = training && training->IsFree();
  auto* decoration = dynamic_cast<const DecorationBuilding*>(&kind);
  offer.isOfSeason = decoration && decoration->m_isGodStatue;
  if (offer.have >= kind.GetMaxBuildings(hq)) {
    offer.neededHq = FindNeededHq(kind, offer.have, hq, last);
    offer.state = offer.neededHq ? State::Locked : State::Full;
    // Locked and full offers leave here without price, time or the mark of being new; those keep
    // their defaults.
    return offer;
  }
  offer.isNew = offer.have == 0;
  offer.seconds = kind.GetTimeCostInSeconds(0);
  // A free building keeps an empty list of costs.
  if (!offer.isFree) offer.costs = kind.GetLevelCosts(0);
  return offer;
}

// Within their group: decorations as the designer ordered them, the others by when more of them open.
int Rank(const ConstructionOffer& offer) {
  if (auto* decoration = dynamic_cast<const DecorationBuilding*>(offer.kind)) return decoration->m_sortOrder;
  const BuildingTaskProperty& table = *offer.kind->GetBuildTaskProperty();
  // A full kind has no next building to wait for, so it is ranked by the level at which its first
  // one opens.
  return offer.state == State::Full ? table.GetMinHQLevel() : table.GetNextBuildingHQLevel(CityTotals::GetHqLevel());
}
}  // namespace

std::vector<ConstructionOffer> OfferConstructions(BuildingCategories category) {
  std::vector<ConstructionOffer> offers;
  const CityManager* city = CityManager::Instance;
  if (!city) return offers;
  for (const Building* kind : city->construction.GetAvailableBuildings(category)) {
    ConstructionOffer offer = OfferOf(*city, *kind);
    // The headquarters and free training buildings leave the list once one stands; other kinds
    // stay in it even when full.
    bool isGone = offer.have > 0 && (kind->isHeadQuarter || offer.isFree);
    if (!isGone) offers.push_back(std::move(offer));
  }
  // State decides before rank: locked with rank 3 comes before full with rank 1. This relies on
  // the order of the State enum. Equal offers keep the order in which the city listed them.
  std::stable_sort(offers.begin(), offers.end(),
                   [](auto& a, auto& b) { return std::pair(a.state, Rank(a)) < std::pair(b.state, Rank(b)); });
  return offers;
}
