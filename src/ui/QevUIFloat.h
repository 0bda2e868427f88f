#pragma once

// Widgets that float over things of the scene.
class QevUIFloat {
 public:
  // On the screen's clock: until then they ignore presses, so that the press that closes a window opens nothing below.
  static inline double NextClick = 0;
  static void IgnoreClicks();
};
