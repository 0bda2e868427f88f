/*
 * Reads anchors and margins from layout text, keeps each rectangle's list of child rectangles, and
 * converts points between a rectangle and its canvas. Conversions add up the places from the last
 * layout along the chain of parents, then apply each rectangle's pose about its unposed middle.
 * Because they use stored places, a change to a layout field shows in them only after the next
 * layout.
 */
#include "engine/ui/rect.h"

#include "engine/base/numbers.h"
#include "engine/base/plain_text.h"
#include "engine/ui/pose.h"
#include "engine/ui/ui.h"
#include "engine/ui/words.h"

DESCRIBE(Anchors) { FIELDS(min, max, pivot); }
DESCRIBE(Margins) { FIELDS(start, top, end, bottom); }
DESCRIBE(Rect) {
  type.Base<Component>();
  type.MakesObject();
  FIELDS(anchor, at, size, least, most, grow, side, floats, arrange, padding, gap, spread, across, even, columns, cell,
         fixedSides, alpha, interactable, touch, clips, clipRadius, inFront);
}

// Four numbers are min and max, with the pivot halfway; six give the pivot too. Otherwise each
// word sets one axis: "top wide" gives min (0, 0), max (1, 0) and pivot (0.5, 0). After a false
// return the anchors may already be partly overwritten.
bool type_detail::TextForm<Anchors>::From(Anchors& a, std::string_view text) {
  static constexpr struct {
    std::string_view name;
    int axis;
    float min, max;
  } WORDS[] = {{"start", 0, 0, 0}, {"end", 0, 1, 1},    {"wide", 0, 0, 1},
               {"top", 1, 0, 0},   {"bottom", 1, 1, 1}, {"tall", 1, 0, 1}};
  if (auto numbers = ReadNumbers(text); numbers && (numbers->size() == 4 || numbers->size() == 6)) {
    const auto& n = *numbers;
    vec2 min(n[0], n[1]), max(n[2], n[3]);
    a = {min, max, n.size() == 6 ? vec2(n[4], n[5]) : (min + max) / 2.0f};
    return true;
  }
  a = {vec2(0.5f), vec2(0.5f), vec2(0.5f)};
  if (text == "middle") return true;
  if (text == "fill") text = "wide tall";
  auto words = SplitWords(text);
  for (std::string_view word : words) {
    auto known = std::find_if(std::begin(WORDS), std::end(WORDS), [&](auto& w) { return w.name == word; });
    if (known == std::end(WORDS)) return false;
    a.min[known->axis] = known->min;
    a.max[known->axis] = known->max;
    a.pivot[known->axis] = (known->min + known->max) / 2;
  }
  return !words.empty();
}

bool type_detail::TextForm<Margins>::From(Margins& m, std::string_view text) {
  auto n = ReadNumbers(text).value_or(std::vector<float>());
  // "24" becomes 24 24 and then 24 24 24 24; "24 16" becomes 24 16 24 16. Any count but one, two
  // or four fails and leaves the margins as they were.
  if (n.size() == 1) n.resize(2, n[0]);
  if (n.size() == 2) n.insert(n.end(), {n[0], n[1]});
  if (n.size() != 4) return false;
  m = {n[0], n[1], n[2], n[3]};
  return true;
}

void Rect::OnCreate() {
  if (Rect* parent = Parent()) parent->listed_ = NEVER;
}
void Rect::OnDestroy() {
  if (Rect* parent = Parent()) parent->listed_ = NEVER;
}

// Only the direct parent object counts: one without a rectangle ends the chain, while GetCanvas
// looks past it.
Rect* Rect::Parent() const { return object->Parent() ? object->Parent()->Get<Rect>() : nullptr; }

Canvas* Rect::GetCanvas() const {
  Canvas* canvas = nullptr;  // the outermost: layers are parts of it
  for (const Object* o = object; o; o = o->Parent())
    if (Canvas* found = o->Get<Canvas>()) canvas = found;
  return canvas;
}

const std::vector<Rect*>& Rect::Children() {
  // A new list also marks the layout stale, so that the next Refresh reports it.
  if (listed_ != object->ChildrenVersion()) {
    listed_ = object->ChildrenVersion();
    stale_ = true;
    children_.clear();
    for (Object* child : object->Children())
      if (Rect* rect = child->Get<Rect>()) children_.push_back(rect);
  }
  return children_;
}

Rect::Pose Rect::GetPose() const {
  Pose pose;
  pose.shift = vec2(object->LocalPosition());
  pose.scale = vec2(object->LocalScale());
  quat turn = object->LocalRotation();
  if (turn.z != 0) pose.degrees = glm::degrees(2 * std::atan2(turn.z, turn.w));
  if (pose.shift.x != 0 && Language::IsRightToLeft())
    if (Rect* parent = Parent(); !parent || !parent->fixedSides) pose.shift.x = -pose.shift.x;
  return pose;
}

namespace {
// From the rectangle outwards: where each stands while no pose is applied.
struct Step {
  const Rect* rect;
  Area area;
};
std::vector<Step> WayOut(const Rect& from) {
  std::vector<Step> way;
  for (const Rect* r = &from; r; r = r->Parent()) way.push_back({r, r->Place()});
  // From the outermost inwards, so that each parent's area is already in canvas units: places at x
  // 100, 20 and 5 become 100, 120 and 125.
  for (size_t i = way.size() - 1; i-- > 0;) way[i].area = way[i].area.Moved(way[i + 1].area.x, way[i + 1].area.y);
  return way;
}
}  // namespace

vec2 Rect::ToCanvas(vec2 inside) const {
  auto way = WayOut(*this);
  vec2 p = inside + vec2(way[0].area.x, way[0].area.y);
  // The innermost pose goes first, since each parent turns what is already posed inside it;
  // FromCanvas undoes them in the opposite order.
  for (auto& [rect, area] : way) {
    Pose pose = rect->GetPose();
    pose.middle = area.Middle();
    p = pose.Apply(p);
  }
  return p;
}

vec2 Rect::FromCanvas(vec2 p) const {
  auto way = WayOut(*this);
  for (size_t i = way.size(); i-- > 0;) {
    Pose pose = way[i].rect->GetPose();
    pose.middle = way[i].area.Middle();
    p = pose.Undo(p);
  }
  return p - vec2(way[0].area.x, way[0].area.y);
}

std::array<vec2, 4> Rect::Corners() const {
  return {ToCanvas({0, 0}), ToCanvas({place_.w, 0}), ToCanvas({place_.w, place_.h}), ToCanvas({0, place_.h})};
}

Area Rect::OnCanvas() const {
  auto corners = Corners();
  vec2 low = corners[0], high = corners[0];
  for (vec2 c : corners) low = glm::min(low, c), high = glm::max(high, c);
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool Rect::IsInteractable() const {
  for (const Rect* r = this; r; r = r->Parent())
    if (!r->interactable) return false;
  return true;
}

bool Rect::IsVisible() const {
  if (!object->IsActive() || !GetCanvas()) return false;
  // A disabled canvas hides what it holds, but another disabled rectangle does not; an alpha of 0
  // on any parent does.
  for (const Rect* r = this; r; r = r->Parent())
    if (r->alpha <= 0 || (!r->IsEnabled() && dynamic_cast<const Canvas*>(r))) return false;
  return true;
}

void Rect::LayOut() { Ui::Get().LayOut(); }
