#pragma once
#include "engine/input/input.h"
#include "engine/input/quick_taps.h"

class Rect;

// A finger or the mouse over a canvas or the scene, in canvas units.
struct PointerEvent {
  int finger = 0;
  vec2 at{0};
  vec2 moved{0};  // since the last event
  vec2 pressedAt{0};
  double pressedFor = 0;  // seconds
  Object* target = nullptr;
};

// For components that want the pointer's events of their object. A press goes to the uppermost object at its place, or
// to the nearest of its parents that has a handler; to all handlers on that one. Objects of the scene get them too,
// found by Pointers::pickScene, where no canvas lies in front of them.
class PointerHandler {
 public:
  virtual ~PointerHandler() = default;
  // Asked outwards first: a gliding list takes the press that stops it from the button below the finger.
  virtual bool CatchesPress(const PointerEvent& e) { return false; }
  virtual void OnPointerDown(const PointerEvent& e) {}
  virtual void OnPointerUp(const PointerEvent& e) {}      // however the press ended
  virtual void OnPointerClick(const PointerEvent& e) {}   // pressed and released on it
  virtual void OnPointerCancel(const PointerEvent& e) {}  // a drag or the system took the press away
  virtual void OnPointerHover(bool over) {}               // a mouse

  // Asked outwards when a press starts to move: whoever takes it gets the drag, and the pressed control lets go.
  virtual bool TakesDrag(const PointerEvent& e) { return false; }
  virtual void OnDragBegin(const PointerEvent& e) {}
  virtual void OnDrag(const PointerEvent& e) {}
  virtual void OnDragEnd(const PointerEvent& e) {}
  virtual bool OnWheel(const PointerEvent& e, float steps) { return false; }  // whether it was used
};

// For the control that the keyboard writes to.
class KeyHandler {
 public:
  virtual ~KeyHandler() = default;
  virtual void OnText(const std::string& text) {}
  virtual bool OnKey(const InputEvent& e) { return false; }  // whether it was used
  virtual void OnFocus(bool has) {}
};

// Turns what hands do into events for controls, at the start of each frame.
class Pointers : public Mortal {
 public:
  static Pointers& Get();  // of the running world
  explicit Pointers(World& world);
  ~Pointers() override;

  bool enabled = true;  // off: nothing reacts, in the scene neither
  bool severalFingers = true;
  float dragStart = 12;  // canvas units that a press may wander before it is a drag
  // The object of the scene under a pixel, or none; by default the nearest collider that the main camera sees there.
  std::function<Object*(vec2 pixel)> pickScene;
  // While there is one, whatever no canvas lies in front of is this.
  Ref<Object> onlyTarget;
  Event<Object&> onClick;  // what was pressed and let go, after it has reacted

  bool IsSecondTap(vec2 pixel) const;  // whether a press there would be for nobody
  // It does something else from now on, or the same with the next of a row.
  void TreatAsNew(const Object& control, bool isNext = false);
  const QuickTaps& Taps() const { return taps_; }

  // The control that was pressed last, until something else is; none after a press on the scene.
  Object* Selected() const { return selected_; }
  void Select(Object* object) { selected_ = object; }
  // The control that the keyboard writes to, or none.
  void Focus(Component* handler);
  Component* Focused() const { return focused_; }
  bool IsOverUi(vec2 pixel) const;     // a canvas would take a press there
  Object* TargetAt(vec2 pixel) const;  // whose handlers would get it

 private:
  struct Press;
  void OnEvent(const InputEvent& e);
  void Down(const InputEvent& e);
  void Move(const InputEvent& e);
  void Up(const InputEvent& e, bool cancelled);
  void Hover(vec2 pixel);
  void Wheel(const InputEvent& e);
  Press* Find(int finger);
  Object* ObjectAt(vec2 pixel, bool* onCanvas = nullptr) const;

  World& world_;
  std::vector<std::unique_ptr<Press>> presses_;
  QuickTaps taps_;
  Ref<Object> hovered_;
  Ref<Object> selected_;
  Ref<Component> focused_;
};
