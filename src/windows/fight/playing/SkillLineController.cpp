/*
 * Draws a row of pearls on the floor from a fighter's marker to another marker or an object.
 * Enable sets the ends and starts the growth, Draw works the ends out afresh so that the row
 * follows them, and AutoDestroy fades it and then destroys its object.
 */
#include "windows/fight/playing/SkillLineController.h"

#include "windows/fight/playing/FloorShapes.h"

DESCRIBE(SkillLineController) {
  type.Base<View>();
  FIELDS(pearl, lastPearl, gap);
}

namespace {
constexpr float ABOVE = 0.2f;  // the sand
constexpr float FADE_TIME = 0.3f;
}  // namespace

// Clears both kinds of target, so Enable must set its own afterwards.
void SkillLineController::Show(FighterWorldMarker& from, float animationTime) {
  fromMarker_ = from;
  toMarker_ = nullptr;
  toTransform_ = nullptr;
  animationTime_ = animationTime;
  // Without an animation time the whole row shows at once.
  distanceAnimatedValue_ = animationTime > 0 ? 0 : 1;
  object->SetActive(true);
  Tweens::Kill(*this);
  if (animationTime > 0)
    Tweens::To(
        *this, [this] { return distanceAnimatedValue_; }, [this](float v) { distanceAnimatedValue_ = v; }, 1,
        animationTime);
}

void SkillLineController::Enable(FighterWorldMarker& from, Object& to, float animationTime) {
  Show(from, animationTime);
  toTransform_ = to;
}
void SkillLineController::Enable(FighterWorldMarker& from, FighterWorldMarker& to, float animationTime) {
  Show(from, animationTime);
  toMarker_ = to;
}

void SkillLineController::SetCustomColor(Colour color) {
  customColor_ = color;
  opacity = color.a;
}

std::optional<SkillLineController::Ends> SkillLineController::GetEnds() const {
  if (!fromMarker_ || !(toMarker_ || toTransform_)) return std::nullopt;
  vec3 from = fromMarker_->object->Position(),
       to = toMarker_ ? toMarker_->object->Position() : toTransform_->Position();
  // A plain object has no radius of its own, so the starting marker's is used at both ends.
  float near = fromMarker_->GetRadius(), far = toMarker_ ? toMarker_->GetRadius() : near;
  float way = glm::distance(from, to);
  // Nothing is left to draw between circles that touch, and the division below never meets a
  // distance of 0.
  if (way <= near + far) return std::nullopt;
  vec3 along = (to - from) / way;
  vec3 start = from + along * near, end = to - along * far;
  return Ends{{start.x, ABOVE, start.z}, {end.x, ABOVE, end.z}};
}

void SkillLineController::Draw(DrawList& list) {
  auto ends = GetEnds();
  if (!ends) return;
  Colour c = customColor_.value_or((toMarker_ ? toMarker_ : fromMarker_)->GetCurrentColor());
  FloorShapes floor(list, ends->from, vec3(c.r, c.g, c.b), opacity);
  vec3 way = ends->to - ends->from;
  // At least two pearls keep count - 1 above 0. A way of 2 with a gap of 0.65 gives 3 + 1 = 4
  // pearls, about 0.67 apart.
  int count = std::max(2, int(glm::length(way) / gap) + 1);
  for (int i = 0; i < count; ++i) {
    float share = float(i) / float(count - 1);
    if (share <= distanceAnimatedValue_) floor.Pearl(way * share, glm::mix(pearl, lastPearl, share));
  }
}

void SkillLineController::AutoDestroy(float time) {
  // A new countdown replaces the running one, so the latest call decides.
  destroying_.Stop();
  destroying_ = StartRoutine(DestroyAfter(time));
}

Routine SkillLineController::DestroyAfter(float time) {
  co_await Seconds(time);
  Tweens::To(
      *this, [this] { return opacity; }, [this](float v) { opacity = v; }, 0,
      animationTime_ > 0 ? animationTime_ / 2 : FADE_TIME)
      .OnComplete([this] { object->Destroy(); });
}
