/*
 * Keeps two views of the shown city: a map from id to entity, and a list of buildings in the order
 * of their arrival for searches by template or kind. Registering a building fills both, while a
 * fighter goes into the map alone. The searches run over GetBuildings, which leaves out references
 * that have ended, so what they return is still there at that moment.
 */
#include "rules/city/CityEntities.h"

#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "rules/city/gladiators/CityFighter.h"

namespace {
// The class of each, as templates name it; those of one class are told apart by what they train.
const char* ClassOf(UniqueBuildingTypes kind) {
  switch (kind) {
    case UniqueBuildingTypes::INFIRMARY:
      return "Infirmary";
    case UniqueBuildingTypes::ARMORY:
      return "Armory";
    case UniqueBuildingTypes::GLADIATOR_RESIDENCE:
      return "GladiatorResidence";
    case UniqueBuildingTypes::FORGE:
      return "Forge";
    case UniqueBuildingTypes::MERCHANT:
      return "Merchant";
    case UniqueBuildingTypes::STOREHOUSE:
      return "Storehouse";
    case UniqueBuildingTypes::SCULPTOR:
      return "Sculptor";
    case UniqueBuildingTypes::CLAN:
      return "ClanBuilding";
    case UniqueBuildingTypes::HEROES_RESIDENCE:
      return "HeroResidence";
    // Null sends FindBuilding on to TemplateOf, and from there to the headquarters flag.
    default:
      return nullptr;
  }
}
// These are beginnings of names, since FindBuilding compares with starts_with: a template called
// "TrainingDual2" would count as DUAL_WEAPON_TRAINING too.
const char* TemplateOf(UniqueBuildingTypes kind) {
  switch (kind) {
    case UniqueBuildingTypes::SWORD_SHIELD_TRAINING:
      return "TrainingOneHand";
    case UniqueBuildingTypes::DUAL_WEAPON_TRAINING:
      return "TrainingDual";
    case UniqueBuildingTypes::TWO_HANDED_TRAINING:
      return "TrainingTwoHands";
    case UniqueBuildingTypes::SPEAR_TRAINING:
      return "TrainingSpear";
    default:
      return nullptr;
  }
}
}  // namespace

std::vector<Building*> CityEntities::GetBuildings() const {
  std::vector<Building*> all;
  for (auto& building : buildingsInsideCity)
    if (building) all.push_back(building);
  return all;
}

// An empty id is answered quietly with null. An id that is unknown, or whose entity has ended,
// gives null as well but is logged as an error.
AbstractEntity* CityEntities::GetEntity(const std::string& id) const {
  if (id.empty()) return nullptr;
  auto found = cityEntities.find(id);
  if (found != cityEntities.end() && found->second) return found->second;
  Log::Error("[ERROR] Entity: {0} not found in cityEntities list", id);
  return nullptr;
}

Building* CityEntities::FindBuilding(const std::string& originalPrefabName) const {
  for (Building* building : GetBuildings())
    if (building->GetOriginalPrefabName() == originalPrefabName) return building;
  return nullptr;
}
Building* CityEntities::FindBuilding(UniqueBuildingTypes kind) const {
  const char *className = ClassOf(kind), *templateName = TemplateOf(kind);
  const Type* type = className ? Type::Find(className) : nullptr;
  // A class name without a registered type has to stop here: with type and templateName both null,
  // the loop below would answer with the headquarters.
  if (className && !type) return nullptr;
  for (Building* building : GetBuildings())
    if (type           ? building->GetType().Is(*type)
        : templateName ? building->GetOriginalPrefabName().starts_with(templateName)
                       : building->isHeadQuarter)
      return building;
  return nullptr;
}

int CityEntities::GetCountBuildingInCity(const Building& building) const {
  auto all = GetBuildings();
  return int(std::count_if(all.begin(), all.end(), [&](Building* b) {
    return b->IsPlaced() && b->GetOriginalPrefabName() == building.GetOriginalPrefabName();
  }));
}

bool CityEntities::IsBuildingAlreadyBuild(const std::string& name) {
  return CurrentGame::gameData && !CurrentGame::City().GetBuildingsByName(name).empty();
}

bool CityEntities::Register(Building& building) {
  if (std::find(buildingsInsideCity.begin(), buildingsInsideCity.end(), Ref<Building>(building)) ==
      buildingsInsideCity.end())
    buildingsInsideCity.emplace_back(building);
  // An id counts as taken only while its entity is still there; an entry that has ended is simply
  // replaced. When it is taken, the map and hqEntityId stay as they were.
  if (auto known = cityEntities.find(building.GetId()); known != cityEntities.end() && known->second) {
    Log::Error("Duplicate id in city entities: {0}", building.GetId());
    return false;
  }
  if (building.isHeadQuarter) hqEntityId = building.GetId();
  cityEntities[building.GetId()] = building;
  return true;
}
void CityEntities::Register(CityFighter& fighter) { cityEntities[fighter.GetId()] = fighter; }
void CityEntities::Forget(const Building& building) {
  cityEntities.erase(building.GetId());
  // Compares the raw pointer, so the entry is found even if its reference already counts as ended.
  std::erase_if(buildingsInsideCity, [&](auto& b) { return b.GetEvenIfEnded() == &building; });
}
