#include "engine/paint/painter.h"

#include <cfloat>

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/paint/batch.h"
#include "engine/paint/drawn.h"
#include "engine/paint/text_set.h"
#include "engine/render/screen.h"

Area Area::Cut(const Area& other) const {
  float left = std::max(x, other.x), top = std::max(y, other.y);
  return {left, top, std::max(0.0f, std::min(Right(), other.Right()) - left),
          std::max(0.0f, std::min(Bottom(), other.Bottom()) - top)};
}

namespace {
using Corner = Batches::Corner;
using Shape = std::vector<Corner>;

// From the canvas to pixels.
struct Pose {
  vec2 across{1, 0}, down{0, 1}, shift{0, 0};
  vec2 operator()(vec2 p) const { return across * p.x + down * p.y + shift; }
  bool IsUpright() const { return across.y == 0 && down.x == 0 && across.x > 0 && down.y > 0; }
  float Scale() const { return std::sqrt(std::abs(across.x * down.y - across.y * down.x)); }
  Pose Then(const Pose& inner) const {
    return {across * inner.across.x + down * inner.across.y, across * inner.down.x + down * inner.down.y,
            (*this)(inner.shift)};
  }
};

// The side of a line on which things show.
struct Plane {
  vec2 normal;
  float distance;
  float Of(vec2 p) const { return glm::dot(normal, p) - distance; }
};

void CutShape(Shape& shape, const Plane& plane) {
  Shape kept;
  for (size_t i = 0; i < shape.size(); ++i) {
    const Corner &a = shape[i], &b = shape[(i + 1) % shape.size()];
    float da = plane.Of(a.at), db = plane.Of(b.at);
    if (da >= 0) kept.push_back(a);
    if ((da >= 0) != (db >= 0)) {
      float share = da / (da - db);
      kept.push_back({glm::mix(a.at, b.at, share), glm::mix(a.inside, b.inside, share)});
    }
  }
  shape = std::move(kept);
}

struct Clip {
  vec2 low{-FLT_MAX}, high{FLT_MAX};
  std::vector<Plane> planes;               // of turned areas
  std::vector<std::vector<Plane>> wedges;  // one of them must hold
  std::optional<Batches::RoundClip> round;
};

uint8_t ToByte(float v) { return uint8_t(std::clamp(v, 0.0f, 1.0f) * 255 + 0.5f); }

constexpr float ICON_IN_TEXT = 1.15f;  // of the text's size
constexpr int LARGE_LETTER = 48;       // pixels; from here on a quarter of a pixel cannot be seen
}  // namespace

struct Painter::Inner {
  bool drawing = false;
  int width = 0, height = 0;
  float scale = 1;
  bool rightToLeft = false;
  std::vector<Pose> poses{{}};
  std::vector<Clip> clips{{}};
  struct Fade {
    float alpha = 1, grey = 0;
  };
  std::vector<Fade> fades{{}};
  std::unique_ptr<Batches> batches;
  DrawnShapes shapes;
  int calls = 0, lastCalls = 0;
  int generation = 0;  // of the files that icons come from

  const Pose& Place() const { return poses.back(); }
  // Crisp: nothing but moved, and not growing or turning.
  bool IsPlain() const { return Place().IsUpright() && Place().across.x == scale && Place().down.y == scale; }

  Batches::Byte4 Bytes(Colour c) const {
    const Fade& f = fades.back();
    if (f.grey > 0) {
      float light = 0.299f * c.r + 0.587f * c.g + 0.114f * c.b;
      c = c.Mix({light, light, light, c.a}, f.grey);
    }
    return {ToByte(c.r), ToByte(c.g), ToByte(c.b), ToByte(c.a * f.alpha)};
  }
  Batches::Byte4 Grey(float own) const { return {ToByte(1 - (1 - own) * (1 - fades.back().grey)), 0, 0, 0}; }

  // The corners of an area that is upright on the screen, or turned by its pose.
  std::array<Corner, 4> CornersOf(vec2 low, vec2 high, vec2 lowInside, vec2 highInside) const {
    return {{{low, lowInside},
             {{high.x, low.y}, {highInside.x, lowInside.y}},
             {high, highInside},
             {{low.x, high.y}, {lowInside.x, highInside.y}}}};
  }

