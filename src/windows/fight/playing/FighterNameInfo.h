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
  Ref<AbstractFighter> Fighter;

 private:
  void SetPower();
  void AllEnemiesInitialized(CombatManager&);
  NameTag& Tag() const;
};
