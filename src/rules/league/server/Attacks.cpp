#include <numeric>

#include "data/pvp_events/MatchResultSummary.h"
#include "engine/files/json.h"
#include "rules/matches/definitions/MultiplayerEvent.h"
#include "rules/matches/simulation/CombatOutcome.h"
#include "services/backend/Statistics.h"
#include "services/backend/WorldClock.h"

// While a player is away, others attack his defence. What it cost in fame, the game says by its own rules.

namespace {
constexpr float FORM = 0.3f;  // how much better or worse than usual a team may be
// Hours to the first attack on a new defence, so that the first night tells something, and between two others.
constexpr float FIRST_FROM = 2, FIRST_TO = 8, NEXT_FROM = 8, NEXT_TO = 16;
constexpr int ATTACKERS = 3;
constexpr int LEAST_DEFENCE = 75;  // percent of a school's best team: who places less meets no weaker opponents for it
constexpr int NEAREST = 9;
constexpr int MOST_WAITING = 8;  // unseen ones: weeks away must not cost a defender all his fame

struct Defender {
  std::string player, event, name;
  int64_t power = 0;        // of his best team
  std::vector<int> placed;  // powers of those who stand there
  DateTime next;            // attack; unset for a new defence
  DateTime ends;            // the event
  // An event of the board always ends; older games didn't tell when.
  bool IsOver(DateTime time) const { return (ends.IsSet() || MultiplayerEvent::IsOfBoard(event)) && ends <= time; }
};

struct Rival {
  std::string player, name;
  int64_t power = 0;
};

std::vector<Rival> RivalsNear(Database& data, int64_t power) {
  std::vector<Rival> near;
  data.Each(
      "SELECT accounts.player, accounts.name, value FROM statistics JOIN accounts ON accounts.player = "
      "statistics.player WHERE statistics.name = 'Power' AND season = 0 AND kind = 'rival' ORDER BY abs(value - ?) "
      "LIMIT ?",
      {power, int64_t(NEAREST)}, [&](const Database::Row& row) {
        near.push_back({row.Text(0), row.Text(1), row.Integer(2)});
      });
  return near;
}

using Powers = std::vector<int>;

Powers BestTeam(int64_t power) { return Powers(ATTACKERS, int(power / ATTACKERS)); }
int Sum(const Powers& powers) { return std::accumulate(powers.begin(), powers.end(), 0); }

std::vector<CombatOutcome::FighterSimulatorData> Side(WorldStep& step, const Powers& powers) {
  float form = step.chance.Range(1 - FORM, 1 + FORM);
  std::vector<CombatOutcome::FighterSimulatorData> side;
  for (int power : powers) side.push_back({float(power) * form, 1, 1, ""});
  return side;
}

float LifeLeft(const CombatOutcome::CombatSimulationResult& result) {
  float sum = 0;
  auto& winners = result.attackerWon ? result.attackerFighterResults : result.defenderFighterResults;
  for (auto& fighter : winners) sum += fighter.healthRemaining;
  return std::clamp(sum / float(winners.size()), 0.05f, 1.0f);  // whoever has won still stands
}

MatchResultSummary Fight(WorldStep& step, const Rival& rival, const Defender& defender) {
  Statistics numbers(step.data, step.time);
  Powers attackers = BestTeam(rival.power), defenders = defender.placed;
  if (defenders.empty()) defenders = BestTeam(defender.power);
  auto details = [&](const std::string& id, const std::string& name, const Powers& team) {
    MatchResultSummary::UserDetails side;
    side.playerId = side.gameDataUploadId = id;
    side.name = name;
    side.cityLevel = int(numbers.Get(id, "CityLevel"));
    side.fame = int(numbers.Get(id, "Fame"));
    // Fame is at stake for those who fight: whoever's best stay at home would lose more to an equal than he wins.
    side.totalPower = side.playerPower = Sum(team);
    side.combatPowerMean = side.totalPower / int(team.size());
    return side;
  };
  MatchResultSummary summary;
  summary.attacker = details(rival.player, rival.name, attackers);
  summary.defender = details(defender.player, defender.name, defenders);
  summary.matchDate = step.time;
  summary.eventId = defender.event;
  summary.difficulty = MatchDifficulties::NORMAL;
  auto result = CombatOutcome::SimulateMatch({Side(step, attackers), Side(step, defenders)});
  bool won = result && result->attackerWon;
  summary.winnerId = won ? rival.player : defender.player;
  (won ? summary.attacker : summary.defender).remainingLifePercentage = result ? LifeLeft(*result) : 1;
  return summary;
}

const BackendStep rivalsAttack("attacks", [](WorldStep& step) {
  std::vector<Defender> defenders;
  step.data.Each(
      "SELECT defences.player, event, accounts.name, ifnull(value, 0), nextAttack, powers, ends FROM defences JOIN "
      "accounts USING (player) LEFT JOIN statistics ON statistics.player = defences.player AND statistics.name = "
      "'Power' AND season = 0 WHERE time < ? AND (SELECT count(*) FROM attacks WHERE defender = defences.player) < ? "
      "ORDER BY defences.player, event",
      {step.time.ticks, int64_t(MOST_WAITING)}, [&](const Database::Row& row) {
        defenders.push_back({row.Text(0),
                             row.Text(1),
                             row.Text(2),
                             row.Integer(3),
                             {},
                             DateTime{row.Integer(4)},
                             DateTime{row.Integer(6)}});
        FromJson(row.Text(5), defenders.back().placed);
      });
  for (const Defender& defender : defenders) {
    if (defender.IsOver(step.time) || (defender.next.IsSet() && step.time < defender.next)) continue;
    float hours =
        defender.next.IsSet() ? step.chance.Range(NEXT_FROM, NEXT_TO) : step.chance.Range(FIRST_FROM, FIRST_TO);
    step.data.Run("UPDATE defences SET nextAttack = ? WHERE player = ? AND event = ?",
                  {(step.time + TimeSpan::Hours(hours)).ticks, defender.player, defender.event});
    if (!defender.next.IsSet()) continue;
    // A defence that was placed a while ago is attacked by its like, not by what its school has become.
    int64_t stands = defender.placed.empty() ? defender.power : Sum(defender.placed);
    auto near = RivalsNear(step.data, std::clamp(stands, defender.power * LEAST_DEFENCE / 100, defender.power));
    if (near.empty()) return;
    const Rival& rival = near[size_t(step.chance.Range(0, int(near.size())))];
    step.data.Run("INSERT INTO attacks (defender, summary) VALUES (?, ?)",
                  {defender.player, ToJson(Fight(step, rival, defender))});
  }
});
}  // namespace
