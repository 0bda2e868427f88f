#pragma once
#include "engine/standard.h"

// A texture of the graphics card; 0 is none.
using TextureId = uint32_t;

// A picture in memory: rows from the top, red, green, blue and opacity of each point in a byte.
struct Picture {
  int width = 0, height = 0;
  std::vector<uint8_t> rgba;

  const uint8_t* At(int x, int y) const { return &rgba[size_t(y * width + x) * 4]; }
  Picture Halved() const;  // half as wide and high: each point the mean of four
  bool WritePng(const std::string& path, std::string* error = nullptr) const;
  std::string ToPng() const;  // the bytes of such a file; empty where there is nothing to write
  static std::optional<Picture> FromPng(std::string_view bytes);
};

// A picture on the graphics card, for as long as anybody holds it. Without a display it has a size and no texture.
class PictureTexture {
 public:
  explicit PictureTexture(const Picture& picture);
  ~PictureTexture();
  PictureTexture(const PictureTexture&) = delete;
  TextureId Id() const { return id_; }
  vec2 Size() const { return size_; }

 private:
  TextureId id_ = 0;
  vec2 size_;
};
