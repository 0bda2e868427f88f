#pragma once
#include "rules/fight/AbstractFighter.h"

// What actions that strike, push or travel share.

// One sure blow of a skill that pushes up to that many cells, as far as the target can be pushed at all; whoever lies
// on the ground only if it affects him there. Nothing has happened yet.
AttackResultPtr MakeSkillHit(AbstractFighter& executer, AbstractFighter& target, int pushedCells = 0,
                             bool affectsGrounded = false);
// It lands, with that share of its damage.
void LandSkillHit(const AttackResult& hit, float damageFactor, AbstractFighter::HIT_ANIMATIONS clip);
// One sure blow of something thrown, or out of the sky: nobody is pushed and no table changes it.
void StrikeFromAfar(AbstractFighter& executer, AbstractFighter& target, float share);
// The other side's fighters at most so many cells away.
std::vector<AbstractFighter*> EnemiesWithin(const AbstractFighter& executer, int cells, bool includeBanners = false);
// Sends the target away; the call comes when it has come to rest or died. False when it stays where it is.
bool PushAway(const Mortal& listener, const AttackResultPtr& hit, std::function<void()> pushEnded);
// Whoever is stopped on another's cell or over a wall comes to rest beside it, towards where he came from.
void RestAfterSkill(AbstractFighter& who, HexCoord from);
// A target that acts next loses its step.
bool BreakNextStep(AbstractFighter& target);

// Counts a tick of the replay clock for every cell that a flying fighter enters. The point that is looked at lies
// beside the way, so that a way along an edge does not flicker between two cells.
class CellTicks {
 public:
  void Start(const AbstractFighter& who, vec3 destination);
  void Count(const AbstractFighter& who);

 private:
  HexCoord previousPoint_;
  vec3 offset_{0};
};
