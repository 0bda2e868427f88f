#include "core/utils/Logger.h"

#include "services/Device.h"
#include "services/Services.h"

namespace Ostrevo::Core::Debug {
Event<const std::string&>& Logger::OnLogInfo() {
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
  if (listeners.HasHandlers()) return listeners.Raise(text);
  if (Services::Exist() && Services::Get().device.GetFacts().developmentBuild) Log::Write(level, text);
}
}  // namespace Ostrevo::Core::Debug
