#pragma once
#include "core/trade/Offer.h"
#include "data/gladiators/FighterData.h"

class StatueSO;

// A kind of statue as the player can open or buy it now.
struct StatueOffer {
  using Gladiator = std::shared_ptr<FighterData>;
  const StatueSO* statue = nullptr;
  int owned = 0;
  int price = 0;    // of one more, in hard coins
  Refusal refusal;  // why nobody can move in
  bool CanOpen() const { return owned > 0 && !refusal; }

  static StatueOffer Of(const StatueSO& statue);
  // The commonest first. One that is only ever given away is among them while the player has it.
  static std::vector<const StatueSO*> GetStatues();

  static void Add(const StatueSO& statue);  // a present; and saves
  static Offer OfferOne(const StatueSO& statue);
  static bool Buy(const StatueSO& statue);
  static Gladiator Roll(const StatueSO& statue);  // whom it gives; the statue stays owned
  static Offer OfferAnother(const StatueSO& statue, const FighterData& instead);  // for the one given back
};
