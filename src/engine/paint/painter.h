#pragma once
#include "engine/base/colour.h"
#include "engine/paint/text.h"
#include "engine/render/picture.h"

// An area of the canvas: x to the right, y down, in canvas units.
struct Area {
  float x = 0, y = 0, w = 0, h = 0;
  float Right() const { return x + w; }
  float Bottom() const { return y + h; }
  vec2 Middle() const { return {x + w / 2, y + h / 2}; }
  bool Contains(vec2 p) const { return p.x >= x && p.y >= y && p.x < x + w && p.y < y + h; }
  Area Inset(float by) const { return {x + by, y + by, w - 2 * by, h - 2 * by}; }
  Area Cut(const Area& other) const;
  bool operator==(const Area&) const = default;
};

struct BoxStyle {
  float radius = 0;
  Colour top, bottom;          // of the fill
  float border = 0;            // inside the edge
  Colour borderColour{0, 0, 0, 1};
  float shadowDown = 0, shadowBlur = 0;
  Colour shadow{0, 0, 0, 0};
  bool onlyShadow = false;     // a glow
};

struct IconStyle {
  Colour tint{1, 1, 1, 1};
  float grey = 0;              // 1 without any colour
  bool mirrored = false;
};

// What windows are drawn with. It collects a frame and draws it in few calls; without a display it does nothing but
// keep the books, so that everything above it runs headless.
class Painter {
 public:
  Painter();
  ~Painter();
  // The canvas is the screen divided by its scale, never smaller than 1280 x 720.
  void Begin(int pixelWidth, int pixelHeight, float scale);
  void End();

  void Box(const Area& area, const BoxStyle& style);
  void Text(const TextLayout& text, vec2 at, const TextStyle& style);  // at: the layout's upper start corner
  void Icon(std::string_view name, const Area& area, const IconStyle& style = {});
  void Picture(TextureId texture, const Area& area, const Area& source = {0, 0, 1, 1}, Colour tint = {}, float radius = 0);
  void Ring(vec2 middle, float radius, float width, Colour colour, float from = 0, float to = 360);

  // They nest. What is clipped away costs nothing.
  void PushClip(const Area& area, float radius = 0);
  void PopClip();
  void PushPose(vec2 middle, vec2 scale, float degrees, vec2 shift);
  void PopPose();
  void PushFade(float alpha, float grey = 0);
  void PopFade();

  static bool HasIcon(std::string_view name);
  int DrawCalls() const;

 private:
  struct Inner;
  std::unique_ptr<Inner> inner_;
};
