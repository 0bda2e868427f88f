/*
 * Shows the amount of one resource on a counter and animates each change that its owner reports
 * through ManualUpdate. ShowQuantity writes both the number and the filled part, and also serves
 * as the step of the countdown, so currentQuantity follows what is seen rather than the final
 * amount.
 */
#include "windows/common/prices/QevResourcesBar.h"

#include "core/scenes/QevSceneLoader.h"
#include "core/sound/SoundManager.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/figures.h"
#include "engine/base/random.h"

DESCRIBE(QevResourcesBar) {
  type.Base<Component>();
  FIELDS(type, increaseStep);
}

float QevResourcesBar::GetProgress() const {
  return float(currentQuantity) / float(QevResourcesManager::Instance->GetMaxCapacity(type));
}

void QevResourcesBar::ShowQuantity(int quantity) {
  currentQuantity = quantity;
  Counter& counter = *Get<Counter>();
  counter.amount = Grouped(quantity);
  // INT32_MAX stands for no limit; the counter then gets -1 instead of a share.
  bool isLimited = QevResourcesManager::Instance->GetMaxCapacity(type) < INT32_MAX;
  counter.filled = isLimited ? GetProgress() : -1;
}

void QevResourcesBar::ManualUpdate(int quantity, bool instantaneous) {
  constexpr float SECONDS = 0.15f, PUNCH = 1.2f, QUIET_AFTER_LOAD = 0.5f;
  int previous = currentQuantity;
  bool changesScene = QevSceneLoader::ScemeTransitionRunning();
  if (changesScene)
    tweener.Kill();
  else if (tweener.IsActive())
    tweener.Complete();

  // A gain is written at once and then punched. A loss from 100 to 60 is left to the tween below,
  // which counts down to it, unless the change is instantaneous or the scene is changing.
  if (instantaneous || changesScene || quantity >= previous) ShowQuantity(quantity);
  if (!instantaneous && !changesScene) {
    if (quantity < previous)
      tweener = Tweens::To(
          *this, [this] { return float(currentQuantity); },
          [this](float shown) { ShowQuantity(int(std::lround(shown))); }, float(quantity), SECONDS);
    else
      tweener = Tweens::Scale(*object, object->LocalScale() * PUNCH, SECONDS).Loops(2, true);
  }
  if (!instantaneous && QevSceneLoader::TimeSinceLastSceneLoad() > QUIET_AFTER_LOAD)
    SoundManager::PlayUI(increaseStep, Random::Looks().Range(0.9f, 1.1f));
}
