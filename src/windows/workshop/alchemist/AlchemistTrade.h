#pragma once
#include "rules/city/buildings/Alchemist.h"

// What the player lays before the alchemist: whole packs of resources, each worth about one gold, and never more than
// the gold stores can take.
class AlchemistTrade {
 public:
  struct Offer {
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

  const std::vector<Offer>& Offers() const { return offers_; }
  void Choose(int offer, int packs);  // or as many as fit
  int GetGold() const;
  int GetHeldGold() const { return held_; }
  int GetStorage() const { return storage_; }
  // Pays the resources and gives the gold; both or neither.
  bool Convert(Object* source);

 private:
  std::vector<Offer> offers_;
  int held_ = 0, storage_ = 0;
};
