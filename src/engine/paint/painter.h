#pragma once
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
  Area Inset(float across, float down) const { return {x + across, y + down, w - 2 * across, h - 2 * down}; }
  Area Moved(float right, float down) const { return {x + right, y + down, w, h}; }
  Area Cut(const Area& other) const;
  static Area Around(vec2 middle, float width, float height) {
    return {middle.x - width / 2, middle.y - height / 2, width, height};
  }
  bool operator==(const Area&) const = default;
};

struct BoxStyle {
  float radius = 0;
  Colour top, bottom;  // of the fill
  float border = 0;    // inside the edge
  Colour borderColour{0, 0, 0, 1};
  float shadowDown = 0, shadowBlur = 0;
  Colour shadow{0, 0, 0, 0};
  bool onlyShadow = false;  // a glow
  float rim = 0;            // how much of its edge can be seen when another box lies on it; 0: all of it shows
};

struct IconStyle {
  Colour tint{1, 1, 1, 1};
  float grey = 0;  // 1 without any colour
  bool mirrored = false;
};

// What windows are drawn with. It collects a frame and draws it in few calls; without a display it does nothing but
// keep the books, so that everything above it runs headless.
class Painter {
 public:
  Painter();
  ~Painter();
  // The canvas is the screen divided by its scale, never smaller than 1280 x 720. Draws into the screen's frame.
  void Begin(int pixelWidth, int pixelHeight, float scale);
  void End();
  void Flush();  // what has been drawn so far is in the frame; for whoever looks at it, such as a backdrop
  vec2 CanvasSize() const;

  void Box(const Area& area, const BoxStyle& style);
  void Text(const TextLayout& text, vec2 at, const TextStyle& style);  // at: the layout's upper left corner
  void Icon(std::string_view name, const Area& area, const IconStyle& style = {});
  // The source counts from the texture's first row, 0 to 1. Frames rendered by OpenGL start below: {0, 1, 1, -1}.
  void Picture(TextureId texture, const Area& area, const Area& source = {0, 0, 1, 1}, Colour tint = {},
               float radius = 0, float grey = 0);
  // Degrees run clockwise from the top.
  void Ring(vec2 middle, float radius, float width, Colour colour, float from = 0, float to = 360);
  // Covers the canvas with the screen's blurred copy, darkened; see Screen::TakeBackdrop.
  void Backdrop(TextureId texture, Colour over);

  // They nest. What is clipped away costs nothing. A turned area keeps its square corners.
  void PushClip(const Area& area, float radius = 0);
  void PopClip();
  // Only what lies between the two directions shows: pictures that fill up like a clock.
  void PushSector(vec2 middle, float from, float to);
  void PopSector();
  void PushPose(vec2 middle, vec2 scale, float degrees, vec2 shift);
  void PopPose();
  void PushFade(float alpha, float grey = 0);
  void PopFade();

  // Mirrored components (see parts.h) begin at the right.
  void SetRightToLeft(bool on);
  bool RightToLeft() const;

  // Told of each text that is drawn and the box in which it is seen, in canvas units, without a display too: for checks
  // of layouts and for whoever reads the screen.
  std::function<void(const TextLayout& text, const Area& seen)> onText;

  int DrawCalls() const;  // of the last frame

 private:
  struct Inner;
  std::unique_ptr<Inner> inner_;
};
