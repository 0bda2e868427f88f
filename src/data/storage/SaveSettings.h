#pragma once
#include "data/storage/ConversionMode.h"

// How the game writes its saves; part of its configuration, set before the first save or load.
struct SaveSettings {
  static ConversionMode writeMode;
  static std::string gamePWD;  // the pass phrase, the same on every device

  // Older versions had no pass phrase, and what they have packed opens all the same.
  static std::optional<std::string> Open(const std::function<std::optional<std::string>(const std::string&)>& with) {
    auto opened = with(gamePWD);
    return opened || gamePWD.empty() ? opened : with("");
  }
};
