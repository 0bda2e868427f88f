/*
 * Compares the feet of the current pose with the floor, sets a print and raises OnStep when one
 * lands, and draws a soft blob under each foot. Initialize has to find the figure and the marks
 * controller, or the component disables itself. Each late frame moves the shadows towards their
 * goal before it looks at the feet. The fighter's state machine reports pushes, which get a
 * PushMarks object of their own.
 */
#include "windows/fight/stage/fighter/FloorMarksAndShadows.h"

#include "engine/render/draw_list.h"
#include "engine/world/world.h"
#include "rules/fight/AbstractFighter.h"
#include "windows/fight/stage/fighter/PushMarks.h"

DESCRIBE(FloorMarksAndShadows) {
  type.Base<View>();
  FIELDS(footStepSize, verticalAnlgeRange, blobshadowScale);
}

namespace {
constexpr float AFTER_ENABLING = 0.1f;       // seconds in which feet are ignored
constexpr float SHADOW_FADE = 0.5f / 0.62f;  // a second: half of the opacity that a shadow has
const vec4 FOOT_SHADOW(0.12f, 0.04f, 0.10f, 0.38f);
constexpr float FOOT_RADIUS = 0.42f, SHADOW_ABOVE = 0.045f;
}  // namespace

void FloorMarksAndShadows::Initialize() {
  fighter_ = Get<AbstractFighter>();
  figure_ = object->GetInChildren<FigureView>();
  verticalLimitToUse_ = fighter_ ? VERTICAL_LIMIT : VERTICAL_LIMIT_CITY;
  marksController_ = World::Get().Find<FighterFloorMarksController>();
  if (!marksController_ || !figure_) return SetEnabled(false);
  // An OnEnable that ran before this had no fighter_ to subscribe to, so it is repeated now that
  // the references are set.
  OnEnable();
}

void FloorMarksAndShadows::OnEnable() {
  watchesFrom_ = GetClock().time + AFTER_ENABLING;
  if (fighter_ && fighter_->Fsm) fighter_->Fsm->OnStateChange.Add(this, &FloorMarksAndShadows::StateChanged);
}

void FloorMarksAndShadows::OnDisable() {
  if (fighter_ && fighter_->Fsm) fighter_->Fsm->OnStateChange.Remove(this, &FloorMarksAndShadows::StateChanged);
}

void FloorMarksAndShadows::StateChanged(FSM::FSMState*, FSM::FSMState* now) {
  if (now != &fighter_->pushedState || !marksController_) return;
  // Created under the controller, because PushMarks looks for its colour among its parents.
  World::Get().Create("PushMark", marksController_->object).Add<PushMarks>().Initialize(*fighter_);
  OnStep.Raise();
}

void FloorMarksAndShadows::Toggle(bool on) {
  // Stays off without a controller, since FootStep uses it unchecked. Strength and goal are set
  // together below, so no fade follows.
  SetEnabled(on && marksController_);
  SetShadows(fadesTo_ = on ? 1.0f : 0.0f);
}

void FloorMarksAndShadows::SetShadows(float strength) {
  shadows_ = strength;
  if (figure_) figure_->shadow = strength;
}

// Sets only the start and the goal. OnLateFrame covers the way at about 0.81 a second, so a full
// fade takes some 1.24 seconds.
void FloorMarksAndShadows::FadeShadows(float from, float to) {
  SetShadows(from);
  fadesTo_ = to;
}

const Pose* FloorMarksAndShadows::GetPose() const {
  auto* source = object->Get<PoseSource>();
  return source ? &source->GetPose() : nullptr;
}

void FloorMarksAndShadows::OnLateFrame() {
  if (shadows_ != fadesTo_) {
    float step = Step() * SHADOW_FADE;
    // Stops exactly at the goal, which is what lets the comparison of floats above turn false.
    SetShadows(shadows_ < fadesTo_ ? std::min(fadesTo_, shadows_ + step) : std::max(fadesTo_, shadows_ - step));
  }
  const Pose* pose = figure_ ? GetPose() : nullptr;
  if (!pose || GetClock().time < watchesFrom_) return;
  Watch(left_, pose->leftFoot);
  Watch(right_, pose->rightFoot);
}

// Counts one landing for each contact: hasLanded stays set until the foot is back at the limit or
// higher. A foot that is low but still tilted is not marked, so it can land in a later frame once
// it is level enough.
void FloorMarksAndShadows::Watch(Foot& foot, const Pose::Foot& now) {
  vec3 place = figure_->object->PointToWorld(now.at);
  if (place.y >= verticalLimitToUse_) {
    foot.hasLanded = false;
    return;
  }
  if (foot.hasLanded || std::abs(now.pitch) >= verticalAnlgeRange) return;
  foot.hasLanded = true;
  FootStep(place, FromEuler({0, now.yaw + object->Euler().y, 0}) * vec3(0, 0, 1));
}

void FloorMarksAndShadows::FootStep(vec3 point, vec3 direction) {
  double now = GetClock().time;
  // Both feet share this time. A landing that comes too early leaves no print, and its foot has to
  // rise before it can land again.
  if (now <= lastStep_ + MINIMUM_TIME_BETWEEN_FOOTSTEPS) return;
  lastStep_ = now;
  marksController_->SetStep(point, direction, footStepSize);
  OnStep.Raise();
}

void FloorMarksAndShadows::Draw(DrawList& list) {
  const Pose* pose = figure_ ? GetPose() : nullptr;
  if (!pose || shadows_ <= 0) return;
  for (const Pose::Foot* foot : {&pose->leftFoot, &pose->rightFoot}) {
    vec3 place = figure_->object->PointToWorld(foot->at);
    vec4 colour = FOOT_SHADOW;
    // At a height of 0.5 a full shadow keeps half of its 0.38 alpha, 0.19; from a height of 1
    // nothing is left to draw.
    colour.a *= shadows_ * std::max(0.0f, 1 - place.y);  // weaker under a raised foot
    if (colour.a > 0)
      list.marks.Blob({place.x, object->Position().y + SHADOW_ABOVE, place.z}, FOOT_RADIUS * blobshadowScale, colour);
  }
}
