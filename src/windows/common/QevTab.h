#pragma once
#include "windows/common/VeltrinButton.h"

// The head of a tab with a look of its own for each state. The one that is on can't be pressed.
class QevTab : public Component {
 public:
  DESCRIBED_CLASS(QevTab)
  void Toggle(bool on);
  VeltrinButton& Button() const { return *btn; }

 private:
  Ref<Object> onTab, offTab;
  Ref<VeltrinButton> btn;
};
