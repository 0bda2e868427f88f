#pragma once
#include "core/trade/Offer.h"
#include "rules/rewards/TintReward.h"

// Three tints for hard coins, one of each price, a use at a time; others take their place after a day. They are kept in
// the saved game as places in the catalogue.
class TintOffer {
 public:
  using Tints = std::vector<const TintReward*>;
  static Tints LoadOrGenerateOffer();
  static Tints GenerateRandomOffer();  // none of those that were offered before, where there are others
  static DateTime GetEnd();
  static Offer OfferUse(const TintReward& tint);
  static bool Buy(const TintReward& tint);
};
