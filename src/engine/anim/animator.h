#pragma once
#include "engine/anim/pose.h"
#include "engine/world/component.h"

// A moment of a clip: calls the operation of that name on the object's components.
struct ClipEvent {
  std::string name;
  float time = 0;  // seconds from the start of the clip
  float number = 0;
  std::string text;  // an asset's path, or words
  DESCRIBED(ClipEvent)
};

// Length, events and curves drive the rules; the poses only drawing.
class Clip {
 public:
  std::string name;
  float length = 1;
  bool loops = false;
  vec3 rootVelocity{0};  // at speed 1
  std::vector<ClipEvent> events;
  const ClipEvent* FindEvent(std::string_view name) const;
  float CurveAt(std::string_view curve, float time) const;  // 0 where there is none
  bool HasCurve(std::string_view curve) const;
  static const Clip* Load(std::string_view path);

  struct Data;  // curves and poses
  std::shared_ptr<const Data> data;
  // Beginning with the stance of whoever plays it.
  Pose PoseAt(float time, const Pose& guard) const;
};

struct AnimatorState {
  std::string_view name;
  std::string_view tag;
  float seconds = 0;     // in the state, at its speed
  float length = 0;      // of its clip at speed 1
  float normalized = 0;  // grows past 1 while looping
  bool loops = false;
  const Clip* clip = nullptr;
};

// Plays a controller: a state machine over clips, in data. During a blend the current state is still the old one.
// Everything here works without drawing; clips advance in the clips phase of the stage's step.
class Animator : public Component, public PoseSource {
 public:
  std::string controller;  // path of the controller's file
  float speed = 1;
  bool appliesRootMotion = false;
  DESCRIBED_CLASS(Animator)

  void SetController(std::string path);
  void SetInteger(std::string_view parameter, int value);
  void SetFloat(std::string_view parameter, float value);
  // Reaches the value gradually; call it every frame.
  void SetFloat(std::string_view parameter, float value, float dampSeconds, float step);
  void SetBool(std::string_view parameter, bool value);
  void SetTrigger(std::string_view parameter);  // stays set until a transition uses it
  void ResetTrigger(std::string_view parameter);
  int GetInteger(std::string_view parameter) const;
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

  // Puts another clip in the place of the one that the controller names.
  void OverrideClip(std::string_view name, const Clip* clip);
  const Clip* GetClip(std::string_view name) const;

  vec3 RootVelocity() const;  // of the moment, turned with the object
  void LookAt(vec3 point, float weight);

  Event<const ClipEvent&> onClipEvent;  // after the named operations
  Event<const AnimatorState&> onStateEntered;
  Event<const AnimatorState&> onStateNearEnd;  // once, past nine tenths
  Event<const AnimatorState&> onStateExited;

  Animator();
  ~Animator() override;
  const Pose& GetPose() const override;  // what drawing reads
  std::pair<vec3, float> GetLookAt() const;

 protected:
  void OnCreate() override;
  void OnClips() override;

 private:
  class Inner;
  std::unique_ptr<Inner> inner_;
};
