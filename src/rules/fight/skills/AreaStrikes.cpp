/*
 * Two skill actions that strike several enemies at once. Each plays its animation on starting,
 * waits for the moment of the blow, gathers the enemies only then, and ends a little later. The
 * storm waits by timers, the sand by a hit callback of the animation. A blow received by the
 * executer ends either early, so what comes due later has to look at hasFinished_ first.
 */
#include "rules/fight/skills/AreaStrikes.h"

#include "rules/fight/ReplayClock.h"
#include "rules/fight/skills/HeldItem.h"
#include "rules/fight/skills/SkillFeedback.h"
#include "rules/fight/skills/SkillStrike.h"
#include "rules/fight/skills/SkillsManager.h"

DESCRIBE(StormActionController) {
  type.Base<ActionController>();
  FIELDS(m_attackDelay, m_invokeDelay, m_delayToEndActionAfterDamage, m_invokeLightningParticle, m_invokeLightingSound,
         strikeParticle);
}
DESCRIBE(SandAttackAction) {
  type.Base<ActionController>();
  FIELDS(attackRadius, dustParticlesResourcesFolder);
}

void StormActionController::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  PlayActionAnim(false);
  After(m_invokeDelay, [this] {
    if (hasFinished_) return;
    EmitAt(m_invokeLightningParticle, RaisedHand(*Executer, false));
    if (!m_invokeLightingSound.empty()) CombatFeedback::SoundAt.Raise(m_invokeLightingSound, object->Position());
  });
  // Counted from the start like the delay above, while the one inside counts from the damage. With
  // the defaults the hand lights up at 0.3, the damage falls at 0.9 and the end comes at 1.2.
  After(m_attackDelay, [this] {
    if (hasFinished_) return;
    DoDamage();
    After(m_delayToEndActionAfterDamage, [this] { End(); });
  });
  Executer->MyLifeModule->OnKill.Add(this, &StormActionController::ExecuterKilled);
  Executer->OnAttackReceived.Add(this, &StormActionController::ExecuterStruck);
}

namespace {
// FindsAnybody and DoDamage share this, so the check and the strike use the same area, which
// depends on the caster's level.
std::vector<AbstractFighter*> InTheStorm(const AbstractFighter& caster, const SkillScriptableObject& skill) {
  return EnemiesWithin(caster, int(skill.GetArea(SkillsManager::GetLevel(caster, skill))));
}
}  // namespace

bool StormActionController::FindsAnybody(const AbstractFighter& executer, const SkillScriptableObject& skill) const {
  return !InTheStorm(executer, skill).empty();
}

void StormActionController::DoDamage() {
  // The area comes from the skill; without one nobody is struck, and the action still runs to its
  // end.
  if (!GetSkill()) return;
  for (AbstractFighter* enemy : InTheStorm(*Executer, *GetSkill())) {
    EmitAt(strikeParticle, *enemy);
    StrikeFromAfar(*Executer, *enemy, Action->value);
  }
}

void StormActionController::Interrupt() {
  // Before the base, which sets hasFinished_ itself: after that EndAction would leave the two
  // handlers subscribed.
  End();
  ActionController::Interrupt();
}

void StormActionController::EndAction() {
  if (!hasFinished_ && Executer) {
    Executer->MyLifeModule->OnKill.Remove(this, &StormActionController::ExecuterKilled);
    Executer->OnAttackReceived.Remove(this, &StormActionController::ExecuterStruck);
  }
  ActionController::EndAction();
}

void SandAttackAction::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  AbstractFighter& me = *Executer;
  PlayActionAnim(false);
  vec3 place = me.object->Position(), aim = Target->object->Position();
  me.FighterMovementRotation->LookAtPoint(aim, true);
  CombatFeedback::EffectTowards.Raise(dustParticlesResourcesFolder, place, aim - place);
  // Counted at the throw, even if a blow prevents the hit.
  ++me.MyCombatStatistics.attacksDone;
  me.OnAttackReceived.Add(this, &SandAttackAction::ExecuterStruck);
  me.AnimationNotifier->RegistreSkillHitCallback(*this, [this] {
    // A blow on the executer ends the action without taking this callback away, so it may still
    // come.
    if (!hasFinished_) Strike();
  });
}

void SandAttackAction::Strike() {
  AbstractFighter& me = *Executer;
  // The target's cell is the middle of the area; without a target there is nothing to strike
  // around.
  if (!Target) return EndAction();
  // References instead of plain pointers, because damage to one enemy may remove another before
  // his turn in the loop.
  std::vector<Ref<AbstractFighter>> struck;
  for (AbstractFighter* f : me.fightingState.GetEnemiesInAttackArea(attackRadius, 1, Target->GetPoint()))
    struck.push_back(f);
  ReplayClock::IncrementTickCount("AttackArea");
  for (auto& enemy : struck)
    if (enemy)
      enemy->ApplyDamage({.attacker = &me,
                          .type = AttackTypes::SKILL,
                          .damage = enemy->CalculateDamage(me, AttackTypes::SKILL, false, Action->value)});
  After(0.3f, [this] { EndAction(); });
}

void SandAttackAction::Interrupt() {
  ActionController::Interrupt();
  if (Executer) Executer->AnimationNotifier->RemoveSkillHitCallbacks();
}

void SandAttackAction::EndAction() {
  // Returns quietly where the base would warn: the timer of Strike can come after a blow has
  // already ended the action.
  if (hasFinished_) return;
  if (Executer) Executer->OnAttackReceived.Remove(this, &SandAttackAction::ExecuterStruck);
  ActionController::EndAction();
}
