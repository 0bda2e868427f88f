#pragma once
#include "windows/fight/playing/ApplyingSkillState.h"
#include "windows/fight/playing/DragToGiveOrderController.h"

// What the player's hands do in a fight: a tap on an enemy or a drag to it is an order, a chosen skill is aimed. Orders
// can be drawn before it begins, too. It lives on the stage, so that every order falls between two steps of the fight.
class FightSteering : public Component {
 public:
  DESCRIBED_CLASS(FightSteering)
  bool IsAiming() const { return Fsm && Fsm->GetCurrentState() == &applyingSkillState; }
  ApplyingSkillState applyingSkillState;
  Ref<FSM> Fsm;

 protected:
  void OnCreate() override;
  void OnLateFrame() override;
  void OnDestroy() override;

 private:
  class PlacingState : public FSM::FSMState {
   public:
    void OnFrame() override;
  };
  class CombatState : public FSM::FSMState {
   public:
    void Enter(const FSMParameters& parameters) override;
    void Exit(FSMState* nextState) override;
    void OnFrame() override;

   private:
    void HandleOnSkillStatusChanged(SkillCombatInfo& button, ActiveSkillSO& skill, bool selected);
    void Tap();
    bool isSpent_ = false;  // the release of this step: it has used a skill
  };
  void ListenCombatStateChanges(FSM::FSMState* before, FSM::FSMState* now);
  void NoteTouch(vec2 at);
  DragToGiveOrderController& Drags() const { return *Get<DragToGiveOrderController>(); }
  FSM::FSMState restingState_;  // there is nobody to steer, or a record plays
  PlacingState placingState_;
  CombatState combatState_;
  bool isOnExplanation_ = false;  // the last touch, which has closed it
};
