/*
 * Checks that each round of the wheel can be shown and drawn. All faults are logged before the
 * answer is given, and one is enough to refuse the whole wheel.
 */
#include "rules/events/carnival/SpinConfigurator.h"

#include "engine/base/log.h"

DESCRIBE(SpinPrize) { FIELDS(itemOrLootTable, isDead, rarity, visualWeight, realWeight); }
DESCRIBE(SpinRound) { FIELDS(isSpecialRound, prizes); }
DESCRIBE(SpinConfigurator) {
  type.Base<DataAsset>();
  FIELDS(rounds, retryCosts, deadReductionChancesByRetry);
}

bool SpinConfigurator::IsValid() const {
  bool valid = true;
  auto check = [&](bool holds, size_t round, const char* fault) {
    if (!holds) Log::Error("[ERROR] The wheel {0} can't be played, round {1}: {2}", path, int(round) + 1, fault);
    valid &= holds;
  };
  check(!rounds.empty(), 0, "there is none");
  for (size_t i = 0; i < rounds.size(); ++i) {
    float seen = 0, drawn = 0;
    for (const SpinPrize& prize : rounds[i].prizes) {
      // Infinite or NaN weights would spoil the sums below. A realWeight of 0 is allowed for a
      // slice, as long as the round's sum is above 0.
      bool isWeighed = std::isfinite(prize.visualWeight) && std::isfinite(prize.realWeight) && prize.realWeight >= 0;
      check(isWeighed && prize.visualWeight > 0, i, "a slice without a weight");
      check(prize.isDead || Assets::Exists(prize.itemOrLootTable), i, "a slice without a prize");
      seen += prize.visualWeight;
      drawn += prize.realWeight;
    }
    // Widths need the full sum, hence the second loop. A weight of 1 in 50 gives 7.2 degrees and
    // passes; 1 in 52 gives 6.9 and fails.
    check(seen > 0 && drawn > 0, i, "nothing can be drawn");
    for (const SpinPrize& prize : rounds[i].prizes)
      check(prize.visualWeight / seen * 360 >= NARROWEST_SLICE, i, "a slice is too narrow");
  }
  return valid;
}
