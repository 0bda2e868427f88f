#pragma once
#include "engine/render/camera.h"
#include "windows/fight/stage/camera/CameraNoiseAndShake.h"
#include "windows/fight/stage/camera/CameraStates.h"

class MatchIntro;

// The camera of every fight, on the arena's main camera: it frames the fighters, and has a view of its own for the
// start, for aiming skills, for the results and for chests. Switches that somebody waits for return their length.
class CombatDebugCamera : public Component {
 public:
  static constexpr float DEATH_DELAY = 1.5f;  // seconds in which the dead stay in view
  static constexpr const char* INTRO_CAMERA_ANCHOR_NAME = "IntroCameraAnchor";

  CameraStates::IntroState introState;
  CameraStates::CombatState combatState;
  CameraStates::ShowingResultsState showingResultsState;
  CameraStates::ShowingChestState showingChestState;
  CameraStates::ChooseFightersState chooseFightersState;
  CameraStates::ApplySkillState applySkillState;
  DESCRIBED_CLASS(CombatDebugCamera)

  static CombatDebugCamera* Main();  // of the arena that is shown, or none

  float StartIntro(MatchIntro* intro);
  float ResetForNewRound();
  void GoToCombat() { fsm_->ChangeState(&combatState); }
  void GoToApplySkill() { fsm_->ChangeState(&applySkillState); }
  float GoToShowingResultsState();
  float GoToShowingChestState(bool multiChests);
  float GetForwardDistanceToFloor() const;

  FSM& Fsm() const { return *fsm_; }
  CameraView& View() const { return *view_; }
  CameraNoiseAndShake* noiseAndShake() const { return noise_; }
  vec3 Offset() const { return noise_ && noise_->IsEnabled() ? noise_->GetCurrentNoiseAndShake() : vec3(0); }

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnDisable() override;

 private:
  Ref<FSM> fsm_;
  Ref<CameraView> view_;
  Ref<CameraNoiseAndShake> noise_;
};
