/*
 * Prices and carries out the melting of items into one main weapon. An offer checks the request
 * and holds the cost; when it is taken, the experience of the melted items is summed, turned into
 * a level and a rest, and written to the main weapon. Experience, multipliers and stones come from
 * one shared table. The new level has to be worked out before the melted items leave the player's
 * belongings.
 */
#include "rules/city/buildings/Forge.h"

#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "data/resources/QevResourcesManager.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/Warehouse.h"
#include "rules/city/levels/BuildingSheet.h"
#include "rules/items/QevEquipableItemManager.h"

Event<const Forge::Item&, const Forge::Items&> Forge::OnItemForged;
Event<int, const Forge::Costs&> Forge::OnLevelsForged;

DESCRIBE(Forge) { type.Base<Building>(); }

namespace {
const ForgeWeaponSO& Table() { return *ForgeWeaponSO::Load(); }
// An unknown prefab yields an empty definition. It is static, so the returned reference stays
// valid.
const EquipableItemDefinition& InfoOf(const EquipableItemData& item) {
  static const EquipableItemDefinition unknown;
  const EquipableItemPrefab* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item.objPath);
  return kind ? kind->equipmentInfo : unknown;
}

// What a wildcard gives costs as much as if plain items had given it.
float PriceOfWildCard(const EquipableItemDefinition& wildCard, const EquipableItemData& main) {
  // Gold per experience point of the main item, times the points it can still take. With a
  // multiplier of 2, 100 points to the next level and 50 melted points, a point costs 4; a
  // wildcard worth 30 on an item lacking only 20 costs 80. The early return avoids dividing by
  // zero.
  int melted = Table().GetMeltedExp(main);
  if (melted <= 0) return 0;
  float gold = Table().GetGoldMultiplier(InfoOf(main).metalevel);
  float perPoint = float(int(gold * float(Table().GetExpToNextLevelFromWeapon(main)))) / float(melted);
  return perPoint * float(std::min(Table().GetExpRemainToMaxLevel(main), Table().GetWildCardExp(wildCard, main)));
}
}  // namespace

int Forge::GetMaxWeaponLevel(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName()).Whole("MAX_WEAPON_METALEVEL", row, "Forge max weapon level");
}
bool Forge::CanForge(const EquipableItemData& item) const {
  // The cap means an item of metalevel 60 only asks for a forge that reaches 50.
  return GetForgeMaxLevel() >= std::min(OPEN_TO_ALL, InfoOf(item).lootMetalevel);
}
bool Forge::HasWeaponsToForgeAsMain(const EquipableItemData& item) const {
  // Stricter than CanForge: the metalevel is not capped, and an item without a main stat has
  // nothing to improve.
  return InfoOf(item).GetMainStat() && GetForgeMaxLevel() >= InfoOf(item).lootMetalevel;
}
Forge::Items Forge::GetItemListForForgeItems(bool isMainItem) {
  Items items = CurrentGame::Belongings().armory.GetAllItems();
  if (isMainItem) return items;
  // Wildcards can only be melted, so they are missing from the choice of main items.
  Items wildCards = CurrentGame::Belongings().forgeWildcards.GetAllItems();
  items.insert(items.end(), wildCards.begin(), wildCards.end());
  return items;
}

int Forge::GetNewLevelFromExp(int& exp, const EquipableItemData& weapon) {
  int level = weapon.level, need = Table().GetExpToNextLevelFromWeapon(weapon);
  // The weapon's own progress counts too. At level 3 with xp 20 and 100 needed, 150 new points
  // make 170: level 4 with 70 left, if level 4 needs more than 70. A need of 0 or less ends the
  // climb.
  exp += weapon.xp;
  while (need > 0 && exp >= need) {
    exp -= need;
    need = Table().GetExpToASelectLevel(weapon, ++level);
  }
  // Only the level is capped here; exp keeps what the loop left.
  return std::min(level, InfoOf(weapon).maxForgeLevel);
}
bool Forge::WillForgeAtMaxLevel(const EquipableItemData& mainWeapon, Items secondaryWeapons) {
  // The list is taken by value, so dropping its last item leaves the caller's list alone.
  if (!secondaryWeapons.empty()) secondaryWeapons.pop_back();
  int exp = Table().GetExpToSumFromWeapon(secondaryWeapons, mainWeapon);
  return GetNewLevelFromExp(exp, mainWeapon) >= InfoOf(mainWeapon).maxForgeLevel;
}

