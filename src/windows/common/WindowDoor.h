#pragma once
#include "windows/common/VeltrinButton.h"

// Opens a window by its name when the button beside it is pressed. The button is not there before the headquarters has
// the level with which the matter begins.
class WindowDoor : public Component {
 public:
  std::string window;
  int fromHeadquarters = 0;
  DESCRIBED_CLASS(WindowDoor)

 protected:
  void OnCreate() override;
  void OnStart() override;

 private:
  void OnClick(Object&);
  void OnCity();
  void ShowIfOpen();
};
