/*
 * Keeps the fighters in the city in step with the player's saved data and finds houses that can
 * train them. AddGladiator and SellGladiator change the entity registry and the local list, and
 * for new or sold fighters the saved data too, and raise events for others to follow. Whether a
 * house has a place is asked of the training buildings themselves: FindFreeTrainingBuilding looks
 * for an open one, and FindTeacher falls back on houses that would take a promotion at once.
 */
#include "rules/city/gladiators/CityGladiators.h"

#include "core/texts/VeltrinLocalization.h"
#include "core/trade/Refusal.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserAnalyticsData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "rules/city/CityConstruction.h"
#include "rules/city/CityTotals.h"
#include "rules/city/buildings/GladiatorResidence.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/gladiators/FighterManager.h"

Event<const FighterData&> CityGladiators::OnGladiatorJoined;

// With isNew false the saved data, OnGladiatorJoined and the saving are left alone, while
// OnGladiatorHired is raised either way. A duplicate id gives null before anything has changed.
CityFighter* CityGladiators::AddGladiator(const std::shared_ptr<FighterData>& data, bool isNew) {
  if (entities_.GetCityEntities().contains(data->id)) {
    Log::Error("Duplicate id in city entities: {0}", data->id);
    return nullptr;
  }
  if (isNew) {
    CurrentGame::gameData->AddFighter(data);
    FighterManager::Instance().customization.UpdatePlayerItemsRaritiesForBotsGeneration();
  }
  Object& made =
      FighterModels::InstantiateFighter(data, false, nullptr, {FIGHTER_PREFABS::CITY, FIGHTER_PREFABS::STATS});
  made.SetParent(city_.object);
  auto& fighter = made.GetOrAdd<CityFighter>();
  // GetId is empty until this has set Data, so it must precede Register.
  fighter.Initialize(data);
  fighterEntities.emplace_back(fighter);
  entities_.Register(fighter);
  OnGladiatorHired.Raise(fighter);
  fighter.RefreshStats();
  if (isNew) {
    OnGladiatorJoined.Raise(*data);
    SaveAndUploadSoon();
  }
  return &fighter;
}

void CityGladiators::SellGladiator(CityFighter& fighter, bool destroyCityFighter) {
  // This copy keeps the data alive through the removals and the object's destruction, for the
  // listeners and the search below.
  std::shared_ptr<FighterData> data = fighter.Data;
  GameData& game = *CurrentGame::gameData;
  std::erase_if(fighterEntities, [&](auto& one) { return one == &fighter; });
  entities_.Forget(data->id);
  game.RemoveFighter(data);
  if (destroyCityFighter) fighter.object->Destroy();
  OnGladiatorSold.Raise(data);
  // A multiplayer event must not go on naming a fighter who is gone, so his configuration is
  // dropped and the event marked outdated.
  for (auto& event : game.SearchFighterFromMultiplayerEvents(*data)) {
    std::erase_if(event->fightersConfig, [&](auto& configuration) { return configuration.fighterId == data->id; });
    event->ForceOutdate();
  }
  FighterManager::Instance().customization.UpdatePlayerItemsRaritiesForBotsGeneration();
  SaveSoon();
}

CityFighter* CityGladiators::FindGladiator(const std::string& id) const {
  const auto& all = entities_.GetCityEntities();
  auto found = all.find(id);
  return found == all.end() ? nullptr : dynamic_cast<CityFighter*>(found->second.Get());
}
// Gives a fresh list without ended entries, so callers may sell while they go through it.
CityGladiators::Gladiators CityGladiators::GetAllFighters() const {
  Gladiators all;
  for (auto& fighter : fighterEntities)
    if (fighter) all.push_back(fighter);
  return all;
}
CityGladiators::Gladiators CityGladiators::GetAllGladiators() const {
  Gladiators all = GetAllFighters();
  std::erase_if(all, [](CityFighter* fighter) { return fighter->Data->type == FighterTypes::HERO; });
  return all;
}
CityGladiators::Gladiators CityGladiators::GetAllHeros() const {
  Gladiators all = GetAllFighters();
  std::erase_if(all, [](CityFighter* fighter) { return fighter->Data->type != FighterTypes::HERO; });
  return all;
}

