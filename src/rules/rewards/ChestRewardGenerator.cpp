/*
 * Turns a chest recipe into a registry of concrete rewards. GenerateReward goes through the recipe
 * part by part, with helpers that register fixed rewards directly and draw loot from tables, then
 * fills up from the default table when too few items came out. AreValid can be asked beforehand
 * whether the recipe's paths lead to something usable; GenerateReward doesn't call it, but logs or
 * skips much of what it can't find.
 */
#include "rules/rewards/ChestRewardGenerator.h"

#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/StatueSO.h"

namespace {
using Items = ChestReward::ChestRewardInfo::Items;
using Entry = ChestReward::ItemOrLootTable;

// Whether there was anything to give.
bool Register(RewardsRegistry& registry, const std::string& kind, int quantity, Rarity rarity) {
  // A recipe leaves out a reward by giving it no quantity, so this is no error and isn't logged.
  if (quantity < 1) return false;
  RewardCollection reward;
  reward.rewardType = AssetRef<RewardSO>(kind);
  reward.quantity = quantity;
  reward.rarity = rarity;
  registry.RegisterFixedRewardsHelper({reward});
  return true;
}

bool RegisterConsumables(RewardsRegistry& registry, const Items& entries) {
  bool any = false;
  for (const Entry& entry : entries) {
    if (entry.quantityOrRolls < 1) continue;
    // Set before the item is looked up: it tells that the recipe asked for something, even if the
    // item then turns out to be unknown.
    any = true;
    if (auto* item = QevConsumableItemManager::Instance().GetItemPrefabObjectData(entry.itemOrPath))
      registry.RegisterReward(std::make_shared<ConsumableReward>(item->path), entry.quantityOrRolls, item->GetRarity());
    else
      Log::Error("[ERROR] Consumable not found {0}", entry.itemOrPath);
  }
  return any;
}

bool RegisterForgeStones(RewardsRegistry& registry, const Items& entries) {
  bool any = false;
  for (const Entry& entry : entries) {
    // The entry is either the path of an asset with a ready reward, registered once for each unit
    // of the quantity, or else the kind of a reward, registered in one go with rarity R1.
    auto* line =
        Assets::Exists(entry.itemOrPath) ? Assets::Load<RewardCollectionMonobehavior>(entry.itemOrPath) : nullptr;
    for (int i = 0; line && i < entry.quantityOrRolls; ++i) registry.RegisterReward(line->reward);
    if (!line) any |= Register(registry, entry.itemOrPath, entry.quantityOrRolls, Rarity::R1);
  }
  return any;
}

bool RegisterLoot(RewardsRegistry& registry, const Items& entries, int metalevel, bool reduceChances) {
  bool any = false;
  for (const Entry& entry : entries) {
    // Counts what was asked for, whatever the draws below bring.
    any |= entry.quantityOrRolls > 0;
    ChestRewardGenerator::RegisterLootRewards(entry.itemOrPath, entry.quantityOrRolls, metalevel, entry.rarity,
                                              registry, reduceChances);
  }
  return any;
}
}  // namespace

// Draws until the wanted number of rewards is reached, raising the metalevel by one after each
// failed draw. It may therefore end with fewer than rolls: when the tries are used up or the level
// reaches MAX_BASE_METALEVEL.
void ChestRewardGenerator::RegisterLootRewards(const std::string& table, int rolls, int metalevel, Rarity rarity,
                                               RewardsRegistry& registry, bool reduceChances) {
  RandomReward loot{AssetRef<DataAsset>(table), rolls};
  if (!loot.table) return Log::Error("[ERROR] Trying to load table in path{0}", table);
  // The loop runs only below MAX_BASE_METALEVEL, so without this limit a player at or above it
  // would get nothing. At the limit itself one failed draw is enough to end the loop.
  metalevel = std::min(metalevel, MAX_BASE_METALEVEL - 1);  // nobody's level is too high for a chest
  int done = 0;
  // Successful draws use up tries as well, so MAX_LOOPS also bounds the number of rewards from one
  // call.
  for (int tries = 0; done < rolls && tries < MAX_LOOPS && metalevel < MAX_BASE_METALEVEL; ++tries) {
    if (auto drawn = loot.GetReward(metalevel, {.rarity = rarity}, nullptr, reduceChances)) {
      registry.RegisterReward(drawn->reward);
      ++done;
    } else {
      // The level is raised inside the arguments of this call. Without the warning the loop would
      // go on trying at the same level. The raised level also stays for the remaining rolls.
      Log::Warning(
          "[WARNING] Warranteed item not achieved Metalevel: {0} Rarity: {1} Table: {2}. Increasing loot metalevel to "
          "try again.",
          ++metalevel, EnumName(rarity), table);
    }
  }
}

// Stones, boosters, consumables and highlighted items count once per entry, whatever their
// quantity, while loot counts its rolls. Two boosters of 5 each and a table with 3 rolls make 2 +
// 3 = 5. Coins, wildcards, statues, resources and fixed items are not counted.
int ChestRewardGenerator::GetNumberOfItemsInRewardChest(const Recipe& recipe) {
  size_t items = recipe.guaranteeForgeStone.size() + recipe.guaranteeBoosters.size() +
                 recipe.guaranteeConsumables.size() + recipe.highlightedItem.size();
  for (const Items* loot : {&recipe.ramdomContent, &recipe.guaranteeEquipable})
    for (const Entry& entry : *loot) items += size_t(std::max(0, entry.quantityOrRolls));
  return int(items);
}

