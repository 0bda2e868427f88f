/*
 * Trades wood, stone and iron for gold in whole packs. The constructor notes the gold held, the
 * storage and how many packs the player can pay; Choose sets one offer within the room that the
 * others leave, and Convert carries out the sum of them.
 */
#include "windows/workshop/alchemist/AlchemistTrade.h"

#include "data/player/CurrentGame.h"
#include "data/resources/QevResourcesManager.h"

AlchemistTrade::AlchemistTrade(const Alchemist& alchemist) {
  const QevResourcesManager& resources = *QevResourcesManager::Instance;
  held_ = resources.GetResource(ResourceTypes::GOLD);
  storage_ = resources.GetMaxCapacity(ResourceTypes::GOLD);
  for (ResourceTypes type : {ResourceTypes::WOOD, ResourceTypes::STONE, ResourceTypes::IRON}) {
    int pack = alchemist.GetReadableConversionRatio(type);
    // A pack of 0 gives no packs rather than a division by zero.
    int most = pack > 0 ? resources.GetResource(type) / pack : 0;
    offers_.push_back({type, pack, alchemist.GetConversionRatio(type), most});
  }
}

int AlchemistTrade::GetGold() const {
  int gold = 0;
  for (const Offer& offer : offers_) gold += offer.Gold();
  return gold;
}

void AlchemistTrade::Choose(int index, int packs) {
  Offer& offer = offers_.at(size_t(index));
  // This offer's own gold does not count against it: storage 1000, held 900 and 60 gold in the
  // other offers leave a room of 40.
  int64_t room = int64_t(storage_) - held_ - (GetGold() - offer.Gold());
  offer.packs = std::clamp(packs, 0, offer.most);
  while (offer.packs > 0 && offer.Gold() > room) {
    // Near it at once, then by single packs.
    int64_t over = offer.Gold() - room;
    // With 1 gold a pack, a room of 40 and 80 packs chosen, the count goes 60, 50, 45, 43, 42, 41,
    // 40.
    offer.packs -= int(std::clamp<int64_t>(over / 2, 1, offer.packs));
  }
  while (offer.packs < std::min(packs, offer.most) && offer.GoldOf(offer.packs + 1) <= room) ++offer.packs;
}

bool AlchemistTrade::Convert(Object* source) {
  QevResourcesManager& resources = *QevResourcesManager::Instance;
  int gold = GetGold();
  std::vector<QevResourcesCollection> price;
  for (const Offer& offer : offers_)
    if (offer.packs > 0) price.push_back({offer.resource, offer.Quantity()});
  // Stock and room are asked for anew, since held_ and most date from the constructor.
  if (gold < 1 || resources.GetCapacityDiff(ResourceTypes::GOLD, gold) < 0 || !resources.HasEnoughResources(price))
    return false;
  resources.TrySubstract(price, source);
  resources.TryAdd(ResourceTypes::GOLD, gold, source, false, true, true);
  CurrentGame::OnSaveWanted();
  return true;
}