  template <class Data, class... More>
  void Put(const std::array<Corner, 4>& corners, const Data& data, More... more) {
    vec2 low = glm::min(glm::min(corners[0].at, corners[1].at), glm::min(corners[2].at, corners[3].at));
    vec2 high = glm::max(glm::max(corners[0].at, corners[1].at), glm::max(corners[2].at, corners[3].at));
    const Clip& clip = clips.back();
    if (low.x >= clip.high.x || low.y >= clip.high.y || high.x <= clip.low.x || high.y <= clip.low.y) return;
    batches->SetRoundClip(clip.round && ReachesCorner(*clip.round, low, high) ? &*clip.round : nullptr);
    bool whole = low.x >= clip.low.x && low.y >= clip.low.y && high.x <= clip.high.x && high.y <= clip.high.y;
    if (whole && clip.planes.empty() && clip.wedges.empty()) return batches->Add(corners, data, more...);
    std::vector<Shape> shapes{{corners.begin(), corners.end()}};
    CutShape(shapes[0], {{1, 0}, clip.low.x});
    CutShape(shapes[0], {{-1, 0}, -clip.high.x});
    CutShape(shapes[0], {{0, 1}, clip.low.y});
    CutShape(shapes[0], {{0, -1}, -clip.high.y});
    for (const Plane& p : clip.planes) CutShape(shapes[0], p);
    for (auto& wedge : clip.wedges) {
      std::vector<Shape> kept;
      for (const Shape& s : shapes)
        for (size_t w = 0; w + 1 < wedge.size(); w += 2) {
          Shape& part = kept.emplace_back(s);
          CutShape(part, wedge[w]);
          CutShape(part, wedge[w + 1]);
        }
      shapes = std::move(kept);
    }
    for (const Shape& s : shapes)
      if (s.size() >= 3) batches->Add(s, data, more...);
  }
  static bool ReachesCorner(const Batches::RoundClip& c, vec2 low, vec2 high) {
    vec2 reach = c.half - c.radius;
    return std::max(std::abs(low.x - c.middle.x), std::abs(high.x - c.middle.x)) > reach.x &&
           std::max(std::abs(low.y - c.middle.y), std::abs(high.y - c.middle.y)) > reach.y;
  }

  void Flush() {
    if (drawing) calls += batches->Draw(shapes.Texture());
  }
  // Asks for pixels, and makes room where the atlas is full.
  template <class Ask>
  Atlas::Spot Have(const Ask& ask) {
    if (auto spot = ask()) return *spot;
    Flush();
    shapes.Clear();
    return ask().value_or(Atlas::Spot());
  }

  void PutSpot(const Atlas::Spot& spot, vec2 low, vec2 high, const Batches::Sprite& sprite, bool mirrored = false) {
    vec2 from = vec2(spot.x, spot.y) / float(Atlas::SIZE),
         to = vec2(spot.x + spot.width, spot.y + spot.height) / float(Atlas::SIZE);
    if (mirrored) std::swap(from.x, to.x);
    Put(CornersOf(low, high, from, to), sprite);
  }
  void PutPosedSpot(const Atlas::Spot& spot, vec2 low, vec2 high, const Batches::Sprite& sprite,
                    bool mirrored = false) {
    vec2 from = vec2(spot.x, spot.y) / float(Atlas::SIZE),
         to = vec2(spot.x + spot.width, spot.y + spot.height) / float(Atlas::SIZE);
    if (mirrored) std::swap(from.x, to.x);
    auto corners = CornersOf(low, high, from, to);
    for (Corner& c : corners) c.at = Place()(c.at);
    Put(corners, sprite);
  }

  Area SeenAt(const TextLayout& text, vec2 at) const;
  void Letters(const TextLayout::Set& set, vec2 at, const TextStyle& style, float grown, const Colour* all, vec2 shift);
  void DrawIcon(std::string_view name, const Area& area, const IconStyle& style);
};

Painter::Painter() : inner_(std::make_unique<Inner>()) {}
Painter::~Painter() = default;

void Painter::Begin(int pixelWidth, int pixelHeight, float scale) {
  Inner& in = *inner_;
  in.width = pixelWidth, in.height = pixelHeight, in.scale = scale > 0 ? scale : 1;
  in.poses.assign(1, Pose{{in.scale, 0}, {0, in.scale}, {0, 0}});
  in.clips.assign(1, Clip{{0, 0}, {float(pixelWidth), float(pixelHeight)}, {}, {}, {}});
  in.fades.assign(1, {});
  in.calls = 0;
  in.drawing = Screen::Get() != nullptr;
  if (!in.drawing) return;
  if (!in.batches) in.batches = std::make_unique<Batches>();
  in.batches->SetSize(pixelWidth, pixelHeight);
  if (std::exchange(in.generation, Assets::Generation()) != Assets::Generation())
    in.shapes.Clear();  // icons may differ
}

