/*
 * Places the camera and converts points between world, viewport and pixels. Going out, a point
 * passes through FromWorld and ToClip; coming back, ViewportToWorld computes it from the field or
 * height without inverting a matrix. Both ways rely on Pixels and ShownField, so a change to the
 * projection has to reach both.
 */
#include "engine/render/camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/light.h"
#include "engine/render/screen.h"
#include "engine/world/world.h"

DESCRIBE(Viewpoint) { FIELDS(at, pitch, yaw, distance, field); }
DESCRIBE(CameraView) {
  type.Base<Component>();
  type.MakesObject();
  FIELDS(field, height, nearest, farthest, layers, depth, background, only, light);
}

// Searches depth first, parents before children. A tagged camera ends the search even if it draws
// into a picture; the fallback must draw to the screen. The result is null if neither exists.
CameraView* CameraView::Main() {
  CameraView* first = nullptr;
  std::function<CameraView*(const std::vector<Object*>&)> find = [&](const std::vector<Object*>& among) -> CameraView* {
    for (Object* o : among) {
      CameraView* camera = o->Get<CameraView>();
      if (camera && o->tag == "MainCamera") return camera;
      if (camera && !first && !camera->HasPicture()) first = camera;
      if (CameraView* found = find(o->Children())) return found;
    }
    return nullptr;
  };
  CameraView* main = find(World::Get().Roots());
  return main ? main : first;
}

void CameraView::SetPicture(int width, int height) {
  picture_ = {std::max(width, 0), std::max(height, 0)};
  if (!HasPicture()) texture_ = 0;
}

vec2 CameraView::Pixels() const { return HasPicture() ? vec2(picture_) : Screen::Size(); }

void CameraView::Look(const Viewpoint& from) {
  // The turn comes first, because Forward depends on it when the object is moved back from the
  // point looked at.
  object->SetEuler({from.pitch, from.yaw, 0});
  object->SetPosition(from.at - object->Forward() * from.distance);
  field = from.field;
  height = 0;
}

// Undoes the object's pose in reverse: first the position, then the turn. The conjugate is the
// inverse only while the rotation has unit length.
mat4 CameraView::FromWorld() const {
  // The object's scale does not matter to an eye.
  return glm::mat4_cast(glm::conjugate(object->Rotation())) * glm::translate(mat4(1), -object->Position());
}

float CameraView::ShownField() const {
  constexpr float COMPOSED_FOR = 16.0f / 9;
  vec2 pixels = Pixels();
  // Keeps the width seen at 16:9 on narrower screens. At 4:3 the factor is 1.33, so a field of 60
  // degrees opens to about 75. Pictures keep their field unchanged.
  float narrower = HasPicture() ? 1 : std::max(1.0f, COMPOSED_FOR * pixels.y / pixels.x);
  return 2 * std::atan(std::tan(glm::radians(field) / 2) * narrower);
}

mat4 CameraView::ToClip() const {
  vec2 pixels = Pixels();
  float aspect = pixels.x / pixels.y;
  if (height > 0) {
    float up = height / 2, aside = up * aspect;
    return glm::orthoLH_NO(-aside, aside, -up, up, nearest, farthest);
  }
  return glm::perspectiveLH_NO(ShownField(), aspect, nearest, farthest);
}

vec3 CameraView::WorldToViewport(vec3 world) const {
  vec4 own = FromWorld() * vec4(world, 1);
  vec4 clip = ToClip() * own;
  // Behind the camera the picture would be upside down; it keeps its side, and the distance is negative.
  float w = std::abs(clip.w) > 1e-6f ? std::abs(clip.w) : 1e-6f;
  return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, own.z};
}

// Reverses WorldToViewport for points ahead of the camera. With a shown field of 90 degrees and a
// distance of 10, half the view is 10 high, so a viewport y of 0.75 lies 5 above the axis.
vec3 CameraView::ViewportToWorld(vec3 viewport) const {
  vec2 pixels = Pixels(), side = vec2(viewport) * 2.0f - 1.0f;
  float up = height > 0 ? height / 2 : std::tan(ShownField() / 2) * viewport.z;
  vec3 own(side.x * up * pixels.x / pixels.y, side.y * up, viewport.z);
  return object->Position() + object->Rotation() * own;
}

vec3 CameraView::WorldToPixel(vec3 world) const {
  vec3 point = WorldToViewport(world);
  return {ViewportToPixel(vec2(point)), point.z};
}

vec3 CameraView::PixelToWorld(vec3 pixel) const { return ViewportToWorld({PixelToViewport(vec2(pixel)), pixel.z}); }

Ray CameraView::RayThrough(vec2 pixel) const {
  // Two depths give the direction with perspective and without, where rays are parallel. The ray
  // starts at the nearest distance, not at the eye.
  vec3 from = PixelToWorld({pixel, nearest}), to = PixelToWorld({pixel, nearest + 1});
  return {from, glm::normalize(to - from)};
}
