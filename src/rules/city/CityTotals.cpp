/*
 * Works out the figures of a city: experience and level, headquarters limits, production, capacity
 * and the rewards of a level. Some belong to the player and come from CurrentGame, whoever's city
 * is shown; others are summed over the buildings in entities_. Hourly production is held in a
 * dictionary that CacheProduction has to refill whenever buildings change, since
 * GetCityBaseProduction only reads it.
 */
#include "rules/city/CityTotals.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "rules/city/CityConstruction.h"
#include "rules/city/buildings/CityResidence.h"
#include "rules/city/buildings/ProductionBuilding.h"
#include "rules/city/buildings/Warehouse.h"
#include "rules/city/levels/BuildingTaskProperty.h"
#include "rules/rewards/RewardsRegistry.h"

Event<int> CityTotals::OnLevelUp;

DESCRIBE(CityLevelUpRewardsSO::Level) { FIELDS(fixedRewards, randomRewards, lootMetaLevel); }
DESCRIBE(CityLevelUpRewardsSO) {
  type.Base<DataAsset>();
  FIELDS(levels);
}
DESCRIBE(CityTotals) { FIELDS(levelUpRewards); }

namespace {
const ExperienceModuleGeneric& Levels() { return *ExperienceModuleGeneric::City(); }
}  // namespace

void CityLevelUpRewardsSO::OnLoaded() {
  // The table is just the fallback for an asset that brings no levels of its own.
  if (levels.empty()) levels = Assets::LoadTable<Level>("Balance/CityRewards");
}

int CityTotals::GetCityTotalXP() { return CurrentGame::User() ? CurrentGame::User()->GetXp() : 0; }
int CityTotals::GetCityLevel() { return GetCityLevel(GetCityTotalXP()); }
int CityTotals::GetCityLevel(int experience) { return Levels().GetLevel(float(experience), false); }
float CityTotals::GetCityLevelProgress() { return Levels().GetLevelProgress(float(GetCityTotalXP())); }
int CityTotals::GetExperienceToLevel(int level) { return int(Levels().GetNeededExpToLevelUp(level)); }
int CityTotals::GetTotalExperienceToLevel(int level) { return int(Levels().GetLevelTotalExp(level)); }
int CityTotals::GetHqLevel() { return CurrentGame::gameData ? CurrentGame::City().GetHqLevel() : 0; }

// Counts the levels that the headquarters of the shown city has in its task property, whereas
// GetHqLevel reads the player's own. It is 0 until a headquarters is registered.
int CityTotals::GetMaxHqLevel() const {
  const auto& all = entities_.GetCityEntities();
  auto found = all.find(entities_.GetHQId());
  auto* hq = found == all.end() ? nullptr : dynamic_cast<Building*>(found->second.Get());
  return hq && hq->GetBuildTaskProperty() ? int(hq->GetBuildTaskProperty()->levels.size()) : 0;
}

// Reads the template rather than a standing building, so it also works where the player's
// headquarters isn't in the scene.
int CityTotals::GetCityLevelForNextHq() {
  const Building* headquarters = CityConstruction::FindTemplate("Headquarters");
  auto* steps = headquarters ? dynamic_cast<HeadquaterTaskProperty*>(headquarters->GetBuildTaskProperty()) : nullptr;
  return steps ? steps->GetNeededCityLevel(GetHqLevel()) : 0;
}

void CityTotals::AddXp(int xp, Object* source) {
  UserInfo* user = CurrentGame::User();
  if (!user) return;
  // Has to be decided before the experience is added, as it compares the level now with the level
  // after the gain.
  bool levelUp = GetCityLevel() < GetCityLevel(user->GetXp() + xp);
  user->AddXp(xp, levelUp);
  if (levelUp) {
    user->OverrideLevel(GetCityLevel());
    // Raised once per gain, with the level reached: going from level 3 straight to 5 gives one
    // call with 5. OnAddXp follows in either case.
    OnLevelUp.Raise(GetCityLevel());
  }
  SaveSoon();
  OnAddXp.Raise(xp, GetCityLevel(), GetCityLevelProgress(), levelUp, source);
}

