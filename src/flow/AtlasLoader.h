#pragma once
#include "engine/ui/rect.h"

// Draws the icons that every player sees first, below all else, so that they are there when their windows open. A
// moment later it is gone.
class AtlasLoader : public Rect {
 public:
  static constexpr const char* MAIN_ATLAS_PATH = "icons/Atlas Main";
  static constexpr const char* MAIN_ATLAS_VARIANT_PATH = "icons/Atlas Main LowEnd Devices";  // where drawing is slow
  DESCRIBED_CLASS(AtlasLoader)

 protected:
  void OnStart() override { StartRoutine(EndWithFrame()); }
  void Draw(DrawContext& on) override;

 private:
  Routine EndWithFrame();
};
