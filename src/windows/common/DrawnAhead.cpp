/*
 * Waits for the end of a frame, then destroys its object.
 */
#include "windows/common/DrawnAhead.h"

DESCRIBE(DrawnAhead) { type.Base<Rect>(); }

Routine DrawnAhead::EndWithFrame() {
  co_await EndOfFrame();
  object->Destroy();
}
