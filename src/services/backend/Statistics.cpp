/*
 * Keeps one number for each player, name and season in a single table. Get and Set ask SeasonOf
 * which season holds now_, so nothing is reset when a season ends: later calls look under a new
 * number, and the old rows stay until Forget.
 */
#include "services/backend/Statistics.h"

#include "engine/files/csv.h"
#include "services/backend/BackendServer.h"

namespace {
const BackendTable statistics(
    "CREATE TABLE IF NOT EXISTS statistics (name TEXT NOT NULL, season INTEGER NOT NULL, player TEXT NOT NULL, "
    "value INTEGER NOT NULL, PRIMARY KEY (name, season, player)) WITHOUT ROWID");
// Within a name and season the rows lie by falling value, equal ones by player, so a ranking can
// be read off without sorting.
const BackendIndex ranking("CREATE INDEX IF NOT EXISTS ranking ON statistics (name, season, value DESC, player)");

std::map<std::string, int> LoadSeasons() {
  std::map<std::string, int> days;
  CsvTable table = CsvTable::Load("backend/Seasons");
  // A length that is no number reads as 0 and becomes one day; SeasonOf divides by it.
  for (size_t row = 0; row < table.Rows(); ++row)
    days[table.At(row, "statistic")] = std::max(1, std::atoi(table.At(row, "days").c_str()));
  return days;
}
}  // namespace

Statistics::Season Statistics::SeasonOf(const std::string& name, DateTime time) {
  static const std::map<std::string, int> days = LoadSeasons();
  static const DateTime first(2026, 1, 5);  // a Monday
  auto known = days.find(name);
  if (known == days.end()) return {};
  int64_t length = TimeSpan::Days(known->second).ticks;
  // With 7 days, 20 January 2026 is 15 days after the first Monday: 15 / 7 = 2, so it is season 3,
  // from the 19th up to the 26th. Times before the first Monday count as season 1.
  int64_t number = std::max<int64_t>(0, (time - first).ticks / length);
  DateTime start = first + TimeSpan{number * length};
  return {number + 1, start, start + TimeSpan{length}};
}

int64_t Statistics::Get(const std::string& player, const std::string& name) const {
  int64_t value = 0;
  data_.Each("SELECT value FROM statistics WHERE name = ? AND season = ? AND player = ?",
             {name, SeasonOf(name, now_).number, player}, [&](const Database::Row& row) { value = row.Integer(0); });
  return value;
}

void Statistics::Set(const std::string& player, const std::string& name, int64_t value) {
  data_.Run("INSERT OR REPLACE INTO statistics VALUES (?, ?, ?, ?)",
            {name, SeasonOf(name, now_).number, player, value});
}

// Get answers 0 where the running season has no row, so the first Add of a season starts from
// nothing.
void Statistics::Add(const std::string& player, const std::string& name, int64_t value) {
  Set(player, name, Get(player, name) + value);
}

void Statistics::Forget(const std::string& player) { data_.Run("DELETE FROM statistics WHERE player = ?", {player}); }
