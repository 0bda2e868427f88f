/*
 * Reckons an exchange of wood, stone and iron for gold from stocks read once, in the constructor.
 * Choose limits the packs of one pile to what is held and to the room in the gold store; GetOffer
 * then turns the piles into costs and one gain, which Convert takes.
 */
#include "windows/city/alchemist/AlchemistTrade.h"

#include "data/resources/QevResourcesManager.h"

AlchemistTrade::AlchemistTrade(const Alchemist& alchemist) {
  const QevResourcesManager& resources = *QevResourcesManager::Instance;
  held_ = resources.GetResource(ResourceTypes::GOLD);
  storage_ = resources.GetMaxCapacity(ResourceTypes::GOLD);
  for (ResourceTypes type : {ResourceTypes::WOOD, ResourceTypes::STONE, ResourceTypes::IRON}) {
    int pack = alchemist.GetReadableConversionRatio(type);
    int most = pack > 0 ? resources.GetResource(type) / pack : 0;
    piles_.push_back({type, pack, alchemist.GetConversionRatio(type), most});
  }
}

int AlchemistTrade::GetGold() const {
  int gold = 0;
  for (const Pile& pile : piles_) gold += pile.Gold();
  return gold;
}

void AlchemistTrade::Choose(int index, int packs) {
  Pile& pile = piles_.at(size_t(index));
  // The room left by the other piles: with storage 1000, 900 held and 60 from the others, it is
  // 40.
  int64_t room = int64_t(storage_) - held_ - (GetGold() - pile.Gold());
  pile.packs = std::clamp(packs, 0, pile.most);
  while (pile.packs > 0 && pile.Gold() > room) {
    // Near it at once, then by single packs.
    int64_t over = pile.Gold() - room;
    // At one gold a pack and room for 40, 100 packs become 70, 55, 48, 44, 42, 41 and 40. A step
    // too far is made good by the loop below.
    pile.packs -= int(std::clamp<int64_t>(over / 2, 1, pile.packs));
  }
  while (pile.packs < std::min(packs, pile.most) && pile.GoldOf(pile.packs + 1) <= room) ++pile.packs;
}

Offer AlchemistTrade::GetOffer(Object* place) const {
  if (GetGold() < 1) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  Offer offer{.gain = {{ResourceTypes::GOLD, GetGold()}}, .place = place};
  for (const Pile& pile : piles_)
    if (pile.packs > 0) offer.cost.push_back({pile.resource, pile.Quantity()});
  return offer;
}
bool AlchemistTrade::Convert(Object* source) {
  return GetOffer(source).Take("Alchemist", [] {});
}
