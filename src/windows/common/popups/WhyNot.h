#pragma once
#include "engine/input/pointer.h"
#include "engine/world/component.h"

// Stands beside a control that may be off: a touch tells why it is.
class WhyNot : public Component, public PointerHandler {
 public:
  DESCRIBED_CLASS(WhyNot)
  // In the player's language; where there is no reason it stays silent.
  static void Say(const Component& control, std::string reason);
  void OnPointerDown(const PointerEvent& e) override;
  void OnPointerClick(const PointerEvent& e) override;

 private:
  std::string reason_;
  bool wasOff_ = false;
};
