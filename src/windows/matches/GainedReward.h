#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"

// How much room the things that were won have beside each other.
enum class RewardsRoom { Enough, WithoutNames, Little };

// Something that the player has won or lost: its icon, how much, and its name.
class GainedReward : public Component {
 public:
  void Set(const std::string& iconName, const std::string& amountText, const Words& name);
  void TellNoRoom();  // in place of its name: it waits until the player's stores can take it
  void SetTone(Tone tone) { amount->tone = tone; }
  void Fit(RewardsRoom room);
  DESCRIBED_CLASS(GainedReward)

 private:
  Ref<Image> icon;
  Ref<Text> amount, label;
  bool hasNoRoom_ = false;
};
