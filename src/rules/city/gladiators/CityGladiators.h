#pragma once
#include "rules/city/CityEntities.h"
#include "rules/city/gladiators/CityFighter.h"

class TrainingBuilding;

// The gladiators at home: who comes, who goes, and which house has a place for whom.
class CityGladiators {
 public:
  static constexpr int BASE_REFRESH_FIGHTERS_ROSTER_PRICE = 1000;
  using Gladiators = std::vector<CityFighter*>;
  CityGladiators(CityEntities& entities, Component& city) : entities_(entities), city_(city) {}

  Event<CityFighter&> OnGladiatorHired;
  static Event<const FighterData&> OnGladiatorJoined;  // a new one, not at home before
  Event<const std::shared_ptr<FighterData>&> OnGladiatorSold;

  CityFighter* AddGladiator(const std::shared_ptr<FighterData>& data, bool isNew);  // none: it is there already
  void SellGladiator(CityFighter& fighter, bool destroyCityFighter);                // the price is the buyer's affair
  CityFighter* FindGladiator(const std::string& id) const;
  Gladiators GetAllFighters() const;
  Gladiators GetAllGladiators() const;  // without heroes, who need no bed
  Gladiators GetAllHeros() const;
  void RefreshGladiators();  // after a statue changed their stats

  int GetMaxGladiatorsAllowed() const;  // beds; heroes need none
  std::string CanHireFighter() const;   // the key of what stands against one more, or nothing
  std::vector<TrainingBuilding*> GetHousesFor(FighterTypes type) const;
  static std::string GetHouseName(FighterTypes type);     // where the class trains
  static std::string GetMissingHouse(FighterTypes type);  // what the player needs, or waits for, to train it
  // A house that would train it now; or none, and why, in the player's language.
  std::string FindFreeTrainingBuilding(const CityFighter& fighter, TrainingBuilding*& trainingBuilding) const;
  // The same for the next level, which need not wait for a free place.
  std::string FindTeacher(const CityFighter& fighter, TrainingBuilding*& trainingBuilding) const;
  static QevResourcesCollection GetCostToRefreshFightersRoster();

 private:
  CityEntities& entities_;
  Component& city_;
  std::vector<Ref<CityFighter>> fighterEntities;
};
