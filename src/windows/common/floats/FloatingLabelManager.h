#pragma once
#include "windows/common/floats/FloatingLabel.h"

// Shows short texts over things of the scene: one pool of labels, in which later ones push earlier ones out of the way,
// so that each can be read. Beside a rectangle that covers its canvas.
class FloatingLabelManager : public Component {
 public:
  FloatingLabel* floatingLabel = nullptr;  // copied for each
  int maxLabelsPerGroup = 3;               // of one target; the oldest gives way
  DESCRIBED_CLASS(FloatingLabelManager)
  static FloatingLabelManager* Instance();  // of the scene, if it has one

  FloatingLabel& ShowLabel(const std::string& text, Colour colour, Object& target, float animTime, bool group,
                           std::vector<std::string> icons);
  // In the colour that the label had last.
  FloatingLabel& ShowLabel(const std::string& text, Object& target, float animTime, bool group,
                           std::vector<std::string> icons);
  const std::vector<Ref<FloatingLabel>>& Shown() const { return shown_; }  // the oldest first

 protected:
  void OnLateFrame() override;

 private:
  FloatingLabel& Take();
  void Join(FloatingLabel& label, bool group);
  std::vector<Ref<FloatingLabel>> labelsList_;
  std::vector<Ref<FloatingLabel>> shown_;
};
