#include "services/backend/Rivals.h"

#include "engine/files/assets.h"
#include "services/backend/BackendServer.h"
#include "services/backend/RivalGrowth.h"
#include "services/backend/StatisticRequests.h"
#include "services/backend/Statistics.h"
#include "services/backend/WorldClock.h"

// The other players. How strong one is follows from the time alone, so that nothing needs to be simulated; whoever has
// come to the top leaves, and somebody new begins in his place.

namespace {
const BackendTable rivals(
    "CREATE TABLE IF NOT EXISTS rivals (number INTEGER PRIMARY KEY, player TEXT NOT NULL, seed INTEGER NOT NULL)");
const BackendIndex byPlayer("CREATE UNIQUE INDEX IF NOT EXISTS rivalsByPlayer ON rivals (player)");

struct RivalRow {
  int rival = 0;
  double place = 0;
  double diligence = 1;
  double luck = 1;
  DESCRIBED(RivalRow)
};
// How fast they grow, and what they win in the league.
struct RivalPace {
  double weakest = 80, strongestByWeakest = 250;  // powers
  double daysForAllPowers = 700;                  // from the weakest to the strongest, with a diligence of 1
  double scoreADay = 600;                         // likewise
  double luckOfADay = 0;                          // how much of that a day may add or take away
  double beginnersScore = 1;                      // share of it at the lowest power
  int duels = 10;                                 // of one rival while the Days of Duels last
  double duelsBegin = 1, daysOfDuels = 4;         // days, from the start of their season
  double arenaFromLevel = 7;                      // of the city, counted from 1: nobody has points before it
  static const RivalPace& Get();
  DESCRIBED(RivalPace)
};
struct CountryShare {
  std::string country;
  float share = 1;
  DESCRIBED(CountryShare)
};
DESCRIBE(RivalRow) { FIELDS(rival, place, diligence, luck); }
DESCRIBE(CountryShare) { FIELDS(country, share); }
DESCRIBE(RivalPace) {
  FIELDS(weakest, strongestByWeakest, daysForAllPowers, scoreADay, luckOfADay, beginnersScore, duels, duelsBegin,
         daysOfDuels, arenaFromLevel);
}
const RivalPace& RivalPace::Get() {
  static const auto rows = Assets::LoadTable<RivalPace>("backend/RivalPace");
  static const RivalPace usual;
  return rows.empty() ? usual : rows[0];
}

std::string DrawCountry(Random& chance) {
  static const auto all = Assets::LoadTable<CountryShare>("backend/Countries");
  float sum = 0;
  for (const CountryShare& c : all) sum += c.share;
  float drawn = chance.Value() * sum;
  for (const CountryShare& c : all)
    if ((drawn -= c.share) <= 0) return c.country;
  return all.empty() ? "" : all.back().country;
}

std::string NameOf(int rival, int64_t life) {
  static const CsvTable names = CsvTable::Load("backend/RivalNames");
  constexpr int64_t AT_A_TIME = 200;  // so that no two have the same
  return names.Rows() ? names.At(size_t(rival + life * AT_A_TIME) % names.Rows(), "name") : std::to_string(rival);
}

// Who has that place now.
std::string Meet(Database& data, int rival, int64_t life, DateTime time) {
  int64_t seed = life * Rivals::BETWEEN_SEEDS + rival + 1;
  std::string player, before;
  data.Each("SELECT player, seed FROM rivals WHERE number = ?", {int64_t(rival)},
            [&](const Database::Row& row) { (row.Integer(1) == seed ? player : before) = row.Text(0); });
  if (!player.empty()) return player;
  if (!before.empty()) Statistics(data, time).Forget(before);
  Random chance{uint32_t(seed)};
  for (int i = 0; i < 16; ++i) player += "0123456789ABCDEF"[chance.Range(0, 16)];
  data.Run("INSERT OR REPLACE INTO rivals VALUES (?, ?, ?)", {int64_t(rival), player, seed});
  data.Run(
      "INSERT OR REPLACE INTO accounts (player, name, created, lastLogin, country, kind) VALUES (?, ?, ?, ?, ?, "
      "'rival')",
      {player, NameOf(rival, life), time.ticks, time.ticks, DrawCountry(chance)});
  return player;
}

const std::vector<RivalRow>& AllRivals() {
  static const auto all = Assets::LoadTable<RivalRow>("backend/Rivals");
  return all;
}

// How often he has come to the top by then, and, behind the point, how far he is on the way there.
double WayOf(const RivalRow& rival, DateTime time) {
  double days = (time - WorldClock::BEGINNING).TotalDays();
  return std::max(0.0, rival.place + rival.diligence * days / RivalPace::Get().daysForAllPowers);
}

RivalGrowth GrownBy(double way) {
  const RivalPace& pace = RivalPace::Get();
  return RivalGrowth::OfPower(pace.weakest * std::pow(pace.strongestByWeakest, way - std::floor(way)));
}

bool FightsInArena(const RivalRow& rival, DateTime time) {
  return GrownBy(WayOf(rival, time)).CityLevel + 1 >= RivalPace::Get().arenaFromLevel;
}

// Good days and bad ones, so that places change. He has a point as soon as the week begins: nobody is alone there.
int64_t ScoreOf(const RivalRow& rival, DateTime seasonStart, DateTime time) {
  if (!FightsInArena(rival, time)) return 0;
  const RivalPace& pace = RivalPace::Get();
  double days = (time - seasonStart).TotalDays(), worked = 0;
  for (int day = 0; day < days; ++day) {
    Random luck{uint32_t((seasonStart - WorldClock::BEGINNING).Days() + day) * 1000 + uint32_t(rival.rival)};
    worked += std::min(1.0, days - day) * (1 + pace.luckOfADay * (2 * double(luck.Value()) - 1));
  }
  double way = WayOf(rival, time), strength = way - std::floor(way);
  return std::max(1L, std::lround(pace.scoreADay * rival.diligence * worked *
                                  (pace.beginnersScore + (1 - pace.beginnersScore) * strength)));
}

// The more diligent he is, the sooner his fights are over; how one ends is luck, and a little strength.
int64_t DuelsOf(const RivalRow& rival, DateTime seasonStart, DateTime time) {
  if (!FightsInArena(rival, time)) return 0;
  const RivalPace& pace = RivalPace::Get();
  double days = (time - seasonStart).TotalDays() - pace.duelsBegin;
  double share = std::clamp(days / pace.daysOfDuels * rival.diligence, 0.0, 1.0);
  Random luck{uint32_t((seasonStart - WorldClock::BEGINNING).Days()) * 1000 + uint32_t(rival.rival) + 7};
  int64_t points = 0;
  for (int fight = 0; fight < int(share * pace.duels); ++fight) {
    bool wins = luck.Chance(std::clamp(0.35f + 0.2f * float(rival.luck), 0.0f, 0.9f));
    points += luck.Range(wins ? 110 : 20, wins ? 190 : 80);
  }
  return points;
}

void Grow(Database& data, const RivalRow& rival, DateTime time) {
  double way = WayOf(rival, time);
  std::string player = Meet(data, rival.rival, int64_t(way), time);
  RivalGrowth grown = GrownBy(way);
  Statistics numbers(data, time);
  numbers.Set(player, "Power", std::lround(grown.Power));
  numbers.Set(player, "Fame", std::lround(grown.Fame * rival.luck));
  numbers.Set(player, "CityLevel", int64_t(grown.CityLevel));
  numbers.Set(player, "HqLevel", int64_t(grown.HqLevel));
  numbers.Set(player, "Division", int64_t(grown.Division));
  if (int64_t points = ScoreOf(rival, Statistics::SeasonOf(LEAGUE_SCORES, time).start, time))
    numbers.Set(player, LEAGUE_SCORES, points);
  if (int64_t points = DuelsOf(rival, Statistics::SeasonOf(DUEL_SCORES, time).start, time))
    numbers.Set(player, DUEL_SCORES, points);
}

const BackendStep rivalsGrow("rivals", [](WorldStep& step) {
  if (step.isLast)
    for (const RivalRow& rival : AllRivals()) Grow(step.data, rival, step.time);
});
}  // namespace

std::vector<int64_t> Rivals::ScoresAt(DateTime seasonStart, DateTime time) {
  std::vector<int64_t> scores;
  for (const RivalRow& rival : AllRivals()) scores.push_back(ScoreOf(rival, seasonStart, time));
  return scores;
}
