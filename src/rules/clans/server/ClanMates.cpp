/*
 * Invents clan mates and computes what they are at a given moment. MakeFor draws one who suits a
 * clan, Keep stores his starting values, and whoever looks up his id gets a profile worked out
 * from them. His growth is never written back: it follows from starting power, diligence and the
 * time since he came, so the same moment gives the same result.
 */
#include "rules/clans/server/ClanMates.h"

#include "engine/files/csv.h"
#include "services/backend/BackendServer.h"
#include "services/backend/RivalGrowth.h"

namespace {
constexpr double DAYS_FOR_ALL_POWERS = 700, ALL_POWERS = 250, STRONGEST = 20000;  // as the rivals
constexpr float LEAST_DILIGENCE = 0.3f, MOST_DILIGENCE = 1.2f;

const BackendTable mates(
    "CREATE TABLE IF NOT EXISTS clanMates (player TEXT PRIMARY KEY, name TEXT NOT NULL, country TEXT NOT NULL, "
    "seed INTEGER NOT NULL, power REAL NOT NULL, diligence REAL NOT NULL, since INTEGER NOT NULL) WITHOUT ROWID");

std::string DrawName(Random& chance) {
  static const CsvTable names = CsvTable::Load("backend/ClanMateNames");
  // Range leaves out its upper bound for whole numbers, so the row count itself is no valid index.
  // An empty table gives a fixed name.
  return names.Rows() ? names.At(size_t(chance.Range(0, int(names.Rows()))), "name") : "Nemo";
}
// Applicants count too, since they may soon be members. Names are compared with those of stored
// mates, not with those of real players.
bool HasNamesake(Database& data, const std::string& clan, const std::string& name) {
  bool has = false;
  data.Each(
      "SELECT 1 FROM clanMates WHERE name = ?2 AND player IN (SELECT player FROM clanMembers WHERE clan = ?1 UNION ALL "
      "SELECT player FROM clanApplications WHERE clan = ?1)",
      {clan, name}, [&](const Database::Row&) { has = true; });
  return has;
}
std::string DrawCountry(Random& chance) {
  static const CsvTable countries = CsvTable::Load("backend/Countries");
  return countries.Rows() ? countries.At(size_t(chance.Range(0, int(countries.Rows()))), "country") : "";
}

const BackendPeople found([](BackendCall& call, const std::string& id) {
  std::optional<PlayerProfile> profile;
  call.data.Each("SELECT name, country, seed, power, diligence, since FROM clanMates WHERE player = ?", {id},
                 [&](const Database::Row& row) {
                   ClanMate mate{id, row.Text(0), row.Text(1), row.Integer(2)};
                   mate.power = row.Number(3), mate.diligence = row.Number(4), mate.since = DateTime(row.Integer(5));
                   profile = mate.ProfileAt(call.server.Now());
                 });
  return profile;
});
}  // namespace

ClanMate ClanMate::Make(Random& chance, double power, DateTime now) {
  ClanMate mate;
  for (int i = 0; i < 16; ++i) mate.player += "0123456789ABCDEF"[chance.Range(0, 16)];
  mate.name = DrawName(chance);
  mate.country = DrawCountry(chance);
  mate.seed = chance.Range(1'000'000, 2'000'000'000);
  // The factor lies between about 0.61 and 1.42: around 1000, newcomers have from 607 to 1419.
  mate.power = power * std::exp(double(chance.Range(-0.5f, 0.35f)));
  mate.diligence = double(chance.Range(LEAST_DILIGENCE, MOST_DILIGENCE));
  mate.since = now;
  return mate;
}

std::optional<ClanMate> ClanMate::MakeFor(Database& data, const std::string& clan, Random& chance, double strength,
                                          int fame, DateTime now) {
  constexpr double STEP = 1.1, MOST = 3;
  constexpr int TRIES = 20;
  ClanMate mate = Make(chance, strength, now);
  // The tries are limited, so that a clan which has used up the names cannot hold the loop
  // forever. Afterwards power rises by a tenth at a time until the fame suffices or three times
  // the strength is reached: from 100 at strength 100 it stops at about 314.
  for (int i = 0; i < TRIES && HasNamesake(data, clan, mate.name); ++i) mate.name = DrawName(chance);
  while (RivalGrowth::OfPower(mate.power).Fame < fame && mate.power < MOST * strength) mate.power *= STEP;
  if (RivalGrowth::OfPower(mate.power).Fame < fame) return {};
  return mate;
}

void ClanMate::Keep(Database& data) const {
  data.Run("INSERT OR REPLACE INTO clanMates VALUES (?, ?, ?, ?, ?, ?, ?)",
           {player, name, country, seed, power, diligence, since.ticks});
}

void ClanMate::Forget(Database& data, const std::string& player) {
  data.Run("DELETE FROM clanMates WHERE player = ?", {player});
}

// The more diligent, the further he comes: else all would be the same in the end. Nobody loses what he had before.
double ClanMate::PowerAt(DateTime now) const {
  static const DateTime OWN_TOPS(2027, 1, 1);
  // Time before he came counts as none, so he never has less than his starting power, up to
  // STRONGEST.
  auto grown = [this](DateTime until) {
    double days = std::max(0.0, (until - since).TotalDays());
    return std::min(STRONGEST, power * std::pow(ALL_POWERS, diligence * days / DAYS_FOR_ALL_POWERS));
  };
  // His own ceiling is a share of STRONGEST, 10000 at diligence 0.6. Whoever had grown past it by
  // OWN_TOPS keeps that, and whoever came later with more keeps his starting power.
  return std::min(grown(now), std::max(STRONGEST * diligence / double(MOST_DILIGENCE), grown(OWN_TOPS)));
}

PlayerProfile ClanMate::ProfileAt(DateTime now) const {
  RivalGrowth grown = RivalGrowth::OfPower(PowerAt(now));
  PlayerProfile profile{player, name, country, true, seed};
  profile.power = int(grown.Power);
  profile.fame = int(grown.Fame);
  profile.cityLevel = int(grown.CityLevel);
  profile.hqLevel = int(grown.HqLevel);
  profile.division = int(grown.Division);
  return profile;
}

// Habit and phase come from the seed alone, so repeated calls agree on when he was last there. The
// result climbs from zero to his gap and then starts again.
TimeSpan ClanMate::AwayFor(int64_t seed, DateTime now) {
  constexpr float OFTEN = 0.8f;  // of them come every day
  Random chance{uint32_t(seed)};
  float habit = chance.Value();
  // Habit 0.5 gives a gap of 11 hours, 0.9 one of 144 hours; the longest is about eleven days.
  float hours = habit < OFTEN ? 1 + 20 * habit : 24 + (habit - OFTEN) / (1 - OFTEN) * 24 * 10;
  int64_t gap = TimeSpan::Hours(hours).ticks;
  // The second draw shifts the cycle, so that people with similar gaps don't all turn up together.
  return {(now.ticks + int64_t(chance.Value() * float(gap))) % gap};
}
