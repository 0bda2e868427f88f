/*
 * Moves animationObject along a Catmull-Rom spline and turns it towards a second spline of lookAt
 * points. Play sets it on the first point; OnFrame adds up the time, places the object, raises the
 * moments just passed and, at the end, hands the object to next and plays that. Without points or
 * an object, Play raises the finished event at once.
 */
#include "windows/fight/stage/intros/CameraPathAnimator.h"

#include <glm/gtx/spline.hpp>

DESCRIBE(CameraPathAnimator::Point) { FIELDS(at, lookAt, seconds); }
DESCRIBE(CameraPathAnimator::Moment) { FIELDS(at, name); }
DESCRIBE(CameraPathAnimator) {
  type.Base<Component>();
  FIELDS(points, moments, next, animationObject);
}

void CameraPathAnimator::Play() {
  isPlaying_ = !points.empty() && animationObject;
  time_ = 0;
  if (isPlaying_)
    Place(0);
  else
    AnimationFinishedEvent.Raise();
}

void CameraPathAnimator::Place(float time) {
  size_t i = 1;  // the point ahead
  // Takes off the stretches already behind. If points 1 and 2 have 2 and 4 seconds, a time of 3
  // stops at i = 2 with 1 second left, a share of 0.25. The seconds of point 0 are not read.
  for (; i < points.size() && time > points[i].seconds; ++i) time -= points[i].seconds;
  auto point = [&](size_t index) -> const Point& { return points[std::min(index, points.size() - 1)]; };
  // The spline needs a neighbour on either side; at the ends the first or the last point is used
  // twice.
  const Point &a = point(i > 1 ? i - 2 : 0), &b = point(i - 1), &c = point(i), &d = point(i + 1);
  float share = i < points.size() && c.seconds > 0 ? std::min(1.0f, time / c.seconds) : 1;
  vec3 at = glm::catmullRom(a.at, b.at, c.at, d.at, share);
  vec3 lookAt = glm::catmullRom(a.lookAt, b.lookAt, c.lookAt, d.lookAt, share);
  animationObject->SetPosition(at);
  if (lookAt != at) animationObject->SetRotation(LookAlong(lookAt - at));
}

void CameraPathAnimator::OnFrame() {
  if (!isPlaying_ || !animationObject) return;
  float before = std::exchange(time_, time_ + Step()), length = 0;
  for (size_t i = 1; i < points.size(); ++i) length += points[i].seconds;
  Place(time_);
  // Includes the start of the frame but not its end, so a moment on the border of two frames is
  // raised once.
  for (const Moment& m : moments)
    if (m.at >= before && m.at < time_) AnimationCustomEvent.Raise(m.name);
  if (time_ < length) return;
  isPlaying_ = false;
  // Raised before next plays, so that ScenarioIntro can move its subscriptions to next in time.
  AnimationFinishedEvent.Raise();
  if (!next) return;
  next->animationObject = animationObject;
  next->Play();
}
