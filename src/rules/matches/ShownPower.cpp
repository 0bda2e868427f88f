#include "rules/matches/ShownPower.h"

#include "engine/base/figures.h"
#include "engine/base/numbers.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/BaseMatch.h"

namespace {
// The enemies of a mission share what the match has announced.
float Exact(const AbstractFighter& fighter) {
  const MatchSnapshot* match = fighter.MyArena ? fighter.MyArena->MatchSnapshot.get() : nullptr;
  bool isAnnounced = match && !fighter.IsPlayer() && match->type != MatchTypes::MULTIPLAYER;
  return isAnnounced ? fighter.GetEnemyMissionPower() : float(fighter.InitialPower);
}
}  // namespace

// Rounded so that all of a side together are as strong as is said of them.
int ShownPower::Of(const AbstractFighter& fighter) {
  float before = 0;
  if (fighter.MyArena)
    for (const AbstractFighter* f : fighter.MyArena->GetFighters(fighter.IsPlayer(), nullptr, true, false)) {
      if (f == &fighter) break;
      before += Exact(*f);
    }
  return RoundToEven(before + Exact(fighter)) - RoundToEven(before);
}

int ShownPower::OfTeam(const CombatManager& combat, bool isPlayer) {
  float sum = 0;
  for (const AbstractFighter* f : combat.GetFighters(isPlayer, nullptr, true, false)) sum += Exact(*f);
  return RoundToEven(sum);
}

// Of two teams that win as often, the one with half its health has 1.4 times the power.
float ShownPower::ShareAt(float health) { return std::sqrt(health); }

int ShownPower::OfTeamAsItIs(const CombatManager& combat, bool isPlayer) {
  float sum = 0;
  for (const AbstractFighter* f : combat.GetFighters(isPlayer, nullptr, true, false))
    sum += Exact(*f) * ShareAt(f->MyLifeModule->GetPercentage());
  return RoundToEven(sum);
}

// An ordinary player wins one of three against his like, and two with a fifth more. Each of several rounds is weaker; a
// small headquarters gets the first one alone.
int ShownPower::Advised(const BaseMatch& match, int totalPower) {
  constexpr float MORE = 1.2f;
  auto* rounds = match.mode == MatchMode::ROUNDS ? match.GetCombatModeSO<RoundsCombatMode>() : nullptr;
  if (rounds && rounds->GetRoundsCount() > 1) return totalPower;
  return RoundToEven(MORE * float(rounds ? rounds->GetRoundFinalPower(0, totalPower) : totalPower));
}
