#pragma once
#include "engine/ui/pressable.h"

class Text;

// The game's name after the first fight, until the player touches it.
class IntroEndsLogo : public Component {
 public:
  static IntroEndsLogo& Make();  // hidden
  DESCRIBED_CLASS(IntroEndsLogo)
  void Open(bool hasWon);
  bool HasEnded = false;  // it can be read and touched
  Event<> OnTouched;

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void TouchToContinue();
  Ref<Rect> background, logo;
  Ref<Text> victory, introSentence, touchToContinue;
  float age_ = -1;  // since it was opened
};
