// What an attack means for a fighter: how much it takes and how far it pushes, and how a hit reaches him: conditions,
// clips, labels, life and death.
#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/AttackRules.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/CombatSettings.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/skills/ActionController.h"

using HitClip = AbstractFighter::HIT_ANIMATIONS;

namespace {
// Rounds down for pulls as well: half of a push of 1 becomes 0, but half of a pull of -1 becomes
// -1.
int Floor(float v) { return int(std::floor(v)); }
float MovementFactor(const AbstractFighter& f) {
  auto* entry = f.MyStats->GetStat(StatType::MOVEMENT_POINTS);
  return entry ? entry->Multiplier() : 1;
}
}  // namespace

// Finishes the result in place. It multiplies the distances already stored there, so a second call
// on the same result would scale them again.
void AbstractFighter::CheckAttackResultTable(AttackResult& r) {
  if (r.successes < 0) {
    Log::Error("[ERROR] _result must be always > 0");
    r.successes = 0;
  }
  // Up to 6 successes leave the factor at 1; from there each adds one, so 8 give 3.
  r.damageModifier = std::max(1.0f, float(std::abs(r.successes) - 5));
  if (r.attackType == AttackTypes::COUNTER)
    r.damageModifier *= r.attacker->GetStatValue(StatType::COUNTER_DAMAGE_MULTIPLIER);
  r.pushedCells = Floor(r.target->GetStatValue(StatType::PUSH_MULTIPLIER) * r.pushedCells);
  if (r.attackType == AttackTypes::BLOCK) {
    // A block clears what was worked out above, so this has to come after the counter and push
    // multipliers.
    r.damageModifier = 0;
    r.pushedCells = r.fleePoints = 0;
  } else if ((r.target->IsGrounded() && !r.affectsGrounded) || r.target->IsHeld()) {
    // A grounded target stays where it is unless the attack affects the grounded; a held one stays
    // in either case.
    r.pushedCells = 0;
  }
  // The factor is that of the fighter this is called on. Halves go to the even number in the
  // default rounding mode: 5 points at factor 0.5 give 2.
  r.fleePoints = int(std::nearbyint(MovementFactor(*this) * r.fleePoints));
}

void AbstractFighter::CheckDefenseResultTable(AttackResult& r) {
  // On a dodge the two change roles, and the lines below read the new ones. The type may stay
  // DODGE, so a second call would change them back.
  if (r.attackType == AttackTypes::DODGE) std::swap(r.attacker, r.target);
  if (!r.attacker->CanAttackTo(*r.target)) {
    // A blow that cannot reach its target turns into a block, which keeps its flee points here,
    // unlike in CheckAttackResultTable.
    r.attackType = AttackTypes::BLOCK;
    r.pushedCells = 0;
  }
  r.pushedCells = r.target->IsGrounded() ? 0 : Floor(r.target->GetStatValue(StatType::PUSH_MULTIPLIER) * r.pushedCells);
  r.fleePoints = int(std::nearbyint(MovementFactor(*this) * r.fleePoints));
}

// Bonuses add up as shares over 1 instead of multiplying each other. With damage 20 and armor 50
// the curve is asked at 50 / 5 / 20 = 0.5; if it answers 0.8, a critical multiplier of 1.5 and a
// custom one of 1.2 give 20 * 0.8 * 1.7 = 27.2.
float AbstractFighter::CalculateDamage(const AbstractFighter& attacker, AttackTypes type, bool isCritic,
                                       float customDamageMultiplier) const {
  float DMG = attacker.GetStatValue(StatType::DAMAGE);
  // Leaving at zero damage also keeps the division below from dividing by zero.
  if (type == AttackTypes::DAMAGE_CONDITION || DMG == 0) return 0;
  float c = CombatSettings::Get().damageArmorRelation.At(GetStatValue(StatType::ARMOR) /
                                                         FighterStats::ARMOR_NUMBER_TWEAK / DMG);
  float counter = type == AttackTypes::COUNTER ? GetStatValue(StatType::COUNTER_DAMAGE_RECEIVED_MULTIPLIER) - 1 : 0;
  float back = type == AttackTypes::BACK ? (GetStatValue(StatType::BACKSTAB_DAMAGE_RECEIVED_MULTIPLIER) - 1) +
                                               (attacker.GetStatValue(StatType::BACKSTAB_DAMAGE_MULTIPLIER) - 1)
                                         : 0;
  float critical = isCritic ? attacker.GetStatValue(StatType::CRITICAL_DAMAGE_MULTIPLIER) - 1 : 0;
  float s = (customDamageMultiplier - 1) + counter + back + critical + 1;
  // Multipliers below 1 can push the sum under zero; the limit keeps a hit from healing.
  return DMG * (c * std::max(0.0f, s));
}

