#pragma once
#include "engine/base/date.h"

// Time as the machine itself counts it, awake or asleep. Nobody can turn it.
namespace MachineClock {
TimeSpan SinceStart();  // of the machine
std::string StartId();  // another one after each start; empty where the system does not tell
DateTime StartTime();   // by the system's clock as it stood when this program began: it moves when somebody turns that
}  // namespace MachineClock
