// How a hit reaches a fighter: conditions, clips, labels, life and death.
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/CombatSettings.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/skills/ActionController.h"

using HitClip = AbstractFighter::HIT_ANIMATIONS;

void AbstractFighter::ApplyDamage(const Hit& given) {
  if (IsDead()) return;
  Hit hit = given;
  ReplayClock::IncrementTickCount("ApplyDamage");
  bool invulnerable = MyLifeModule->invulnerable;
  if (hit.attacker && hit.damage != 0 && !invulnerable) ++MyCombatStatistics.attacksFromFightersReceived;
  OnAttackReceived.Raise(hit.attacker, hit.type, hit.damage);
  if (m_isBanner) {
    if (hit.attacker && hit.type != AttackTypes::SKILL) hit.attacker->endStepState.VolatilLookAtNearestEnemy();
    MyLifeModule->DoDamage(hit.damage);
    return;
  }
  bool ofCondition = hit.type == AttackTypes::DAMAGE_CONDITION;
  if (!ofCondition) hit.damage *= currentDamageMultiplier_;
  bool stuck = false;
  if (!invulnerable) {
    if (Fx && !ofCondition && hit.type != AttackTypes::CLIFF) Fx->OnHit(hit.damage);
    stuck = TryConditions(hit);
    if (!IsPlayer() && (hit.type == AttackTypes::TRAP || hit.type == AttackTypes::WALL))
      CombatFeedback::CombatAction.Raise(CombatFeedback::Quest::EnemyDamageFromObstacle);
  }
  if (!stuck && (invulnerable || hit.damage == 0)) {
    OnAttackAbsorved.Raise();
    if (Fx) Fx->OnHitBlocked(true);
  }
  bool dies = MyLifeModule->GetCurrentLife() - (invulnerable ? 0 : hit.damage) <= 0;
  if (!dies) {
    auto* own = IsExecutingASkill() ? executeManualAction.GetActionController() : nullptr;
    bool goesOn = own && !own->HasFinished() && !own->CanBeInterrupted();
    // A blow of his own that never lands would hold up everybody.
    goesOn |= IsIn(fightingState) && (hit.type == AttackTypes::TRAP || hit.type == AttackTypes::SKILL);
    if (hit.playHitAnimation && !goesOn && !IsDead() && MyAnimator) {
      MyAnimator->SetInteger(animationSelectionIdleParamater, int(GetIdleAnimation(false)));
      if (MemorableDeathReceiver == MEMORABLE_DEATHS::None) {
        MyAnimator->SetInteger(animationSelectorParameter, int(hit.hitAnimation));
        MyAnimator->SetTrigger(hitAnimatorParameter);
      }
    }
  } else {
    Fsm->ChangeState(&deathState, {.killer = hit.attacker, .attackType = hit.type});
  }
  if (!stuck || hit.damage != 0)
    CombatFeedback::ShowDamageLabel.Raise(*object, -hit.damage,
                                          hit.type == AttackTypes::COUNTER ? AttackTypes::NORMAL : hit.type,
                                          hit.isCritic, hit.damageType);
  // What heals at the end of a step must not hold back who is falling.
  MyLifeModule->DoDamage(dies ? std::max(hit.damage, MyLifeModule->GetCurrentLife()) : hit.damage);
  if (!IsDead() && IsGrounded() && IsIn(groundedState)) groundedState.StandUpAndGoToIdle(nullptr);
}

bool AbstractFighter::TryConditions(const Hit& hit) {
  bool own = !hit.condition && hit.attacker;  // the attacker's registered entries, whose uses are counted
  if (!hit.condition && (!hit.attacker || hit.type == AttackTypes::DAMAGE_CONDITION)) return false;
  DamageConditionEntry given;
  std::vector<DamageConditionEntry*> entries;
  if (hit.condition) {
    given = *hit.condition;
    entries.push_back(&given);
  } else {
    entries = hit.attacker->Conditions.GetAllDamageModifiers();
  }
  std::vector<DamageConditionEntry> usedUp;
  bool stuck = false;
  for (DamageConditionEntry* entry : entries) {
    auto& ignored = entry->ignoreAttackTypes;
    if (!entry->damageCondition || std::find(ignored.begin(), ignored.end(), hit.type) != ignored.end()) continue;
    DamageTypes kind = entry->damageCondition->damageType;
    float resistance = 1;
    if (!entry->targetIsExecuter)
      if (auto* reduction = MyStats->GetDamageReduction(kind)) resistance = reduction->GetTotalChanceMultiplier();
    float mine = float(MyStats->GetPower(false));
    float theirs = own ? float(hit.attacker->MyStats->GetPower(false)) : mine;
    auto roll = entry->DoSaveRoll(resistance, CombatSettings::Get().saveRollChancesByPowerDifference.At(theirs / mine),
                                  CombatRandom::Range(DamageCondition::seedID, 0.0f, 1.0f, "DoSaveRoll"));
    DamageConditionEntry applied = *entry;
    if (!roll.saved) {
      bool onAttacker = own && entry->targetIsExecuter;
      ConditionController::NewCondition(hit.attacker, onAttacker ? *hit.attacker : *this, applied);
      if (!onAttacker && kind == DamageTypes::STUN && hit.attacker && hit.attacker->IsPlayer())
        CombatFeedback::CombatAction.Raise(CombatFeedback::Quest::Stun);
      stuck = true;
    } else if (!entry->targetIsExecuter) {
      OnConditionMiss.Raise(applied, roll.byFighterModifiers);
    }
    entry->IncreasesUses();
    if (own && entry->MaxUsesReached()) usedUp.push_back(applied);
  }
  for (auto& entry : usedUp) hit.attacker->Conditions.UnregisterDamageCondition(entry);
  return stuck;
}

void AbstractFighter::ApplyTrapDamage(float damage, const DamageConditionEntry* condition, bool backDamage,
                                      AttackTypes attackType, CellTypes cellType) {
  if (AvoidTraps) return;
  if (!DodgeTrap()) {
    ApplyDamage({.type = attackType,
                 .damage = damage,
                 .hitAnimation = backDamage ? HitClip::Back : HitClip::Front,
                 .condition = condition});
    return;
  }
  TrapDodged.Raise();
  if (cellType == CellTypes::TRAP_STAY || cellType == CellTypes::TRAP_SKILL) return;
  MyAnimator->SetInteger(animationSelectorParameter, int(HitClip::Dodge));
  MyAnimator->SetTrigger(hitAnimatorParameter);
}

void AbstractFighter::ModifyDamageMultiplier(float multiplier) {
  currentDamageMultiplier_ = std::nearbyint((currentDamageMultiplier_ + multiplier - 1) * 10) / 10;
}

HitClip AbstractFighter::GetHitAnimation(const AttackResult& result) const {
  return GetHitAnimation(*result.target, result.attackType, result.pushedCells);
}
HitClip AbstractFighter::GetHitAnimation(const AbstractFighter& target, AttackTypes attackType, int pushedCells) const {
  if (target.IsGrounded()) return HitClip::Ground;
  if (pushedCells != 0) return pushedCells > 0 ? HitClip::Pushed : HitClip::Pulled;
  return attackType == AttackTypes::BACK ? HitClip::Back : HitClip::Front;
}
