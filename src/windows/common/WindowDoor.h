#pragma once
#include "windows/common/VeltrinButton.h"

// Opens a window by its name when the button beside it is pressed.
class WindowDoor : public Component {
 public:
  std::string window;
  DESCRIBED_CLASS(WindowDoor)

 protected:
  void OnStart() override;

 private:
  void OnClick(Object&);
};
