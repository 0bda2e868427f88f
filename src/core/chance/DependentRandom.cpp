/*
 * Decides chances that rise with each miss. Both keyed calls take their miss counts from
 * FailCounter, draw a number through RandFloat and compare it with the step from DeltaDataProvider
 * times the misses plus one; UpdateFailData then records the outcome. The overload that is given
 * its counts and its number does no drawing or storing itself.
 */
#include "core/chance/DependentRandom.h"

#include <numeric>

#include "core/chance/DeltaDataProvider.h"
#include "core/chance/FailCounter.h"
#include "engine/base/random.h"

namespace Zuv {
namespace {
float DrawPlainly(const std::string&, std::string_view) { return Random::General().Value(); }

void NormalizeChances(std::vector<float>& chances) {
  float sum = std::accumulate(chances.begin(), chances.end(), 0.0f);
  for (float& chance : chances) chance = sum > 0 ? chance / sum : 0;
}
}  // namespace

constinit DependentRandom::Draw DependentRandom::RandFloat = &DrawPlainly;

bool DependentRandom::IsProcked(const std::string& key, float sourceChance, bool needSerialize) {
  std::vector<int>& fails = FailCounter::Instance()->GetFailData(key, 1);
  // With a step of 0.25 the tries have 0.25, 0.5, 0.75 and then 1, which no draw exceeds.
  float chance = DeltaDataProvider::GetDeltaData(sourceChance) * float(fails[0] + 1);
  bool procked = RandFloat(seedID, "[DependentRandom] GetProcId") <= chance;
  FailCounter::UpdateFailData(fails, procked ? 0 : -1);
  if (needSerialize) FailCounter::Instance()->Serialize();
  return procked;
}

int DependentRandom::WhatProcked(const std::string& key, const std::vector<float>& sourceChances, bool needSerialize) {
  if (sourceChances.empty()) return -1;
  std::vector<int>& fails = FailCounter::Instance()->GetFailData(key, int(sourceChances.size()));
  int picked = WhatProcked(fails, sourceChances, RandFloat(seedID, "[DependentRandom] GetProcId"));
  if (needSerialize) FailCounter::Instance()->Serialize();
  return picked;
}

// Needs at least as many counts in fails as there are chances, and changes them.
int DependentRandom::WhatProcked(std::vector<int>& fails, const std::vector<float>& sourceChances, float drawn) {
  std::vector<float> chances = sourceChances;
  // The table is keyed by chances of 0 to 1, so weights are scaled before the lookup, and again
  // after the growth so that they add up to 1.
  NormalizeChances(chances);
  for (size_t i = 0; i < chances.size(); ++i)
    chances[i] = DeltaDataProvider::GetDeltaData(chances[i]) * float(fails[i] + 1);
  NormalizeChances(chances);
  int picked = int(chances.size()) - 1;  // where rounding leaves the sum below what was drawn
  float sum = 0;
  for (int i = 0; i < int(chances.size()); ++i) {
    sum += chances[i];
    // With chances of 0.2, 0.5 and 0.3 and a draw of 0.6, the sums are 0.2 and 0.7, so the second
    // outcome is picked.
    if (sum < drawn) continue;
    picked = i;
    break;
  }
  FailCounter::UpdateFailData(fails, picked);
  return picked;
}
}  // namespace Zuv
