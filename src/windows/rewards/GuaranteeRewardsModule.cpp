/*
 * Adds up what a set of chest recipes guarantees and shows the totals as a row of pictures with
 * numbers. SetGuaranteeItems resets the panel and passes the recipes to one of two groupings, by
 * kind or by rarity. Both sum over the whole set first and then call Add per total, so two chests
 * with the same content give one entry with a larger number. Add also records the entry in shown_,
 * which Shown hands out. Without recipes a message takes the place of the row.
 */
#include "windows/rewards/GuaranteeRewardsModule.h"

#include "engine/base/figures.h"
#include "engine/ui/scroll_view.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/rewards/RewardSO.h"
#include "rules/rewards/StatueSO.h"

DESCRIBE(GuaranteeItemsInModule) {
  type.Base<Component>();
  FIELDS(icon, value);
}
DESCRIBE(GuaranteeRewardsModule) {
  type.Base<Component>();
  FIELDS(groupedByRarity, nothingKey, hardCoinsSprite, itemsSprite, forgeStoneSprite, consumableSprite,
         customizationWildCardSprite, forgeWildCardSprite, moduleTitle, errosMsg, guaranteeItemsTemplate);
}

namespace {
using Items = ChestReward::ChestRewardInfo::Items;
using Entry = ChestReward::ItemOrLootTable;
constexpr Rarity BEST_FIRST[] = {Rarity::R5, Rarity::R4, Rarity::R3, Rarity::R2};
// Matched by position with BEST_FIRST: the first goes with R5, the last with R2. The two lists
// must keep the same length and order.
constexpr const char* STATUES[] = {"statue-gold", "statue-silver", "statue", "statue-wood"};  // alike

int Count(const Items& entries) {
  int count = 0;
  // A negative quantity counts as nothing, so 3, -1 and 2 make 5.
  for (const Entry& entry : entries) count += std::max(0, entry.quantityOrRolls);
  return count;
}

// Adds to what counts already holds, so several lists and recipes can share one map.
void CountByRarity(const Items& entries, std::map<Rarity, int>& counts) {
  for (const Entry& entry : entries) counts[entry.rarity] += std::max(0, entry.quantityOrRolls);
}
}  // namespace

void GuaranteeItemsInModule::Show(const std::string& sprite, int number, std::optional<Rarity> rarity) {
  icon->icon = sprite;
  icon->tint = rarity ? QevEquipableItemManager::GetColorForRarity(*rarity) : Colour(1, 1, 1);
  value->text = "x" + Grouped(number);
}

void GuaranteeRewardsModule::Add(const std::string& sprite, int number, std::optional<Rarity> rarity) {
  // Lets the callers pass totals without checking them; what is absent gets no picture.
  if (number <= 0) return;
  guaranteeItemsTemplate.Add().Show(sprite, number, rarity);
  // Tinted by the same rule as in GuaranteeItemsInModule::Show, so that both agree.
  shown_.push_back({sprite, number, rarity ? QevEquipableItemManager::GetColorForRarity(*rarity) : Colour(1, 1, 1)});
}

// With nothing in it, it would only take room from what stands below.
void GuaranteeRewardsModule::ShowRow(bool on) {
  // The search takes in inactive children, or a row once hidden could not be found to be shown
  // again.
  if (auto* row = object->GetInChildren<ScrollView>(true)) row->object->SetActive(on);
}

void GuaranteeRewardsModule::SetError() {
  guaranteeItemsTemplate.Clear();
  ShowRow(false);
  errosMsg->object->SetActive(true);
  errosMsg->text = Words::Key(nothingKey);
}

void GuaranteeRewardsModule::SetGuaranteeItems(const std::string& titleKey, const Recipes& guaranteeItems) {
  // Cleared before the early return below, so that an empty set of recipes leaves no old entries
  // in Shown.
  shown_.clear();
  moduleTitle->object->SetActive(!titleKey.empty());
  if (!titleKey.empty()) moduleTitle->text = Words::Key(titleKey);
  if (guaranteeItems.empty()) return SetError();
  errosMsg->object->SetActive(false);
  ShowRow(true);
  guaranteeItemsTemplate.Clear();
  // Set before the entries are added, on the row list that the template wraps.
  static_cast<Rows*>(guaranteeItemsTemplate)->spread = spread_;
  groupedByRarity ? ShowByRarity(guaranteeItems) : ShowByKind(guaranteeItems);
}

void GuaranteeRewardsModule::ShowByKind(const Recipes& recipes) {
  int coins = 0, styles = 0, blanks = 0, consumables = 0, stones = 0;
  OrderedMap<std::string, int> resources;
  std::map<Rarity, int> items, statues;
  for (auto& recipe : recipes) {
    coins += recipe.hardCoinsContent;
    styles += recipe.guaranteeCustomizationWildCard;
    blanks += recipe.guaranteeForgeWildCards;
    for (auto& resource : recipe.guaranteeResources)
      if (resource.quantity > 0) resources[resource.reward] += resource.quantity;
    CountByRarity(recipe.guaranteeEquipable, items);
    // A statue's rarity comes from its asset and not from the entry, so one that can't be loaded
    // is left out.
    for (const Entry& entry : recipe.guaranteeStatues)
      if (auto* statue = Assets::Load<StatueSO>(entry.itemOrPath))
        statues[statue->rewardRarity] += entry.quantityOrRolls;
    // Consumables, boosters and highlighted items share one picture and one number.
    consumables += Count(recipe.guaranteeConsumables) + Count(recipe.guaranteeBoosters) + Count(recipe.highlightedItem);
    stones += Count(recipe.guaranteeForgeStone);
  }
  Add(hardCoinsSprite, coins);
  Add(customizationWildCardSprite, styles);
  Add(forgeWildCardSprite, blanks);
  for (auto& [name, quantity] : resources)
    if (RewardSO* kind = RewardSO::Load(name)) Add(kind->GetSprite(), quantity);
  // A rarity missing from the map reads as 0 and is dropped by Add. Rarities outside BEST_FIRST
  // are counted but get no entry.
  for (Rarity rarity : BEST_FIRST) Add(itemsSprite, items[rarity], rarity);
  for (size_t i = 0; i < std::size(STATUES); ++i) Add(STATUES[i], statues[BEST_FIRST[i]]);
  Add(consumableSprite, consumables);
  Add(forgeStoneSprite, stones);
}

// Unlike ShowByKind it counts the random content as well, by rarity, and leaves out hard coins,
// wild cards and statues.
void GuaranteeRewardsModule::ShowByRarity(const Recipes& recipes) {
  std::map<Rarity, int> counts;
  for (auto& recipe : recipes) {
    CountByRarity(recipe.ramdomContent, counts);
    CountByRarity(recipe.guaranteeEquipable, counts);
    // These are counted as R2, whatever rarity their entries carry. Two R4 equipables, one forge
    // stone and three boosters give 4 for R2 and 2 for R4.
    counts[Rarity::R2] += Count(recipe.guaranteeForgeStone) + Count(recipe.guaranteeConsumables) +
                          Count(recipe.guaranteeBoosters) + Count(recipe.highlightedItem);
    for (auto& resource : recipe.guaranteeResources) counts[Rarity::R2] += std::max(0, resource.quantity);
  }
  // The least rare comes first here, the reverse of the order in ShowByKind.
  for (Rarity rarity : {Rarity::R2, Rarity::R3, Rarity::R4, Rarity::R5}) Add(itemsSprite, counts[rarity], rarity);
}
