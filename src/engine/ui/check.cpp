/*
 * Lays out the interface, draws one canvas and collects a line for each thing that is hard to read
 * or to touch. Texts are checked while they are drawn, through the painter's callback; controls
 * are gathered afterwards by a walk down the tree and then compared in pairs. Both ways share the
 * faults, and both leave out what is clipped away, far off the screen or covered when they look
 * for overlaps. The layout must come first, since the checks read the places it sets.
 */
#include "engine/ui/check.h"

#include "engine/paint/theme.h"
#include "engine/ui/surface.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "engine/ui/words.h"

namespace {
constexpr float TOLERANCE = 2;  // units by which texts and controls may touch
constexpr float READABLE = 13;  // letters that are smaller than this can't be read on a small screen
constexpr float PEEPS_OUT = 4;  // what a clip leaves of less than this is not seen

struct Control {
  Rect* rect;
  Area touch;
};

// The common part must exceed the tolerance in both directions: a strip 50 wide and 2 high is no
// overlap at a tolerance of 2.
bool Overlap(const Area& a, const Area& b, float tolerance) {
  Area common = a.Cut(b);
  return common.w > tolerance && common.h > tolerance;
}

class Checker {
 public:
  explicit Checker(Canvas& canvas) : canvas_(canvas) {}

  std::vector<std::string> Run() {
    Ui::Get().LayOut();
    const auto& shape = Ui::Get().Screen();
    screen_ = {0, 0, shape.size.x, shape.size.y};
    DrawnTexts();
    Controls(canvas_);
    for (size_t i = 0; i < controls_.size(); ++i)
      for (size_t k = i + 1; k < controls_.size(); ++k) CheckPair(controls_[i], controls_[k]);
    return faults_;
  }

 private:
  // Names the rectangle by its path below the canvas, such as "window/row/button", so that equal
  // names in different places can be told apart. A line that is already there is not added again.
  void Fault(const Rect& rect, const std::string& what) {
    std::string name;
    for (const Object* o = rect.object; o && o != canvas_.object; o = o->Parent())
      name = name.empty() ? o->name : o->name + "/" + name;
    std::string line = name + ": " + what;
    if (std::find(faults_.begin(), faults_.end(), line) == faults_.end()) faults_.push_back(line);
  }

  // The painter tells of every text, whoever writes it.
  void DrawnTexts() {
    // Takes the pixels and scale of the current screen, so that texts are set as they would be
    // there.
    Painter painter;
    const auto& shape = Ui::Get().Screen();
    painter.Begin(int(shape.pixels.x), int(shape.pixels.y), shape.scale);
    painter.onText = [&](const TextLayout& text, const Area& seen) { CheckText(text, seen); };
    Ui::Get().Draw(painter, &canvas_);
    painter.End();
  }

  void CheckText(const TextLayout& text, const Area& seen) {
    const Rect* rect = Ui::Get().Drawn();
    // Without a rectangle being drawn there is nothing to name in a fault.
    if (!rect || text.Source().empty()) return;
    std::string quoted = "\"" + text.Source() + "\"";
    if (text.WasCut()) Fault(*rect, quoted + " is cut");
    if (float size = text.SmallestLetter(); size > 0 && size < READABLE)
      Fault(*rect, quoted + " is too small to read: " + std::to_string(int(size)));
    if (text.HasMissingGlyphs()) Fault(*rect, quoted + " has letters that no font knows");
    if (Language::IsMissing(text.Source())) Fault(*rect, quoted + " has no text");
    Area whole = rect->OnCanvas();
    // Allows 2 units on either side; a rectangle without width sets no limit.
    if (seen.w > whole.w + 2 * TOLERANCE && whole.w > 0) Fault(*rect, quoted + " is wider than its place");
    if (const Rect* plate = PlateOf(*rect); plate && !Contains(plate->OnCanvas().Inset(-PEEPS_OUT), seen))
      Fault(*rect, quoted + " runs out of " + plate->object->name);
    // The checks above hold for hidden texts too. From here on just the part that can be seen
    // counts, or rows scrolled out of a list would seem to lie over their neighbours.
    Area visible = Visible(*rect, seen);
    if (visible.w < PEEPS_OUT || visible.h < PEEPS_OUT || IsGone(seen)) return;
    // The texts in the list were drawn earlier, so this one lies on top. An earlier text that
    // something solid covers is no fault, as with a window over another.
    for (auto& [other, area, words] : texts_)
      if (Overlap(area, visible, 2 * TOLERANCE) && !IsHidden(*other, area))
        Fault(*rect, quoted + " lies over \"" + words + "\"");
    texts_.push_back({rect, visible, text.Source()});
  }

  // What it was written on; none where it hangs at its edge, or scrolls.
  static const Rect* PlateOf(const Rect& rect) {
    // Climbs to the nearest surface and gives up at the first rectangle that floats or clips, the
    // text's own included. A canvas is no plate, even if it has a surface.
    for (const Rect* r = &rect; r && !r->floats && !r->clips; r = r->Parent())
      if (r->GetSurface()) return dynamic_cast<const Canvas*>(r) ? nullptr : r;
    return nullptr;
  }
  static bool Contains(const Area& whole, const Area& part) {
    return part.x >= whole.x && part.y >= whole.y && part.Right() <= whole.Right() && part.Bottom() <= whole.Bottom();
  }

