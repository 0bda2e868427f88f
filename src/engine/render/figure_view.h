#pragma once
#include "engine/anim/pose.h"
#include "engine/render/model_builder.h"
#include "engine/render/skeleton.h"
#include "engine/render/view.h"

// A gladiator: a body with its outfit and what it holds, posed by the animator of its object or above it.
class FigureView : public View {
 public:
  std::string body = "fighters/plain";
  std::string right, left, helmet, hair;  // models, or empty
  std::string swaps;                      // "team:crimson skin:skin-1"
  std::string form, beard;                // see FigureLook
  std::vector<std::string> marks;
  bool blinks = true;
  float shadow = 1;  // how dark the soft one under it is
  DESCRIBED_CLASS(FigureView)

  FigureLook GetFigure() const { return {body, right, left, helmet, hair, swaps, form, beard, marks}; }
  Bounds GetBounds() const override;
  // A place that moves with a bone, "R_Hand" or "Head", in the world; offset as on the standing body, from the joint.
  vec3 PlaceOf(std::string_view bone, vec3 offset = vec3(0)) const;
  mat4 BoneToWorld(std::string_view bone) const;  // the joint's frame
  vec3 Ground() const;  // below its hips: staged clips show it elsewhere than its object's place says

 protected:
  void Remember() override;
  void Draw(DrawList& list) override;

 private:
  friend class BladeTrail;
  Skeleton::Matrices Solve() const;
  bool HasEyesClosed(double time);
  double blink_ = -1;  // when the eyes close next
  std::optional<Pose> before_;
};

// The path that a blade has just taken, as a fading ribbon, while it is on. Stands beside a FigureView.
class BladeTrail : public View {
 public:
  bool isOn = true;
  bool inLeftHand = false;
  float from = 0.5f, to = 1.5f;  // along the weapon, from the fist
  float seconds = 0.15f;
  std::string colour = "marble";
  DESCRIBED_CLASS(BladeTrail)

 protected:
  void Remember() override;
  void Draw(DrawList& list) override;

 private:
  struct Edge {
    vec3 from{0}, to{0};
  };
  Edge EdgeOf(const Skeleton::Matrices& bones, const mat4& place) const;
  std::vector<Edge> PathOf(class ClipPose& still, const FigureView& figure) const;
  static std::vector<Edge> Rounded(const std::vector<Edge>& path);
  std::vector<Edge> path_;  // of the last steps, oldest first
};
