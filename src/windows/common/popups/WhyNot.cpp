#include "windows/common/popups/WhyNot.h"

#include "engine/ui/pressable.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(WhyNot) { type.Base<Component>(); }

void WhyNot::Say(const Component& control, std::string reason) {
  control.object->GetOrAdd<WhyNot>().reason_ = std::move(reason);
}

void WhyNot::OnPointerClick(const PointerEvent&) {
  const Pressable* button = Get<Pressable>();
  if (button && !button->IsInteractable() && !reason_.empty()) ErrorMessageManager::Instance().ShowError(reason_);
}
