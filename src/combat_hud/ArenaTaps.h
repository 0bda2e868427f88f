#pragma once
#include "engine/world/component.h"

class AbstractFighter;

// What the finger or the mouse means in the arena. Presses that begin on a control, and those that wander, are no taps.
class ArenaTaps : public Component {
 public:
  static constexpr float FARTHEST = 100;  // that the camera sees the floor from
  DESCRIBED_CLASS(ArenaTaps)

  bool WasTapped() const { return tapped_; }  // in this frame
  // The arena's floor under the pointer, or under any pixel.
  std::optional<vec3> OnFloor() const;
  static std::optional<vec3> OnFloor(vec2 pixel);
  // The nearest fighter whose body lies there.
  AbstractFighter* OnFighter() const;
  static AbstractFighter* OnFighter(vec2 pixel);
  bool IsOverUi() const;

 protected:
  void OnFrame() override;

 private:
  bool isOnArena_ = false;  // the press that goes on
  bool tapped_ = false;
  vec2 pressedAt_{0};
};
