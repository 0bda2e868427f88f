/*
 * Draws one entry from the candidates that a subclass prepares. RandomItem settles rarity and tag
 * in the options, OpenRandom weighs the candidates against how often the saved game has counted
 * them, and GetChanceIndex picks. With reduceChance the result is counted under the table's name,
 * which shifts later draws. The options keep what was settled, so the next table given the same
 * object follows it.
 */
#include "rules/items/loot/GenericLootTable.h"

#include <numeric>

#include "core/chance/DeltaDataProvider.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/base/random.h"

DESCRIBE(AbstractLootItem) { type.Base<DataAsset>(); }
DESCRIBE(GenericLootInfo) { FIELDS(ID, lootInfoPath, tableTag, item); }
DESCRIBE(GenericLootTable) {
  type.Base<DataAsset>();
  FIELDS(itemsTag, tagOnly, useLiveEventTag, rarityChances);
}

int GenericLootTable::GetChanceIndex(const std::vector<float>& weights) {
  float total = std::accumulate(weights.begin(), weights.end(), 0.0f), sum = 0;
  float wanted = Random::General().Value();
  // Keeps the shares below from being divided by 0.
  if (total <= 0) return -1;
  int last = -1;
  for (size_t i = 0; i < weights.size(); ++i) {
    if (weights[i] <= 0) continue;
    // Weights {1, 0, 3} give shares 0.25 and 0.75, so a wanted 0.6 picks index 2. If rounding
    // leaves the sum just short of the wanted value, the last positive weight is taken.
    last = int(i);
    sum += weights[i] / total;
    if (sum >= wanted) break;
  }
  return last;
}

const std::string& GenericLootInfo::CountedAs() const {
  return !lootInfoPath.empty() ? lootInfoPath : item.Path().empty() ? ID : item.Path();
}

// An entry without an item is final too, as the cast of null gives null.
bool GenericLootInfo::IsFinal() const { return !dynamic_cast<GenericLootTable*>(item.Get()); }

Rarity GenericLootInfo::GetRarity() const {
  auto* reward = dynamic_cast<AbstractLootItem*>(item.Get());
  return reward ? reward->GetRarity() : Rarity::NONE;
}

bool GenericLootInfo::CompatibleWithTag(const std::string& tag, bool tagOnly) const {
  // Tables fit every tag, since the tag in the options can still be checked against their own
  // entries. With tagOnly and no tag, untagged entries fit, as both tags are empty.
  return !IsFinal() || (tableTag.empty() && !tagOnly) || tag == tableTag;
}

bool GenericLootTable::Fits(const GenericLootInfo& info, const RandomItemOptions& options, const Filter& filter) {
  Rarity rarity = info.GetRarity();
  // What has no rarity, such as a table or a mere name, fits a draw for any rarity.
  return (options.rarity == Rarity::NONE || rarity == Rarity::NONE || rarity == options.rarity) &&
         info.CompatibleWithTag(options.itemsTag, options.tagOnly) && (!filter || filter(info));
}

const GenericLootInfo* GenericLootTable::RandomItem(const Filter& filter, bool reduceChance) {
  RandomItemOptions options;
  return RandomItem(options, -1, filter, reduceChance);
}

const GenericLootInfo* GenericLootTable::RandomItem(RandomItemOptions& options, float lootMetaLevel,
                                                    const Filter& filter, bool reduceChance) {
  // A rarity that the caller or an earlier table has set is kept.
  if (!options.isRandomRarity && options.rarity == Rarity::NONE && !rarityChances.empty()) {
    options.rarity = DrawRarity();
    options.isRandomRarity = true;
  }
  // tagOnly is taken over only together with the tag; a caller who brings a tag also decides this.
  if (options.itemsTag.empty()) {
    options.itemsTag = GetTag();
    options.tagOnly = tagOnly;
  }
  lootMetaLevel = std::min(lootMetaLevel, MAX_LOOT_METALEVEL);
  const GenericLootInfo* picked = OpenRandom(PrepareItemList(options, lootMetaLevel, filter));
  if (picked && reduceChance) ReduceChance(*picked);
  // The flag is cleared while the rarity stays in the options. A following table then takes it as
  // given and neither draws it again nor falls back from it.
  bool ownRarity = std::exchange(options.isRandomRarity, false);
  if (picked || !ownRarity) return picked;
  // Nothing of that rarity: better another one than none.
  Log::Error("Result protected");
  options.rarity = Rarity::NONE;
  picked = OpenRandom(PrepareItemList(options, lootMetaLevel, filter));
  if (picked && reduceChance) ReduceChance(*picked);
  return picked;
}

std::string GenericLootTable::GetTag() const {
  // With useLiveEventTag the table's own itemsTag is ignored, and without a provider the tag is
  // empty.
  return !useLiveEventTag ? itemsTag : liveEventTag ? liveEventTag() : "";
}

const GenericLootInfo* GenericLootTable::OpenRandom(const std::vector<Candidate>& candidates) const {
  GameData* game = CurrentGame::gameData.get();
  std::vector<int> counts;
  float chances = 0;
  for (auto [info, chance] : candidates) {
    counts.push_back(game ? game->FindItemPoppedCount(name, info->CountedAs()) : 0);
    chances += chance;
    if (logLootTablesResults)
      Log::Info("Item: {0} Weight: {1} Rarity: {2}", info->CountedAs(), chance, EnumName(info->GetRarity()));
  }
  int picks = std::accumulate(counts.begin(), counts.end(), 0);
  std::vector<float> weights;
  for (size_t i = 0; i < candidates.size(); ++i) {
    float share = chances > 0 ? candidates[i].chance / chances : 0;
    // Of two equal candidates counted 3 and 1 times, picks is 4 and the factors are 2 and 4, so
    // the second is twice as likely. The 1 keeps a candidate that holds all the picks from
    // dropping to 0.
    weights.push_back(Zuv::DeltaDataProvider::GetDeltaData(share) * float(picks - counts[i] + 1));
  }
  int picked = GetChanceIndex(weights);
  return picked < 0 ? nullptr : candidates[size_t(picked)].info;
}

void GenericLootTable::ReduceChance(const GenericLootInfo& picked) const {
  if (GameData* game = CurrentGame::gameData.get()) game->AddItemChosen(name, picked.CountedAs());
}

Rarity GenericLootTable::DrawRarity() const {
  if (rarityChances.size() != 5) Log::Error("[ERROR] {0} must have five rarity chances", name);
  int picked = GetChanceIndex(rarityChances);
  // The index becomes the rarity by its number, so the list must follow the order of the enum. A
  // wrong length is only logged, and the draw goes on.
  return picked < 0 ? Rarity::NONE : Rarity(picked);
}
