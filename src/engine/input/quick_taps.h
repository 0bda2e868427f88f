#pragma once
#include "engine/world/object.h"

// Whoever taps again at the same place within so many seconds has not looked yet. If something else lies there by then,
// his press is for nobody. Whoever takes one thing after the other means each, unless he presses twice at once.
// Places are in canvas units.
class QuickTaps {
 public:
  static constexpr double SECONDS = 0.6;

  bool IsForNobody(const Object* target, vec2 at, double now) const;  // a press there
  double Since() const { return since_; }                             // when the last row of taps at one place began

  void HandleDown(vec2 at, double now);
  void HandleClick(Object* target, vec2 at, double now);
  // That control does something else from now on, or the same with the next of a row.
  void HandleChange(const Object& control, bool isNext);
  void Forget() { click_.reset(); }  // whatever comes is meant

 private:
  struct Click {
    Ref<Object> target;
    vec2 at{0};
    double time = 0;
    bool hasClosed = false;  // a window, by its cross
    bool isNext = false;     // its target is there for the next of a row by now
  };
  std::optional<Click> click_;  // the last one that was for somebody
  vec2 at_{0};                  // of the last tap, whomever it was for
  double time_ = 0, since_ = 0;
};
