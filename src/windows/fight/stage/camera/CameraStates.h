#pragma once
#include "core/FSM.h"
#include "engine/world/tween.h"

class AbstractFighter;
class CombatDebugCamera;
class MatchIntro;

// What the combat camera does at each stage of a match.
namespace CameraStates {

class CameraState : public FSM::FSMState {
 public:
  void Init() override;
  DESCRIBED(CameraState)

 protected:
  void TurnTowards(vec3 point, float share);
  CombatDebugCamera* camera_ = nullptr;
};

// Drops from above into the view of the placement, or leaves the camera to the match's own intro.
class IntroState : public CameraState {
 public:
  struct Entry {
    MatchIntro* intro = nullptr;
    bool resetForNewRound = false;
  };
  vec3 initialPosition{0, 55, 0};
  vec3 initialRotation{90, 0, 0};
  float introTime = 0.5f;
  float introTimeForNewRound = 0.5f;
  void Init() override;
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
  DESCRIBED(IntroState)

 private:
  void Fly(vec3 position, vec3 rotation, float seconds);
  vec3 originalPosition_{0}, originalRotation_{0};
  bool hasIntro_ = false;
};

// Keeps the view in which gladiators are placed.
class ChooseFightersState : public CameraState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void OnLateFrame() override;
  DESCRIBED(ChooseFightersState)

 private:
  vec3 originalPosition_{0};
};

// Frames all who fight, and those who have just fallen.
class CombatState : public CameraState {
 public:
  static constexpr float CAMERA_ZOOM_EMPIRIC_VALUE = 880728;  // squared, on a picture 720 high
  float minCameraDistance = 25;
  float maxCameraZoom = 55;      // on narrow screens
  float minCameraZoom = 37.66f;  // on wide ones
  float minZPosition = -39;
  float xRange = 11;
  float minMarginX = 0, maxMarginX = 0, minMarginY = 0, maxMarginY = 50;
  bool move = false, rotate = false, followCurrentStepTarget = false;

  Ref<Object> target;  // whose turn it is

  void Init() override;
  void Enter(const FSMParameters& parameters) override;
  void OnLateFrame() override;
  // A killing blow from near by; the framing goes on when it lands.
  void MemorableDeathCamera(AbstractFighter& attacker, AbstractFighter& target);
  void SetPointToIncludeInCamera(vec3 point, bool toggle);
  float ZoomForAspectRatio() const;
  DESCRIBED(CombatState)

 private:
  struct FighterDeathContainer {
    Ref<AbstractFighter> fighter;
    double diedAt;  // of the screen's clock
  };
  vec3 GetFightersCenter();
  void NoteWhoFell();
  bool IsIncluded(const AbstractFighter& fighter) const;

  vec3 initialForward_{0, 0, 1};
  vec3 framed_{0};  // where it stands when nothing shakes it
  float maxDistanceBetweenFighters_ = 0;
  std::optional<double> shotEnds_;  // of a killing blow, at the latest
  std::optional<vec3> extraPositionToIncludeInCamera_;
  std::vector<vec2> positionsToIncludeInCamera_;
  std::vector<FighterDeathContainer> deadFighters_;
};

// The view from which skills are aimed.
class ApplySkillState : public CameraState {
 public:
  float smooth = 10;
  void Init() override;
  void OnFrame() override;
  DESCRIBED(ApplySkillState)

 private:
  vec3 position_{0};
  quat rotation_{1, 0, 0, 0};
};

class ShowingResultsState : public CameraState {
 public:
  float animationTime = 2;
  std::string cameraPositionAnchorTag = "ShowingResultsPositionAnchor";
  std::string cameraLookAtAnchorTag = "ShowingResultsLookAtAnchor";
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;
  DESCRIBED(ShowingResultsState)

 private:
  Ref<Object> lookAt_;
};

class ShowingChestState : public CameraState {
 public:
  struct Entry {
    bool multiChests = false;
  };
  std::string chestCameraPositionAnchorTag = "ShowingChestCameraPositionAnchor";
  std::string chestCameraLookAtAnchorTag = "ShowingChestCameraLookAtAnchor";
  std::string multiChestsCameraPositionAnchorTag = "ShowingMultiChestsCameraPositionAnchor";
  std::string multiChestsCameraLookAtAnchorTag = "ShowingMultiChestsCameraLookAtAnchor";
  float animationTime = 2;
  float fovForMultiChests = 30;
  void Enter(const FSMParameters& parameters) override;
  void OnLateFrame() override;
  DESCRIBED(ShowingChestState)

 private:
  Ref<Object> lookAt_;
};

}  // namespace CameraStates
