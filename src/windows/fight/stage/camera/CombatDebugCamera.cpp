/*
 * Owns the states of the fight camera and switches between them on request. The calls that switch
 * return the animation time set in the state, so that a caller can wait for it. While enabled it
 * also hands combatState the object whose turn step starts.
 */
#include "windows/fight/stage/camera/CombatDebugCamera.h"

#include "engine/render/scenery_view.h"
#include "engine/world/world.h"
#include "rules/fight/TurnsManager.h"
#include "windows/fight/stage/intros/MatchIntro.h"

DESCRIBE(CombatDebugCamera) {
  type.Base<Component>();
  FIELDS(introState, combatState, showingResultsState, showingChestState, chooseFightersState, applySkillState);
}

CombatDebugCamera* CombatDebugCamera::Main() {
  CameraView* main = CameraView::Main();
  return main ? main->Get<CombatDebugCamera>() : nullptr;
}

void CombatDebugCamera::OnCreate() {
  view_ = Get<CameraView>();
  noise_ = Get<CameraNoiseAndShake>();
  auto* land = World::Get().Find<SceneryView>();
  // Done before the states are added, since several of them remember the camera's pose when they
  // are initialised.
  if (const Scenery* scenery = land ? land->GetScenery() : nullptr) view_->Look(scenery->view);
  fsm_ = FSM::CreateFSM(*this);
  fsm_->AddFSMState(
      {&introState, &combatState, &showingResultsState, &showingChestState, &chooseFightersState, &applySkillState});
  fsm_->ChangeState(&chooseFightersState);
}

void CombatDebugCamera::OnStart() {
  // With nobody on turn the target is cleared, and a camera that follows it stands still.
  TurnsManager::OnTurnStepStarts.Add(
      this, [this](ITurnTarget* who) { combatState.target = who ? who->GetGameObject() : nullptr; });
}

// The handler holds a pointer to this camera, so it must not outlive it.
void CombatDebugCamera::OnDisable() { TurnsManager::OnTurnStepStarts.RemoveAll(this); }

float CombatDebugCamera::StartIntro(MatchIntro* intro) {
  fsm_->ChangeState(&introState, {.intro = intro});
  return introState.introTime;
}

float CombatDebugCamera::ResetForNewRound() {
  fsm_->ChangeState(&introState, {.resetForNewRound = true});
  return introState.introTimeForNewRound;
}

float CombatDebugCamera::GoToShowingResultsState() {
  fsm_->ChangeState(&showingResultsState);
  return showingResultsState.animationTime;
}

float CombatDebugCamera::GoToShowingChestState(bool multiChests) {
  fsm_->ChangeState(&showingChestState, {.multiChests = multiChests});
  return showingChestState.animationTime;
}

float CombatDebugCamera::GetForwardDistanceToFloor() const {
  float down = -object->Forward().y;
  // Height over the downward slope: 30 high with a slope of 0.6 gives 50. A level or upward view
  // never reaches the floor, hence infinity.
  return down > 0 ? object->Position().y / down : std::numeric_limits<float>::infinity();
}
