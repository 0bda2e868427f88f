#pragma once
#include "windows/matches/EndGameWindowAnimationForMatchType.h"

// What a won fight has brought to the clan's war: points for the place, fame and experience. Nothing when the war was
// over first.
class EndGameClanWarVictoryPointsAnimation : public EndGameWindowAnimationForMatchType {
 public:
  DESCRIBED_CLASS(EndGameClanWarVictoryPointsAnimation)
  std::optional<Timeline> CustomAnimation(const MatchResult& result) override;

 private:
  Ref<Image> capturePointIcon, clanFameIcon, clanXpIcon;
  Ref<Text> capturePointScoreLabel, clanFameValueLabel, clanXPValueLabel;
};
