/*
 * Picks the body nearest to the line from the main camera through the finger, or none without a
 * camera.
 */
#include "rules/fight/BodyUnderFinger.h"

#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "rules/fight/AbstractFighter.h"

namespace {
constexpr float BODY_HEIGHT = 3, BODY_RADIUS = 1.1f;

// How far a line passes from the upright body that stands there.
float DistanceToBody(const Ray& ray, vec3 foot) {
  float nearest = std::numeric_limits<float>::max();
  for (float height : {0.3f, 1.2f, 2.1f, BODY_HEIGHT}) {
    vec3 to = foot + vec3(0, height, 0) - ray.from;
    // Taking away the part along the ray leaves the perpendicular distance, which holds only while
    // the direction has length one.
    nearest = std::min(nearest, glm::length(to - ray.direction * glm::dot(to, ray.direction)));
  }
  return nearest;
}
}  // namespace

AbstractFighter* BodyUnderFinger(const std::vector<AbstractFighter*>& among) {
  CameraView* camera = CameraView::Main();
  if (!camera) return nullptr;
  Ray ray = camera->RayThrough(Input::Get().Position());
  AbstractFighter* found = nullptr;
  // Starting at the radius makes it the limit too: bodies passed at 0.8 and 0.5 give the second,
  // one at exactly 1.1 gives none.
  float nearest = BODY_RADIUS;
  for (AbstractFighter* f : among)
    if (float distance = DistanceToBody(ray, f->object->Position()); distance < nearest) {
      nearest = distance;
      found = f;
    }
  return found;
}
