#pragma once
#include "data/enums/Rarity.h"
#include "engine/base/curve.h"
#include "engine/files/assets.h"

// One slice of a wheel.
struct SpinPrize {
  std::string itemOrLootTable;  // rolled once, when the wheel is built
  bool isDead = false;          // ends the game
  Rarity rarity = Rarity::NONE;
  float visualWeight = 0;  // its share of the turn that is seen
  float realWeight = 0;    // and of the draws
  DESCRIBED(SpinPrize)
};

struct SpinRound {
  bool isSpecialRound = false;
  std::vector<SpinPrize> prizes;
  DESCRIBED(SpinRound)
};

// The wheels of a carnival's game, in the order in which they are played.
class SpinConfigurator : public DataAsset {
 public:
  static constexpr float NARROWEST_SLICE = 7;  // degrees
  std::vector<SpinRound> rounds;
  std::vector<int> retryCosts;  // hard coins for the first, second and further retries of a game; the last one repeats
  Curve deadReductionChancesByRetry;  // of a dead slice's weight, by the retries bought in the round
  DESCRIBED_CLASS(SpinConfigurator)

  // Wheels that can't be played are left out of the carnival; each fault is logged.
  bool IsValid() const;
};
