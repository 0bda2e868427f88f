// How a rectangle measures and places its children.
#include "engine/ui/rect.h"
#include "engine/ui/ui.h"
#include "engine/ui/words.h"

namespace {
float Limited(float value, float least, float most) {
  // The lower limit comes last and wins: 50 with least 80 and most 60 gives 80.
  if (most > 0) value = std::min(value, most);
  return std::max(value, least);
}
float Total(const std::vector<float>& lengths, float gap) {
  float sum = lengths.empty() ? 0 : gap * float(lengths.size() - 1);
  for (float l : lengths) sum += l;
  return sum;
}
}  // namespace

// The children of one arranged rectangle along their way.
struct Flow {
  Rect& parent;
  std::vector<Rect*> children;

  explicit Flow(Rect& parent) : parent(parent) {
    // Relies on children_ and shown_ as the last Refresh left them. Floating children take no part
    // in measuring or arranging; PlaceChildren hangs them later.
    for (Rect* child : parent.children_)
      if (child->shown_ && !child->floats) children.push_back(child);
  }
  size_t Count() const { return children.size(); }

  // Lengths that fill the room: what is over goes to those that grow, what lacks is taken from those that can shrink.
  std::vector<float> Share(float room, std::vector<Rect::Wish> wishes) const {
    if (parent.even)
      for (auto& w : wishes)
        for (auto& other : wishes) w = {std::max(w.least, other.least), std::max(w.wanted, other.wanted)};
    // The gaps come off first; counting at least one child keeps the unsigned difference from
    // wrapping when there are none.
    room -= parent.gap * float(std::max<size_t>(Count(), 1) - 1);
    float wanted = 0, least = 0, grow = 0;
    for (size_t i = 0; i < Count(); ++i) {
      wanted += wishes[i].wanted;
      least += wishes[i].least;
      grow += children[i]->grow;
    }
    // With 100 of room and wishes of 20 to 80 and 40 to 60, 40 is lacking and 80 can be given up,
    // so each gives half of its slack and both end at 50. Below the sum of the least lengths the
    // share stops at 1, and the children jut out.
    float shrink = wanted > room && wanted > least ? std::min((wanted - room) / (wanted - least), 1.0f) : 0;
    std::vector<float> lengths;
    for (size_t i = 0; i < Count(); ++i) {
      float length = wishes[i].wanted - (wishes[i].wanted - wishes[i].least) * shrink;
      // With 60 left over, grow values of 1 and 2 add 20 and 40.
      if (room > wanted && grow > 0) length += (room - wanted) * children[i]->grow / grow;
      lengths.push_back(length);
    }
    return lengths;
  }

  std::vector<float> RowWidths(float room) const {
    std::vector<Rect::Wish> wishes;
    for (Rect* c : children) wishes.push_back(c->Width());
    return Share(room, std::move(wishes));
  }
  Across SideOf(const Rect& child, float ownSize) const {
    Across side = child.side != Across::Auto ? child.side : parent.across;
    // A size of its own can't be stretched, so such a child is centred instead.
    return side == Across::Fill && ownSize > 0 ? Across::Middle : side;
  }
  float ColumnWidth(Rect& child, float room) const {
    return SideOf(child, child.size.x) == Across::Fill ? room : std::min(child.Width().wanted, room);
  }

  struct Cells {
    int columns;
    float width;
    std::vector<float> heights;  // of the rows
  };
  Cells GridCells(float room) const {
    Cells cells{parent.columns, parent.cell.x, {}};
    if (cells.width <= 0 && cells.columns <= 0)
      for (Rect* c : children) cells.width = std::max(cells.width, c->Width().wanted);
    if (cells.columns <= 0)
      cells.columns = std::max(1, int((room + parent.gap + 0.01f) / std::max(cells.width + parent.gap, 1.0f)));
    if (cells.width <= 0) cells.width = (room - parent.gap * float(cells.columns - 1)) / float(cells.columns);
    for (size_t i = 0; i < Count(); ++i) {
      if (i % size_t(cells.columns) == 0) cells.heights.push_back(parent.cell.y);
      if (parent.cell.y <= 0)
        cells.heights.back() = std::max(cells.heights.back(), children[i]->Height(cells.width).wanted);
    }
    return cells;
  }

