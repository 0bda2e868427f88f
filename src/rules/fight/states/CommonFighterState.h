#pragma once
#include "core/FSM.h"
#include "rules/fight/AutoMode.h"
#include "rules/fight/hex/HexCoord.h"

class AbstractFighter;
class ITurnTarget;

// The states of a fighter. Each counts a tick of the replay clock when its entry is complete.
namespace FighterStates {

class CommonFighterState : public FSM::FSMState {
 public:
  void Init() override;
  virtual void Interrupt(ITurnTarget* who);
  virtual bool IsWaitingForPlayer() const { return false; }  // for a tap on the grid
  static const Type& StaticType();
  static void Describe(TypeBuilder<CommonFighterState>& type);

 protected:
  void EnterDone();
  AbstractFighter* myOwner = nullptr;
};

}  // namespace FighterStates
