#pragma once
#include "engine/base/colour.h"
#include "engine/world/component.h"
#include "engine/world/tween.h"

class Image;
class Text;

// A skill or condition that acts on a fighter: its icon and a number, which pops when it changes for the better, and
// shrinks when it changes for the worse. At 0 it is gone.
class SkillUiFeedback : public Component {
 public:
  Image* icon = nullptr;
  Text* valueText = nullptr;
  Colour positiveTextColor = Colour::Hex(0xb9e070), negativeTextColor = Colour::Hex(0xff9b84);
  Ease easeType = Ease::OutBack;
  float scaleFactor = 1.5f;
  float scaleDownDelay = 0.4f;
  float appearTweenTime = 0.3f;
  DESCRIBED_CLASS(SkillUiFeedback)

  void Initialize(const std::string& id, const std::string& icon);
  bool IsInitialized() const { return !Id.empty(); }
  void Refresh(float newValue, bool positive, bool valueIsPercentage);
  void Show(const std::string& text, const std::string& icon, bool positive);  // also without a text
  std::string Id;

 private:
  void SetColour(Colour colour);
  void Pop(bool positive);
  Colour originalColor_;
};