  // Where the first starts and how far apart they are, so that what is left goes where the parent wants it.
  std::pair<float, float> Spaced(float room, const std::vector<float>& lengths) const {
    float left = std::max(room - Total(lengths, parent.gap), 0.0f);
    switch (parent.spread) {
      case Spread::Start:
        break;
      case Spread::Middle:
        return {left / 2, parent.gap};
      case Spread::End:
        return {left, parent.gap};
      case Spread::Between:
        // Three lengths of 50 with gaps of 10 in 200 leave 30, so each gap becomes 25. A single
        // child is centred.
        if (lengths.size() > 1) return {0, parent.gap + left / float(lengths.size() - 1)};
        return {left / 2, parent.gap};
    }
    return {0, parent.gap};
  }
  static std::pair<float, float> Laid(Across side, float wanted, float room) {  // start, length
    if (side == Across::Fill || side == Across::Auto) return {0, room};
    float length = std::min(wanted, room);
    return {side == Across::Start ? 0 : side == Across::End ? room - length : (room - length) / 2, length};
  }

  void PlaceRow(const Area& in) {
    auto widths = RowWidths(in.w);
    auto [x, gap] = Spaced(in.w, widths);
    for (size_t i = 0; i < Count(); ++i) {
      Rect& c = *children[i];
      auto side = SideOf(c, c.size.y);
      auto [y, h] = Laid(side, side == Across::Fill ? in.h : c.Height(widths[i]).wanted, in.h);
      parent.PlaceChild(c, {in.x + x, in.y + y, widths[i], h});
      x += widths[i] + gap;
    }
  }
  void PlaceColumn(const Area& in) {
    std::vector<Rect::Wish> wishes;
    std::vector<float> widths;
    for (Rect* c : children) {
      widths.push_back(ColumnWidth(*c, in.w));
      wishes.push_back(c->Height(widths.back()));
    }
    auto heights = Share(in.h, std::move(wishes));
    auto [y, gap] = Spaced(in.h, heights);
    for (size_t i = 0; i < Count(); ++i) {
      Rect& c = *children[i];
      auto [x, w] = Laid(SideOf(c, c.size.x), widths[i], in.w);
      parent.PlaceChild(c, {in.x + x, in.y + y, w, heights[i]});
      y += heights[i] + gap;
    }
  }
  void PlaceGrid(const Area& in) {
    Cells cells = GridCells(in.w);
    std::vector<float> row(std::min(Count(), size_t(cells.columns)), cells.width);
    auto [left, gap] = Spaced(in.w, row);
    float y = 0;
    for (size_t i = 0; i < Count(); ++i) {
      size_t column = i % size_t(cells.columns), line = i / size_t(cells.columns);
      parent.PlaceChild(*children[i], {in.x + left + float(column) * (cells.width + gap), in.y + y, cells.width,
                                       cells.heights[line]});
      if (column + 1 == size_t(cells.columns)) y += cells.heights[line] + parent.gap;
    }
  }
};

// A fixed size skips the limits, and with least equal to wanted it never shrinks in Share.
Rect::Wish Rect::Width() { return size.x > 0 ? Wish{size.x, size.x} : ContentWidth(); }
Rect::Wish Rect::Height(float width) { return size.y > 0 ? Wish{size.y, size.y} : ContentHeight(width); }

Rect::Wish Rect::ContentWidth() {
  if (!width_) {
    Wish wish = MeasureWidth();
    width_ = Wish{Limited(wish.least, least.x, most.x), Limited(wish.wanted, least.x, most.x)};
  }
  return *width_;
}

Rect::Wish Rect::ContentHeight(float width) {
  // Only the height for the last width asked is kept; Refresh drops it when something changes.
  if (!height_ || heightFor_ != width) {
    Wish wish = MeasureHeight(width);
    height_ = Wish{Limited(wish.least, least.y, most.y), Limited(wish.wanted, least.y, most.y)};
    heightFor_ = width;
  }
  return *height_;
}

vec2 Rect::Wanted() {
  // Drops outdated measurements first. What changed stays stale, so the next layout still places
  // it.
  Refresh();
  float width = Width().wanted;
  return {width, Height(width).wanted};
}

Area Rect::Inside(vec2 size) const {
  return {padding.start, padding.top, size.x - padding.start - padding.end, size.y - padding.top - padding.bottom};
}

