#include "windows/matches/EndGameWindowAnimationForMatchType.h"

#include "core/sound/SoundManager.h"
#include "data/matches/MatchResult.h"
#include "engine/base/figures.h"
#include "engine/ui/motion.h"

DESCRIBE(EndGameWindowAnimationForMatchType) {
  type.Base<Component>();
  FIELDS(matches);
}
DESCRIBE(EndGameScoredEventsAnimation) {
  type.Base<EndGameWindowAnimationForMatchType>();
  FIELDS(cupImage, scoresLabel);
}

void EndGameWindowAnimationForMatchType::AnimateScore(Rect& icon, Rect& value, Timeline& line) {
  constexpr float APPEAR = 0.2f;
  static const AssetRef<SoundClip> landed(std::string("sounds/coins"));
  line.Append(Tweens::Scale(*icon.object, vec3(1.5f, 1.5f, 1), APPEAR).From().Easing(Ease::OutQuart).OnComplete([] {
    SoundManager::PlayUI(landed);
  }));
  line.Join(Motion::Fade(icon, 0, APPEAR).From());
  line.Append(Tweens::Scale(*value.object, vec3(1.5f, 1.5f, 1), APPEAR).From().Easing(Ease::OutBounce));
  line.Join(Motion::Fade(value, 0, APPEAR).From());
}

std::optional<Timeline> EndGameScoredEventsAnimation::CustomAnimation(const MatchResult& result) {
  object->SetActive(true);
  scoresLabel->text = result.m_score < 0 ? Grouped(result.m_score) : "+" + Grouped(result.m_score);
  Timeline line(*this);
  line.Append(Motion::Fade(*Get<Rect>(), 0, 0.3f).From());
  AnimateScore(*cupImage, *scoresLabel, line);
  return line;
}
