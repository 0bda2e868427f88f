#pragma once
#include "engine/anim/pose.h"
#include "engine/world/component.h"

// Holds the models of its object in one moment of a clip, or plays it with nothing else around it.
class ClipPose : public Component, public PoseSource {
 public:
  std::string clip;    // a file of assets/clips
  std::string stance;  // the clip of the body's guard
  float time = 0;
  float speed = 0;  // plays on, again and again
  DESCRIBED_CLASS(ClipPose)

  const Pose& GetPose() const override;
  Pose PoseAt(float time) const;
  static float LengthOf(const std::string& clip);  // below 0: there is no such clip

 protected:
  void OnFrame() override;

 private:
  mutable Pose pose_;
};
