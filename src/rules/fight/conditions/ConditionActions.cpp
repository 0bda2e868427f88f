// What the kinds of conditions do beyond their stat modifiers.
#include "rules/fight/AbstractFighter.h"

namespace {
using Entry = DamageConditionEntry;

// Heals once by a share of the maximum life: a value of 0.2 with a maximum of 500 gives 100. A
// merge only lengthens the condition and doesn't heal again.
class AddHealthConditionAction : public AbstractDamageConditionAction {
 public:
  void ConditionAppliedAction(const Entry& c, AbstractFighter*, AbstractFighter& target) override {
    target.MyLifeModule->AddLife(target.MyLifeModule->GetMaxLife() * c.GetValue());
  }
  DESCRIBED_CLASS(AddHealthConditionAction)
};
DESCRIBE(AddHealthConditionAction) { type.Base<AbstractDamageConditionAction>(); }

// Hurts once a turn through ConditionController::RunTurn.
class BleedConditionAction : public AbstractDamageConditionAction {
 public:
  void ConditionTurnStepAction(const Entry& c, AbstractFighter* executer, AbstractFighter& target) override {
    // The attack type matters: TargetAttacked doesn't let damage of this type cancel a condition
    // that ends on attacks.
    target.ApplyDamage({.attacker = executer,
                        .type = AttackTypes::DAMAGE_CONDITION,
                        .damage = Damage(c, target),
                        .playHitAnimation = false,
                        .damageType = c.damageCondition->damageType});
  }
  // Uses the same sum as the turn's damage, so the forecast fits the hit. Life equal to the damage
  // counts as deadly: 50 left against 50.
  bool IsDeadly(const Entry& c, const AbstractFighter& target) const override {
    return target.MyLifeModule->GetCurrentLife() <= Damage(c, target);
  }
  DESCRIBED_CLASS(BleedConditionAction)

 private:
  // A share of the maximum, not of what is left, so the amount doesn't shrink as life falls: 0.1
  // of 500 stays 50.
  static float Damage(const Entry& c, const AbstractFighter& target) {
    return target.MyLifeModule->GetMaxLife() * c.GetValue();
  }
};
DESCRIBE(BleedConditionAction) { type.Base<AbstractDamageConditionAction>(); }

class ArmorBreakConditionAction : public AbstractDamageConditionAction {
 public:
  void ConditionAppliedAction(const Entry& c, AbstractFighter*, AbstractFighter& target) override {
    // Kept because RemoveCondition needs the same number to work out its counterpart.
    damageMultiplier = c.GetValue();
    target.ModifyDamageMultiplier(damageMultiplier);
    // Registered under this action, so that RemoveCondition can take it off by the same key before
    // the action goes. The captured reference is checked, since the target may be gone by then.
    target.OnAttackReceived.Add(this, [icon = c.damageCondition->icon, t = Ref(target)](auto*, auto, auto) {
      if (t) CombatFeedback::SetNextImageForLabel.Raise(*t->object, icon, CombatFeedback::NextImage::DAMAGE);
    });
  }
  void RemoveCondition(const Entry&, AbstractFighter*, AbstractFighter& target) override {
    target.OnAttackReceived.RemoveAll(this);
    // Passes the value mirrored around 1: after 1.3 it is 0.7.
    target.ModifyDamageMultiplier(2 - damageMultiplier);
  }
  DESCRIBED_CLASS(ArmorBreakConditionAction)
  float damageMultiplier = 1;
};
DESCRIBE(ArmorBreakConditionAction) { type.Base<AbstractDamageConditionAction>(); }

// Holds the flag for as long as the condition lasts. A merge keeps this same action, so the flag
// is set once and cleared once.
class ConfusionConditionAction : public AbstractDamageConditionAction {
 public:
  void ConditionAppliedAction(const Entry&, AbstractFighter*, AbstractFighter& target) override {
    target.m_canAttackAllies = true;
  }
  void RemoveCondition(const Entry&, AbstractFighter*, AbstractFighter& target) override {
    target.m_canAttackAllies = false;
  }
  DESCRIBED_CLASS(ConfusionConditionAction)
};
DESCRIBE(ConfusionConditionAction) { type.Base<AbstractDamageConditionAction>(); }
}  // namespace
