/*
 * Shows training as a share of the maximum on the bar of the same object, and hides that object at
 * zero training. When a loss is near, the bar's main part is one point short and the full amount
 * goes into its second part.
 */
#include "windows/gladiators/widgets/TrainingProgressSlider.h"

#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "rules/gladiators/FighterSettings.h"

DESCRIBE(TrainingProgressSlider) { type.Base<Component>(); }

// Near means at most 4 * 3600 = 14400 seconds away; a date already past counts too.
bool TrainingProgressSlider::IsTrainingLossNear(const FighterData& fighter) {
  constexpr double HOUR = 3600;
  return fighter.HasTrainingLost() && (fighter.GetTrainingLostDate() - CurrentGame::ServerTime()).TotalSeconds() <=
                                          MIN_HOURS_TO_NEAR_TRAINING_LOST * HOUR;
}

void TrainingProgressSlider::Initialize(const FighterData& fighter, bool animation) {
  float most = float(FighterSettings::Get().maxTraining);
  bool isNear = IsTrainingLossNear(fighter);
  object->SetActive(fighter.training > 0);
  Bar& bar = *Get<Bar>();
  // isNear counts as 1 here. With training 10 of 20 and a loss near, value is 0.45 and next is
  // 0.5, while the text is still made from 0.5.
  bar.value = float(fighter.training - isNear) / most;
  bar.next = isNear ? float(fighter.training) / most : 0;
  bar.text = Percent(float(fighter.training) / most);
  if (!animation) bar.Jump();
}
