#pragma once
#include "core/tasks/TaskManager.h"
#include "rules/city/Building.h"

class CityFighter;
struct GameData;

ENUM(UniqueBuildingTypes, int32_t, HQ, INFIRMARY, ARMORY, SWORD_SHIELD_TRAINING, DUAL_WEAPON_TRAINING,
     TWO_HANDED_TRAINING, SPEAR_TRAINING, GLADIATOR_RESIDENCE, FORGE, MERCHANT, STOREHOUSE, SCULPTOR, CLAN,
     HEROES_RESIDENCE)

// Who is in the city that is shown, by their ids and kinds.
class CityEntities {
 public:
  using Entities = Veltrin::TaskManaging::TaskManager::Entities;

  const std::shared_ptr<GameData>& GetCityData() const { return cityData; }
  const Entities& GetCityEntities() const { return cityEntities; }
  std::vector<Building*> GetBuildings() const;  // in the order in which they came
  AbstractEntity* GetEntity(const std::string& id) const;
  Building* FindBuilding(const std::string& originalPrefabName) const;
  Building* FindBuilding(UniqueBuildingTypes kind) const;
  // Of exactly that class.
  template <class M>
  std::vector<M*> GetEntitiesOfType() const {
    std::vector<M*> found;
    for (auto& [id, entity] : cityEntities)
      if (entity && &entity->GetType() == &M::StaticType()) found.push_back(static_cast<M*>(entity.Get()));
    return found;
  }
  int GetCountBuildingInCity(const Building& building) const;
  static bool IsBuildingAlreadyBuild(const std::string& name);  // by the player, whoever's city is shown
  const std::string& GetHQId() const { return hqEntityId; }

  void SetCityData(std::shared_ptr<GameData> city) { cityData = std::move(city); }
  bool Register(Building& building);  // false when its id is taken
  void Register(CityFighter& fighter);
  void Forget(const Building& building);
  void Forget(const std::string& id) { cityEntities.erase(id); }

 private:
  std::shared_ptr<GameData> cityData;
  Entities cityEntities;
  std::vector<Ref<Building>> buildingsInsideCity;
  std::string hqEntityId;
};
