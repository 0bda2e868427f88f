#pragma once
#include "engine/input/pointer.h"
#include "engine/ui/rect.h"
#include "engine/ui/words.h"

// Whatever does something when it is pressed and let go.
class Pressable : public Rect, public PointerHandler {
 public:
  // Bound by the layout: operations of the components around it, the nearest first, such as "Close" or "ShowTab 2;
  // Ring".
  std::string press;
  // Bound while the game runs.
  Event<Pressable&> onPress;
  DESCRIBED_CLASS(Pressable)
  Pressable();

  bool HasBoundHandlers() const { return !press.empty(); }
  // As a person would; nothing happens while it is not interactable.
  void Press();
  bool IsHeldDown() const { return isDown_; }
  Area TouchArea(const Area& area) const override;  // never lower than a finger needs

  void OnPointerDown(const PointerEvent& e) override;
  void OnPointerUp(const PointerEvent& e) override;
  void OnPointerClick(const PointerEvent& e) override;
  void OnPointerHover(bool over) override;

 protected:
  void OnDisable() override;
  virtual void OnPress() {}               // before the handlers
  float Depth() const { return depth_; }  // 0 to 1: how far it is pressed in

 private:
  void Sink(bool down);
  float depth_ = 0;
  bool isDown_ = false, isHovered_ = false;
};

// Calls "Operation argument; Other" on the components around an object, the nearest that has the operation.
void CallAround(Object& object, std::string_view operations);
