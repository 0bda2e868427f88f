#pragma once
#include "engine/ui/rect.h"

// Draws something once, below all else, so that the first windows find it there. A moment later it is gone.
class DrawnAhead : public Rect {
 public:
  DESCRIBED_CLASS(DrawnAhead)

 protected:
  void OnStart() override { StartRoutine(EndWithFrame()); }

 private:
  Routine EndWithFrame();
};
