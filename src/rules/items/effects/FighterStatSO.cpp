/*
 * Works out what a fighter's stat is worth from a level, a training progress and a tweak towards
 * the next level. Loading turns a CSV table into one Level per row, and GetValue blends first
 * within a row and then between two rows. -1 stands for "no levels", which SerializableFighterStat
 * turns into its own default.
 */
#include "rules/items/effects/FighterStatSO.h"

#include "engine/base/log.h"
#include "engine/base/plain_text.h"

DESCRIBE(FighterStatSO::Level) { FIELDS(minValue, maxValue); }
DESCRIBE(FighterStatSO::SerializableFighterStat) { FIELDS(stat, defaultValue, forceDebug, modiferByClass); }
DESCRIBE(FighterStatSO) {
  type.Base<DataAsset>();
  FIELDS(statType, powerWeight, table, levels, sprite);
}

bool type_detail::TextForm<FighterStatSO::SerializableFighterStat>::From(FighterStatSO::SerializableFighterStat& stat,
                                                                         std::string_view text) {
  std::vector<std::string_view> words = SplitWords(text);
  if (words.size() < 2 || words.size() > 3) return false;
  // "AttackStat 100 x1.15" gives the path "Fighter Stats/AttackStat", the default 100 and the
  // factor 1.15. The fields are filled as the words are read, so a refused text can leave some of
  // them changed.
  stat.stat = "Fighter Stats/" + std::string(words[0]);
  return ReadNumber(words[1], stat.defaultValue) &&
         (words.size() == 2 || (words[2][0] == 'x' && ReadNumber(words[2].substr(1), stat.modiferByClass)));
}

void FighterStatSO::OnLoaded() {
  // Without a table the levels that are already there stay.
  if (table.empty()) return;
  levels.clear();
  CsvTable rows = CsvTable::Load(table);
  for (size_t row = 0; row < rows.Rows(); ++row) {
    Level& level = levels.emplace_back();
    bool read = ReadNumber(rows.At(row, name + " minValue"), level.minValue);
    level.maxValue = level.minValue;  // where training changes nothing there is no such column
    const std::string& trained = rows.At(row, name + " maxValue");
    if (!read || (!trained.empty() && !ReadNumber(trained, level.maxValue)))
      Log::Error("[ERROR] {0}: row {1} of {2} is no number", name, row + 2, table);
  }
}

float FighterStatSO::Level::GetValue(float progress) const {
  if (progress < 0 || progress > 1) {
    Log::Error("{0} must be a value between [0,1]", progress);
    progress = std::clamp(progress, 0.0f, 1.0f);
  }
  // From 10 to 20, a progress of 0.25 gives 12.5.
  return minValue + (maxValue - minValue) * progress;
}

float FighterStatSO::GetValue(int level, float progress, float metalevelTweak) const {
  if (levels.empty()) return -1;
  int last = int(levels.size()) - 1;
  if (level < 0 || level > last) {
    Log::Error("Level: {0} out of range [0,{1}] in {2}", level, last, name);
    level = std::clamp(level, 0, last);
  }
  float here = levels[level].GetValue(progress);
  // The last level is its own neighbour, so the tweak changes nothing there. Elsewhere, 12 here
  // and 16 next with a tweak of 0.5 give 14.
  float next = levels[std::min(level + 1, last)].GetValue(progress);
  return here + (next - here) * std::clamp(metalevelTweak, 0.0f, 1.0f);
}

// Rounds up, 12.1 to 13, and leaves out the tweak.
int FighterStatSO::GetIntValue(int level, float progress) const { return int(std::ceil(GetValue(level, progress, 0))); }

FighterStatSO* FighterStatSO::LoadStat(const std::string& name) {
  auto* stat = Assets::Load<FighterStatSO>("Fighter Stats/" + name);
  if (!stat) Log::Error("[ERROR] Error loading from resources the stat SO: {0}", name);
  return stat;
}

float FighterStatSO::SerializableFighterStat::GetValue(int level, float progress, float tweak) const {
  float value = stat ? stat->GetValue(level, progress, tweak) : -1;
  // The default also wins under forceDebug. modiferByClass is not applied here.
  return value == -1 || forceDebug ? defaultValue : value;
}