// True only for the cell straight behind at exactly the attacker's range: with range 2 the
// neighbouring cell behind does not count.
bool AbstractFighter::IsBack(const AbstractFighter& attacker) const {
  HexCoord facing = QevGrid::GetHexForwardDirection(object->LocalEuler().y, 0);
  return attacker.GetPoint() == GetPoint() - facing.Scale(int(attacker.GetStatValue(StatType::ATTACK_RANGE)));
}

HexCoord AbstractFighter::GetBack() const {
  return GetPoint() - QevGrid::GetHexForwardDirection(object->LocalEuler().y, 0);
}

void AbstractFighter::RegisterDefenseMultiplierForType(FighterTypes against, float quantity) {
  // Repeated entries for one type multiply: 1.5 and then 0.8 leave 1.2. A type without an entry
  // counts as 1.
  defenseMultipliersByType_.try_emplace(against, 1.0f).first->second *= quantity;
}
float AbstractFighter::GetDefenseMultiplierByType(FighterTypes against) const {
  auto found = defenseMultipliersByType_.find(against);
  return found == defenseMultipliersByType_.end() ? 1 : found->second;
}

// Takes one hit through a fixed order: listeners, conditions, the choice between death and a hit
// clip, the label, and last the loss of life. Listeners may kill the fighter, hence the second
// check for death.
void AbstractFighter::ApplyDamage(const Hit& given) {
  if (IsDead()) return;
  Hit hit = given;
  ReplayClock::IncrementTickCount("ApplyDamage");
  bool invulnerable = MyLifeModule->invulnerable;
  if (hit.attacker && hit.damage != 0 && !invulnerable) ++MyCombatStatistics.attacksFromFightersReceived;
  OnAttackReceived.Raise(hit.attacker, hit.type, hit.damage);
  if (IsDead()) return;  // of what his answer has brought him
  // A banner loses the plain damage, without the fighter's multiplier, conditions, clips or label.
  if (m_isBanner) {
    if (hit.attacker && hit.type != AttackTypes::SKILL) hit.attacker->endStepState.VolatilLookAtNearestEnemy();
    MyLifeModule->DoDamage(hit.damage);
    return;
  }
  bool ofCondition = hit.type == AttackTypes::DAMAGE_CONDITION;
  if (!ofCondition && hit.type != AttackTypes::CLIFF) hit.damage *= currentDamageMultiplier_;
  bool stuck = false;
  if (!invulnerable) {
    if (Fx && !ofCondition && hit.type != AttackTypes::CLIFF) Fx->OnHit(hit.damage);
    // Conditions are rolled before death is decided, so a killing blow can still place them and
    // use them up.
    stuck = TryConditions(hit);
    if (!IsPlayer() && (hit.type == AttackTypes::TRAP || hit.type == AttackTypes::WALL))
      CombatFeedback::CombatAction.Raise(CombatFeedback::Quest::EnemyDamageFromObstacle);
  }
  // A hit without damage whose condition took hold does not count as absorbed.
  if (!stuck && (invulnerable || hit.damage == 0)) {
    OnAttackAbsorved.Raise();
    if (Fx) Fx->OnHitBlocked(true);
  }
  // Decided on the life before the loss: 10 points against a life of 10 kill. The death state is
  // entered while that life is not yet taken.
  bool dies = MyLifeModule->GetCurrentLife() - (invulnerable ? 0 : hit.damage) <= 0;
  if (!dies) {
    if (hit.playHitAnimation) PlayHit(hit.hitAnimation, hit.type);
  } else {
    Fsm->ChangeState(&deathState, {.killer = hit.attacker, .attackType = hit.type});
  }
  // The label is left out only when a condition took hold and there was no damage; a plain hit of
  // zero still shows.
  if (!stuck || hit.damage != 0)
    CombatFeedback::ShowDamageLabel.Raise(*object, -hit.damage,
                                          hit.type == AttackTypes::COUNTER ? AttackTypes::NORMAL : hit.type,
                                          hit.isCritic, hit.damageType);
  // What heals at the end of a step must not hold back who is falling.
  MyLifeModule->DoDamage(dies ? std::max(hit.damage, MyLifeModule->GetCurrentLife()) : hit.damage);
  // A survivor in the grounded state gets up after a hit, even one that did no damage.
  if (!IsDead() && IsGrounded() && IsIn(groundedState)) groundedState.StandUpAndGoToIdle(nullptr);
}

