#pragma once
#include "engine/render/gl.h"

// Collects quads of one frame and draws them in few calls: a quad joins an earlier batch of its kind wherever nothing
// that was drawn between lies under it. All measures are pixels.
class Batches {
 public:
  enum Kind { BOX, SPRITE, PICTURE, KINDS };

  struct Corner {
    vec2 at;      // on the screen
    vec2 inside;  // box, picture: from its middle; sprite: place in the atlas
  };
  using Quad = std::array<Corner, 4>;  // around its edge

  using Byte4 = std::array<uint8_t, 4>;
  struct Box {
    vec2 half;
    float radius, border;
    float shadowDown, shadowBlur;
    Byte4 top, bottom, borderColour, shadow;
  };
  struct Sprite {
    Byte4 colour, grey;
  };
  struct Picture {
    vec2 half;
    vec4 source;  // scale and shift from place to texture
    float radius;
    Byte4 colour, grey;
  };
  // What rounded corners leave of everything under them.
  struct RoundClip {
    vec2 middle, half;
    float radius;
    bool operator==(const RoundClip&) const = default;
  };

  Batches();
  void SetSize(int width, int height);
  void SetRoundClip(const RoundClip* clip);  // for what is added from now on
  // The corners of a convex shape, the first three or more of a clipped quad.
  void Add(std::span<const Corner> corners, const Box& box) { Put(BOX, 0, corners, &box, sizeof box); }
  void Add(std::span<const Corner> corners, const Sprite& sprite) { Put(SPRITE, 0, corners, &sprite, sizeof sprite); }
  void Add(std::span<const Corner> corners, const Picture& picture, GLuint texture) {
    Put(PICTURE, texture, corners, &picture, sizeof picture);
  }
  // Returns the number of calls.
  int Draw(GLuint atlas);

 private:
  static constexpr int COLUMNS = 64, ROWS = 36;
  struct Batch {
    Kind kind;
    GLuint texture;
    int clip;
    std::array<uint64_t, ROWS> covered;
    std::vector<uint32_t> indices;
  };
  struct Stream {
    std::vector<uint8_t> bytes;
    uint32_t count = 0;
    gl::Buffer buffer;
    gl::Array array;
    gl::Program program[2];  // without and with rounded clipping
  };
  void Put(Kind kind, GLuint texture, std::span<const Corner> corners, const void* data, size_t size);
  Batch& Find(Kind kind, GLuint texture, vec2 low, vec2 high);

  vec2 size_{1};
  Stream streams_[KINDS];
  gl::Buffer indexBuffer_;
  std::vector<Batch> batches_;
  size_t used_ = 0;
  std::vector<RoundClip> clips_;
  int clip_ = -1;
};
