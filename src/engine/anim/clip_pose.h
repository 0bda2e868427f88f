#pragma once
#include "engine/anim/pose.h"
#include "engine/world/component.h"

// Holds the models of its object in one moment of a clip.
class ClipPose : public Component, public PoseSource {
 public:
  std::string clip;    // a file of assets/clips
  std::string stance;  // the clip of the body's guard
  float time = 0;
  DESCRIBED_CLASS(ClipPose)

  const Pose& GetPose() const override;
  Pose PoseAt(float time) const;

 private:
  mutable Pose pose_;
};