// Not in the middle of what must come to its end: a blow of his own that never lands would hold up everybody.
void AbstractFighter::PlayHit(HIT_ANIMATIONS clip, AttackTypes type) {
  auto* own = IsExecutingASkill() ? executeManualAction.GetActionController() : nullptr;
  bool goesOn = own && !own->HasFinished() && !own->CanBeInterrupted();
  bool strikes = IsIn(fightingState) || fightingState.AttacksCoroutineRunning();  // also while a push carries him off
  // During his own attack only clips from traps and skills are held back; those of other attacks
  // still play.
  goesOn |= strikes && (type == AttackTypes::TRAP || type == AttackTypes::SKILL);
  if (goesOn || IsDead() || !MyAnimator || AttackRules::IsInStagedDeath(*this)) return;
  // The selector goes first, so that the trigger finds the clip already chosen.
  MyAnimator->SetInteger(animationSelectorParameter, int(clip));
  MyAnimator->SetTrigger(hitAnimatorParameter);
}

// Rolls either the one condition the hit brings or, without one, those registered with the
// attacker. Returns whether at least one took hold, be it on the target or on the attacker
// himself.
bool AbstractFighter::TryConditions(const Hit& hit) {
  bool own = !hit.condition && hit.attacker;  // the attacker's registered entries, whose uses are counted
  // Damage from a condition does not roll the attacker's entries, or each such loss of life could
  // place new conditions.
  if (!hit.condition && (!hit.attacker || hit.type == AttackTypes::DAMAGE_CONDITION)) return false;
  DamageConditionEntry given;
  std::vector<DamageConditionEntry*> entries;
  if (hit.condition) {
    // A copy, because counting its use below must not change the caller's condition.
    given = *hit.condition;
    entries.push_back(&given);
  } else {
    entries = hit.attacker->Conditions.GetAllDamageModifiers();
  }
  // Used-up entries are removed after the loop, since it still walks pointers obtained from the
  // attacker's collection.
  std::vector<DamageConditionEntry> usedUp;
  bool stuck = false;
  for (DamageConditionEntry* entry : entries) {
    auto& ignored = entry->ignoreAttackTypes;
    if (!entry->damageCondition || std::find(ignored.begin(), ignored.end(), hit.type) != ignored.end()) continue;
    DamageTypes kind = entry->damageCondition->damageType;
    // The target's resistance has no say in what the attacker places on himself.
    float resistance = 1;
    if (!entry->targetIsExecuter)
      if (auto* reduction = MyStats->GetDamageReduction(kind)) resistance = reduction->GetTotalChanceMultiplier();
    float mine = float(MyStats->GetPower(false));
    // A condition brought by the hit is rolled at equal power. For the attacker's own, powers of
    // 120 against 80 ask the curve at 1.5.
    float theirs = own ? float(hit.attacker->MyStats->GetPower(false)) : mine;
    // Each entry that passes the filter takes one draw, so changing their order or skipping one
    // shifts later draws of this stream and a replay would differ.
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
    // A use is counted even when the target saved himself, but not for entries skipped above.
    entry->IncreasesUses();
    if (own && entry->MaxUsesReached()) usedUp.push_back(applied);
  }
  for (auto& entry : usedUp) hit.attacker->Conditions.UnregisterDamageCondition(entry);
  return stuck;
}

// The hit carries no attacker, so the condition given here is the only one rolled. A fighter who
// avoids traps leaves before the dodge is tried, and TrapDodged is not raised for him.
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
  // On these cells a dodge is announced but plays no clip.
  if (cellType == CellTypes::TRAP_STAY || cellType == CellTypes::TRAP_SKILL) return;
  PlayHit(HitClip::Dodge, attackType);
}

void AbstractFighter::ModifyDamageMultiplier(float multiplier) {
  // Changes add up as shares: 1.5 and then 1.2 lead from 1 to 1.7, not 1.8. Rounding to tenths
  // removes float drift, but also swallows small changes: 1.04 applied to 1 leaves 1.
  currentDamageMultiplier_ = std::nearbyint((currentDamageMultiplier_ + multiplier - 1) * 10) / 10;
}

HitClip AbstractFighter::GetHitAnimation(const AttackResult& result) const {
  return GetHitAnimation(*result.target, result.attackType, result.pushedCells);
}
// The order decides: a grounded target gets the ground clip even if pushed, and a blow in the back
// that also pushes shows the push. Negative cells mean a pull.
HitClip AbstractFighter::GetHitAnimation(const AbstractFighter& target, AttackTypes attackType, int pushedCells) const {
  if (target.IsGrounded()) return HitClip::Ground;
  if (pushedCells != 0) return pushedCells > 0 ? HitClip::Pushed : HitClip::Pulled;
  return attackType == AttackTypes::BACK ? HitClip::Back : HitClip::Front;
}
