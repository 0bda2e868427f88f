/*
 * Turns rewards into what a card shows. GetRewardInfos walks a recipe list by list in a fixed
 * order, with small helpers for entries that need more than fixed words; statues and resources
 * pass on to the overload for a single kind of reward. A failed lookup gives a RewardInfo with a
 * quantity of 0, and the list leaves out whatever has no quantity. The overload for a whole recipe
 * takes the front of that list, so the order of the steps decides which thing stands for the
 * recipe.
 */
#include "core/trade/OrbsDefinition.h"
#include "data/resources/QevResourcesManager.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/rewards/OrbReward.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/StatueSO.h"
#include "rules/rewards/daily/DailyRewardManager.h"

// What cards say of each kind of reward.
namespace {
using Info = DailyRewardManager::RewardInfo;
using Entry = ChestReward::ItemOrLootTable;

std::string UseOf(ResourceTypes type) {  // the key of what it is good for
  const QevResourcesManager* resources = QevResourcesManager::Instance;
  const QevResourcesIcons* known = resources ? resources->GetResourceIcon(type) : nullptr;
  return known ? known->descriptionKey : "";
}

Info OfStatue(const Entry& entry) {
  const StatueSO* statue = Assets::Load<StatueSO>(entry.itemOrPath);
  return statue ? DailyRewardManager::GetRewardInfo(*statue, entry.quantityOrRolls) : Info();
}

Info OfEquipable(const Entry& entry) {
  // Told by the path alone, case included: "Weapons" anywhere in it gives the sword and the weapon
  // texts, anything else the helmet. No asset is loaded for it.
  bool isWeapon = entry.itemOrPath.find("Weapons") != std::string::npos;
  return {isWeapon ? "sword" : "helmet",
          isWeapon ? "DAILY_REWARD_WEAPON_DESC_KEY" : "DAILY_REWARD_EQUIPABLE_DESC_KEY",
          isWeapon ? "_WEAPONS" : "DAILY_REWARD_EQUIPABLE_TITLE_KEY",
          entry.quantityOrRolls,
          entry.rarity,
          QevEquipableItemManager::GetColorForRarity(entry.rarity)};
}

Info OfConsumable(const Entry& entry) {
  auto* item = QevConsumableItemManager::Instance().GetItemPrefabObjectData(entry.itemOrPath);
  if (!item) return {};
  const ConsumableItemDefinition& definition = item->GetConsumableItemDefinition();
  // at() below throws std::out_of_range for a type without a row, so a new type that can stand in
  // a recipe needs one here, and a new booster type one in the next table.
  static const std::map<ConsumableType, const char*> descriptions = {
      {ConsumableType::HEALING, "DAILY_REWARD_CONSUMABLE_HEALTH_DESC"},
      {ConsumableType::TRAINING, "DAILY_REWARD_CONSUMABLE_TRAINING_DESC"},
      {ConsumableType::XP, "DAILY_REWARD_CONSUMABLE_XP_DESC"}};
  static const std::map<BoosterType, const char*> boosters = {
      {BoosterType::HEALING, "DAILY_REWARD_BOOSTER_HEALTH_DESC"},
      {BoosterType::TRAINING, "DAILY_REWARD_BOOSTER_TRAINING_DESC"},
      {BoosterType::XP, "DAILY_REWARD_BOOSTER_XP_DESC"}};
  // A booster is told by its class and described by its own type; the definition's type counts for
  // the others.
  auto* booster = dynamic_cast<const ConsumableBooster*>(&definition);
  return {item->consumableIcon, booster ? boosters.at(booster->boosterType) : descriptions.at(definition.type),
          definition.itemKey, entry.quantityOrRolls, item->GetRarity()};
}

Info OfResource(const ChestReward::ResourceAndQuantity& entry) {
  const RewardSO* kind = RewardSO::Load(entry.reward);
  return kind ? DailyRewardManager::GetRewardInfo(*kind, entry.quantity) : Info();
}
}  // namespace

DailyRewardManager::RewardInfo DailyRewardManager::GetRewardInfo(const RewardSO& kind, int quantity) {
  if (auto* statue = dynamic_cast<const StatueSO*>(&kind))
    return {statue->GetSprite(), "DAILY_REWARD_STATUE_DESC_KEY", statue->key, quantity, statue->rewardRarity};
  if (auto* orb = dynamic_cast<const OrbReward*>(&kind))
    return {orb->GetSprite(), "ORB_TOOLTIP", OrbsDefinition::GetNameKey(orb->orbColor, orb->orbSize), quantity,
            orb->GetRarity()};
  auto* some = dynamic_cast<const ResourceReward*>(&kind);
  if (!some) return {kind.GetSprite(), "", kind.key, quantity, kind.GetRarity()};
  // The title key is an underscore and the enum's name, so HARD_COIN gives "_HARD_COIN", the key
  // that a recipe's own hard coins use below. Resources get R1, whatever the kind itself says.
  return {some->GetSprite(), UseOf(some->resourceType), "_" + EnumName(some->resourceType), quantity, Rarity::R1};
}

// One for each thing, the dearest first.
std::vector<DailyRewardManager::RewardInfo> DailyRewardManager::GetRewardInfos(const Recipe& reward) {
  std::vector<Info> all;
  auto add = [&](const Info& info) {
    // Drops the results of failed lookups as well as parts that the recipe lacks, such as 0 forge
    // blanks.
    if (info.quantity > 0) all.push_back(info);
  };
  for (const Entry& entry : reward.guaranteeStatues) add(OfStatue(entry));
  for (const Entry& entry : reward.guaranteeEquipable) add(OfEquipable(entry));
  add({"brush", "TOOLTIP_CUSTOMIZATION_WILDCARD", "_CUSTOMIZATION_WILDCARD", reward.guaranteeCustomizationWildCard,
       Rarity::R4});
  for (const Entry& entry : reward.guaranteeForgeStone)
    add({"forge-stone", "FORGESTONE_TOOLTIP", "_FORGESTONE", entry.quantityOrRolls, Rarity::R1});
  add({"forge-blank", "ITEM_FORGE_WILDCARD_DESCRIPTION", "ITEM_FORGE_WILDCARD", reward.guaranteeForgeWildCards,
       Rarity::R4});
  // An entry without a rarity gets R2, so that NONE doesn't reach the card.
  for (const Entry& entry : reward.ramdomContent)
    add({"chest", "MISSION_CHEST_WHAT", "GIFTS", entry.quantityOrRolls,
         entry.rarity == Rarity::NONE ? Rarity::R2 : entry.rarity});
  for (const Entry& entry : reward.guaranteeConsumables) add(OfConsumable(entry));
  for (const Entry& entry : reward.guaranteeBoosters) add(OfConsumable(entry));
  for (const auto& entry : reward.guaranteeResources) add(OfResource(entry));
  add({"hard-coin", UseOf(ResourceTypes::HARD_COIN), "_HARD_COIN", reward.hardCoinsContent, Rarity::R5});
  return all;
}

DailyRewardManager::RewardInfo DailyRewardManager::GetRewardInfo(const Recipe& reward) {
  auto all = GetRewardInfos(reward);
  // With 2 consumables and 10 hard coins the consumables are the front, as coins are added last. A
  // recipe with nothing to show gives the default with a quantity of 0.
  return all.empty() ? Info() : all.front();
}