namespace {
// What a parent must measure so that a child that hangs in it finds room.
float RoomFor(float wanted, float at, float min, float max) {
  // A child hung between the edges needs its shift on both sides: one 100 wide in the middle,
  // shifted by 20, reaches 70 from there, so the parent must be 140 wide.
  return wanted + std::abs(at) * (min == max && min > 0 && min < 1 ? 2.0f : 1.0f);
}
}  // namespace

Rect::Wish Rect::MeasureWidth() {
  Flow flow(*this);
  // An empty size leaves minus the padding: 24 on each side gives -48, so the sum starts at 48.
  Area none = Inside({0, 0});
  Wish sum{-none.w, -none.w};
  if (arrange == Arrange::Row && even) {
    Wish longest;
    for (Rect* c : flow.children)
      longest = {std::max(longest.least, c->Width().least), std::max(longest.wanted, c->Width().wanted)};
    sum.least += longest.least * float(flow.Count());
    sum.wanted += longest.wanted * float(flow.Count());
  } else if (arrange == Arrange::Row) {
    for (Rect* c : flow.children) sum.least += c->Width().least, sum.wanted += c->Width().wanted;
  } else {
    Wish widest;
    for (Rect* c : flow.children) {
      bool stretched = arrange == Arrange::Free && c->anchor.min.x != c->anchor.max.x;
      // Between two anchors, size is added to the span instead of being a width, so the content is
      // measured. A size of -40 then makes the parent 40 wider than the content.
      Wish w = stretched ? c->ContentWidth() : c->Width();
      float more = arrange == Arrange::Free ? RoomFor(0, c->at.x, c->anchor.min.x, c->anchor.max.x) : 0;
      if (stretched) more -= std::min(c->size.x, 0.0f);
      widest = {std::max(widest.least, w.least + more), std::max(widest.wanted, w.wanted + more)};
    }
    if (arrange == Arrange::Grid) {
      if (cell.x > 0) widest = {cell.x, cell.x};
      float all = float(columns > 0 ? size_t(columns) : flow.Count());
      // Without a fixed number of columns the grid could do with one column but wants all in one
      // row: five cells of 100 with gaps of 10 give 100 and 540.
      widest.least = columns > 0 ? widest.least * all + gap * (all - 1) : widest.least;
      widest.wanted = widest.wanted * all + gap * std::max(all - 1, 0.0f);
    }
    return {sum.least + widest.least, sum.wanted + widest.wanted};
  }
  float gaps = gap * float(std::max<size_t>(flow.Count(), 1) - 1);
  return {sum.least + gaps, sum.wanted + gaps};
}

Rect::Wish Rect::MeasureHeight(float width) {
  Flow flow(*this);
  Area in = Inside({width, 0});
  Wish around{-in.h, -in.h};
  if (arrange == Arrange::Grid) {
    float rows = Total(flow.GridCells(in.w).heights, gap);
    return {around.least + rows, around.wanted + rows};
  }
  if (arrange == Arrange::Column) {
    float gaps = gap * float(std::max<size_t>(flow.Count(), 1) - 1);
    Wish sum{around.least + gaps, around.wanted + gaps}, tallest;
    for (Rect* c : flow.children) {
      Wish h = c->Height(flow.ColumnWidth(*c, in.w));
      sum = {sum.least + h.least, sum.wanted + h.wanted};
      tallest = {std::max(tallest.least, h.least), std::max(tallest.wanted, h.wanted)};
    }
    float n = float(flow.Count());
    if (even) return {around.least + gaps + tallest.least * n, around.wanted + gaps + tallest.wanted * n};
    return sum;
  }
  std::vector<float> widths;
  // Uses the widths that PlaceRow will deal out for the same room, so that the measured heights
  // fit.
  if (arrange == Arrange::Row) widths = flow.RowWidths(in.w);
  Wish tallest;
  for (size_t i = 0; i < flow.Count(); ++i) {
    Rect& c = *flow.children[i];
    Wish h;
    if (arrange == Arrange::Row) {
      h = c.Height(widths[i]);
    } else {
      bool wide = c.anchor.min.x != c.anchor.max.x, tall = c.anchor.min.y != c.anchor.max.y;
      float w = wide ? in.w * (c.anchor.max.x - c.anchor.min.x) + c.size.x : std::min(c.Width().wanted, in.w);
      h = tall ? c.ContentHeight(w) : c.Height(w);
      float more = RoomFor(0, c.at.y, c.anchor.min.y, c.anchor.max.y) - (tall ? std::min(c.size.y, 0.0f) : 0);
      h = {h.least + more, h.wanted + more};
    }
    tallest = {std::max(tallest.least, h.least), std::max(tallest.wanted, h.wanted)};
  }
  return {around.least + tallest.least, around.wanted + tallest.wanted};
}

