/*
 * Packs images into one texture on shelves, rows of fixed height filled from left to right.
 */
#include "engine/paint/atlas.h"

GLuint Atlas::Texture() {
  if (!texture_) texture_ = gl::MakeTexture(WIDTH, height_);
  return texture_;
}

void Atlas::Clear() {
  // After a failed Add the height doubles at least once, and Texture() makes the larger one when
  // next asked.
  if (missing_ > 0 && height_ < MOST_HEIGHT) {
    texture_ = {};
    do height_ *= 2;
    while (height_ < missing_);
  }
  missing_ = 0;
  shelves_.clear();
  bottom_ = 0;
}

std::optional<Atlas::Spot> Atlas::Add(int width, int height, const uint8_t* rgba) {
  if (width <= 0 || height <= 0) return Spot{};
  // nullopt would make the caller clear and ask again in vain, since this fits at no height.
  if (width > WIDTH - 2 || height > MOST_HEIGHT - 2) return Spot{};
  // A clear line around each keeps neighbours apart when it is drawn larger or turned.
  int w = width + 2, h = height + 2;
  // For h = 40 a shelf from 40 to 52 high will do, the lowest first, so little height is wasted.
  Shelf* best = nullptr;
  for (Shelf& s : shelves_)
    if (s.height >= h && s.height <= h + h / 4 + 2 && s.used + w <= WIDTH && (!best || s.height < best->height))
      best = &s;
  if (!best) {
    if (bottom_ + h > height_) {
      missing_ = h;
      return std::nullopt;
    }
    best = &shelves_.emplace_back(Shelf{bottom_, h, 0});
    bottom_ += h;
  }
  Spot spot{best->used + 1, best->y + 1, width, height};
  best->used += w;
  std::vector<uint8_t> framed(size_t(w) * h * 4);
  for (int y = 0; y < height; ++y)
    std::copy_n(rgba + size_t(y) * width * 4, size_t(width) * 4, &framed[(size_t(y + 1) * w + 1) * 4]);
  glBindTexture(GL_TEXTURE_2D, Texture());
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, spot.x - 1, spot.y - 1, w, h, GL_RGBA, GL_UNSIGNED_BYTE, framed.data());
  return spot;
}
