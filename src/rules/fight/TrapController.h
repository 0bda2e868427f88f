#pragma once
#include "engine/world/component.h"
#include "rules/fight/QevGridCell.h"
#include "rules/items/effects/DamageCondition.h"

class Arena;
class ITurnTarget;

// A trap on one cell of the arena. It switches itself on and off by steps of the fight, or springs on every contact.
class TrapController : public Component {
 public:
  std::string particleOnEnable;
  std::string trapEnabledSound;
  std::string trapDisableSound;
  bool alwaysEnabled = false;
  CellTypes trapType = CellTypes::TRAP_STAY;
  int timeOn = 15;
  int timeOff = 10;  // 0: it never switches off
  int startDelay = 0;
  std::optional<DamageConditionEntry> damageCondition;
  float damageModifier = 0.4f;  // share of the match's reference health
  bool useEndInBorderForPositioning = false;
  float radius = 1.5f;  // of the volume in which a body touches it
  DESCRIBED_CLASS(TrapController)

  float GetDamage() const;
  // Hurts who stands there; returns it, or none.
  virtual AbstractFighter* GladiatorEnteredTrap(AbstractFighter* who);
  void SpringOnWhoStandsThere() { GladiatorEnteredTrap(nullptr); }  // for the clip of a cycling trap
  void StopAndHideTrap(bool hide);
  void Toggle(bool on);
  void ConfigureMyHex(bool enabled);

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnStart() override;
  void OnFrame() override;
  virtual void BodyEntered(AbstractFighter& who);

  Ref<QevGridCell> cell_;
  Ref<Arena> MyArena;

 private:
  void StepPreStarts(ITurnTarget*) { Cycle(); }
  void Cycle();
  void FighterKilled(AbstractFighter& who);
  bool trapEnabled_ = false;
  bool stopped_ = false;
  int turnCounter_ = 0;
  bool firstTime_ = true;
  bool wantsOn_ = true;
  std::vector<Ref<AbstractFighter>> inside_;
};

// A trap laid by a skill for one side: hidden from the other until it springs, once.
class SkillTrapController : public TrapController {
 public:
  static constexpr float TIME_TO_DESTROY_TRAP = 1;
  bool m_hideForEnemies = true;
  bool m_fireFriend = false;
  bool m_interruptEnemyStep = false;
  std::string m_instanciateParticles;
  std::string m_particlesWhenShowTrapToEnemies;
  DESCRIBED_CLASS(SkillTrapController)

  static SkillTrapController* InstanceTrap(const SkillTrapController& original, const AbstractFighter& executer,
                                           float damageModifier, const DamageConditionEntry* condition, HexCoord point,
                                           quat rotation);
  AbstractFighter* GladiatorEnteredTrap(AbstractFighter* who) override;
  void DestroyTrap();
  bool IsPlayer() const { return isPlayer_; }
  const std::string& ExecuterId() const { return executerId_; }
  bool TrapHasBeenDetected() const { return detected_; }

 protected:
  void BodyEntered(AbstractFighter& who) override;

 private:
  void ShowMesh(bool on);
  bool isPlayer_ = false;
  bool sprung_ = false;
  bool detected_ = false;
  std::string executerId_;
};
