#pragma once
#include "engine/base/event.h"

// Named signals between windows that do not know each other, such as ("HUD", "CloseAll").
namespace UISignals {
extern Event<const std::string&, const std::string&, const std::string&> OnSignal;  // category, name, message
void Send(const std::string& category, const std::string& name, const std::string& message = {});
}  // namespace UISignals
