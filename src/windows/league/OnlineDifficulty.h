#pragma once
#include "data/enums/MatchDifficulties.h"
#include "windows/common/VeltrinButton.h"

// One of the strengths among which the player chooses his opponents.
class OnlineDifficulty : public Component {
 public:
  MatchDifficulties difficulty = MatchDifficulties::NORMAL;
  Event<MatchDifficulties> OnDifficultyClicked;
  DESCRIBED_CLASS(OnlineDifficulty)
  void Initialize(MatchDifficulties current);  // picked or not

 protected:
  void OnCreate() override;
};
