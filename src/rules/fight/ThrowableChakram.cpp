/*
 * Flies an object along straight sections through the given points and back to the hand. Throw
 * shares the total time among the sections by their length, which keeps the speed even, and
 * OnFrame then moves through them one at a time. The callback is told of the end of each section,
 * the return included.
 */
#include "rules/fight/ThrowableChakram.h"

DESCRIBE(ThrowableChakram) {
  type.Base<Component>();
  FIELDS(m_maxLateralOffset, m_lateralOffsetCurve);
}

std::vector<float> ThrowableChakram::CalculateFlyingSectionDistances(const std::vector<vec3>& positions,
                                                                     vec3 returnPosition, float& total) const {
  std::vector<float> distances;
  vec3 from = object->Position();
  total = 0;
  auto add = [&](vec3 to) {
    distances.push_back(glm::distance(from, to));
    total += distances.back();
    from = to;
  };
  for (vec3 p : positions) add(p);
  add(returnPosition);
  return distances;
}

std::vector<float> ThrowableChakram::CalculateSectionsFlyingTimes(float totalFlyingTime,
                                                                  const std::vector<vec3>& positions,
                                                                  vec3 returnPosition) const {
  float total = 0;
  std::vector<float> times = CalculateFlyingSectionDistances(positions, returnPosition, total);
  // Sections of 2, 3 and 5 metres in 2 seconds take 0.4, 0.6 and 1 second. With no distance at all
  // each time is 0, which OnFrame takes as already arrived.
  for (float& t : times) t = total > 0 ? t / total * totalFlyingTime : 0;
  return times;
}

void ThrowableChakram::Throw(std::vector<vec3> positions, vec3 positionToReturn, float timeFlying,
                             PositionReached callback) {
  // Must come before the move below, which empties the parameter.
  sectionFlyingTimes_ = CalculateSectionsFlyingTimes(timeFlying, positions, positionToReturn);
  positions_ = std::move(positions);
  positions_.push_back(positionToReturn);
  positionReached_ = std::move(callback);
  section_ = 0;
  thrown_ = true;
  CalculateNextTarget();
}

void ThrowableChakram::CalculateNextTarget() {
  // A section starts from where the object really is, and time left over from the previous one is
  // dropped.
  origin_ = object->Position();
  time_ = 0;
}

void ThrowableChakram::OnFrame() {
  if (!thrown_) return;
  time_ += Step();
  float length = sectionFlyingTimes_[section_];
  float progress = length > 0 ? time_ / length : 1;
  vec3 way = positions_[section_] - origin_;
  vec3 reached = origin_ + way * std::min(progress, 1.0f);
  vec3 direction = way == vec3(0) ? object->Forward() : glm::normalize(way);
  vec3 place = reached;
  // The first section is flown straight. Later ones swing aside, with the default curve by up to
  // 1.2 metres halfway and back to 0 at the end.
  if (section_ >= 1)
    place += glm::cross(direction, vec3(0, -1, 0)) * (m_maxLateralOffset * m_lateralOffsetCurve.At(progress));
  object->SetPosition(place);
  spin_ = std::fmod(spin_ + Step() * ROTATION_SPEED, 360.0f);
  object->SetRotation(LookAlong(direction) * FromEuler(vec3(0, spin_, 0)));
  if (progress < 1) return;
  bool isBack = section_ + 1 == positions_.size();
  int index = int(section_);
  if (isBack) {
    thrown_ = false;
  } else {
    ++section_;
    CalculateNextTarget();
  }
  // Gets the point on the straight line, without the sideways swing. With two targets the indices
  // are 0, 1 and then 2 for the hand, the last with isBack true.
  positionReached_(reached, index, isBack);
}
