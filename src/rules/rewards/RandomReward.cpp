/*
 * Draws one reward from a loot table, going down through tables that name other tables until a
 * reward line or an item is reached. GetReward starts a Resolution, whose Resolve and FromTable
 * call each other on the way down; the picks are noted in the drawn line on the way back up. At
 * the bottom a missing rarity is filled in and resources are counted toward the earning limits.
 * Item kinds are shared through two caches that live until ClearCache.
 */
#include "rules/rewards/RandomReward.h"

#include "data/items/AmountText.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/ResourceReward.h"

DESCRIBE(RandomReward) { FIELDS(table, rolls); }

// The path and the number of rolls are read as one text; when it can't be read, the reward keeps
// what it had.
bool type_detail::TextForm<RandomReward>::From(RandomReward& reward, std::string_view text) {
  auto amount = AmountText::Read(text);
  if (amount) reward = {AssetRef<DataAsset>(amount->what), amount->quantity};
  return amount.has_value();
}

namespace {
using Drawn = RandomReward::Drawn;
using Kinds = std::map<std::string, std::shared_ptr<ItemReward>>;
// Drawn lines share ownership of a kind, so ClearCache doesn't take it from lines already given
// out.
Kinds cachedRewardsForItems, cachedRewardsForConsumables;

template <class Kind>
std::shared_ptr<ItemReward> KindOf(Kinds& kinds, const std::string& itemPath) {
  auto& kind = kinds[itemPath];
  if (!kind) kind = std::make_shared<Kind>(itemPath);
  return kind;
}

// A bare item in a table comes without a reward line, so one is made here with a quantity of 1 and
// the item's rarity.
Drawn One(std::shared_ptr<RewardSO> kind) {
  auto drawn = std::make_shared<RewardCollectionMonobehavior>();
  drawn->reward.rarity = kind->GetRarity();
  drawn->reward.quantity = 1;
  drawn->reward.madeType = std::move(kind);
  return drawn;
}

// The limits on what can be earned in a while count every amount that is drawn.
void SaveFilterForLimiters(const RewardCollection& reward) {
  auto* resource = dynamic_cast<ResourceReward*>(RewardSO::Of(reward));
  if (!resource || !CurrentGame::gameData) return;
  GameData& game = *CurrentGame::gameData;
  if (resource->resourceType == ResourceTypes::HARD_COIN)
    game.hardCoinEarnedSinceLimiterReset += reward.quantity;
  else
    game.tokensOnLimit[resource->resourceType].quantity += reward.quantity;
  SaveAndUploadSoon();
}

// One way down from a table to a reward.
class Resolution {
 public:
  Resolution(int lootMetaLevel, RandomItemOptions& options, const RandomReward::Filter& filter)
      : level_(lootMetaLevel), options_(options), filter_(filter) {}

  // Counting for the limiters sits at the end, past the return for tables, so a reward found three
  // tables down is counted once.
  Drawn Resolve(DataAsset* object, bool reduceChance) {
    auto* table = dynamic_cast<GenericLootTable*>(object);
    if (table) return FromTable(*table, reduceChance);
    Drawn drawn = GiftOf(object);
    if (!drawn) return nullptr;
    if (RewardSO* kind = RewardSO::Of(drawn->reward); kind && drawn->reward.rarity == Rarity::NONE)
      drawn->reward.rarity = kind->GetRarity();
    if (GenericLootTable::logLootTablesResults)
      Log::Info("Returning Reward {0} Rarity: {1}", object->name, EnumName(drawn->reward.rarity));
    SaveFilterForLimiters(drawn->reward);
    return drawn;
  }

 private:
  using Counts = OrderedMap<std::string, int>;

  // What the object itself gives.
  Drawn GiftOf(DataAsset* object) const {
    // The call is virtual: a ResourcesPackLootItem works out its amount from the level, a plain
    // line gives a copy.
    if (auto* line = dynamic_cast<RewardCollectionMonobehavior*>(object))
      return line->InitRandomReward(level_, options_.rarity);
    if (dynamic_cast<EquipableItemPrefab*>(object)) return One(RandomReward::LoadEquipableReward(object->path));
    if (dynamic_cast<ConsumableItemPrefab*>(object)) return One(RandomReward::LoadConsumableReward(object->path));
    Log::Error("[ERROR] We need to add a new case for this type of table: {0}", object ? object->name : "");
    return nullptr;
  }

  Drawn FromTable(GenericLootTable& table, bool reduceChance) {
    if (GenericLootTable::logLootTablesResults)
      Log::Info("Table-Item: {0} Metalevel: {1} Rarity: {2}", table.name, level_, EnumName(options_.rarity));
    Counts picks;
    const GenericLootInfo* picked = Draw(table, reduceChance, picks);
    if (!picked || picked->item.Path().empty()) return nullptr;
    // Two picks of A that were too high and then B leave A:2 and B:1 for this table.
    ++picks[picked->CountedAs()];
    Drawn drawn = Resolve(picked->item, true);
    // Notes are made only where the chances were reduced, so that putting the reward back doesn't
    // take off picks that were never added.
    if (drawn && reduceChance)
      for (auto& [entry, count] : picks) drawn->reductionRegistry[table.name][entry] += count;
    return drawn;
  }

  // An entry for higher levels only is drawn again, and counts as drawn.
  const GenericLootInfo* Draw(GenericLootTable& table, bool reduceChance, Counts& skipped) {
    for (int draws = 1;; ++draws) {
      const GenericLootInfo* picked = table.RandomItem(options_, float(level_), filter_, reduceChance);
      if (!picked || table.GetMetaLevelLimit(*picked) <= float(level_)) return picked;
      // The counter starts at 1, so 100 picks that are too high are skipped and the 101st is taken
      // as it is.
      if (draws > RandomReward::MAX_LOOPS) {
        Log::Error("MAX_LOOPS Excedeed. Rarity: {0} lootMetalevel: {1}", EnumName(options_.rarity), level_);
        Log::Error(" _tableOrItem name: {0}", table.name);
        Log::Error("  dynamicCurveLootItem name: {0}", picked->CountedAs());
        return picked;
      }
      ++skipped[picked->CountedAs()];
    }
  }

  int level_;
  // Bound to GetReward's own copy: a change made during one draw reaches the tables below, not the
  // caller.
  RandomItemOptions& options_;
  const RandomReward::Filter& filter_;
};
}  // namespace

std::shared_ptr<ItemReward> RandomReward::LoadEquipableReward(const std::string& itemPath) {
  return KindOf<EquipableReward>(cachedRewardsForItems, itemPath);
}
std::shared_ptr<ItemReward> RandomReward::LoadConsumableReward(const std::string& itemPath) {
  return KindOf<ConsumableReward>(cachedRewardsForConsumables, itemPath);
}
void RandomReward::ClearCache() {
  cachedRewardsForItems.clear();
  cachedRewardsForConsumables.clear();
}

RandomReward::Drawn RandomReward::GetReward(int lootMetaLevel, RandomItemOptions options, const Filter& filter,
                                            bool reduceChance) const {
  return Resolution(lootMetaLevel, options, filter).Resolve(table, reduceChance);
}