int CityTotals::CalculateBuildingsCapacities(ResourceTypes type) const {
  int sum = 0;
  for (Building* building : entities_.GetBuildings())
    if (Warehouse* store = building->GetWarehouse()) sum += store->GetCapacity(type);
  return sum;
}
std::shared_ptr<CityTotals::Amounts> CityTotals::GetAllMaxCapacities() const {
  auto all = std::make_shared<Amounts>();
  for (auto& [name, value] : TypeOf<ResourceTypes>().names) {
    auto type = ResourceTypes(value);
    // Without a manager or an option for the type, only the stores count. With an initial capacity
    // of 500 and two stores of 1000 each, the entry is 2500.
    const QevResourceOptions* option =
        QevResourcesManager::Instance ? QevResourcesManager::Instance->GetResourceOption(type) : nullptr;
    (*all)[name] = (option ? option->initialCapacity : 0) + CalculateBuildingsCapacities(type);
  }
  return all;
}

int CityTotals::GetBaseProduction(ResourceTypes resource) const {
  // Rates per second are fractions, so an hourly sum meant to be 100 can come out as 99.99999,
  // which floor would turn into 99. The small addition lifts it to 100, while a true 99.9 still
  // gives 99.
  constexpr double HOUR = 3600, ROUNDING = 1e-4;
  double perSecond = 0;
  for (Building* building : entities_.GetBuildings())
    if (ProductionBuilding* works = building->GetProduction();
        works && works->resource == resource && works->GetLevel() > 0)
      perSecond += works->GetProductionRatioInSeconds(works->GetLevel() - 1);
  return int(std::floor(perSecond * HOUR + ROUNDING));
}
void CityTotals::CacheProduction() {
  Amounts all;
  // Every resource gets an entry, with 0 where nothing produces it. The old figures stay readable
  // until the new set is complete.
  for (auto& [name, value] : TypeOf<ResourceTypes>().names) all[name] = GetBaseProduction(ResourceTypes(value));
  productionDictionary = std::move(all);
}
int CityTotals::GetCityBaseProduction(ResourceTypes resource) {
  auto known = productionDictionary.find(EnumName(resource));
  return known == productionDictionary.end() ? 0 : known->second;
}
int CityTotals::GetCityBaseCapacity(ResourceTypes type) {
  auto known = capacityDictionary.find(EnumName(type));
  // Until the type is in the cache, the resource manager is asked instead.
  return known == capacityDictionary.end() ? QevResourcesManager::Instance->GetMaxCapacity(type) : known->second;
}

// Residences at level 0 don't count, and without one above that the result is 0.
float CityTotals::GetResidenceBonification() const {
  float shorter = 0;
  for (Building* building : entities_.GetBuildings())
    if (auto* residence = dynamic_cast<CityResidence*>(building); residence && residence->GetLevel() > 0)
      shorter = residence->GetBuildTimeMod();
  return shorter;
}

const CityLevelUpRewardsSO::Level* CityTotals::GetLevelRewards(int level) const {
  if (!levelUpRewards || levelUpRewards->levels.empty()) return nullptr;
  const auto& all = levelUpRewards->levels;
  // The level is used directly as the index, and a negative one is taken as 0. With 10 entries,
  // level 9 gets the last; level 10 gets it too, but with an error in the log. The pointer leads
  // into the asset, so it must not outlive it.
  if (level < int(all.size())) return &all[size_t(std::max(level, 0))];
  Log::Error("[ERROR] No level rewards entry for level: {0} picking the last entry as reward", level);
  return &all.back();
}
RewardsRegistry CityTotals::GenerateCityLevelUpRewards(int level, bool storeInGiftRewards) const {
  RewardsRegistry rewards;
  rewards.isAGift = storeInGiftRewards;
  if (const auto* entry = GetLevelRewards(level)) {
    rewards.RegisterFixedRewardsHelper(entry->fixedRewards);
    if (!entry->randomRewards.empty()) rewards.RegisterRandomRewardsHelper(entry->randomRewards, entry->lootMetaLevel);
  }
  // Stored even if no entry was found; the registry then simply has no rewards registered from
  // here.
  rewards.StoreInPendingRewards(true);
  return rewards;
}

void CityTotals::ChangeName(const std::string& newName) {
  if (UserInfo* user = CurrentGame::User()) user->SetUserName(newName);
  SaveAndUploadSoon();
}