void CityGladiators::RefreshGladiators() {
  for (CityFighter* fighter : GetAllFighters()) fighter->RefreshStats();
}

// A residence at level 0 offers no beds, just as a missing one.
int CityGladiators::GetMaxGladiatorsAllowed() const {
  auto* residence = dynamic_cast<GladiatorResidence*>(entities_.FindBuilding(UniqueBuildingTypes::GLADIATOR_RESIDENCE));
  return residence && residence->GetLevel() > 0 ? residence->GetMaxGladiatorsAllowed() : 0;
}
// Counts the saved fighters, without heroes: with 5 beds, 4 gladiators and 2 heroes there is room
// for one more.
std::string CityGladiators::CanHireFighter() const {
  const auto& owned = CurrentGame::gameData->fighters;
  auto needsBed = [](auto& fighter) { return fighter->type != FighterTypes::HERO; };
  if (std::count_if(owned.begin(), owned.end(), needsBed) < GetMaxGladiatorsAllowed()) return "";
  return entities_.FindBuilding(UniqueBuildingTypes::GLADIATOR_RESIDENCE) ? "NEED_TO_UPGRADE_GLADIATOR_RESIDENCE_ERROR"
                                                                          : "NEED_GLADIATOR_RESIDENCE_ERROR";
}
std::vector<TrainingBuilding*> CityGladiators::GetHousesFor(FighterTypes type) const {
  std::vector<TrainingBuilding*> houses = entities_.GetEntitiesOfType<TrainingBuilding>();
  for (HeroResidence* house : entities_.GetEntitiesOfType<HeroResidence>()) houses.push_back(house);
  std::erase_if(houses, [type](TrainingBuilding* house) { return house->type != type; });
  return houses;
}
// Looks among the templates, so the name is known even before such a house is built.
std::string CityGladiators::GetHouseName(FighterTypes type) {
  for (Building* kind : CityConstruction::LoadTemplates())
    if (auto* house = dynamic_cast<TrainingBuilding*>(kind); house && house->type == type)
      return house->GetLocalizedName();
  return "";
}
std::string CityGladiators::GetMissingHouse(FighterTypes type) {
  return Refusal{"NEED_COMPATIBLE_TRAINING_BUILDING_ERROR", {VeltrinLocalization::Get(EnumName(type))}}.Text();
}
// Starts from the missing-house message, which stands if there is no house of the class; otherwise
// each refusal replaces the one before, and the last is returned.
std::string CityGladiators::FindFreeTrainingBuilding(const CityFighter& fighter,
                                                     TrainingBuilding*& trainingBuilding) const {
  trainingBuilding = nullptr;
  std::string error = GetMissingHouse(fighter.Data->type);
  for (TrainingBuilding* house : GetHousesFor(fighter.Data->type)) {
    auto answer = house->CanDoAction(fighter, ActionBuilding::PROMOTE_WINDOW, false);
    error = answer.errorMsg;
    if (!answer.canDoAction) continue;
    trainingBuilding = house;
    break;
  }
  return error;
}
// A free house is preferred, as it interrupts nothing. Only if none is found are the houses asked
// through CanLevelUp, which can accept a full house or a gladiator in training; if that fails too,
// the first search's reason is returned.
std::string CityGladiators::FindTeacher(const CityFighter& fighter, TrainingBuilding*& trainingBuilding) const {
  std::string error = FindFreeTrainingBuilding(fighter, trainingBuilding);
  if (trainingBuilding) return error;
  for (TrainingBuilding* house : GetHousesFor(fighter.Data->type))
    if (house->CanLevelUp(fighter).canDoAction) return trainingBuilding = house, "";
  return error;
}

// City level 3 costs 4 * 1000 = 4000 gold; the 1 added keeps level 0 from being free.
QevResourcesCollection CityGladiators::GetCostToRefreshFightersRoster() {
  return {ResourceTypes::GOLD, (CityTotals::GetCityLevel() + 1) * BASE_REFRESH_FIGHTERS_ROSTER_PRICE};
}
