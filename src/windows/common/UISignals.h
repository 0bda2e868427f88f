#pragma once
#include "engine/base/event.h"

// Named signals between windows that do not know each other, such as ("HUD", "CloseAll").
namespace UISignals {
inline Event<const std::string&, const std::string&, const std::string&> OnSignal;  // category, name, message
inline void Send(const std::string& category, const std::string& name, const std::string& message = {}) {
  OnSignal.Raise(category, name, message);
}
}  // namespace UISignals
