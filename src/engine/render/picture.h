#pragma once
#include "engine/standard.h"

// A texture of the graphics card; 0 is none.
using TextureId = uint32_t;

// A picture in memory: rows from the top, red, green, blue and opacity of each point in a byte.
struct Picture {
  int width = 0, height = 0;
  std::vector<uint8_t> rgba;

  const uint8_t* At(int x, int y) const { return &rgba[size_t(y * width + x) * 4]; }
  bool WritePng(const std::string& path, std::string* error = nullptr) const;
};
