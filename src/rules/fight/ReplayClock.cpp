/*
 * Advances the tick, telling the listener before the OnTick subscribers.
 */
#include "rules/fight/ReplayClock.h"

Event<int> ReplayClock::OnTick;

void ReplayClock::IncrementTickCount(std::string_view context) {
  int tick = ++tick_;
  if (listener) listener(tick, context);
  OnTick.Raise(tick);
}
