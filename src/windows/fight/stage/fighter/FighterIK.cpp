/*
 * Turns a fighter's head towards a target through the animator. SetTarget switches the component
 * on and chooses whom to look at; each frame then moves the looked-at point towards the target at
 * a limited speed and eases the weight in or out by the animation state.
 */
#include "windows/fight/stage/fighter/FighterIK.h"

#include "windows/fight/stage/ArenaStage.h"

DESCRIBE(FighterIK) {
  type.Base<Component>();
  FIELDS(ikVerticalOffset);
}

namespace {
constexpr float WEIGHT_SPEED = 8, LEAST_WEIGHT = 0.01f;
constexpr float FAR = 180;                     // squared distance at which the curve ends
constexpr float BEHIND = -1.5f, AHEAD = 0.1f;  // points behind the body are not looked at

bool MayLookAround(std::string_view state) { return state == "Movement" || state == "IdleNormal" || state == "Dodge"; }
}  // namespace

void FighterIK::OnCreate() {
  animator_ = Get<Animator>();
  SetEnabled(false);
}

void FighterIK::SetTarget(Object* target, bool overrideCurrentLookAtPosition) {
  if (!ArenaStage::Instance() || !animator_) return;
  SetEnabled(true);
  // The glance sets out from the old target. This has to follow SetEnabled, since OnEnable puts
  // both positions straight ahead.
  if (selectedTarget_) currentLookAtPosition_ = selectedTarget_->Position();
  selectedTarget_ = target;
  if (overrideCurrentLookAtPosition && target) currentLookAtPosition_ = lookAtPosition_ = target->Position();
}

void FighterIK::OnEnable() { currentLookAtPosition_ = lookAtPosition_ = Ahead(); }
void FighterIK::OnDisable() {
  if (animator_) animator_->LookAt(vec3(0), 0);
}

void FighterIK::OnFrame() {
  weightTarget_ = MayLookAround(animator_->Current().name) ? 1.0f : 0.0f;
  vec3 way = lookAtPosition_ - currentLookAtPosition_;
  float most = LOOKAT_SPEED * Step(), length = glm::length(way);
  // Dividing is harmless for a way of zero, since it happens only when the length exceeds most.
  currentLookAtPosition_ += length > most ? way / length * most : way;
  currentWeight_ += (weightTarget_ - currentWeight_) * std::min(1.0f, WEIGHT_SPEED * Step());
  if (currentWeight_ < LEAST_WEIGHT) return animator_->LookAt(currentLookAtPosition_, 0);

  vec3 towards = currentLookAtPosition_ - object->Position();
  // The distance in front of the body, not an angle: a point 0.7 behind gives (-0.7 + 1.5) / 1.6 =
  // 0.5, which squared below leaves a quarter of the weight.
  float facing = std::clamp((glm::dot(object->Forward(), towards) - BEHIND) / (AHEAD - BEHIND), 0.0f, 1.0f);
  lookAtPosition_ = selectedTarget_ ? selectedTarget_->Position() : Ahead();
  float raised = 10 * ikVerticalOffset.At(glm::dot(towards, towards) / FAR);
  animator_->LookAt(currentLookAtPosition_ + vec3(0, raised, 0), facing * facing * currentWeight_);
}
