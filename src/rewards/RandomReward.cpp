/*
 * Draws one reward from an asset that is either a reward itself or a loot table. Resolve descends
 * from table to table until MakeReward can make something, counts it towards the earning limits,
 * and on the way back notes in each table that reduces chances what was picked. Null means that
 * nothing could be drawn.
 */
#include "rewards/RandomReward.h"

#include "data/items/AmountText.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rewards/ItemReward.h"
#include "rewards/ResourceReward.h"

DESCRIBE(RandomReward) { FIELDS(table, rolls); }

// The quantity in the text becomes the number of rolls. Text that can't be read leaves the reward
// as it was.
bool type_detail::TextForm<RandomReward>::From(RandomReward& reward, std::string_view text) {
  auto amount = AmountText::Read(text);
  if (amount) reward = {AssetRef<DataAsset>(amount->what), amount->quantity};
  return amount.has_value();
}

namespace {
using Drawn = RandomReward::Drawn;

template <class Kind>
std::shared_ptr<ItemReward> KindOf(const std::string& itemPath) {
  // Each Kind has a map of its own, as the function is a template. The same path gives the same
  // shared object for the rest of the run.
  static std::map<std::string, std::shared_ptr<ItemReward>> kinds;
  auto& kind = kinds[itemPath];
  if (!kind) kind = std::make_shared<Kind>(itemPath);
  return kind;
}

Drawn One(std::shared_ptr<RewardSO> kind) {
  auto drawn = std::make_shared<RewardCollectionMonobehavior>();
  drawn->reward.rarity = kind->GetRarity();
  drawn->reward.quantity = 1;
  drawn->reward.madeType = std::move(kind);
  return drawn;
}

// What the object itself gives; none for tables.
Drawn MakeReward(DataAsset* object) {
  if (auto* line = dynamic_cast<RewardCollectionMonobehavior*>(object)) {
    // A copy, so that what happens to the drawn reward doesn't change the asset; its reduction
    // registry starts empty.
    auto drawn = std::make_shared<RewardCollectionMonobehavior>();
    drawn->reward = line->reward;
    return drawn;
  }
  if (dynamic_cast<EquipableItemPrefab*>(object)) return One(RandomReward::LoadEquipableReward(object->path));
  if (dynamic_cast<ConsumableItemPrefab*>(object)) return One(RandomReward::LoadConsumableReward(object->path));
  return nullptr;
}

// The limits on what can be earned in a while count every amount that is drawn.
void SaveFilterForLimiters(const RewardCollection& reward) {
  auto* resource = dynamic_cast<ResourceReward*>(RewardSO::Of(reward));
  if (!resource || !CurrentGame::gameData) return;
  GameData& game = *CurrentGame::gameData;
  // Hard coins have a counter of their own; other resources are counted by type. Rewards that are
  // no resource have left above.
  if (resource->resourceType == ResourceTypes::HARD_COIN)
    game.hardCoinEarnedSinceLimiterReset += reward.quantity;
  else
    game.tokensOnLimit[resource->resourceType].quantity += reward.quantity;
  CurrentGame::OnSaveWanted();
}

Drawn Resolve(DataAsset* object, int lootMetaLevel, RandomItemOptions& options, const RandomReward::Filter& filter,
              bool reduceChance) {
  if (Drawn drawn = MakeReward(object)) {
    // Reached only at the end of the descent, so a draw through three nested tables is counted
    // once.
    SaveFilterForLimiters(drawn->reward);
    return drawn;
  }
  auto* table = dynamic_cast<GenericLootTable*>(object);
  if (!table) {
    Log::Error("[ERROR] We need to add a new case for this type of table: {0}", object ? object->name : "");
    return nullptr;
  }
  // This table settles the rarity only if nobody has asked for one and it has chances for it. Only
  // then is a second attempt worthwhile.
  bool decidesRarity = options.rarity == Rarity::NONE && !table->rarityChances.empty();
  const RandomItemOptions asked = options;
  for (int attempt = 0; attempt < (decidesRarity ? 2 : 1); ++attempt) {
    // The options are shared by reference with the pick and the tables below, which may change
    // them. The second attempt must start from what was asked, not from what the failed one left
    // behind.
    options = asked;
    options.isRandomRarity = attempt == 1;  // settled: any will do now
    const GenericLootInfo* picked = table->RandomItem(options, float(lootMetaLevel), filter, reduceChance);
    if (!picked || picked->item.Path().empty()) continue;
    std::string countedAs = picked->CountedAs();
    // Tables below always reduce their chances, even when the caller wants none of that for the
    // first.
    Drawn drawn = Resolve(picked->item, lootMetaLevel, options, filter, true);
    // Noted only once something has really been drawn; a failed attempt leaves no trace in the
    // registry.
    if (drawn && reduceChance) ++drawn->reductionRegistry[table->name][countedAs];
    if (drawn) return drawn;
  }
  return nullptr;
}
}  // namespace

std::shared_ptr<ItemReward> RandomReward::LoadEquipableReward(const std::string& itemPath) {
  return KindOf<EquipableReward>(itemPath);
}
std::shared_ptr<ItemReward> RandomReward::LoadConsumableReward(const std::string& itemPath) {
  return KindOf<ConsumableReward>(itemPath);
}

// The options come by value, so the changes made on the way down never reach the caller.
RandomReward::Drawn RandomReward::GetReward(int lootMetaLevel, RandomItemOptions options, const Filter& filter,
                                            bool reduceChance) const {
  return Resolve(table, lootMetaLevel, options, filter, reduceChance);
}