ChestRewardGenerator::Bundle ChestRewardGenerator::GenerateReward(const Recipe& recipe, int lootMetalevel,
                                                                  const std::string& chestPath, bool storeReward,
                                                                  bool reducesChances) {
  auto made = std::make_shared<RewardsRegistry>();
  made->chestPath = chestPath;
  Register(*made, "Hard Reward", recipe.hardCoinsContent, Rarity::R5);
  Register(*made, "Customization Wildcard Reward", recipe.guaranteeCustomizationWildCard, Rarity::R4);
  bool any = RegisterLoot(*made, recipe.guaranteeEquipable, lootMetalevel, reducesChances);
  if (recipe.guaranteeForgeWildCards > 0) {
    auto wildcard = RandomReward::LoadEquipableReward(GameData::FORGE_WILD_CARD_PATH);
    made->RegisterReward(wildcard, recipe.guaranteeForgeWildCards, wildcard->GetRarity());
  }
  any |= RegisterLoot(*made, recipe.ramdomContent, lootMetalevel, reducesChances);
  // An entry without a quantity goes straight to Register, which ignores it, so a missing statue
  // is reported only if one was really to be given.
  for (const Entry& statue : recipe.guaranteeStatues)
    if (statue.quantityOrRolls < 1 || Assets::Load<StatueSO>(statue.itemOrPath))
      any |= Register(*made, statue.itemOrPath, statue.quantityOrRolls, Rarity::NONE);
    else
      Log::Error("[ERROR] Statue not found: {0}", statue.itemOrPath);
  any |= RegisterForgeStones(*made, recipe.guaranteeForgeStone);
  for (const Items* consumables : {&recipe.guaranteeConsumables, &recipe.guaranteeBoosters, &recipe.highlightedItem})
    any |= RegisterConsumables(*made, *consumables);
  for (auto& resource : recipe.guaranteeResources)
    any |= Register(*made, resource.reward, resource.quantity, resource.rarity);
  for (const Entry& item : recipe.fixedItems) {
    auto kind = std::make_shared<EquipableReward>(item.itemOrPath);
    // The recipe's rarity wins; NONE leaves the item its own. An item without a prefab is skipped.
    if (kind->itemPrefab)
      made->RegisterReward(kind, item.quantityOrRolls, item.rarity == Rarity::NONE ? kind->GetRarity() : item.rarity);
  }
  // If the recipe counts 4 items and the registry holds 3, one more is drawn. A surplus makes the
  // number negative and nothing is added.
  int missing = GetNumberOfItemsInRewardChest(recipe) - made->GetTotalNumberOfRewards(false);
  if (missing > 0) {
    Log::Info("[GenerateReward] We didn't reach the required amount of items, generating items with the default table");
    // These draws take any rarity and reduce the chances even if the caller didn't ask for that.
    RegisterLootRewards(DEFAULT_TABLE, missing, lootMetalevel, Rarity::NONE, *made, true);
  }
  // The replacements from the default table don't count here, and neither do hard coins: a chest
  // with nothing but coins leaves this false.
  made->rewardExist = any;
  // Has to follow the filling up, so that the pending rewards get the complete chest. Callers that
  // merge several chests, like ReadGift, pass false and store the result themselves.
  if (storeReward) made->StoreInPendingRewards(false);
  return made;
}

// Goes on after the first fault, so that the log names all the bad paths it finds at once.
// Quantities are not looked at, and a recipe with empty lists is valid.
bool ChestRewardGenerator::AreValid(const Recipe& recipe) {
  bool valid = true;
  auto check = [&](bool exists, const char* fault, const std::string& path) {
    if (!exists) Log::Error("[ERROR] Invalid {0} {1}", fault, path);
    valid &= exists;
  };
  auto isConsumable = [](const Entry& entry) {
    return QevConsumableItemManager::Instance().GetItemPrefabObjectData(entry.itemOrPath) != nullptr;
  };
  auto isLoot = [](const Entry& entry) { return Assets::Load<GenericLootTable>(entry.itemOrPath) != nullptr; };
  for (auto& entry : recipe.ramdomContent) check(isLoot(entry), "Random loot path", entry.itemOrPath);
  for (auto& entry : recipe.guaranteeResources)
    check(dynamic_cast<ResourceReward*>(RewardSO::Load(entry.reward)), "Random loot path", entry.reward);
  for (auto& entry : recipe.guaranteeConsumables) check(isConsumable(entry), "Consumable path", entry.itemOrPath);
  for (auto& entry : recipe.guaranteeBoosters) check(isConsumable(entry), "Consumable path", entry.itemOrPath);
  for (auto& entry : recipe.guaranteeStatues)
    check(Assets::Load<StatueSO>(entry.itemOrPath), "Statue path:", entry.itemOrPath);
  for (auto& entry : recipe.guaranteeEquipable) check(isLoot(entry), "Equipablle loot path", entry.itemOrPath);
  // Either form that RegisterForgeStones understands will do: a kind of reward or an asset with a
  // ready one.
  for (auto& entry : recipe.guaranteeForgeStone)
    check(RewardSO::Load(entry.itemOrPath) || Assets::Load<RewardCollectionMonobehavior>(entry.itemOrPath),
          "ForgeStone loot path", entry.itemOrPath);
  for (auto& entry : recipe.fixedItems)
    check(Assets::Load<EquipableItemPrefab>(entry.itemOrPath), "Equipable Item path", entry.itemOrPath);
  return valid;
}
