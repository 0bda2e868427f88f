#pragma once
#include "engine/world/component.h"

ENUM(CombatTimeControllerStates, int, NORMAL, X2, TACTIC_VIEW, PAUSE)

// The speed of the stage during a fight. A slow motion or a pause goes back to what it interrupted.
class CombatTimeController : public Component {
 public:
  static constexpr float X2_MULTIPLIER = 2;
  static constexpr float TACTIC_VIEW_MULTIPLIER = 0.3f;
  static constexpr float TIMESCALE_CHANGE_SPEED = 2;  // a second of the stage
  DESCRIBED_CLASS(CombatTimeController)

  void ChangeToState(CombatTimeControllerStates state, bool instant);
  void Restore(bool instant);  // once for each change
  void Pause(bool pause);
  void SetTimeScale(float scale, bool instant);
  void BlockTimeChanges(bool block) { blocked_ = block; }
  void GuaranteeNormalTimeAndBlock();
  CombatTimeControllerStates GetCurrentState() const { return state_; }
  static float ScaleOf(CombatTimeControllerStates state);

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void Change(CombatTimeControllerStates state, bool instant);
  void Approach();
  CombatTimeControllerStates state_ = CombatTimeControllerStates::NORMAL;
  CombatTimeControllerStates last_ = CombatTimeControllerStates::NORMAL;
  std::optional<float> target_;
  bool restored_ = false;
  bool blocked_ = false;
};
