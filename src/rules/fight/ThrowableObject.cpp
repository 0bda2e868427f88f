/*
 * Sends an object after one fighter, aiming again at his present position in each frame. On
 * arrival it raises OnCollision once and destroys itself; if the target vanishes first, it goes
 * without the event. The throw and each change of cell add a tick to the ReplayClock.
 */
#include "rules/fight/ThrowableObject.h"

#include "rules/fight/AbstractFighter.h"
#include "rules/fight/ReplayClock.h"

DESCRIBE(ThrowableObject) { type.Base<Component>(); }

namespace {
constexpr float SPEED = 30;  // metres a second

vec3 BreastOf(const AbstractFighter& fighter) { return fighter.object->Position() + vec3(0, 2, 0); }
}  // namespace

void ThrowableObject::Throw(AbstractFighter& who, AbstractFighter& target) {
  target_ = target;
  LookAtGoal(BreastOf(target));
  IsThrowed = true;
  ReplayClock::IncrementTickCount("Thrown");
  vec3 way = QevGrid::GetPosition(target.GetPoint()) - QevGrid::GetPosition(who.GetPoint());
  // A tenth of a metre sideways to the path; if both stand on one cell there is no direction and
  // the offset stays as it was.
  if (way != vec3(0)) offset_ = glm::cross(glm::normalize(way), vec3(0, 1, 0)) * 0.1f;
  currentPoint_ = HexCoord::AtPosition(object->Position() + offset_);
}

void ThrowableObject::LookAtGoal(vec3 goal) {
  vec3 way = goal - object->Position();
  if (way != vec3(0)) object->SetRotation(LookAlong(way));
}

void ThrowableObject::OnFrame() {
  if (!IsThrowed) return;
  if (!target_) {
    IsThrowed = false;
    return object->Destroy();
  }
  vec3 goal = BreastOf(*target_);
  object->SetPosition(MoveTowards(object->Position(), goal, SPEED * Step()));
  LookAtGoal(goal);
  vec3 left = goal - object->Position();
  // The distance is squared, so arrival counts from about 0.32 metres.
  if (glm::dot(left, left) < 0.1f) return HasArrive();
  HexCoord now = HexCoord::AtPosition(object->Position() + offset_);
  if (std::exchange(currentPoint_, now) != now) ReplayClock::IncrementTickCount("ThrownCell");
}

void ThrowableObject::HasArrive() {
  IsThrowed = false;
  // The state is cleared before the event, so handlers find the flight already over.
  Ref<AbstractFighter> struck = std::exchange(target_, nullptr);
  OnCollision.Raise(*struck);
  object->Destroy();
}
