#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"

// Something that the player has won or lost: its icon, how much, and its name.
class GainedReward : public Component {
 public:
  void ShowName(bool on) { label->object->SetActive(on); }
  void Set(const std::string& iconName, const std::string& amountText, const Words& name);
  void SetTone(Tone tone) { amount->tone = tone; }
  DESCRIBED_CLASS(GainedReward)

 private:
  Ref<Image> icon;
  Ref<Text> amount, label;
};