void Painter::End() {
  Inner& in = *inner_;
  if (in.poses.size() > 1 || in.clips.size() > 1 || in.fades.size() > 1)
    Log::Error("A pose, clip or fade of the canvas was not taken back");
  in.Flush();
  in.lastCalls = in.calls;
}

void Painter::Flush() { inner_->Flush(); }

vec2 Painter::CanvasSize() const { return vec2(inner_->width, inner_->height) / inner_->scale; }
int Painter::DrawCalls() const { return inner_->lastCalls; }
void Painter::SetRightToLeft(bool on) { inner_->rightToLeft = on; }
bool Painter::RightToLeft() const { return inner_->rightToLeft; }
bool Painter::HasIcon(std::string_view name) { return DrawnShapes::HasIcon(name); }

void Painter::Box(const Area& area, const BoxStyle& style) {
  Inner& in = *inner_;
  if (!in.drawing || area.w <= 0 || area.h <= 0 || in.fades.back().alpha <= 0) return;
  const Pose& pose = in.Place();
  vec2 low{area.x, area.y}, high{area.Right(), area.Bottom()};
  float scale = pose.Scale();
  if (in.IsPlain()) {
    // Edges lie on whole pixels.
    low = (glm::round(pose(low)) - pose.shift) / scale;
    high = glm::max((glm::round(pose(high)) - pose.shift) / scale, low + 1 / scale);
  }
  vec2 half = (high - low) / 2.0f, middle = (high + low) / 2.0f;
  float down = style.shadow.a > 0 ? style.shadowDown : 0, blur = style.shadow.a > 0 ? style.shadowBlur : 0;
  vec2 reachLow = half + vec2(std::max(blur, 0.0f)) + 1 / scale, reachHigh = reachLow;
  reachLow.y = std::max(half.y + 1 / scale, reachLow.y - down);
  reachHigh.y = std::max(half.y + 1 / scale, reachHigh.y + down);
  Colour none{0, 0, 0, 0};
  Batches::Box box{half * scale,
                   std::min(style.radius, std::min(half.x, half.y)) * scale,
                   style.border * scale,
                   down * scale,
                   blur * scale,
                   in.Bytes(style.onlyShadow ? none : style.top),
                   in.Bytes(style.onlyShadow ? none : style.bottom),
                   in.Bytes(style.onlyShadow ? none : style.borderColour),
                   in.Bytes(style.shadow)};
  auto put = [&](vec2 from, vec2 to) {  // counted from the middle
    auto corners = in.CornersOf(middle + from, middle + to, from * scale, to * scale);
    for (Corner& c : corners) c.at = pose(c.at);
    in.Put(corners, box);
  };
  // What nobody sees of a large box is left out: the inside of a mere border, and what lies under another box.
  constexpr float CORNER = 0.3f;  // of the radius, by which a round corner reaches inwards
  bool empty = !style.onlyShadow && style.shadow.a <= 0 && style.top.a <= 0 && style.bottom.a <= 0;
  float rim = empty ? std::max(style.border, style.rim) : style.rim;
  vec2 hole = half - rim - style.radius * CORNER - 2 / scale;
  if (rim <= 0 || hole.x < 12 || hole.y < 6) return put(-reachLow, reachHigh);
  put(-reachLow, {reachHigh.x, -hole.y});
  put({-reachLow.x, -hole.y}, {-hole.x, hole.y});
  put({hole.x, -hole.y}, {reachHigh.x, hole.y});
  put({-reachLow.x, hole.y}, reachHigh);
}

void Painter::Inner::Letters(const TextLayout::Set& set, vec2 at, const TextStyle& style, float grown,
                             const Colour* all, vec2 shift) {
  const Pose& pose = Place();
  bool plain = IsPlain();
  // Letters that grow or turn are drawn in steps of size, and stretched between them.
  float raster = plain ? scale : std::exp2(std::ceil(std::log2(std::max(pose.Scale(), 0.05f)) * 2) / 2);
  Batches::Sprite own{Bytes(all ? *all : style.colour), {}};
  Clip& clip = clips.back();
  for (const auto& g : set.glyphs) {
    if (!g.face) {
      if (all) continue;
      float side = g.size * ICON_IN_TEXT;
      DrawIcon(set.icons[g.id], Area::Around(at + vec2(g.x + side / 2, g.y), side, side), {});
      continue;
    }
    float size = g.size * raster;
    vec2 from = at + shift + vec2(g.x, g.y);
    vec2 pen = plain ? pose(from) : from * raster;
    if (plain && (pen.y + size * 2 < clip.low.y || pen.y - size * 2 > clip.high.y || pen.x - size > clip.high.x ||
                  pen.x + size * 3 < clip.low.x))
      continue;
    vec2 whole = glm::floor(pen + vec2(0, 0.5f));
    int quarter = plain ? 0 : -1;
    if (plain && size < LARGE_LETTER) {
      quarter = int((pen.x - whole.x) * 4 + 0.5f);
      if (quarter == 4) quarter = 0, whole.x += 1;
    } else if (plain) {
      whole.x = std::floor(pen.x + 0.5f);
    } else {
      whole = pen;
    }
    float thick = grown * raster + g.face->GetUse().bolder * size;
    DrawnShapes::LetterKey key{g.face, g.id, int(size * 64 + 0.5f), int(thick * 64 + 0.5f), quarter};
    Atlas::Spot spot = Have([&] { return shapes.Letter(key); });
    if (!spot.width) continue;
    Batches::Sprite sprite = own;
    if (!all && g.colour >= 0) sprite.colour = Bytes(set.colours[size_t(g.colour)].Faded(style.colour.a));
    vec2 low = whole + vec2(spot.left, spot.top), high = low + vec2(spot.width, spot.height);
    if (plain)
      PutSpot(spot, low, high, sprite);
    else
      PutPosedSpot(spot, low / raster, high / raster, sprite);
  }
}

