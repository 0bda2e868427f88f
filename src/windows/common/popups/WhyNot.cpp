/*
 * Remembers at the touch whether the control was off, and at the click shows the stored reason as
 * an error. Say adds the component when there is none, else it replaces the reason.
 */
#include "windows/common/popups/WhyNot.h"

#include "engine/ui/pressable.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(WhyNot) { type.Base<Component>(); }

void WhyNot::Say(const Component& control, std::string reason) {
  control.object->GetOrAdd<WhyNot>().reason_ = std::move(reason);
}

// A press that works may leave its button off.
void WhyNot::OnPointerDown(const PointerEvent&) {
  const Pressable* button = Get<Pressable>();
  wasOff_ = button && !button->IsInteractable();
}
void WhyNot::OnPointerClick(const PointerEvent&) {
  if (wasOff_ && !reason_.empty()) ErrorMessageManager::Instance().ShowError(reason_);
}
