/*
 * A banner that stays hidden except while it announces a round.
 */
#pragma once
#include "engine/ui/text.h"

// Announces a later round by its number.
class NextRoundAnimatedUI : public Component {
 public:
  static constexpr const char* NEXT_ROUND_KEY = "_ROUND";
  // In seconds, both fades included; it must exceed their sum.
  static constexpr float ANIM_LENGTH = 2.25f;
  DESCRIBED_CLASS(NextRoundAnimatedUI)

  void Toggle(bool on) { object->SetActive(on); }
  void NextRoundAnimation(int round);  // from 0

 protected:
  void OnCreate() override { Toggle(false); }

 private:
  Ref<Text> roundTitle, roundValue;
};
