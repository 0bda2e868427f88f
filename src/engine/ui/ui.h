#pragma once
#include "engine/ui/canvas.h"

// The screen in canvas units: divided by a scale at which 1280 x 720 always fits.
struct ScreenShape {
  vec2 pixels{1280, 720};
  float scale = 1;
  vec2 size{1280, 720};
  Area safe{24, 14, 1232, 690};  // clear of cut-outs and edges
  bool operator==(const ScreenShape&) const = default;
};

// All canvases of a run: their layout in its phase of the frame, their drawing, and what lies where.
class Ui : public Mortal {
 public:
  static Ui& Get();  // of the running world
  explicit Ui(World& world);

  // In pixels; cut-outs are what the screen's corners or a camera take from its sides.
  void SetScreen(int width, int height, const Margins& cutOuts = {});
  const ScreenShape& Screen() const { return screen_; }
  vec2 ToCanvas(vec2 pixel) const { return pixel / screen_.scale; }
  vec2 ToPixel(vec2 point) const { return point * screen_.scale; }

  const std::vector<Canvas*>& Canvases();  // the lowest first
  void LayOut();
  void Draw(Painter& painter, const Canvas* only = nullptr);
  const Rect* Drawn() const { return drawn_; }  // that draws itself just now
  // What reacts at that place, uppermost first; the first hides the others from the pointer.
  std::vector<Rect*> HitsAt(vec2 point);

 private:
  friend class Rect;
  friend class Canvas;
  struct Drawing;
  void DrawTree(Rect& rect, vec2 origin, const Drawing& on);
  void Hits(Rect& rect, vec2 point, vec2 origin, std::vector<Rect*>& found);
  bool LayOutOnce();
  void RunResizeHooks();

  ScreenShape screen_;
  uint32_t language_ = 0;
  std::vector<Canvas*> canvases_;
  std::vector<Ref<Rect>> resized_;
  const Rect* drawn_ = nullptr;
  bool layingOut_ = false;
};