void Rect::PlaceChildren() {
  Area in = Inside(Size());
  Flow flow(*this);
  switch (arrange) {
    case Arrange::Free:
      for (Rect* c : flow.children) Hang(*c, in);
      break;
    case Arrange::Row:
      flow.PlaceRow(in);
      break;
    case Arrange::Column:
      flow.PlaceColumn(in);
      break;
    case Arrange::Grid:
      flow.PlaceGrid(in);
      break;
  }
  // Floating children come last and hang in the whole rectangle, padding included.
  for (Rect* c : children_)
    if (c->shown_ && c->floats) Hang(*c, {0, 0, place_.w, place_.h});
}

void Rect::Hang(Rect& child, const Area& in) {
  const Anchors& a = child.anchor;
  vec2 room(in.w, in.h), span = (a.max - a.min) * room, own;
  // Between anchors the span plus size decides; otherwise a fixed size is kept even if it juts
  // out, while content is limited to the room. The width comes first because the height is asked
  // for it.
  own.x = a.min.x != a.max.x ? span.x + child.size.x
          : child.size.x > 0 ? child.size.x
                             : std::min(child.ContentWidth().wanted, room.x);
  own.y = a.min.y != a.max.y ? span.y + child.size.y : child.Height(own.x).wanted;
  // Puts the child's pivot on the same share of its anchor span. At the end edge of a room 300
  // wide, a child 100 wide with a shift of -10 starts at 190 and ends at 290.
  vec2 corner = vec2(in.x, in.y) + a.min * room + span * a.pivot + child.at - own * a.pivot;
  PlaceChild(child, {corner.x, corner.y, own.x, own.y});
}

vec2 Rect::MeasureChild(Rect& child, vec2 room) {
  float width = room.x > 0 ? room.x : child.Width().wanted;
  return {width, room.y > 0 ? room.y : child.Height(width).wanted};
}

void Rect::PlaceChild(Rect& child, const Area& place) {
  // Edges lie on whole units, so that borders stay sharp and neighbours meet.
  float x = std::round(place.x), y = std::round(place.y);
  // Rounds the edges, not the length: from 10.4 with a width of 20.3 it runs from 10 to 31, and a
  // neighbour that starts at 30.7 begins at 31 too.
  Area whole{x, y, std::max(std::round(place.Right()) - x, 0.0f), std::max(std::round(place.Bottom()) - y, 0.0f)};
  // Mirrored in the parent's width, which Settle has stored by now: 50 wide at 10 in 300 moves to
  // 240.
  if (Language::IsRightToLeft() && !fixedSides) whole.x = place_.w - whole.x - whole.w;
  child.Settle(whole);
}

void Rect::Settle(const Area& place) {
  bool resized = place.w != place_.w || place.h != place_.h;
  place_ = place;
  if (resized) Ui::Get().resized_.push_back(this);
  // Places count from the parent, so a mere move leaves the children as they are.
  if (!resized && !stale_) return;
  stale_ = false;
  PlaceChildren();
}

bool Rect::Refresh() {
  Children();
  bool changed = stale_;
  if (const RectLayout& now = *this; !(now == known_)) {
    known_ = now;
    changed = true;
  }
  if (HasChanged()) changed = true;
  for (Rect* child : children_) {
    bool shown = child->object->IsActiveSelf();
    if (shown != child->shown_) {
      child->shown_ = shown;
      changed = true;
    }
    // No early exit: each shown child must take over its new values. A hidden one is compared when
    // it is shown again.
    if (shown && child->Refresh()) changed = true;
  }
  if (!changed) return false;
  // A change below clears the measurements of each parent on the way up, since their sizes may
  // depend on it. The mark stays until Settle.
  stale_ = true;
  width_.reset();
  height_.reset();
  return true;
}

void Rect::Forget() {
  // Measurements are dropped by the next Refresh, which takes a stale rectangle for a changed one.
  stale_ = true;
  for (Rect* child : Children()) child->Forget();
}
