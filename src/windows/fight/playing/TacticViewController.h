/*
 * Holds the tuning and the state of the tactic view, which moves from DISABLED to ENABLED by a
 * hard press, and through MAINTAIN back again after the release.
 */
#pragma once
#include "core/FSM.h"
#include "engine/base/curve.h"
#include "engine/render/floor_marks.h"

class Qev3DTouchController;

ENUM(TacticViewStates, int, ENABLED, DISABLED, MAINTAIN)

// Pressing hard slows the fight and lights up the cells of the arena, so that the player can look around and think.
class TacticViewController : public Component {
 public:
  // Maps pressure to the strength that both thresholds below are compared with.
  Curve preasureCurve = Curve::Through({{0, 0}, {1, 1}});
  // Not full durations: the opacity covers step / time of the remaining distance, so it slows down
  // as it nears the target.
  float colorChangeTimeEnable = 0.5f, colorChangeTimeDisable = 2;
  float enterTacticModeThreshold = 0.95f;
  float preassureThresholdForSlowMo = 0.3f;
  float timeToDisableTacticView = 3;
  DESCRIBED_CLASS(TacticViewController)

  static bool IsSupported();
  void ChangeState(TacticViewStates state);
  TacticViewStates CurrentState() const { return currentState; }

 protected:
  void OnStart() override;
  void OnFrame() override;

 private:
  void ListenCombatStateChanges(FSM::FSMState* before, FSM::FSMState* now);
  void Press(float pressure);
  void LetGo();
  void ToggleSlowMotion(bool on, bool ignoreState);
  void ChangeProjectorAlpha(float time);
  Routine DeactivateTacticMode();

  Ref<FloorMarks> projector;
  Ref<Qev3DTouchController> touchController;
  TacticViewStates currentState = TacticViewStates::DISABLED;
  float targetProjectorAlpha = 0;
  // False from a press that slows the fight until the release, which restores the speed once.
  bool isInDefaultTime = true;
  RoutineHandle deactivating_;
};
