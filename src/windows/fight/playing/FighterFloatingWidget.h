#pragma once
#include "engine/paint/painter.h"
#include "rules/fight/AbstractFighter.h"

// Keeps its rectangle over a fighter's head. The rectangle hangs by the upper left corner of a parent that covers the
// canvas and keeps its sides in all languages, so that moving it lays nothing out anew.
class FighterFloatingWidget : public Component {
 public:
  vec3 offset{0};  // from the head, in the world; more on larger ones
  vec2 shift{0};   // on the canvas
  vec2 away{0};    // from there, out of the way of others
  DESCRIBED_CLASS(FighterFloatingWidget)

  void Init(AbstractFighter& fighter, vec3 offset);
  void Reposition();
  AbstractFighter* Target() const { return target_; }
  vec2 Place() const { return place_; }  // on the canvas, without what it gives way
  Area Body() const;                     // its fighter's, there
  Area Head() const;

 protected:
  void OnEnable() override;
  void OnLateFrame() override { Reposition(); }

 private:
  vec3 ShownHead();  // between two steps of the stage, as figures are drawn
  Ref<AbstractFighter> target_;
  vec3 before_{0}, now_{0};
  uint64_t steps_ = 0;
  vec2 place_{0};
};
