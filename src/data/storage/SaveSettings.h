#pragma once
#include "data/storage/ConversionMode.h"

// How the game writes its saves; part of its configuration, set before the first save or load.
struct SaveSettings {
  static ConversionMode writeMode;
  static std::string gamePWD;  // the pass phrase, the same on every device
};
