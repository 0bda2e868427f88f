#pragma once
#include "engine/base/event.h"
#include "rules/items/effects/DamageCondition.h"

class AbstractFighter;
class Object;

// What a fight shows over its fighters, counts for missions and asks of higher rooms. Nothing here may change a result;
// without a HUD nobody listens.
class CombatFeedback {
 public:
  enum class NextImage { DAMAGE, LIFE };
  enum class Quest { Stun, EnemyDamageFromObstacle, Push };

  static Event<Object&, float, AttackTypes, bool, DamageTypes> ShowDamageLabel;  // change of life, critical
  static Event<Object&, float> ShowLifeLabel;
  static Event<Object&, const DamageConditionEntry&> ShowConditionLabel;
  static Event<Object&, const DamageConditionEntry&, bool> ShowInmuneLabel;  // by the target's modifiers
  static Event<Object&, const std::string&, const std::string&> ShowIcon;    // icon, text
  static Event<Object&> ShowInterrumptedLabel;
  static Event<Object&, const std::string&, NextImage> SetNextImageForLabel;
  static Event<const std::string&> ShowError;  // a text key
  static Event<const std::string&> PlaySound;  // of the interface
  static Event<const std::string&, vec3> SoundAt;
  static Event<const std::string&, vec3> Effect;               // particles at a place
  static Event<const std::string&, vec3, vec3> EffectTowards;  // from a place in a direction
  static Event<Quest> CombatAction;
  static Event<AbstractFighter&> GladiatorKilled;
};

// The looks and sounds of one fighter, as a component beside it.
class FighterFeedback {
 public:
  virtual ~FighterFeedback() = default;
  virtual void OnHit(float damage) = 0;
  virtual void OnHitBlocked(bool dummy) = 0;
  virtual void OnFallOrJump(bool jump) = 0;
  virtual void DeadFx(AttackTypes attackType) = 0;
  virtual void OnFighterAttack() = 0;
  virtual void OnDummyHit() = 0;
  virtual void DodgeParticles(float delay) = 0;
  virtual void OnSkill() = 0;
  virtual void TogglePushed(bool on) = 0;
  virtual void PlayEnterArenaFX() = 0;
};

// Where a fighter's head turns.
class FighterGaze {
 public:
  virtual ~FighterGaze() = default;
  virtual void SetTarget(Object* target, bool jump) = 0;
};

// Marks and shadows under a fighter.
class FighterShadow {
 public:
  virtual ~FighterShadow() = default;
  virtual void Initialize() = 0;
  virtual void Toggle(bool on) = 0;
  virtual void FadeInShadows() = 0;
  virtual void FadeOutShadows() = 0;
};
