#pragma once
#include "core/trade/Offer.h"
#include "data/gladiators/FighterData.h"

class HeroFigtherSO;

// A hero as the player can get it now: for its tokens, or for hard coins in place of those that are missing.
struct HeroOffer {
  using Gladiator = std::shared_ptr<FighterData>;
  enum class State { Owned, Affordable, Short, ComingSoon };
  State state = State::Short;
  Gladiator owned;
  int held = 0, price = 0;  // tokens
  std::string icon;         // of a token

  static HeroOffer Of(const HeroFigtherSO& hero);
  static std::vector<const HeroFigtherSO*> GetHeroes();  // that are offered
  static Offer OfferUnlock(const HeroFigtherSO& hero);
  static bool Unlock(const HeroFigtherSO& hero);  // false when nothing has happened
};
