/*
 * Finds how long training lasts by taking the row of the level, or the last row for levels beyond
 * the table, and blending its two times by how far the gladiator is trained.
 */
#include "rules/gladiators/levels/TrainingLossTimes.h"

#include "engine/files/from_files.h"
#include "rules/gladiators/FighterSettings.h"

namespace {
struct LossTime {
  float minTime = 0;  // hardly trained
  float maxTime = 0;  // fully trained
  DESCRIBED(LossTime)
};
DESCRIBE(LossTime) { FIELDS(minTime, maxTime); }
std::vector<LossTime> LoadTimes() { return Assets::LoadTable<LossTime>("Balance/TrainingLoss"); }
}  // namespace

float TrainingLossTimes::GetLossTime(int metaLevel, int training) {
  static FromFiles<std::vector<LossTime>> times(LoadTimes);
  if (times->empty()) return 0;
  const LossTime& time = (*times)[size_t(std::clamp(metaLevel, 0, int(times->size()) - 1))];
  // Half of maxTraining gives 0.5, so times of 100 and 300 yield 200 seconds. The clamp keeps
  // training above the maximum from exceeding maxTime.
  float share = std::clamp(float(training) / float(FighterSettings::Get().maxTraining), 0.0f, 1.0f);
  return time.minTime + (time.maxTime - time.minTime) * share;
}
