#pragma once
#include "engine/input/pointer.h"
#include "engine/ui/rect.h"

// A value between two ends, set by a finger.
class Slider : public Rect, public PointerHandler {
 public:
  float lowest = 0, highest = 1;
  int places = 0;  // where it can stand; 0: anywhere
  DESCRIBED_CLASS(Slider)
  Slider();

  float Value() const { return std::clamp(value_, lowest, std::max(lowest, highest)); }
  void Set(float value);  // clamped; raises the event when it changes something
  void SetQuietly(float value) { value_ = value; }
  Event<float> onChange;
  Event<> onRelease;  // the finger has let go

  Area TouchArea(const Area& area) const override;
  void OnPointerDown(const PointerEvent& e) override { Follow(e); }
  void OnPointerUp(const PointerEvent& e) override { onRelease.Raise(); }
  bool TakesDrag(const PointerEvent& e) override;
  void OnDrag(const PointerEvent& e) override { Follow(e); }

 protected:
  void Draw(DrawContext& on) override;

 private:
  void Follow(const PointerEvent& e);
  float value_ = 0;
};
