#pragma once
#include "data/gladiators/FighterData.h"
#include "engine/world/component.h"

// How far a gladiator is trained, beside a bar. A point that will be lost within hours stands paler behind it.
class TrainingProgressSlider : public Component {
 public:
  static constexpr int MIN_HOURS_TO_NEAR_TRAINING_LOST = 4;
  DESCRIBED_CLASS(TrainingProgressSlider)
  void Initialize(const FighterData& fighter, bool animation);
  static bool IsTrainingLossNear(const FighterData& fighter);
};
