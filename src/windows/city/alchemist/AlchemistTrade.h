#pragma once
#include "core/trade/Offer.h"
#include "rules/city/buildings/Alchemist.h"

// What the player lays before the alchemist: whole packs of resources, each worth about one gold, and never more than
// the gold stores can take.
class AlchemistTrade {
 public:
  struct Pile {
    ResourceTypes resource = ResourceTypes::WOOD;
    int pack = 0;     // so many of it at once
    float ratio = 0;  // gold for each of it
    int most = 0;     // packs that the player holds
    int packs = 0;    // that are chosen
    int Quantity() const { return packs * pack; }
    int Gold() const { return GoldOf(packs); }
    int GoldOf(int count) const { return int(std::lrint(ratio * float(count * pack))); }
  };
  AlchemistTrade() = default;
  explicit AlchemistTrade(const Alchemist& alchemist);

  const std::vector<Pile>& Piles() const { return piles_; }
  void Choose(int pile, int packs);  // or as many as fit
  int GetGold() const;
  int GetHeldGold() const { return held_; }
  int GetStorage() const { return storage_; }
  Offer GetOffer(Object* place = nullptr) const;
  bool Convert(Object* source);

 private:
  std::vector<Pile> piles_;
  int held_ = 0, storage_ = 0;
};
