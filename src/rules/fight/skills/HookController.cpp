/*
 * Moves a thrown hook through its phases: out to the target, a pause there, and back to the hand.
 * Throw starts the cycle; OnFrame advances it and raises one event as each phase ends. An attached
 * object overrides the computed position, so the hook then rides on it.
 */
#include "rules/fight/skills/HookController.h"

#include "rules/fight/ReplayClock.h"

DESCRIBE(HookController) {
  type.Base<Component>();
  FIELDS(grabTravelCurve, returnTravelCurve, grabTravelTime, waitingForPullTime, returnTravelTime);
}

void HookController::Throw(vec3 hand, vec3 targetPosition) {
  hand_ = hand;
  target_ = targetPosition;
  object->SetPosition(hand);
  vec3 way = target_ - hand_;
  if (way != vec3(0)) {
    object->SetRotation(LookAlong(way));
    offset_ = glm::cross(glm::normalize(way), vec3(0, 1, 0)) * 0.1f;
  }
  currentPoint_ = GetPoint();
  Next(Phase::OUT);
}

void HookController::Next(Phase phase) {
  phase_ = phase;
  time_ = 0;
}

void HookController::OnFrame() {
  if (phase_ == Phase::IN_HAND) return;
  if (HexCoord now = GetPoint(); std::exchange(currentPoint_, now) != now) ReplayClock::IncrementTickCount("HookCell");
  Move();
  if (attachedTo_) object->SetPosition(attachedTo_->Position() + vec3(0, 1, 0));
  StretchChain();
}

void HookController::Move() {
  float done = time_;
  // The time before this step is used, so a phase begins at 0. With a grabTravelTime of 2, half a
  // second gives the curve 0.25; a travel time of 0 skips the division.
  time_ += Step();
  switch (phase_) {
    case Phase::OUT:
      if (done < grabTravelTime)
        return object->SetPosition(glm::mix(hand_, target_, grabTravelCurve.At(done / grabTravelTime)));
      object->SetPosition(target_);
      // The phase changes before the event is raised, so listeners meet the hook in its new phase.
      Next(Phase::BITING);
      return GrabPositionReached.Raise();
    case Phase::BITING:
      if (done < waitingForPullTime) return;
      Next(Phase::BACK);
      ReplayClock::IncrementTickCount("HookPulls");
      return OnPull.Raise();
    case Phase::BACK:
      // The way back also ends once the hook is nearer than 5.5 units to the hand, however little
      // time has passed.
      if (done < returnTravelTime && glm::distance(object->Position(), hand_) >= DISTANCE_UMBRAL_TO_END_RETURN)
        return object->SetPosition(glm::mix(target_, hand_, returnTravelCurve.At(done / returnTravelTime)));
      object->SetPosition(hand_);
      Next(Phase::IN_HAND);
      ReplayClock::IncrementTickCount("HookReturned");
      return ReturnPositionReached.Raise();
    default:
      return;
  }
}

void HookController::StretchChain() {
  Object* chain = object->Find("Chain");
  vec3 way = hand_ - object->Position();
  if (!chain || way == vec3(0)) return;
  chain->SetRotation(LookAlong(way));
  chain->SetLocalScale(vec3(1, 1, glm::length(way)));
}
