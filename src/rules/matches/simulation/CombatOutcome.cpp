/*
 * Decides a fight by arithmetic on power and health, with no state kept between calls.
 * SimulateMatch scales the powers, GetPowerRelation measures how far each attacker is ahead, and
 * the sum of that names the winner. The losers all end at zero. For the winners Survivors turns
 * the margin into lost life, ShareLoss weighs it by fighter and SpreadLoss hands it out.
 */
#include "rules/matches/simulation/CombatOutcome.h"

#include <numeric>

#include "engine/base/log.h"

namespace CombatOutcome {
DESCRIBE(FighterSimulatorData) { FIELDS(power, healthRemaining, totalLife, fighterID); }
DESCRIBE(CombatSimulatorData) { FIELDS(attackers, defenders); }

namespace {
constexpr float UNHURT = 100;
using Side = std::vector<FighterSimulatorData>;
using Numbers = std::vector<float>;

float Sum(const Numbers& numbers) { return std::accumulate(numbers.begin(), numbers.end(), 0.0f); }

// How far each is ahead of all its enemies.
Numbers GetPowerRelation(const Side& side, const Side& enemies) {
  Numbers means;
  for (auto& fighter : side) {
    float ahead = 0;
    // Power 17 against 10 and 13.5 is ahead by 2 and 1, which makes a mean of 1.5 below. There
    // must be an enemy to divide by; SimulateMatch sees to that.
    for (auto& enemy : enemies) ahead += (fighter.power - enemy.power) / POWER_RELATION;
    means.push_back(ahead / float(enemies.size()));
  }
  return means;
}

// The share that each takes of his side's loss: the weaker, the more.
Numbers ShareLoss(const Numbers& means) {
  // Lifts the means so that no share is negative: -1 and 3 are raised by 2 to 1 and 5. Subtracted
  // from their sum they become 5 and 1, so the weaker one bears more.
  float least = 0, all = 0;
  for (float mean : means) {
    if (mean < 0) least += 2 * std::abs(mean);
    all += std::abs(mean);
  }
  // A mean of 0 would leave a share of 0; 0 and 2 are raised by 2, to 2 and 4.
  if (std::find(means.begin(), means.end(), 0.0f) != means.end()) least += all;
  Numbers shares;
  for (float mean : means) shares.push_back(least + mean);
  float sum = Sum(shares);
  if (sum == 0) return Numbers(means.size(), 1);  // all alike
  // A lone fighter keeps his share, as subtracting it from itself would leave no weight to carry
  // the loss.
  if (shares.size() > 1)
    for (float& share : shares) share = sum - share;
  return shares;
}

// Nobody loses more than he has; what is left over goes to the others.
Numbers SpreadLoss(const Side& side, Numbers weights, float loss) {
  Numbers losses(side.size(), 0);
  // Lives of 10 and 100 with equal weights and a loss of 40: the first pass takes 10 and 20, the
  // second puts the remaining 10 on the stronger. Each pass with an excess strikes out at least
  // one weight, so the loop ends.
  for (float sum; loss > 0 && (sum = Sum(weights)) > 0;) {
    float excess = 0;
    for (size_t i = 0; i < side.size(); ++i) {
      float share = weights[i] / sum * loss, life = side[i].totalLife * side[i].healthRemaining;
      if (life < share) {
        losses[i] += life;
        excess += share - life;
        weights[i] = 0;
      } else {
        losses[i] += share;
      }
    }
    loss = excess;
  }
  return losses;
}

std::vector<FighterSimulatorResult> AllAt(float health, const Side& side) {
  std::vector<FighterSimulatorResult> results;
  for (size_t i = 0; i < side.size(); ++i) results.push_back({"Name" + std::to_string(i), health});
  return results;
}

std::vector<FighterSimulatorResult> Survivors(const Side& side, const Numbers& means, float relation) {
  if (relation >= UNHURT) return AllAt(1, side);
  float life = 0;
  for (auto& fighter : side) life += fighter.totalLife * fighter.healthRemaining;
  // A margin of 40 costs the winners 60% of the life they have together.
  Numbers losses = SpreadLoss(side, ShareLoss(means), (1 - relation / UNHURT) * life);
  std::vector<FighterSimulatorResult> results;
  for (size_t i = 0; i < side.size(); ++i) {
    float total = side[i].totalLife;
    results.push_back({side[i].fighterID, total > 0 ? std::clamp((total - losses[i]) / total, 0.0f, 1.0f) : 0});
  }
  return results;
}
}  // namespace

std::optional<CombatSimulationResult> SimulateMatch(CombatSimulatorData sides) {
  auto& [attackers, defenders] = sides;
  for (auto& [side, name] : {std::pair(&attackers, "attackers"), {&defenders, "defenders"}})
    if (side->empty()) {
      Log::Error("Simulation data must have some {0}, something was wrong when sending simulation data.", name);
      return {};
    }
  for (Side* side : {&attackers, &defenders})
    for (auto& fighter : *side) fighter.power *= fighter.healthRemaining;
  // Outnumbering counts on the attackers' side alone: three against two fight with 1.5 times their
  // power, two against three with two thirds.
  for (auto& fighter : attackers) fighter.power *= float(attackers.size()) / float(defenders.size());

  Numbers means = GetPowerRelation(attackers, defenders);
  CombatSimulationResult result;
  float relation = result.attackerDefenderRelation = Sum(means);
  result.attackerWon = relation > 1;
  if (result.attackerWon) {
    result.attackerFighterResults = Survivors(attackers, means, relation);
    result.defenderFighterResults = AllAt(0, defenders);
  } else {
    result.attackerFighterResults = AllAt(0, attackers);
    // Reckoned again from the defenders' view, because ShareLoss needs one mean for each defender.
    result.defenderFighterResults = Survivors(defenders, GetPowerRelation(defenders, attackers), std::abs(relation));
  }
  return result;
}
}  // namespace CombatOutcome
