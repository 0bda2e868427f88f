/*
 * Reads the balance table of unlocks and answers what a level grants, or at which level something
 * is granted. On first use the rows are sorted into one table for everybody and one for each
 * initial rank, with separate sets for heroes, and all queries share the result. GetUnlocks joins
 * the common table with that of the rank, while GetUnlockLevel searches them the other way round,
 * from unlock to level.
 */
#include "rules/gladiators/levels/FighterUnlockTables.h"

#include "data/gladiators/FighterData.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/files/from_files.h"

namespace type_detail {
template <>
struct TextForm<FighterUnlockTables::UnlockEntry> {
  // An entry is exactly two words, the unlock type and a whole number; anything else makes the
  // reading fail.
  static bool From(FighterUnlockTables::UnlockEntry& entry, std::string_view text) {
    std::vector<std::string_view> words = SplitWords(text);
    return words.size() == 2 && ValueFromText(entry.unlockType, words[0]) && ReadNumber(words[1], entry.value);
  }
};
}  // namespace type_detail
DESCRIBE(FighterUnlockTables::UnlockEntry) { FIELDS(unlockType, value); }

namespace {
using UnlocksTable = FighterUnlockTables::UnlocksTable;

struct Tables {
  UnlocksTable commonUnlocksTable, heroUnlocksTable;
  std::array<UnlocksTable, FighterData::MAX_RANKS_PLAYER> unlocksTables, heroUnlocksTables;  // by initial rank
};

Tables LoadTables() {
  Tables tables;
  CsvTable rows = CsvTable::Load("Balance/FighterLevelUnlocks");
  auto read = [&](const std::string& column, UnlocksTable& table) {
    for (size_t row = 0; row < rows.Rows(); ++row) {
      FighterUnlockTables::UnlockInfo info;
      // An empty cell means that this column grants nothing at that level, and is no error.
      if (rows.At(row, column).empty()) continue;
      // A cell that cannot be read is logged and left out while the other rows still load. The
      // logged number counts from 1 and allows for the heading, so row 0 is reported as 2.
      if (ReadNumber(rows.At(row, "metaLevel"), info.metaLevel) &&
          ValueFromText(info.unlockEntries, rows.At(row, column)))
        table.push_back(std::move(info));
      else
        Log::Error("[ERROR] Balance/FighterLevelUnlocks, row {0}, {1}: no list of unlocks", row + 2, column);
    }
  };
  read("commonUnlocksTable", tables.commonUnlocksTable);
  read("heroUnlocksTable", tables.heroUnlocksTable);
  for (size_t rank = 0; rank < tables.unlocksTables.size(); ++rank) {
    read("unlocksTables " + std::to_string(rank), tables.unlocksTables[rank]);
    read("heroUnlocksTables " + std::to_string(rank), tables.heroUnlocksTables[rank]);
  }
  return tables;
}

const Tables& AllTables() {
  static FromFiles<Tables> tables(LoadTables);
  return *tables;
}

// Only the first row for a level is used, so everything a column grants at one level has to stand
// in one cell. A null table, as for a rank out of range, adds nothing.
void AddUnlocks(std::vector<FighterUnlockTables::UnlockEntry>& found, const UnlocksTable* table, int metaLevel) {
  if (!table) return;
  for (auto& info : *table)
    if (info.metaLevel == metaLevel)
      return void(found.insert(found.end(), info.unlockEntries.begin(), info.unlockEntries.end()));
}

// The search does not stop at the first match: if several rows hold the same type and value, the
// last one decides.
int FindLevel(const UnlocksTable* table, UnlockTypes type, int value) {
  int level = -1;
  if (table)
    for (auto& info : *table)
      for (auto& entry : info.unlockEntries)
        if (entry.unlockType == type && entry.value == value) level = info.metaLevel;
  return level;
}
}  // namespace

std::vector<FighterUnlockTables::UnlockEntry> FighterUnlockTables::GetUnlocks(int initialRank, int metaLevel,
                                                                              bool isHero) {
  std::vector<UnlockEntry> found;
  AddUnlocks(found, isHero ? &AllTables().heroUnlocksTable : &AllTables().commonUnlocksTable, metaLevel);
  AddUnlocks(found, GetUnlocksTable(initialRank, isHero), metaLevel);
  return found;
}

// The pointer leads into the shared tables and is not the caller's to free. A rank out of range is
// logged and gives null, which both AddUnlocks and FindLevel accept.
const UnlocksTable* FighterUnlockTables::GetUnlocksTable(int initialRank, bool isHero) {
  auto& tables = isHero ? AllTables().heroUnlocksTables : AllTables().unlocksTables;
  if (initialRank >= 0 && initialRank < int(tables.size())) return &tables[size_t(initialRank)];
  Log::Error("[ERROR] _initialRank out of range, MAX: {0} Current: {1}", tables.size() - 1, initialRank);
  return nullptr;
}

// Searches only the tables of gladiators who are not heroes. The common table goes first, and the
// one of the rank is asked only when that has no match.
int FighterUnlockTables::GetUnlockLevel(int initialRank, UnlockTypes type, int value) {
  int level = FindLevel(&AllTables().commonUnlocksTable, type, value);
  if (level == -1) level = FindLevel(GetUnlocksTable(initialRank, false), type, value);
  if (level == -1)
    Log::Error("[ERROR] No unlock fround for type: {0} and value: {1}, check data entries", EnumName(type), value);
  return level;
}
