/*
 * Closes league seasons that are over. On the last step of the world clock it looks for earlier
 * seasons that still have scores, ranks their players together with the rivals, writes the places
 * into seasonResults for GetLeague, and deletes the scores, so that the next look doesn't find
 * that season again.
 */
#include "rules/league/server/LeagueRequests.h"
#include "services/backend/Rivals.h"
#include "services/backend/Statistics.h"
#include "services/backend/WorldClock.h"

// Seasons of the league end by the clock, whether anybody plays or not.

namespace {
void Close(Database& data, int64_t season, DateTime now) {
  Statistics::Season running = Statistics::SeasonOf(LEAGUE_SCORES, now);
  TimeSpan length = running.end - running.start;
  // Seasons count as equally long: from number 12 back to 10 is two lengths.
  DateTime start = running.start - TimeSpan{length.ticks * (running.number - season)};
  std::vector<int64_t> scores = Rivals::ScoresAt(start, start + length);
  std::vector<std::pair<std::string, int64_t>> players;
  data.Each(
      "SELECT player, value FROM statistics JOIN accounts USING (player) WHERE statistics.name = ? AND season = ? AND "
      "kind = 'player' AND value > 0",
      {LEAGUE_SCORES, season}, [&](const Database::Row& row) { players.emplace_back(row.Text(0), row.Integer(1)); });
  for (auto& [player, score] : players) scores.push_back(score);
  std::sort(scores.rbegin(), scores.rend());
  for (auto& [player, score] : players) {
    // Equal scores share a place, and the search needs the descending order: of 90, 70, 70 and 40,
    // both with 70 are second and 40 is fourth.
    int64_t place = std::lower_bound(scores.begin(), scores.end(), score, std::greater()) - scores.begin() + 1;
    data.Run("INSERT OR IGNORE INTO seasonResults VALUES (?, ?, ?, ?)", {player, season, place, score});
  }
  data.Run("DELETE FROM statistics WHERE name = ? AND season = ?", {LEAGUE_SCORES, season});
}

const BackendStep seasonsEnd("league seasons", [](WorldStep& step) {
  if (!step.isLast) return;
  std::vector<int64_t> ended;
  step.data.Each("SELECT DISTINCT season FROM statistics WHERE name = ? AND season < ?",
                 {LEAGUE_SCORES, Statistics::SeasonOf(LEAGUE_SCORES, step.time).number},
                 [&](const Database::Row& row) { ended.push_back(row.Integer(0)); });
  // Close deletes from the table that was just read, so the seasons are gathered first.
  for (int64_t season : ended) Close(step.data, season, step.time);
});
}  // namespace
