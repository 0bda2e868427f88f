#pragma once
#include "engine/input/input.h"
#include "engine/render/screen.h"

// What the window has to tell: hands go to the input, the rest to whoever runs the program.
struct WindowNews {
  bool isClosed = false;
  std::optional<bool> isHidden;  // minimised, or back again
  bool wantsFullScreen = false;  // the key for changing over was pressed
};
// Waits for the first news when asked to, at most a tenth of a second.
WindowNews ReadWindow(Screen& screen, Input& input, bool waits);
