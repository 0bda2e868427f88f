#pragma once
#include "core/FSM.h"

class NewCombatHud;

// A state of the HUD. It finds its widgets in the HUD's layout when the HUD is made.
class HudState : public FSM::FSMState {
 public:
  void Init() override;

 protected:
  void HearPressedEnemies();  // who then tell about themselves
  NewCombatHud* myOwner = nullptr;
};
