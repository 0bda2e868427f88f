#pragma once
#include "windows/common/DrawnAhead.h"

// The icons that every player sees first.
class AtlasLoader : public DrawnAhead {
 public:
  static constexpr const char* MAIN_ATLAS_PATH = "icons/Atlas Main";
  static constexpr const char* MAIN_ATLAS_VARIANT_PATH = "icons/Atlas Main LowEnd Devices";  // where drawing is slow
  DESCRIBED_CLASS(AtlasLoader)

 protected:
  void Draw(DrawContext& on) override;
};