  static Area Visible(const Rect& rect, Area area) {
    // Each clipping ancestor cuts the area further, so a list within a list leaves what both of
    // them show.
    for (const Rect* r = &rect; r; r = r->Parent())
      if (r->clips) area = area.Cut(r->OnCanvas());
    return area;
  }

  // What follows a place of the scene goes far away with it, and lies there with all others.
  bool IsGone(const Area& area) const { return area.Right() < -screen_.w || area.x > 2 * screen_.w; }

  // Something solid that was drawn later covers it, such as another window.
  bool IsHidden(const Rect& rect, const Area& area) const {
    // Judges by the middle of the area alone. The first hit that decides ends the search: one
    // related to the rectangle means it is not covered, a backdrop covers it unless it lies
    // behind, and a surface covers it. Hits without a surface are passed over.
    auto hits = Ui::Get().HitsAt(area.Middle());
    for (Rect* hit : hits) {
      if (hit->object->IsChildOf(*rect.object) || rect.object->IsChildOf(*hit->object)) return false;
      if (dynamic_cast<Backdrop*>(hit)) return !IsBehind(*hit, rect);
      if (hit->GetSurface()) return true;
    }
    return false;
  }

  // Of two in the same canvas, neither in the other: siblings are drawn in their order.
  static bool IsBehind(const Rect& back, const Rect& front) {
    // Climbs from both until two ancestors share a parent; their order there decides for all that
    // they hold.
    for (const Object* a = back.object; a->Parent(); a = a->Parent())
      for (const Object* b = front.object; b->Parent(); b = b->Parent())
        if (a->Parent() == b->Parent()) return a->SiblingIndex() < b->SiblingIndex();
    return false;
  }

  void Controls(Rect& rect) {
    // Leaves out the whole branch, as children of such a rectangle can't be seen or touched
    // either.
    if (!rect.object->IsActiveSelf() || rect.alpha <= 0 || rect.touch == Touch::None) return;
    // The handler may be the rectangle itself or another component of its object.
    if (rect.touch == Touch::Solid && (dynamic_cast<PointerHandler*>(&rect) || rect.Get<PointerHandler>()))
      CheckControl(rect);
    for (Rect* child : rect.Children()) Controls(*child);
    CheckRoom(rect);
  }

  // Children that stand in a row need all of it.
  void CheckRoom(Rect& rect) {
    // Free children may lie anywhere, and what clips may hold more than it shows.
    if (rect.arrange == Arrange::Free || rect.clips) return;
    for (Rect* child : rect.Children()) {
      const Area& place = child->Place();
      if (!child->object->IsActiveSelf() || child->floats) continue;
      if (place.x < -TOLERANCE || place.y < -TOLERANCE || place.Right() > rect.Size().x + TOLERANCE ||
          place.Bottom() > rect.Size().y + TOLERANCE)
        Fault(*child, "juts out of " + rect.object->name);
    }
  }

  void CheckControl(Rect& rect) {
    if (dynamic_cast<Backdrop*>(&rect)) return;
    Area touch = Visible(rect, TouchOnCanvas(rect));
    if (touch.w < PEEPS_OUT || touch.h < PEEPS_OUT || IsGone(touch) || IsHidden(rect, touch)) return;
    // Half a unit is left for rounding.
    float least = Theme::Get().sizes.touch - 0.5f;
    // The size is taken before clipping, so that a button half scrolled out of a list doesn't
    // count as too small.
    Area whole = TouchOnCanvas(rect);
    if (whole.w < least || whole.h < least)
      Fault(rect, "too small for a finger: " + std::to_string(int(whole.w)) + " x " + std::to_string(int(whole.h)));
    // Equal areas mean that no clip has cut the control. One that is cut can be scrolled, so its
    // edges are not held against the screen.
    if (touch == whole && (whole.x < -TOLERANCE || whole.y < -TOLERANCE || whole.Right() > screen_.w + TOLERANCE ||
                           whole.Bottom() > screen_.h + TOLERANCE))
      Fault(rect, "partly outside the screen");
    // What is only dragged, such as a model's picture, may have buttons on it.
    if (dynamic_cast<PointerHandler*>(&rect)) controls_.push_back({&rect, touch});
  }

  // Both corners go through ToCanvas, so the size is in units of the canvas, like the screen and
  // the other controls.
  static Area TouchOnCanvas(const Rect& rect) {
    Area inside = rect.TouchArea({0, 0, rect.Size().x, rect.Size().y});
    vec2 a = rect.ToCanvas({inside.x, inside.y}), b = rect.ToCanvas({inside.Right(), inside.Bottom()});
    return {a.x, a.y, b.x - a.x, b.y - a.y};
  }

  void CheckPair(const Control& a, const Control& b) {
    // A control inside another lies over it by intent.
    if (a.rect->object->IsChildOf(*b.rect->object) || b.rect->object->IsChildOf(*a.rect->object)) return;
    if (Overlap(a.touch, b.touch, TOLERANCE)) Fault(*b.rect, "lies over " + a.rect->object->name);
  }

  struct Drawn {
    const Rect* rect;
    Area area;
    std::string words;
  };
  Canvas& canvas_;
  Area screen_;
  // In the order of drawing, with the visible part of each.
  std::vector<Drawn> texts_;
  std::vector<Control> controls_;
  std::vector<std::string> faults_;
};
}  // namespace

std::vector<std::string> CheckLayout(Canvas& canvas) { return Checker(canvas).Run(); }
