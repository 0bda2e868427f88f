/*
 * Finds store products by name in two layers: contents sent at run time, then the table loaded at
 * first use. SetSentContents replaces the first layer as a whole, and Find asks it before the
 * table. Pointers from either layer stay valid for the rest of the run.
 */
#include "rules/shop/TarskShopItem.h"

#include <deque>

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/figures.h"
#include "engine/files/assets.h"

DESCRIBE(TarskShopItem) {
  type.Base<ChestReward::ChestRewardInfo>();
  FIELDS(inGameItemName, title, picture, bonus, isSubcription, deed, chest, layout, poster);
}

const std::vector<TarskShopItem>& TarskShopItem::GetAll() {
  static const auto all = Assets::LoadTable<TarskShopItem>("Shop/Products");
  return all;
}

namespace {
std::map<std::string, const TarskShopItem*> sentContents;
}

void TarskShopItem::SetSentContents(const std::vector<TarskShopItem>& sent) {
  static std::deque<TarskShopItem> all;  // windows may still show earlier ones
  // Only the index is emptied. A deque that grows at its end leaves its elements in place, so
  // pointers given out earlier still hold.
  sentContents.clear();
  for (const TarskShopItem& item : sent) sentContents[item.inGameItemName] = &all.emplace_back(item);
}

const TarskShopItem* TarskShopItem::Find(const std::string& inGameItemName) {
  if (auto sent = sentContents.find(inGameItemName); sent != sentContents.end()) return sent->second;
  for (const TarskShopItem& item : GetAll())
    if (item.inGameItemName == inGameItemName) return &item;
  return nullptr;
}

bool TarskShopItem::IsHardCoinPack() const { return inGameItemName.starts_with("hardCoinPack"); }

std::vector<const TarskShopItem*> TarskShopItem::HardCoinPacks() {
  std::vector<const TarskShopItem*> packs;
  // Keeps the table's order, so the smallest pack comes first only if the table lists it first.
  for (const TarskShopItem& item : GetAll())
    if (item.IsHardCoinPack()) packs.push_back(&item);
  return packs;
}

std::string TarskShopItem::GetName() const { return VeltrinLocalization::Get(title, {Grouped(hardCoinsContent)}); }
