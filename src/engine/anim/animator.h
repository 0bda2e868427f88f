#pragma once
#include "engine/anim/clip.h"
#include "engine/world/component.h"

// What an animator plays. Its texts belong to the controller and stay valid.
struct AnimatorState {
  std::string_view name;
  std::string_view tag;
  std::string_view group;
  float seconds = 0;     // in the state, at its speed
  float length = 0;      // of its clip at speed 1
  float normalized = 0;  // grows past 1 while looping
  bool loops = false;
  const Clip* clip = nullptr;
};

// Plays a controller: a state machine over clips, in data. During a blend the current state is still the old one.
// Everything here works without drawing; clips advance in the clips phase of a step, on the object's clock.
//
// An event of a clip calls the operation of its name on every component of the object that has one.
class Animator : public Component, public PoseSource {
 public:
  std::string controller;  // path of the controller's file, or of a clip that is played alone
  float speed = 1;
  bool appliesRootMotion = false;
  DESCRIBED_CLASS(Animator)

  void SetController(std::string path);
  void Restart();  // in its first state, with the parameters of the beginning
  void SetInteger(std::string_view parameter, int value);
  void SetFloat(std::string_view parameter, float value);
  // Reaches the value gradually; call it every frame.
  void SetFloat(std::string_view parameter, float value, float dampSeconds, float step);
  void SetBool(std::string_view parameter, bool value);
  void SetTrigger(std::string_view parameter);  // stays set until a transition uses it, or one from anywhere is taken
  void ResetTrigger(std::string_view parameter);
  float GetFloat(std::string_view parameter) const;
  bool GetBool(std::string_view parameter) const;

  void Play(std::string_view state, float normalizedTime = 0);
  void CrossFade(std::string_view state, float seconds);
  AnimatorState Current() const;
  AnimatorState Next() const;  // an empty name outside a blend
  bool IsBlending() const;
  bool HasState(std::string_view state) const;
  std::vector<const Clip*> Clips() const;
  float CurveAt(std::string_view curve) const;  // of the current clip, now

  // Puts another clip in the place of the one that the controller names; none takes it away again.
  void OverrideClip(std::string_view name, const Clip* clip);
  const Clip* GetClip(std::string_view name) const;

  vec3 RootVelocity() const;  // of the moment, turned with the object
  // The head follows a point of the world as far as a neck can.
  void LookAt(vec3 point, float weight);
  std::pair<vec3, float> GetLookAt() const;

  Event<const ClipEvent&> onClipEvent;         // after the named operations
  Event<const AnimatorState&> onStateEntered;  // when the blend to it begins
  Event<const AnimatorState&> onStateNearEnd;  // once a run: past nine tenths, or when it is cut short
  Event<const AnimatorState&> onStateExited;

  Animator();
  ~Animator() override;
  const Pose& GetPose() const override;  // what drawing reads

 protected:
  void OnCreate() override;
  void OnClips() override;

 private:
  class Player;
  std::unique_ptr<Player> player_;
};
