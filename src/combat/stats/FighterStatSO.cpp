/*
 * Works out a stat's number from a table of levels. Progress picks a point between a level's two
 * bounds, and metalevelTweak blends it towards the same point of the next level.
 * SerializableFighterStat wraps this and falls back to its own default.
 */
#include "combat/stats/FighterStatSO.h"

#include "engine/base/log.h"

DESCRIBE(FighterStatSO::Level) { FIELDS(minValue, maxValue); }
DESCRIBE(FighterStatSO::SerializableFighterStat) { FIELDS(stat, defaultValue, forceDebug, modiferByClass); }
DESCRIBE(FighterStatSO) {
  type.Base<DataAsset>();
  FIELDS(statType, powerWeight, levels, sprite);
}

float FighterStatSO::Level::GetValue(float progress) const {
  if (progress < 0 || progress > 1) {
    Log::Error("{0} must be a value between [0,1]", progress);
    progress = std::clamp(progress, 0.0f, 1.0f);
  }
  return minValue + (maxValue - minValue) * progress;
}

float FighterStatSO::GetValue(int level, float progress, float metalevelTweak) const {
  // Marks a stat without a table; SerializableFighterStat::GetValue turns it into defaultValue.
  if (levels.empty()) return -1;
  int last = int(levels.size()) - 1;
  if (level < 0 || level > last) {
    Log::Error("Level: {0} out of range [0,{1}] in {2}", level, last, name);
    level = std::clamp(level, 0, last);
  }
  // Levels of 10 to 20 and 20 to 40 at progress 0.5 give 15 and 30, and a tweak of 0.2 makes that
  // 18. On the last level both are the same, so the tweak does nothing.
  float here = levels[level].GetValue(progress);
  float next = levels[std::min(level + 1, last)].GetValue(progress);
  return here + (next - here) * std::clamp(metalevelTweak, 0.0f, 1.0f);
}

// Rounds up, so 15.1 becomes 16.
int FighterStatSO::GetIntValue(int level, float progress) const { return int(std::ceil(GetValue(level, progress, 0))); }

FighterStatSO* FighterStatSO::LoadStat(const std::string& name) {
  auto* stat = Assets::Load<FighterStatSO>("Fighter Stats/" + name);
  if (!stat) Log::Error("[ERROR] Error loading from resources the stat SO: {0}", name);
  return stat;
}

float FighterStatSO::SerializableFighterStat::GetValue(int level, float progress, float tweak) const {
  float value = stat ? stat->GetValue(level, progress, tweak) : -1;
  return value == -1 || forceDebug ? defaultValue : value;
}
