/*
 * Hands each signal on to the listeners; senders need to know only its names.
 */
#include "windows/common/UISignals.h"

Event<const std::string&, const std::string&, const std::string&> UISignals::OnSignal;

void UISignals::Send(const std::string& category, const std::string& name, const std::string& message) {
  OnSignal.Raise(category, name, message);
}
