/*
 * Flies a hammer to a point and back in two timed legs, which OnFrame drives after Throw has set
 * them up. On the way out it reports enemies in the cells it enters; on the way back it rises in
 * an arc and hits nobody. Once RotateToIdentity has found the catcher's figure, OnLateFrame keeps
 * the hammer in the hand.
 */
#include "rules/fight/ThrowableHammer.h"

#include "engine/render/figure_view.h"
#include "engine/render/particle_view.h"
#include "rules/fight/AbstractFighter.h"

DESCRIBE(ThrowableHammer) {
  type.Base<Component>();
  FIELDS(m_hammerReachTargetCurve, m_hammerReturnCurve, m_hammerReturnYCurve, totalTimeMultiplierForReturn);
}

namespace {
// Dividing by the length of the first axis takes out an even scale, which would otherwise spoil
// the quaternion.
quat RotationOf(const mat4& place) { return glm::quat_cast(glm::mat3(place) / glm::length(vec3(place[0]))); }
}  // namespace

void ThrowableHammer::Throw(AbstractFighter& executer, vec3 position, vec3 positionToReturn, float timeFlying,
                            float returnMaxHeight, PositionReached positionReached, EnemyHit enemyHit) {
  executer_ = executer;
  origin_ = object->Position();
  target_ = position;
  back_ = positionToReturn;
  // The multiplier is the share of the way out: 0.5 of a 1.2 second flight gives 0.6 seconds there
  // and 0.6 back.
  timeOut_ = totalTimeMultiplierForReturn * timeFlying;
  timeBack_ = timeFlying - timeOut_;
  returnMaxHeight_ = returnMaxHeight;
  positionReached_ = std::move(positionReached);
  enemyHit_ = std::move(enemyHit);
  // The thrower's cell counts as already visited, so nothing is checked until the hammer leaves
  // it.
  previousCoord_ = executer.GetPoint();
  time_ = 0;
  returning_ = false;
  thrown_ = true;
}

void ThrowableHammer::CheckForEnemyHit(HexCoord cell) {
  // If the thrower is gone the hammer flies on, but no more hits are reported.
  if (!executer_) return;
  QevGridCell* place = executer_->MyGrid->GetCell(cell);
  AbstractFighter* enemy = place ? place->GetFighterIfAny(!executer_->IsPlayer(), executer_, false) : nullptr;
  if (enemy) enemyHit_(*enemy);
}

void ThrowableHammer::MeetEnemies() {
  vec3 place = object->Position(), way = target_ - origin_;
  HexCoord cell = HexCoord::AtPosition(place);
  // Cells are checked only on entering a new one, not in each frame.
  if (cell == previousCoord_) return;
  previousCoord_ = cell;
  CheckForEnemyHit(cell);
  vec3 side = way == vec3(0) ? vec3(0) : glm::normalize(glm::cross(vec3(0, 1, 0), way)) * SIDE_COORD_OFFSET_METERS;
  // Probes 0.2 metres to either side catch a neighbouring cell when the path runs near an edge. A
  // probe that falls in the same cell is skipped.
  for (vec3 probe : {place - side, place + side})
    if (HexCoord beside = HexCoord::AtPosition(probe); beside != cell) CheckForEnemyHit(beside);
}

void ThrowableHammer::TurnBack() {
  returning_ = true;
  time_ = 0;
  origin_ = object->Position();
  target_ = back_;
}

void ThrowableHammer::OnFrame() {
  if (!thrown_) return;
  time_ += Step();
  float length = returning_ ? timeBack_ : timeOut_;
  float f = length > 0 ? time_ / length : 1;
  const Curve& curve = returning_ ? m_hammerReturnCurve : m_hammerReachTargetCurve;
  vec3 way = target_ - origin_;
  vec3 place = origin_ + way * std::clamp(curve.At(f), 0.0f, 1.0f);
  if (returning_) place.y += returnMaxHeight_ * m_hammerReturnYCurve.At(f);
  object->SetPosition(place);
  if (returning_) {
    // The 450 degrees are spread over the leg: a return of 0.5 seconds turns at 900 degrees a
    // second. The lower bound keeps a return time of 0 from dividing by zero.
    object->SetRotation(object->Rotation() *
                        FromEuler(vec3(0, 0, -DEGREES_TO_ROTATE_FOR_RETURN / std::max(0.01f, timeBack_) * Step())));
  } else {
    if (way != vec3(0)) object->SetRotation(LookAlong(way) * FromEuler(vec3(90, 0, 0)));
    MeetEnemies();
  }
  if (f < 1 || !thrown_) return;
  bool isBack = returning_;
  if (isBack)
    thrown_ = false;
  else
    TurnBack();
  positionReached_(place, isBack);
}

void ThrowableHammer::RotateToIdentity() {
  if (auto* trail = object->GetInChildren<ParticleView>()) trail->Stop();
  catcher_ = executer_ ? executer_->object->GetInChildren<FigureView>() : nullptr;
  // Stores the rotation relative to the hand, so the hammer doesn't jump when caught; OnLateFrame
  // then turns this remainder towards none.
  if (catcher_) turnInHand_ = glm::inverse(RotationOf(catcher_->BoneToWorld("R_Hand"))) * object->Rotation();
}

void ThrowableHammer::OnLateFrame() {
  constexpr float DEGREES_A_SECOND = 600;
  if (!catcher_) return;
  // At 600 degrees a second, a hammer caught 180 degrees off lies right after 0.3 seconds.
  turnInHand_ = RotateTowards(turnInHand_, quat(1, 0, 0, 0), DEGREES_A_SECOND * Step());
  mat4 hand = catcher_->BoneToWorld("R_Hand");
  object->SetPosition(vec3(hand[3]));
  object->SetRotation(RotationOf(hand) * turnInHand_);
}
