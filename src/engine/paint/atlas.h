#pragma once
#include "engine/render/gl.h"

// Letters and icons as they are drawn, packed into one texture. Colours are multiplied by their opacity.
class Atlas {
 public:
  struct Spot {
    int x = 0, y = 0, width = 0, height = 0;
    float left = 0, top = 0;  // where it stands from the pen, in pixels
  };
  // None when it is full: draw what waits, clear, and ask again. There is more room then.
  std::optional<Spot> Add(int width, int height, const uint8_t* rgba);
  void Clear();
  GLuint Texture();
  vec2 Size() const { return {WIDTH, height_}; }

 private:
  struct Shelf {
    int y, height, used;
  };
  static constexpr int WIDTH = 2048, LEAST_HEIGHT = 512, MOST_HEIGHT = 2048;
  gl::Texture texture_;
  int height_ = LEAST_HEIGHT;
  std::vector<Shelf> shelves_;
  int bottom_ = 0;
  int missing_ = 0;  // the height of what had no room
};