int Forge::GetMaxResourceCapacity(ResourceTypes resource) {
  constexpr int SECOND_LEVEL = 1;
  const CityManager& city = *CityManager::Instance;
  const QevResourceOptions* option = QevResourcesManager::Instance->GetResourceOption(resource);
  for (Building* kind : city.construction.GetAllAvailableBuildings()) {
    const Warehouse* store = kind->GetWarehouse();
    // The first warehouse kind with room for this resource in its second row is used for the whole
    // sum.
    if (!store || store->GetCapacity(resource, SECOND_LEVEL) <= 0) continue;
    int last = int(store->GetBuildTaskProperty()->levels.size()) - 1;
    // Starting capacity plus the full number of stores at their last level: 1000 + 4 * 50000 =
    // 201000. When no warehouse keeps the resource, the largest int means no limit.
    return (option ? option->initialCapacity : 0) +
           store->GetMaxBuildings(city.totals.GetMaxHqLevel() - 1) * store->GetCapacity(resource, last);
  }
  return std::numeric_limits<int>::max();
}

Forge::Costs Forge::GetCostToForgeWeapon(const EquipableItemData& mainWeapon, const Items& weapons) const {
  int gold = 0, stones = 0;
  for (const Item& item : weapons) {
    const EquipableItemDefinition& info = InfoOf(*item);
    bool isWildCard = info.type == EquipableType::FORGEWILDCARD;
    // A plain item is priced by its own experience to the next level, a wildcard by the main
    // weapon's. Wildcards cost no stones.
    float price = isWildCard
                      ? PriceOfWildCard(info, mainWeapon)
                      : Table().GetGoldMultiplier(info.metalevel) * float(Table().GetExpToNextLevelFromWeapon(*item));
    // Fractions are cut after each item, so two prices of 10.6 make 20, not 21.
    gold = int(price + float(gold));
    if (!isWildCard) stones += Table().GetForgeStone(info.metalevel);
  }
  if (int most = GetMaxResourceCapacity(ResourceTypes::GOLD); gold > most) {
    const QevResourcesManager& resources = *QevResourcesManager::Instance;
    float inHardCoins = float(resources.ConvertToHardCoin(ResourceTypes::GOLD, gold - most));
    // The excess gold is valued in hard coins and then in stones: 50 coins at 8 a stone give 6.25,
    // rounded to 6. The lower bound of 1 prevents a division by zero.
    stones +=
        int(std::lrint(inHardCoins / float(std::max(resources.ConvertToHardCoin(ResourceTypes::FORGESTONE, 1), 1))));
    gold = most;
  }
  return {{ResourceTypes::GOLD, gold}, {ResourceTypes::FORGESTONE, stones}};
}

Offer Forge::OfferForging(const Item& mainWeapon, const Items& secondaryWeapons) const {
  // Pointers are compared, so an equal but separate item may still be melted.
  bool eatsItself = std::find(secondaryWeapons.begin(), secondaryWeapons.end(), mainWeapon) != secondaryWeapons.end();
  if (!mainWeapon || secondaryWeapons.empty() || eatsItself) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  if (std::any_of(secondaryWeapons.begin(), secondaryWeapons.end(), [](const Item& item) { return item->locked; }))
    return {.refusal = {"_LOCKEDITEM"}};
  return {.cost = GetCostToForgeWeapon(*mainWeapon, secondaryWeapons), .place = *object};
}
bool Forge::ForgeWeapon(const Item& mainWeapon, const Items& secondaryWeapons) {
  Offer offer = OfferForging(mainWeapon, secondaryWeapons);
  return offer.Take("Forge Weapon", [&] {
    // Both results are needed before Melt takes the items away.
    int exp = Table().GetExpToSumFromWeapon(secondaryWeapons, *mainWeapon);
    int level = GetNewLevelFromExp(exp, *mainWeapon);
    // In the tutorial this also skips OnItemForged, while the level still rises.
    if (!isTutorial) Melt(mainWeapon, secondaryWeapons);
    int before = mainWeapon->GetForgeLevel(false);
    mainWeapon->SetLevel(level);
    mainWeapon->SetExp(exp);
    OnLevelsForged.Raise(mainWeapon->GetForgeLevel(false) - before, offer.cost);
  });
}
void Forge::Melt(const Item& mainWeapon, const Items& secondaryWeapons) {
  OnItemForged.Raise(mainWeapon, secondaryWeapons);
  // Works on a copy, because a removal might change the very list that was passed in.
  for (const Item& item : Items(secondaryWeapons))
    if (InfoOf(*item).type == EquipableType::FORGEWILDCARD)
      CurrentGame::Belongings().RemoveForgeWildCard(item, false);
    else
      CurrentGame::Belongings().RemoveArmoryItem(item, false);
}

int Forge::GetNewStatsFromLevel(int nextLevel, const EquipableItemData& weapon) {
  // Without a main stat the value is 0; otherwise its fraction is cut off.
  const SerializableFighterStatModifier* stat = InfoOf(weapon).GetMainStat();
  return stat ? int(stat->GetValue(nextLevel)) : 0;
}
