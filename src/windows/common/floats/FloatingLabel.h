#pragma once
#include "engine/base/curve.h"
#include "engine/ui/fight.h"

// A text with icons that rises over a thing of the scene and fades. Made, moved apart from others and used again by
// FloatingLabelManager.
class FloatingLabel : public Component {
 public:
  Event<FloatingLabel&> OnAnimationFinished;
  Curve offsetCurve;  // these three by the share of its time
  Curve alphaCurve;
  Curve scaleCurve;
  vec3 targetOffset{0, 1, 0};
  float maxOnScreenDisplacement = 0.2f;    // how far it rises, as a share of the screen's height
  float randomVerticalOffset = 0.1f;       // at most, how much farther each one does
  float horizontalVerticalOffset = 0.03f;  // and how far to a side, as a share of the width
  bool autoDisable = true;                 // or it stays halfway until it is forced to finish
  DESCRIBED_CLASS(FloatingLabel)

  // A number at the start of the text stands out from the words after it.
  void EnableLabel(const std::string& text, Colour colour, Object& target, float animTime,
                   std::vector<std::string> icons);
  void EnableLabel(const std::string& text, Object& target, float animTime, std::vector<std::string> icons);
  void ForceFinish();
  bool IsShown() const { return object->IsActiveSelf(); }
  Object* Target() const { return target_; }
  bool InGroup = false;  // counts against the most that its target may have

  // Where it would stand alone, and where it has to go for others; on the canvas.
  Area Wanted() const;
  void MoveAside(float up);

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void Animate();
  void Finish();
  DamageText* myLabel = nullptr;  // beside it
  Ref<Object> target_;
  float animTime_ = 1;
  float currentTime_ = 0;
  float aside_ = 0;
  bool hasPlace_ = false;  // since it was shown
  vec2 place_{0};
  vec2 drift_{0};  // of this showing
};
