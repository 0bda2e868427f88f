/*
 * Draws a heart for each life the running event grants and greys the lost ones, beginning with the
 * first.
 */
#include "windows/events/EventLives.h"

#include "data/player/ProgressRecords.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "rules/events/LiveEventManager.h"
#include "rules/events/LiveEventRun.h"

DESCRIBE(EventLives) {
  type.Base<Component>();
  FIELDS(hearts);
}

void EventLives::Show() {
  int all = LiveEventManager::Current()->m_lifeAttempts;
  hearts->Resize(all);
  for (int i = 0; i < all; ++i) {
    Image& heart = *hearts->At(i).Get<Image>();
    // With 5 lives and 3 left, i must reach 2, so hearts 0 and 1 are grey.
    bool isLeft = i >= all - LiveEventRun::Mine()->livesLeft;
    heart.grey = isLeft ? 0 : 1;
    heart.alpha = isLeft ? 1 : 0.4f;
  }
}
