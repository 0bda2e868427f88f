/*
 * Gives a kind of match its own panel at the end: it appears enlarged near its edge, shows its
 * figures, then shrinks into place. A subclass composes Appear, AnimateScore and Settle on one
 * timeline, in that order, and the end window appends the result after the rewards.
 */
#include "windows/matches/EndGameWindowAnimationForMatchType.h"

#include "core/sound/SoundManager.h"
#include "data/matches/MatchResult.h"
#include "engine/base/figures.h"
#include "engine/ui/motion.h"
#include "windows/common/displays/Lights.h"

DESCRIBE(EndGameWindowAnimationForMatchType) {
  type.Base<Component>();
  FIELDS(matches);
}
DESCRIBE(EndGameScoredEventsAnimation) {
  type.Base<EndGameWindowAnimationForMatchType>();
  FIELDS(cupImage, scoresLabel);
}

Timeline EndGameWindowAnimationForMatchType::Appear() {
  constexpr float SHRINKS = 0.7f;
  object->SetActive(true);
  Rect& panel = *Get<Rect>();
  // The panel was inactive until now, so it is laid out before it is measured.
  panel.LayOut();
  Area area = panel.OnCanvas();
  bool isRight = area.Middle().x > panel.Parent()->OnCanvas().Middle().x;
  // Half of what the enlargement adds. At 1 / 0.7 a panel of 280 by 140 grows by 120 by 60, so it
  // moves inwards by 60 and 30.
  vec2 inwards = vec2(area.w, area.h) * (1 / SHRINKS - 1) / 2.0f;  // larger it fills the same corner
  object->SetLocalPosition({isRight ? -inwards.x : inwards.x, inwards.y, 0});
  object->SetLocalScale(vec3(1 / SHRINKS));
  Timeline line(*this);
  line.Append(Motion::Fade(panel, 0, 0.3f).From());
  return line;
}

void EndGameWindowAnimationForMatchType::Settle(Timeline& line) {
  constexpr float SECONDS = 0.25f;
  // Undoes the offset and scale from Appear, so the panel's resting place has to be the local
  // origin.
  line.Append(Tweens::MoveLocal(*object, vec3(0), SECONDS));
  line.Join(Tweens::Scale(*object, vec3(1), SECONDS));
}

void EndGameWindowAnimationForMatchType::AnimateScore(Rect& icon, Rect& value, Timeline& line) {
  constexpr float APPEAR = 0.2f;
  static const AssetRef<SoundClip> landed(std::string("sounds/coins"));
  Tween land = Tweens::Scale(*icon.object, vec3(1.5f, 1.5f, 1), APPEAR).From().Easing(Ease::OutQuart);
  line.Append(land.OnComplete([&icon] {
    SoundManager::PlayUI(landed);
    SparkBurst::Over(*icon.object);
  }));
  line.Join(Motion::Fade(icon, 0, APPEAR).From());
  line.Append(Tweens::Scale(*value.object, vec3(1.5f, 1.5f, 1), APPEAR).From().Easing(Ease::OutBounce));
  line.Join(Motion::Fade(value, 0, APPEAR).From());
}

std::optional<Timeline> EndGameScoredEventsAnimation::CustomAnimation(const MatchResult& result) {
  // A negative score brings its own sign; zero is written as +0.
  scoresLabel->text = result.m_score < 0 ? Grouped(result.m_score) : "+" + Grouped(result.m_score);
  Timeline line = Appear();
  AnimateScore(*cupImage, *scoresLabel, line);
  Settle(line);
  return line;
}
