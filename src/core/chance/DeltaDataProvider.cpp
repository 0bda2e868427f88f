/*
 * Looks up in a balance table by how much a chance grows with each miss. The chance is first
 * rounded to the half percent grid of the table, and the result is the key.
 */
#include "core/chance/DeltaDataProvider.h"

#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/files/from_files.h"

namespace Zuv {
namespace {
constexpr float DELTA_STEP = 0.5f;

// One row for each step from 0 to 100 percent.
struct DeltaRow {
  float percent = 0;
  float delta = 0;
  DESCRIBED(DeltaRow)
};
DESCRIBE(DeltaRow) { FIELDS(percent, delta); }

std::map<float, float> LoadDeltas() {
  std::map<float, float> deltas;
  for (const DeltaRow& row : Assets::LoadTable<DeltaRow>("Balance/DependentRandom")) deltas[row.percent] = row.delta;
  return deltas;
}
}  // namespace

float DeltaDataProvider::GetNearestValue(float val) {
  // For 0.123 this is 12.3 percent or 24.6 steps, rounded to 25 steps and so to 12.5.
  return float(RoundToEven(val * 100.0f / DELTA_STEP)) * DELTA_STEP;
}

float DeltaDataProvider::GetDeltaData(float chance) {
  static FromFiles<std::map<float, float>> deltas(LoadDeltas);
  if (chance == 0) return 0;
  // An exact search works with these float keys because multiples of 0.5 are held without
  // rounding.
  auto row = deltas->find(GetNearestValue(chance));
  if (row != deltas->end()) return row->second;
  Log::Error("There is no delta key for {0}", chance);
  return 0;
}
}  // namespace Zuv
