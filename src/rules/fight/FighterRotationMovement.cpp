#include "rules/fight/FighterRotationMovement.h"

DESCRIBE(FighterRotationMovement) {
  type.Base<Component>();
  FIELDS(m_isDummy);
}

quat RotateTowards(quat from, quat to, float degrees) {
  float cosine = glm::dot(from, to);
  if (cosine < 0) {
    to = -to;
    cosine = -cosine;
  }
  float angle = glm::degrees(2 * std::acos(std::min(1.0f, cosine)));
  if (angle <= degrees || angle < 1e-3f) return to;
  return glm::normalize(glm::slerp(from, to, degrees / angle));
}

vec3 MoveTowards(vec3 from, vec3 to, float distance) {
  vec3 way = to - from;
  float length = glm::length(way);
  return length <= distance || length == 0 ? to : from + way / length * distance;
}

float AngleBetween(vec3 a, vec3 b) {
  float lengths = std::sqrt(glm::dot(a, a) * glm::dot(b, b));
  if (lengths < 1e-15f) return 0;
  return glm::degrees(std::acos(std::clamp(glm::dot(a, b) / lengths, -1.0f, 1.0f)));
}

// Whoever flies past is not looked up to with the whole body.
static vec3 Level(vec3 way) { return {way.x, 0, way.z}; }

void FighterRotationMovement::LookAtPoint(vec3 point, bool inmediate, std::function<void()> turnFinished) {
  if (m_isDummy) return;
  // Whoever waits for the end of a turn still hears of it when another one that nobody waits for takes its place.
  if (turnFinished || !turning_) onFinishLookAt_ = std::move(turnFinished);
  lookAtPoint_ = point;
  turning_ = true;
  if (inmediate) return RotateInmediately();
  // The feet step only under one who stands: any other clip would be left for it.
  Animator* animator = GetAnimator();
  if (!animator || animator->Current().group != "idle") return;
  SetStepping(AngleBetween(object->Forward(), Level(point - object->Position())) > 35);
}

void FighterRotationMovement::SetStepping(bool on) {
  if (stepping_ || on) GetAnimator()->SetBool("move", on);
  stepping_ = on;
}

void FighterRotationMovement::OnFrame() {
  if (!turning_) return;
  vec3 direction = Level(lookAtPoint_ - object->Position());
  if (direction != vec3(0))
    object->SetRotation(RotateTowards(object->Rotation(), LookAlong(direction), ROTATION_SPEED * Step()));
  if (AngleBetween(object->Forward(), direction) < 5) Finish();
}

void FighterRotationMovement::RotateInmediately() {
  if (turning_) Finish();
}

void FighterRotationMovement::Finish() {
  turning_ = false;
  SetStepping(false);
  FixRotation(lookAtPoint_ - object->Position());
  if (auto finished = std::exchange(onFinishLookAt_, nullptr)) finished();
}

void FighterRotationMovement::FixRotation(vec3 direction) {
  if (m_isDummy) return;
  direction = Level(direction);
  if (direction != vec3(0)) object->SetRotation(LookAlong(direction));
  vec3 angles = object->Euler();
  angles.y = std::nearbyint(angles.y / 30) * 30 + 1;
  object->SetEuler(angles);
}
