/*
 * Offers the steps that skills share when they hit, shove or move fighters. MakeSkillHit only
 * prepares a result; LandSkillHit turns it into damage and PushAway into a push, so the caller
 * decides when and whether each happens. RestAfterSkill settles a fighter after a move. CellTicks
 * remembers a cell between calls, so Start has to come before Count.
 */
#include "rules/fight/skills/SkillStrike.h"

#include "rules/fight/Arena.h"
#include "rules/fight/AttackRules.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/TurnsManager.h"

AttackResultPtr MakeSkillHit(AbstractFighter& executer, AbstractFighter& target, int pushedCells,
                             bool affectsGrounded) {
  auto hit = AttackRules::GenerateAttackResult(executer, target, 1, AttackTypes::SKILL);
  hit->pushedCells = pushedCells;
  hit->affectsGrounded = affectsGrounded;
  // The rule that all classes share; their own tables are for plain blows.
  executer.AbstractFighter::CheckAttackResultTable(*hit);
  return hit;
}

void LandSkillHit(const AttackResult& hit, float damageFactor, AbstractFighter::HIT_ANIMATIONS clip) {
  hit.target->ApplyDamage(
      {.attacker = hit.attacker, .type = hit.attackType, .damage = hit.damage * damageFactor, .hitAnimation = clip});
}

void StrikeFromAfar(AbstractFighter& executer, AbstractFighter& target, float share) {
  target.ApplyDamage({.attacker = &executer,
                      .type = AttackTypes::SKILL,
                      .damage = target.CalculateDamage(executer, AttackTypes::SKILL, false, share),
                      .playHitAnimation = target.CanBeInterrupted()});
}

std::vector<AbstractFighter*> EnemiesWithin(const AbstractFighter& executer, int cells, bool includeBanners) {
  auto enemies = executer.MyArena->GetFighters(!executer.IsPlayer(), nullptr, false, includeBanners);
  // A fighter exactly that many cells away stays in the list: with cells at 2, distance 2 is kept
  // and 3 goes.
  std::erase_if(enemies, [&](auto* f) { return HexCoord::Distance(f->GetPoint(), executer.GetPoint()) > cells; });
  return enemies;
}

bool PushAway(const Mortal& listener, const AttackResultPtr& hit, std::function<void()> pushEnded) {
  AbstractFighter& target = *hit->target;
  if (hit->pushedCells < 1 || target.IsDead() || target.IsHeld()) return false;
  // Listens before the state changes, so that a push that ends at once is still noticed.
  target.Fsm->OnceOutOf({&target.pushedState}, listener, std::move(pushEnded));
  target.ChangeStateToPush(hit);
  return true;
}

void RestAfterSkill(AbstractFighter& who, HexCoord from) {
  HexCoord here = who.GetPoint();
  // Whoever has not left his cell keeps it; the grid is asked only after a move.
  HexCoord rest = here == from ? here : who.MyGrid->GetRestingPoint(who, here, from);
  vec3 place = QevGrid::GetPosition(rest);
  if (rest != here) who.object->SetPosition(place);  // at once: somebody may choose his way in this moment
  who.ToggleSnapToDesiredPosition(true, place);
}

bool BreakNextStep(AbstractFighter& target) {
  if (!target.MyArena->TurnsManager->IAmTheNext(&target)) return false;
  target.SkipNextTurn();
  CombatFeedback::ShowInterrumptedLabel.Raise(*target.object);
  return true;
}

void CellTicks::Start(const AbstractFighter& who, vec3 destination) {
  vec3 way = destination - who.object->Position();
  // A way of no length cannot be normalised, so it gets no offset. A way along (1, 0, 0) gives (0,
  // 0, 1.1), which is sideways on the ground.
  offset_ = way == vec3(0) ? vec3(0) : glm::cross(glm::normalize(way), vec3(0, 1, 0)) * 1.1f;
  previousPoint_ = who.GetPoint(offset_);
}

void CellTicks::Count(const AbstractFighter& who) {
  HexCoord now = who.GetPoint(offset_);
  // Stores the new cell and compares the old one in one go, so staying in a cell adds nothing.
  if (std::exchange(previousPoint_, now) != now) ReplayClock::IncrementTickCount("SkillCell");
}
