#pragma once
#include "core/trade/Offer.h"
#include "rules/rewards/TintReward.h"

// What other looks cost: uses of tints and, for another hair or beard, hard coins. A wildcard stands in for either.
struct LooksCost {
  struct Tint {
    const TintReward* tint = nullptr;
    int uses = 0;
    int missing = 0;  // that neither the player's bottles nor his wildcards have
  };
  std::vector<Tint> tints;
  int hardCoins = 0, wildcards = 0;

  bool IsNothing() const { return tints.empty() && !hardCoins && !wildcards; }
  bool LacksTints() const;
  static int Owned(const TintReward& tint);  // uses

  // In the order in which they were chosen: wildcards go to the first.
  void AddTint(const TintReward& tint);
  void AddStyle(int price);
  Offer ToOffer() const;  // of the resources; the tints are taken with the looks

 private:
  int FreeWildcards() const;
};
