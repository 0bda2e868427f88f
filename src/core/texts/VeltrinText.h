#pragma once
#include "engine/ui/text.h"

// A text that somebody typed, such as a message: it runs as its own script does, whatever the language of the screen.
// What the game itself says needs no more than a Text.
class VeltrinText : public Text {
 public:
  void SetKey(std::string key) { text = Words::Key(std::move(key)); }
  DESCRIBED_CLASS(VeltrinText)

 protected:
  bool RunsRightToLeft() const override;
};
