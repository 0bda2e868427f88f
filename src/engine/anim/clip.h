#pragma once
#include "engine/anim/pose.h"
#include "engine/base/type.h"

// A moment of a clip: calls the operation of that name on the object's components.
struct ClipEvent {
  std::string name;
  float time = 0;  // seconds from the start of the clip
  float number = 0;
  std::string text;  // an asset's path, or words
  DESCRIBED(ClipEvent)
};

// What happens in a stretch of time, from a file of assets/clips/:
//
//   <clip length=".95" loop="yes" velocity="0 0 3">
//     <event at=".42" call="AttackHitAnimationEvent" number="1" text="…"/>
//     <curve name="movementCurveControlled" keys="0 0  .4 1"/>      time and value, in straight lines
//     <track of="Title" field="alpha" keys="0 0; .3 1" ease="out"/>  a field of a part of the object; see field_track.h
//     <key at="0" pose="guard"/>                                     a pose; see pose_track.h
//   </clip>
//
// Length, events and curves drive the rules, the poses only drawing. Clips are shared and never change.
class Clip {
 public:
  std::string name;
  float length = 1;
  bool loops = false;
  vec3 rootVelocity{0};           // at speed 1
  std::vector<ClipEvent> events;  // in order of time
  const ClipEvent* FindEvent(std::string_view name) const;
  float CurveAt(std::string_view curve, float time) const;  // 0 where there is none
  bool HasCurve(std::string_view curve) const;
  static const Clip* Load(std::string_view path);  // "clips/walk"

  struct Data;  // curves, tracks and poses
  std::shared_ptr<const Data> data;
  Pose PoseAt(float time, const Pose& guard) const;
  const std::vector<class FieldTrack>& Tracks() const;
};
