/*
 * Changes a fighter's figures for as long as a passive effect runs, several of them by counting
 * events. An effect starts its base class first, then hangs handlers on the arena, the skills or
 * the fighters. A counting handler checks hasFinished_, raises its counter, works out a new factor
 * and hands it to its AppliedFactor, which updates the stat. Two effects register multipliers or
 * reductions instead, and must give back the same amount in EndAction.
 */
#include "rules/fight/skills/StackingPassives.h"

#include "engine/base/log.h"
#include "rules/fight/Arena.h"
#include "rules/fight/skills/SkillFeedback.h"
#include "rules/fight/skills/SkillsManager.h"
#include "rules/items/QevEquipableItemManager.h"

DESCRIBE(HitBoostAction) {
  type.Base<PassiveActionController>();
  FIELDS(stat, boostOnDamageReceived, clampMaxValue);
}
DESCRIBE(ModifyStatWhenSkillUsedAction) {
  type.Base<PassiveActionController>();
  FIELDS(m_stat, m_useWithAllies, m_clampMaxValue);
}
DESCRIBE(FighterDiesBoostAction) {
  type.Base<PassiveActionController>();
  FIELDS(stat, boostWhenAllyDie);
}
DESCRIBE(StatBoostForPowerUpsPassiveAction) { type.Base<PassiveActionController>(); }
DESCRIBE(CounterClassSpecializationPassiveAction) {
  type.Base<PassiveActionController>();
  FIELDS(increaseDefenseAgainst);
}
DESCRIBE(WeaponSpecializationPassiveAction) {
  type.Base<PassiveActionController>();
  FIELDS(applyForSubtype);
}
DESCRIBE(DamageConditionResistancePassiveAction) {
  type.Base<PassiveActionController>();
  FIELDS(damageReductions, ignoreActionValue);
}

// The stat is multiplied by new over old, so it carries one factor at a time: going from 1.2 to
// 1.5 multiplies it by 1.25. Zero and below are ignored, as the next change would have to divide
// by them; the old factor then stays.
void AppliedFactor::Set(AbstractFighter& who, StatType stat, float factor) {
  if (factor <= 0 || factor == factor_) return;
  who.MyStats->ModifyStat(stat, factor / std::exchange(factor_, factor), false, false);
}

// With a value of 0.1, three hits give 1.3. The cap bounds the whole factor, so the default of 3
// is reached after 20 hits.
float HitBoostAction::GetNewValue() const {
  return std::clamp(Action->value * float(attacksCounter_) + 1, 0.0f, clampMaxValue);
}
void HitBoostAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  MyArena->OnCombatStarted.Add(this, &HitBoostAction::CombatStarted);
}
// A hit is reported by the fighter who receives it, so an owner who lands hits has to be heard
// through the opponents, taken as they stand when combat starts.
void HitBoostAction::CombatStarted(Arena& arena) {
  if (!Executer) return;
  if (boostOnDamageReceived) return Executer->OnAttackReceived.Add(this, &HitBoostAction::OnAttackReceived);
  for (AbstractFighter* f : arena.GetFighters(!Executer->IsPlayer()))
    f->OnAttackReceived.Add(this, &HitBoostAction::OnAttackReceived);
}
void HitBoostAction::OnAttackReceived(AbstractFighter* attacker, AttackTypes type, float) {
  if (hasFinished_ || !Executer || (!boostOnDamageReceived && attacker != Executer)) return;
  if (type == AttackTypes::TRAP || type == AttackTypes::WALL) return;
  ++attacksCounter_;
  // The lower bound of 1 keeps a negative value from weakening the stat.
  applied_.Set(*Executer, stat->statType, std::max(1.0f, GetNewValue()));
  Refresh(true);
}
std::string HitBoostAction::GetReadableEffect(bool) const { return Log::ToText(GetNewValue() - 1); }

void ModifyStatWhenSkillUsedAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  MyArena->SkillsManager->OnSkillApplied.Add(this, &ModifyStatWhenSkillUsedAction::SkillApplied);
}
void ModifyStatWhenSkillUsedAction::SkillApplied(SkillScriptableObject& skill, ActionController& action, bool, bool,
                                                 bool) {
  if (hasFinished_ || !Executer || !action.Executer) return;
  if ((action.Executer->IsPlayer() == Executer->IsPlayer()) != m_useWithAllies) return;
  // One use on several fighters is several actions.
  std::tuple<const void*, const void*, double> use{&skill, action.Executer.Get(), GetClock().time};
  // A use on three fighters raises the counter by 1, provided that its actions are reported at the
  // same clock time.
  if (std::exchange(lastUse_, use) == use) return;
  ++skillsCounter_;
  // The clamp comes before the 1 is added, so m_clampMaxValue bounds the gain and not the factor:
  // the default of 3 allows a factor of 4.
  applied_.Set(*Executer, m_stat->statType,
               std::clamp(Action->value * float(skillsCounter_), 0.0f, m_clampMaxValue) + 1);
  Refresh(true);
}
std::string ModifyStatWhenSkillUsedAction::GetReadableEffect(bool) const { return Log::ToText(applied_.Get() - 1); }

void FighterDiesBoostAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  AbstractFighter::OnKilled.Add(this, &FighterDiesBoostAction::OnKilled);
}
void FighterDiesBoostAction::OnKilled(AbstractFighter& who) {
  if (hasFinished_ || !Executer || who.m_isBanner || (who.IsPlayer() == Executer->IsPlayer()) != boostWhenAllyDie)
    return;
  ++deadCounter_;
  // Action->value is itself a factor here, and its gain is added per death: 1.2 gives 1.6 after
  // three deaths, not 1.728.
  applied_.Set(*Executer, stat->statType, (Action->value - 1) * float(deadCounter_) + 1);
  Refresh(true);
}
std::string FighterDiesBoostAction::GetReadableEffect(bool) const { return Log::ToText(applied_.Get() - 1); }

void StatBoostForPowerUpsPassiveAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Target->MyLifeModule->OnKill.Add(this, &StatBoostForPowerUpsPassiveAction::OwnerKilled);
  MyArena->OnLastDeathState.Add(this, &StatBoostForPowerUpsPassiveAction::LastDeath);
}
std::string StatBoostForPowerUpsPassiveAction::GetReadableEffect(bool positive) const {
  if (!positive || !PassiveSkill || PassiveSkill->GetStatsModifiers(0).empty()) return "0";
  // An additive modifier reads as it stands, a multiplying one as its gain: 1.15 reads 0.15.
  auto& modifier = PassiveSkill->GetStatsModifiers(0)[0];
  return Log::ToText(modifier.isAdditive ? modifier.baseValue : modifier.baseValue - 1);
}

void CounterClassSpecializationPassiveAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Executer->RegisterDefenseMultiplierForType(increaseDefenseAgainst, Action->value);
  MyArena->OnCombatStarted.Add(this, &CounterClassSpecializationPassiveAction::CombatStarted);
}
void CounterClassSpecializationPassiveAction::CombatStarted(Arena& arena) {
  if (!Executer) return;
  for (AbstractFighter* f : arena.GetFighters(!Executer->IsPlayer()))
    f->OnPreAttack.Add(this, &CounterClassSpecializationPassiveAction::EnemyPreAttack);
}
// The result goes back unchanged; a match only marks the owner's next label.
AttackResultPtr CounterClassSpecializationPassiveAction::EnemyPreAttack(AttackResultPtr result) {
  bool answered = result->attackType == AttackTypes::BLOCK || result->attackType == AttackTypes::COUNTER;
  if (!hasFinished_ && answered && result->attacker == Executer && result->target->type == increaseDefenseAgainst)
    MarkNextLabel(*this, *Executer, CombatFeedback::NextImage::DAMAGE);
  return result;
}
void CounterClassSpecializationPassiveAction::EndAction() {
  // The reciprocal cancels what the start registered: 1.25 and then 0.8 make 1. Zero has no
  // reciprocal and is left out.
  if (!hasFinished_ && Executer && Action->value != 0)
    Executer->RegisterDefenseMultiplierForType(increaseDefenseAgainst, 1 / Action->value);
  PassiveActionController::EndAction();
}

bool WeaponSpecializationPassiveAction::CanApplyActionForCombat(const AbstractFighter& fighter) const {
  return fighter.Data && CanApplyActionForCity(*fighter.Data);
}
bool WeaponSpecializationPassiveAction::CanApplyActionForCity(const FighterData& fighter) const {
  auto held = fighter.GetItem(SlotType::RightWeapon);
  // An empty hand ends as a null item and fails the test, even when applyForSubtype is NONE.
  auto* item = held ? QevEquipableItemManager::Instance().GetItemPrefabObjectData(held->objPath) : nullptr;
  return item && item->equipmentInfo.subType == applyForSubtype;
}

// Immunities is a counter and not a flag, so two effects on one damage type can overlap and the
// end of one leaves the other in force. Types without an entry are skipped.
void DamageConditionResistancePassiveAction::ChangeImmunities(int by) {
  for (auto& reduction : damageReductions)
    if (auto* entry = Executer->MyStats->GetDamageReduction(reduction.GetDamageType())) entry->Immunities += by;
}
void DamageConditionResistancePassiveAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  if (ignoreActionValue) return ChangeImmunities(1);
  for (auto& reduction : damageReductions) {
    reduction.baseChanceMultiplier = Action->value;
    Executer->MyStats->RegisterDamageReductionModifier(reduction, 0);
  }
}
void DamageConditionResistancePassiveAction::EndAction() {
  if (!hasFinished_ && Executer && ignoreActionValue)
    ChangeImmunities(-1);
  else if (!hasFinished_ && Executer)
    for (auto& reduction : damageReductions) {
      // Set again so that the modifier handed back carries Action->value, as the registered one
      // did.
      reduction.baseChanceMultiplier = Action->value;
      Executer->MyStats->UnregisterDamageReductionModifier(reduction, 0);
    }
  PassiveActionController::EndAction();
}
