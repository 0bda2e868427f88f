#pragma once
#include "data/storage/ConversionMode.h"

// How the game writes its saves; part of its configuration, set before the first save or load.
struct SaveSettings {
  static ConversionMode writeMode;
  // The pass phrase, the same on every device. None is set so far: what is packed with it is well packed, and no
  // secret. One would have to read what was packed without.
  static std::string gamePWD;
};
