#pragma once
#include "engine/standard.h"

// "GD.bytes", the last save: the game's JSON and behind it the device record's, in one file so that the two never part.
// Files that hold the game alone are read too.
struct GameFile {
  std::string game;
  std::string device;  // empty when the file has none

  static std::string Path();
  static std::string Join(std::string_view game, std::string_view device);
  static std::optional<GameFile> Split(std::string_view bytes);  // none when damaged
};
