/*
 * Hooks passive effects onto events of the fight. In most classes StartExecutingAction runs the
 * base version, then adds handlers to events of the fighters, the arena or the skills manager, and
 * those do the work when the moment comes. Handlers that take an AttackResultPtr pass it on, and
 * some change its damage, push or type on the way; others heal, grant points, strike or only mark
 * an icon. AddHealthPassiveAction instead acts at once and ends.
 */
#include "rules/fight/skills/TriggeredPassives.h"

#include "core/chance/DependentRandom.h"
#include "engine/base/log.h"
#include "rules/fight/Arena.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/skills/SkillFeedback.h"
#include "rules/fight/skills/SkillStrike.h"
#include "rules/fight/skills/SkillsManager.h"

DESCRIBE(AttackPassiveAction) {
  type.Base<PassiveActionController>();
  FIELDS(attackTypeFilter, attackerTypeFilter);
}
DESCRIBE(AttackReceivedPassiveAction) {
  type.Base<PassiveActionController>();
  FIELDS(attackTypeFilter, attackerTypeFilter);
}
DESCRIBE(AddHealthWhenFighterDies) {
  type.Base<PassiveActionController>();
  FIELDS(allies);
}
DESCRIBE(AddHealthPassiveAction) {
  type.Base<PassiveActionController>();
  FIELDS(specialParticleSystem);
}
DESCRIBE(TacticPointsAction) { type.Base<PassiveActionController>(); }
DESCRIBE(ReflectDamageAction) {
  type.Base<PassiveActionController>();
  FIELDS(percentOfDamageReflected);
}
DESCRIBE(LightningStrikePassiveAction) {
  type.Base<PassiveActionController>();
  FIELDS(m_lightningParticle, m_lightningSound, m_skillReadyIcon);
}
DESCRIBE(PassiveApplyActiveOnAttack) {
  type.Base<PassiveActionController>();
  FIELDS(m_activeSkill);
}
DESCRIBE(CantLoseAction) {
  type.Base<PassiveActionController>();
  FIELDS(damageReductionbyLifePercentage);
}
DESCRIBE(ExtraAttackPassiveAction) { type.Base<PassiveActionController>(); }
DESCRIBE(CounterAttackPassiveAction) { type.Base<PassiveActionController>(); }

namespace {
// NONE and ALL are wildcards, and both filters must agree. With NORMAL and ALL, a NORMAL blow
// passes whatever the other fighter's class, and a BACK blow doesn't.
bool Passes(AttackTypes filter, AttackTypes type, FighterTypes classFilter, FighterTypes otherClass) {
  return (filter == AttackTypes::NONE || filter == type) &&
         (classFilter == FighterTypes::ALL || classFilter == otherClass);
}
}  // namespace

void AttackPassiveAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Executer->OnAttack.Add(this, &AttackPassiveAction::OnAttack);
}
AttackResultPtr AttackPassiveAction::OnAttack(AttackResultPtr result) {
  // The owner is the attacker here, so attackerTypeFilter is compared with the type of the fighter
  // who is struck. The result itself goes on unchanged.
  if (result->target && Passes(attackTypeFilter, result->attackType, attackerTypeFilter, result->target->type))
    MarkNextLabel(*this, *result->target, CombatFeedback::NextImage::DAMAGE);
  return result;
}

void AttackReceivedPassiveAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Executer->OnAttackReceived.Add(this, &AttackReceivedPassiveAction::OnAttackReceived);
}
void AttackReceivedPassiveAction::OnAttackReceived(AbstractFighter* attacker, AttackTypes type, float) {
  // A blow without an attacker counts as ALL, so it passes only when attackerTypeFilter is ALL
  // too.
  if (Passes(attackTypeFilter, type, attackerTypeFilter, attacker ? attacker->type : FighterTypes::ALL))
    MarkNextLabel(*this, *Executer, CombatFeedback::NextImage::DAMAGE);
}

void AddHealthWhenFighterDies::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  // This event belongs to the class and not to one fighter, so the handler has to sort out whose
  // death it hears.
  AbstractFighter::OnKilled.Add(this, &AddHealthWhenFighterDies::OnKilled);
}
void AddHealthWhenFighterDies::OnKilled(AbstractFighter& who) {
  if (hasFinished_) return;
  // Comes before the healing, so that a dead owner gets no life back.
  if (&who == Executer || Executer->IsDead()) return EndAction();
  // Being on the same side must equal allies. With allies false, an enemy's death compares false
  // with false and heals, while a friend's compares true with false and returns. Banners don't
  // count.
  if (who.m_isBanner || (who.IsPlayer() == Executer->IsPlayer()) != allies) return;
  ChangeLife(*this, *Executer, Action->value);
  Refresh(true);
}

void AddHealthPassiveAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  if (Target->MyLifeModule->GetPercentage() < 1) {
    EmitAt(specialParticleSystem, *Executer);
    MarkNextLabel(*this, *Target, CombatFeedback::NextImage::LIFE);
    // The amount is a share of the executer's maximum life, even when the target is someone else:
    // a value of 0.1 and a maximum of 200 give 20.
    Target->MyLifeModule->AddLife(Action->value * Executer->MyLifeModule->GetMaxLife());
  }
  EndAction();
}

void TacticPointsAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Arena& arena = *MyArena;
  arena.OnFighterRemoved.Add(this, &TacticPointsAction::OwnerRemoved);
  arena.OnNextRoundConfigured.Add(this, &TacticPointsAction::Grant);
  // The event above tells of the rounds to come, so the first grant is made here.
  Grant();
}
void TacticPointsAction::Grant(bool) {
  if (!Executer || Executer->IsDead()) return;
  granted_ = true;
  MyArena->SkillsManager->GetPoints(Executer->IsPlayer()).AddSkillPoints(int(Action->value), false);
  ShowSkillIcon(*this, *Executer);
}
void TacticPointsAction::OwnerRemoved(AbstractFighter& who, bool) {
  if (&who == Executer) RemoveAction(true, true);
}
void TacticPointsAction::RemoveAction(bool manual, bool destroyAuto) {
  // Decided before the base call, and the exchange clears granted_, so a second removal takes
  // nothing back. One grant is taken back, however many were made: with a value of 2.7 each grant
  // adds 2, and removal subtracts 2.
  bool takesBack = IsAlive() && Executer && std::exchange(granted_, false);
  PassiveActionController::RemoveAction(manual, destroyAuto);
  if (takesBack) MyArena->SkillsManager->GetPoints(Executer->IsPlayer()).SubstractSkillPoints(int(Action->value));
}

void ReflectDamageAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Executer->OnAttackReceived.Add(this, &ReflectDamageAction::OnAttackReceived);
}
void ReflectDamageAction::OnAttackReceived(AbstractFighter* attacker, AttackTypes type, float damage) {
  if (!attacker || type == AttackTypes::DAMAGE_CONDITION) return;
  // A skill's damage is returned only to an attacker at most one cell away; the other types that
  // get this far have no such limit.
  if (type == AttackTypes::SKILL && HexCoord::Distance(attacker->GetPoint(), Executer->GetPoint()) > 1) return;
  if (!Zuv::DependentRandom::IsProcked(Executer->GetFighterId() + "Reflect", Action->value)) return;
  // If both sides reflect 0.5, every chance succeeds and nothing else alters the damage, a blow of
  // 10 comes back as 5, 2.5, 1.25 and 0.625. The last is below 1 and gets no answer.
  if (MyArena->BlowComesBack && damage < 1) return;  // two who both give back come to an end
  // The old value is kept and put back below, so a reflection inside another leaves the flag set
  // and only the outermost one clears it.
  bool isAnswer = std::exchange(MyArena->BlowComesBack, true);
  MarkNextLabel(*this, *attacker, CombatFeedback::NextImage::DAMAGE);
  attacker->ApplyDamage(
      {.attacker = Executer, .type = AttackTypes::SKILL, .damage = percentOfDamageReflected * damage});
  MyArena->BlowComesBack = isAnswer;
  Refresh(true);
}

void LightningStrikePassiveAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  MyArena->SkillsManager->OnSkillApplied.Add(this, &LightningStrikePassiveAction::SkillApplied);
  Refresh(true);
}
void LightningStrikePassiveAction::SkillApplied(SkillScriptableObject&, ActionController& action, bool, bool, bool) {
  if (!Executer || action.Executer != Executer || !action.Target || action.Target->IsPlayer() == Executer->IsPlayer())
    return;
  // The first two uses only refresh the display. The third waits for its action to finish, so the
  // lightning comes after the skill.
  if (++m_skillsUsedCount < SKILLS_TO_APPLY_EXTRA_ATTACK)
    Refresh(true);
  else
    action.OnActionFinishes.Add(this, &LightningStrikePassiveAction::SkillFinished);
}
void LightningStrikePassiveAction::SkillFinished(ActionController& action) {
  action.OnActionFinishes.Remove(this, &LightningStrikePassiveAction::SkillFinished);
  // A target that is already dead gets no lightning, yet the count still starts again from 0.
  if (action.Target && !action.Target->IsDead()) Strike(*action.Target);
  m_skillsUsedCount = 0;
  Refresh(true);
}
void LightningStrikePassiveAction::Strike(AbstractFighter& enemy) {
  CombatFeedback::SetNextImageForLabel.Raise(*enemy.object, m_skillReadyIcon, CombatFeedback::NextImage::DAMAGE);
  StrikeFromAfar(*Executer, enemy, Action->value);
  EmitAt(m_lightningParticle, enemy);
  if (!m_lightningSound.empty()) CombatFeedback::SoundAt.Raise(m_lightningSound, enemy.object->Position());
}
std::string LightningStrikePassiveAction::GetReadableEffect(bool positive) const {
  return std::to_string(positive ? SKILLS_TO_APPLY_EXTRA_ATTACK - m_skillsUsedCount : 0);
}

void PassiveApplyActiveOnAttack::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  MyArena->OnCombatStarted.Add(this, &PassiveApplyActiveOnAttack::ListenToEnemies);
}
void PassiveApplyActiveOnAttack::ListenToEnemies(Arena& arena) {
  if (!Executer) return;
  // The handler hangs on the enemies and not on the owner, so EnemyStruck has to drop the blows
  // that others deal to them.
  for (AbstractFighter* f : arena.GetFighters(!Executer->IsPlayer()))
    f->OnAttackReceived.Add(this, &PassiveApplyActiveOnAttack::EnemyStruck);
}
void PassiveApplyActiveOnAttack::EnemyStruck(AbstractFighter* attacker, AttackTypes type, float) {
  if (!Executer || attacker != Executer || (type != AttackTypes::NORMAL && type != AttackTypes::COUNTER)) return;
  if (!MyArena->IsInCombat() || !m_activeSkill) return;
  // Drawn after the other tests, so blows that can't set off the skill use up no random number.
  // With a value of 0.25, a roll of 0.2 applies the skill and 0.6 returns.
  if (CombatRandom::Range("Combat", 0.0f, 1.0f, "PassiveApplyActiveOnAttack") > Action->value) return;
  ShowSkillIcon(*this, *Executer);
  MyArena->SkillsManager->ApplyActiveSkill(*m_activeSkill, *Executer, Executer, Executer->object->Position(), false,
                                           true);
}

void CantLoseAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Executer->OnPreAttack.Add(this, &CantLoseAction::Soften);
  MyArena->OnFighterAdded.Add(this, &CantLoseAction::FighterAdded);
}
void CantLoseAction::FighterAdded(AbstractFighter& fighter, bool isPlayer) {
  // Counters are softened through the opponents' own event, so each opponent gets the handler as
  // he is added.
  if (Executer && isPlayer != Executer->IsPlayer()) fighter.OnCounterReceived.Add(this, &CantLoseAction::Soften);
}
AttackResultPtr CantLoseAction::Soften(AttackResultPtr result) {
  if (!result->target || !result->target->IsPlayer()) return result;
  LifeModule& life = *result->target->MyLifeModule;
  if (life.GetPercentage() < 0.3f) result->pushedCells = 0;
  result->damage *= std::clamp(damageReductionbyLifePercentage.At(life.GetPercentage()), 0.0f, 1.0f);
  // Tested after the curve: a blow that would still kill does no damage at all. With 20 life left
  // and 30 damage, a curve value of 0.5 lets 15 through, while 0.8 gives 24, which becomes 0.
  if (result->damage >= life.GetCurrentLife()) result->damage = 0;
  return result;
}

void ExtraAttackPassiveAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Executer->OnPreAttack.Add(this, &ExtraAttackPassiveAction::OnPreAttack);
}
AttackResultPtr ExtraAttackPassiveAction::OnPreAttack(AttackResultPtr result) {
  if (hasFinished_ || result->succesiveAttacksCounter <= 1) return result;
  // A later blow marked COUNTER becomes a BLOCK without push, flee points or modifier, but its
  // damage is still scaled below. With a value of 0.5, 40 damage becomes 20.
  if (result->attackType == AttackTypes::COUNTER) {
    result->attackType = AttackTypes::BLOCK;
    result->pushedCells = result->fleePoints = 0;
    result->damageModifier = 0;
  }
  result->damage *= Action->value;
  return result;
}
