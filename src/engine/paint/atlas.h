#pragma once
#include "engine/render/gl.h"

// Letters and icons as they are drawn, packed into one texture. Colours are multiplied by their opacity.
class Atlas {
 public:
  struct Spot {
    int x = 0, y = 0, width = 0, height = 0;
    float left = 0, top = 0;  // where it stands from the pen, in pixels
  };
  static constexpr int SIZE = 2048;

  // None when it is full: draw what waits, clear, and ask again.
  std::optional<Spot> Add(int width, int height, const uint8_t* rgba);
  void Clear();
  GLuint Texture();

 private:
  struct Shelf {
    int y, height, used;
  };
  gl::Texture texture_;
  std::vector<Shelf> shelves_;
  int bottom_ = 0;
};
