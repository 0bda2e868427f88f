/*
 * Holds the three events of the logger and decides where a finished message goes.
 */
#include "core/utils/Logger.h"

#include "data/player/DeveloperMode.h"

namespace Ostrevo::Core::Debug {
Event<const std::string&>& Logger::OnLogInfo() {
  // Made on first use, so that other static objects can subscribe during startup, whatever the
  // order.
  static Event<const std::string&> event;
  return event;
}
Event<const std::string&>& Logger::OnLogWarning() {
  static Event<const std::string&> event;
  return event;
}
Event<const std::string&>& Logger::OnLogError() {
  static Event<const std::string&> event;
  return event;
}

void Logger::Hand(Event<const std::string&>& listeners, ::LogLevel level, const std::string& text) {
  // Listeners take the place of the game's log: with even one on this event, nothing is written
  // here.
  if (listeners.HasHandlers()) return listeners.Raise(text);
  if (DeveloperMode::DeveloperMenuEnabled()) Log::Write(level, text);
}
}  // namespace Ostrevo::Core::Debug