// The box around its lines, in canvas units.
Area Painter::Inner::SeenAt(const TextLayout& text, vec2 at) const {
  float left = FLT_MAX, right = -FLT_MAX;
  for (const TextLayout::Line& line : text.Lines()) {
    left = std::min(left, line.x);
    right = std::max(right, line.x + line.width);
  }
  vec2 low(FLT_MAX), high(-FLT_MAX);
  for (vec2 corner : {vec2(left, 0), vec2(right, 0), vec2(left, text.Size().y), vec2(right, text.Size().y)}) {
    vec2 p = Place()(at + corner) / scale;
    low = glm::min(low, p), high = glm::max(high, p);
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Painter::Text(const TextLayout& text, vec2 at, const TextStyle& style) {
  Inner& in = *inner_;
  const TextLayout::Set& set = *text.set_;
  if (set.glyphs.empty() || in.fades.back().alpha <= 0) return;
  if (onText) onText(text, in.SeenAt(text, at));
  if (!in.drawing) return;
  float outline = style.outline * set.scale;
  if (style.shadow.a > 0 && style.shadowDown != 0)
    in.Letters(set, at, style, outline, &style.shadow, {0, style.shadowDown * set.scale});
  if (outline > 0) in.Letters(set, at, style, outline, &style.outlineColour, {0, 0});
  in.Letters(set, at, style, 0, nullptr, {0, 0});
}

void Painter::Inner::DrawIcon(std::string_view name, const Area& area, const IconStyle& style) {
  const Pose& pose = Place();
  Batches::Sprite sprite{Bytes(style.tint), Grey(style.grey)};
  vec2 low{area.x, area.y}, high{area.Right(), area.Bottom()};
  if (IsPlain()) {
    vec2 size = glm::max(glm::round((high - low) * scale), vec2(1));
    vec2 corner = glm::round(pose((low + high) / 2.0f) - size / 2.0f);
    Atlas::Spot spot = Have([&] { return shapes.Icon(name, int(size.x), int(size.y)); });
    if (!spot.width) return;
    corner += glm::round((size - vec2(spot.width, spot.height)) / 2.0f);
    PutSpot(spot, corner, corner + vec2(spot.width, spot.height), sprite, style.mirrored);
    return;
  }
  float raster = std::exp2(std::ceil(std::log2(std::max(pose.Scale(), 0.05f)) * 2) / 2);
  vec2 size = glm::max(glm::round((high - low) * raster), vec2(1));
  Atlas::Spot spot = Have([&] { return shapes.Icon(name, int(size.x), int(size.y)); });
  if (spot.width) PutPosedSpot(spot, low, high, sprite, style.mirrored);
}

void Painter::Icon(std::string_view name, const Area& area, const IconStyle& style) {
  if (!inner_->drawing || name.empty() || area.w <= 0 || area.h <= 0 || inner_->fades.back().alpha <= 0) return;
  inner_->DrawIcon(name, area, style);
}

void Painter::Picture(TextureId texture, const Area& area, const Area& source, Colour tint, float radius, float grey) {
  Inner& in = *inner_;
  if (!in.drawing || !texture || area.w <= 0 || area.h <= 0) return;
  float scale = in.Place().Scale();
  vec2 low{area.x, area.y}, high{area.Right(), area.Bottom()}, half = (high - low) / 2.0f * scale;
  auto corners = in.CornersOf(low, high, -half, half);
  for (Corner& c : corners) c.at = in.Place()(c.at);
  vec2 part = vec2(source.w, source.h) / (half * 2.0f);
  vec4 place(part, vec2(source.x, source.y) + part * half);
  // Straight edges end with the quad; only round ones need the soft border.
  if (radius <= 0) half += 1.0f;
  in.Put(
      corners,
      Batches::Picture{half, place, std::min(radius * scale, std::min(half.x, half.y)), in.Bytes(tint), in.Grey(grey)},
      GLuint(texture));
}

void Painter::Ring(vec2 middle, float radius, float width, Colour colour, float from, float to) {
  bool whole = to - from >= 360;
  if (!whole) PushSector(middle, from, to);
  Colour none = colour.Faded(0);
  Box(Area::Around(middle, radius * 2, radius * 2),
      {.radius = radius, .top = none, .bottom = none, .border = width, .borderColour = colour});
  if (!whole) PopSector();
}

void Painter::Backdrop(TextureId texture, Colour over) {
  vec2 size = CanvasSize();
  Area all{0, 0, size.x, size.y};
  Picture(texture, all, {0, 1, 1, -1});
  if (over.a > 0) Box(all, {.top = over, .bottom = over});
}

void Painter::PushClip(const Area& area, float radius) {
  Inner& in = *inner_;
  Clip clip = in.clips.back();
  const Pose& pose = in.Place();
  vec2 low = pose({area.x, area.y}), high = pose({area.Right(), area.Bottom()});
  if (in.IsPlain()) low = glm::round(low), high = glm::round(high);
  if (pose.IsUpright()) {
    clip.low = glm::max(clip.low, low);
    clip.high = glm::min(clip.high, high);
    if (radius > 0) clip.round = {(low + high) / 2.0f, (high - low) / 2.0f, radius * pose.Scale()};
  } else {
    vec2 corners[] = {low, pose({area.Right(), area.y}), high, pose({area.x, area.Bottom()})};
    float turn = pose.across.x * pose.down.y > pose.across.y * pose.down.x ? 1 : -1;
    for (int i = 0; i < 4; ++i) {
      vec2 edge = corners[(i + 1) % 4] - corners[i], inwards = vec2(-edge.y, edge.x) * turn;
      clip.planes.push_back({inwards, glm::dot(inwards, corners[i])});
    }
  }
  in.clips.push_back(std::move(clip));
}

void Painter::PushSector(vec2 middle, float from, float to) {
  Inner& in = *inner_;
  Clip clip = in.clips.back();
  vec2 centre = in.Place()(middle);
  auto side = [&](float degrees, float sign) -> Plane {
    float angle = glm::radians(degrees);
    vec2 along = in.Place()(middle + vec2(std::sin(angle), -std::cos(angle))) - centre;
    vec2 normal = vec2(-along.y, along.x) * sign;
    return {normal, glm::dot(normal, centre)};
  };
  float sweep = std::clamp(to - from, 0.0f, 360.0f), half = std::min(sweep, 180.0f);
  std::vector<Plane> wedge = {side(from, 1), side(from + half, -1)};
  if (sweep > 180) wedge.insert(wedge.end(), {side(from + 180, 1), side(from + sweep, -1)});
  if (sweep <= 0) clip.high = clip.low;
  clip.wedges.push_back(std::move(wedge));
  in.clips.push_back(std::move(clip));
}

void Painter::PushPose(vec2 middle, vec2 scale, float degrees, vec2 shift) {
  float turn = glm::radians(degrees), c = degrees == 0 ? 1 : std::cos(turn), s = degrees == 0 ? 0 : std::sin(turn);
  Pose own{vec2(c, s) * scale.x, vec2(-s, c) * scale.y, {0, 0}};
  own.shift = middle + shift - (own.across * middle.x + own.down * middle.y);
  inner_->poses.push_back(inner_->Place().Then(own));
}

void Painter::PushFade(float alpha, float grey) {
  const auto& f = inner_->fades.back();
  inner_->fades.push_back({f.alpha * std::clamp(alpha, 0.0f, 1.0f), 1 - (1 - f.grey) * (1 - grey)});
}

namespace {
template <class T>
void TakeBack(std::vector<T>& stack, const char* what) {
  if (stack.size() > 1)
    stack.pop_back();
  else
    Log::Error("The canvas has no {0} to take back", what);
}
}  // namespace
void Painter::PopClip() { TakeBack(inner_->clips, "clip"); }
void Painter::PopSector() { TakeBack(inner_->clips, "sector"); }
void Painter::PopPose() { TakeBack(inner_->poses, "pose"); }
void Painter::PopFade() { TakeBack(inner_->fades, "fade"); }
