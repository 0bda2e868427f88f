#pragma once
#include "engine/render/camera.h"
#include "engine/ui/rect.h"

// Keeps its rectangle over a thing of the scene: names, life, buttons over a building. The rectangle hangs in a parent
// that covers the whole canvas; it is not seen while the place is behind the camera.
class Follow : public Component {
 public:
  Ref<Object> target;
  Ref<CameraView> camera;    // none: the main one
  vec3 offset{0};            // from the target, in the world
  vec2 shift{0};             // on the canvas
  bool staysInside = false;  // at the edge of the screen rather than beyond it
  bool leaves = false;       // but goes when its target does: with the place where that stands
  bool lingers = false;      // or with the last of it that can be pressed, such as a roof at the lower edge
  Margins taken;             // of the screen, by others, for who stays inside
  // At the edge, beside others that do, rather than on them. Where one goes, the others move up when nobody has gone
  // for a moment: a finger that takes one after the other finds each where it was.
  bool keepsApart = false;
  float beside = 0;  // width of what hangs on its end side, which needs room, too
  DESCRIBED_CLASS(Follow)
  void Now();
  // Where a place of the world is seen on the canvas; none behind the camera.
  static std::optional<vec2> OnCanvas(const CameraView& camera, vec3 world);

 protected:
  void OnEnable() override { Now(); }
  void OnDisable() override;
  void OnLateFrame() override { Now(); }

 private:
  bool KeepsPlace() const;
  vec2 BesideOthers(vec2 at, vec2 size) const;
  vec2 at_{0}, size_{0};   // on the canvas, before it is mirrored, with what hangs beside
  bool isAtEdge_ = false;  // pushed there
  int leftWith_ = 0;       // those who went one soon after the other
};
