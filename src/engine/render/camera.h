#pragma once
#include "engine/base/colour.h"
#include "engine/render/picture.h"
#include "engine/render/space.h"
#include "engine/world/component.h"

class LightRig;

// A look at a place from a distance, as scenes and thumbnails describe it; angles in degrees.
struct Viewpoint {
  vec3 at{0};
  float pitch = 40, yaw = 0;
  float distance = 30;
  float field = 35;  // vertical
  DESCRIBED(Viewpoint)
};

// An eye of the scene: it looks along the object's +z. All conversions are arithmetic, so they hold without a display
// and while the camera is switched off.
//
// Pixels count from the upper left corner of the picture that the camera makes; a viewport point runs from 0, 0 in its
// lower left corner to 1, 1. The third number is how far the point lies ahead of the camera.
class CameraView : public Component {
 public:
  float field =
      60;  // vertical, in degrees; a screen narrower than 16:9 sees more above and below instead of less aside
  float height = 0;  // of the seen part, without perspective; 0: with perspective
  float nearest = 0.3f, farthest = 1000;
  int layers = -1;  // those it sees, as a mask
  int depth = 0;    // higher ones draw over lower ones
  Colour background{0, 0, 0, 0};
  Ref<Object> only;     // draws this tree and nothing else
  Ref<LightRig> light;  // instead of the scene's
  DESCRIBED_CLASS(CameraView)

  // The one with the tag "MainCamera", else the first that draws to the screen; also while it is switched off.
  static CameraView* Main();

  // Draws into a texture of that size instead of the screen; 0 x 0 ends it. Without a display there is no texture.
  void SetPicture(int width, int height);
  bool HasPicture() const { return picture_.x > 0; }
  vec2 Pixels() const;  // of its picture or the screen
  TextureId Texture() const { return texture_; }

  void Look(const Viewpoint& from);

  mat4 FromWorld() const;  // to the camera's own space
  mat4 ToClip() const;     // from there to the picture
  vec3 WorldToPixel(vec3 world) const;
  vec3 WorldToViewport(vec3 world) const;
  vec3 PixelToWorld(vec3 pixel) const;
  vec3 ViewportToWorld(vec3 viewport) const;
  Ray RayThrough(vec2 pixel) const;
  vec2 PixelToViewport(vec2 pixel) const { return {pixel.x / Pixels().x, 1 - pixel.y / Pixels().y}; }
  vec2 ViewportToPixel(vec2 point) const { return {point.x * Pixels().x, (1 - point.y) * Pixels().y}; }

 private:
  friend class Renderer;
  float ShownField() const;  // in radians
  glm::ivec2 picture_{0};
  TextureId texture_ = 0;
};
