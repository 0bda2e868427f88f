#pragma once
#include "engine/paint/painter.h"
#include "engine/world/component.h"

class Canvas;
struct Fill;

// Where a rectangle hangs in its parent, in shares of it from the upper start corner, and which point of its own lies
// there. In layouts "bottom end", "middle", "top wide", "tall start", "fill", or the numbers.
struct Anchors {
  vec2 min{0}, max{0}, pivot{0};
  bool operator==(const Anchors&) const = default;
  DESCRIBED(Anchors)
};
// In layouts "24", "24 16" (sides; top and bottom) or "start top end bottom".
struct Margins {
  float start = 0, top = 0, end = 0, bottom = 0;
  bool operator==(const Margins&) const = default;
  DESCRIBED(Margins)
};
namespace type_detail {
template <>
struct TextForm<Anchors> {
  static bool From(Anchors& anchors, std::string_view text);
};
template <>
struct TextForm<Margins> {
  static bool From(Margins& margins, std::string_view text);
};
}  // namespace type_detail

ENUM(Arrange, int, Free, Column, Row, Grid)        // free: each child hangs by its anchors
ENUM(Spread, int, Start, Middle, End, Between)     // what is left over along the way
ENUM(Across, int, Auto, Fill, Start, Middle, End)  // how children lie across the way
ENUM(Touch, int, Through, Solid, None)             // None: neither it nor what is below it in the tree

// What the layout follows. Change it as you like: the canvas notices before the next picture.
struct RectLayout {
  Anchors anchor;
  vec2 at{0};              // its pivot from its anchor: x towards the end, y down
  vec2 size{0};            // 0: what the content asks for; between two anchors, added to what they span
  vec2 least{0}, most{0};  // limits of what the content asks for; 0: none
  // In a parent that arranges its children.
  float grow = 0;              // share of the room that is left
  Across side = Across::Auto;  // as the parent says
  bool floats = false;         // hangs by its anchors all the same
  // What it does with its own children.
  Arrange arrange = Arrange::Free;
  Margins padding;
  float gap = 0;
  Spread spread = Spread::Start;
  Across across = Across::Fill;
  bool even = false;        // all as long as the longest
  int columns = 0;          // of a grid; 0: as many as fit
  vec2 cell{0};             // of a grid; 0: what the content asks for
  bool fixedSides = false;  // its children keep their sides in languages that run from right to left
  bool operator==(const RectLayout&) const = default;
};

// What a rectangle needs to draw itself.
struct DrawContext {
  Painter& painter;
  Area area;
  const Fill* surface;  // that it lies on
  bool disabled;
};

// A rectangle of a canvas, in canvas units; everything that windows show is one. It is laid out for languages that run
// from left to right and mirrored for the others.
//
// The object's own pose comes on top of the layout: its local position shifts the rectangle, its scale and its angle
// around z turn it about its middle, with all that it holds. A tween may move it without disturbing its neighbours.
class Rect : public Component, public RectLayout {
 public:
  float alpha = 1;           // with everything below it
  bool interactable = true;  // with everything below it
  Touch touch = Touch::Through;
  bool clips = false;    // hides what juts out
  float clipRadius = 0;  // of its corners
  bool inFront = false;  // of its siblings, wherever it stands among them
  DESCRIBED_CLASS(Rect)

  Rect* Parent() const;
  const std::vector<Rect*>& Children();  // in drawing order
  Canvas* GetCanvas() const;

  // As last laid out; LayOut brings the whole canvas up to date now.
  vec2 Size() const { return {place_.w, place_.h}; }
  const Area& Place() const { return place_; }  // in the parent
  Area OnCanvas() const;                        // the box around its corners, as it is seen
  std::array<vec2, 4> Corners() const;          // from the upper left one, clockwise
  vec2 ToCanvas(vec2 inside) const;
  vec2 FromCanvas(vec2 point) const;
  void LayOut();
  // What its content asks for, before any layout.
  vec2 Wanted();

  bool IsInteractable() const;  // with all its parents
  bool IsVisible() const;       // active, on a canvas, and not faded out
  // The surface below, for colours that differ on dark ones.
  virtual const Fill* GetSurface() const { return nullptr; }
  // What a person reads on it.
  virtual std::string Says() const { return {}; }
  // Where it reacts: at least 64 high for small controls.
  virtual Area TouchArea(const Area& area) const { return area; }

 protected:
  void OnCreate() override;
  void OnDestroy() override;
  virtual void Draw(DrawContext& on) {}
  virtual void DrawOver(DrawContext& on) {}  // after the children
  // For content of its own: whether what is measured has changed since the last layout, and its size.
  virtual bool HasChanged() { return false; }
  struct Wish {
    float least = 0, wanted = 0;
  };
  virtual Wish MeasureWidth();
  virtual Wish MeasureHeight(float width);
  // The part of it that is for children.
  virtual Area Inside(vec2 size) const;
  // Where the children go; by default as the layout's fields say.
  virtual void PlaceChildren();
  void PlaceChild(Rect& child, const Area& place);  // counted from the start side
  void Hang(Rect& child, const Area& inside);       // by its anchors
  // What a child asks for in a room; 0 is a side without end.
  static vec2 MeasureChild(Rect& child, vec2 room);

 private:
  friend class Canvas;
  friend class Ui;
  friend struct Flow;
  struct Pose;
  Pose GetPose() const;
  bool Refresh();  // whether anything has changed that the layout follows, here or below
  void Forget();   // has all of it laid out anew
  Wish Width();
  Wish Height(float width);
  Wish ContentWidth();
  Wish ContentHeight(float width);
  void Settle(const Area& place);

  RectLayout known_;  // at the last layout
  Area place_;
  std::vector<Rect*> children_;
  uint32_t listed_ = NEVER;  // the object's list of children when its rectangles were listed
  std::optional<Wish> width_, height_;
  float heightFor_ = 0;
  bool stale_ = true;
  bool shown_ = false;  // its object is active
  static constexpr uint32_t NEVER = ~0u;
};
