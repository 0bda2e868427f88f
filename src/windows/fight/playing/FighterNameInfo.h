#pragma once
#include "windows/fight/playing/FighterFloatingWidget.h"

class CombatManager;
class NameTag;

// A fighter's class, name and power over its head, while the player places gladiators.
class FighterNameInfo : public Component {
 public:
  vec3 offset{0};  // from the head, turned with the fighter
  DESCRIBED_CLASS(FighterNameInfo)
  void Initialize(AbstractFighter& fighter);
  static void Explain(AbstractFighter& fighter, Object& on);  // in the tooltip of what he carries
  Ref<AbstractFighter> Fighter;

 private:
  void SetPower();
  void AllEnemiesInitialized(CombatManager&);
  NameTag& Tag() const;
};
