#pragma once
#include "data/enums/AttackTypes.h"
#include "rules/fight/states/CommonFighterState.h"

class ActionController;
class SkillScriptableObject;

namespace FighterStates {

// Carrying out a skill that broke into the order of play.
class ExecuteManualAction : public CommonFighterState {
 public:
  struct Entry {
    ActionController* action = nullptr;
    SkillScriptableObject* skill = nullptr;
    bool duplicated = false;
  };
  static constexpr float MAX_TIME_WAITING_ANIMATION_STARTS = 0.5f;
  static constexpr float SECURITY_TIME_BEFORE_EXIT = 10;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;
  void Interrupt(ITurnTarget* who) override;
  void ChangeToNextState();
  ActionController* GetActionController() const;
  DESCRIBED(ExecuteManualAction)

 private:
  Routine ExitWhenSkillAnimationEnds();
  void ExitWhenActionEnds(ActionController& action);
  void OnAttackReceived(AbstractFighter* other, AttackTypes attackType, float totalDamage);
  Ref<Component> action_;
  RoutineHandle waiting_;
  bool endsWithAction_ = false;  // else the skill's effect lasts longer than its clip
  bool interrupted_ = false;
};

}  // namespace FighterStates
