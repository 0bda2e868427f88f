/*
 * Turns boxes, text, icons and pictures into quads, cuts them to the clip in force and collects
 * them in batches that Flush draws. Begin resets the stacks of poses, clips and fades and must
 * come before any drawing; End draws what is left. Each push stores its entry already combined
 * with the one below, so drawing reads only the top and a pop simply restores. Letters and icons
 * live in an atlas that may fill up in the middle of a frame.
 */
#include "engine/paint/painter.h"

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/paint/drawn.h"
#include "engine/paint/space.h"
#include "engine/paint/text_set.h"
#include "engine/render/screen.h"

Area Area::Cut(const Area& other) const {
  float left = std::max(x, other.x), top = std::max(y, other.y);
  // Areas that lie apart give a size of 0, never a negative one: 0 to 10 cut with 20 to 30 starts
  // at 20 and has no width.
  return {left, top, std::max(0.0f, std::min(Right(), other.Right()) - left),
          std::max(0.0f, std::min(Bottom(), other.Bottom()) - top)};
}

namespace {
using Corner = Batches::Corner;

uint8_t ToByte(float v) { return uint8_t(std::clamp(v, 0.0f, 1.0f) * 255 + 0.5f); }

constexpr float ICON_IN_TEXT = 1.15f;  // of the text's size
constexpr int LARGE_LETTER = 48;       // pixels; from here on a quarter of a pixel cannot be seen
constexpr float LARGEST_ICON = 0.6f;   // of the screen's height; only soft light is larger, and is stretched
}  // namespace

// Poses lead from canvas units to pixels, clips are kept in pixels. Each stack holds at least one
// entry, as the drawing calls read back() without asking.
struct Painter::Inner {
  bool drawing = false;
  int width = 0, height = 0;
  float scale = 1;
  bool rightToLeft = false;
  std::vector<CanvasPose> poses{{}};
  std::vector<CanvasClip> clips{{}};
  struct Fade {
    float alpha = 1, grey = 0;
  };
  std::vector<Fade> fades{{}};
  std::unique_ptr<Batches> batches;
  DrawnShapes shapes;
  int calls = 0, lastCalls = 0;
  int generation = 0;  // of the files that icons come from

  const CanvasPose& Place() const { return poses.back(); }
  // Crisp: nothing but moved, and not growing or turning.
  bool IsPlain() const { return Place().IsUpright() && Place().across.x == scale && Place().down.y == scale; }

  // Ask this before DrawnScale, which takes a logarithm and needs a scale above zero.
  bool ShowsNothing() const { return !drawing || fades.back().alpha <= 0 || Place().Scale() < 0.001f; }
  // Letters and icons that grow or turn are drawn in steps of size, and stretched between them.
  float DrawnScale() const { return IsPlain() ? scale : std::exp2(std::ceil(std::log2(Place().Scale()) * 2) / 2); }

  Batches::Byte4 Bytes(Colour c) const {
    const Fade& f = fades.back();
    if (f.grey > 0) {
      float light = 0.299f * c.r + 0.587f * c.g + 0.114f * c.b;
      c = c.Mix({light, light, light, c.a}, f.grey);
    }
    return {ToByte(c.r), ToByte(c.g), ToByte(c.b), ToByte(c.a * f.alpha)};
  }
  // What is left of the colour multiplies: half grey within half grey gives 1 - 0.5 * 0.5 = 0.75.
  Batches::Byte4 Grey(float own) const { return {ToByte(1 - (1 - own) * (1 - fades.back().grey)), 0, 0, 0}; }

  // The corners run around the rectangle, so that they form an outline the clip can cut. Each
  // carries its place and the matching point inside the shape or texture.
  static std::array<Corner, 4> CornersOf(vec2 low, vec2 high, vec2 lowInside, vec2 highInside) {
    return {{{low, lowInside},
             {{high.x, low.y}, {highInside.x, lowInside.y}},
             {high, highInside},
             {{low.x, high.y}, {lowInside.x, highInside.y}}}};
  }
  // The corners are pixels, or lie on the canvas and are posed.
  template <class Data, class... More>
  void Put(const std::array<Corner, 4>& corners, const Data& data, More... more) {
    vec2 low = corners[0].at, high = low;
    for (const Corner& c : corners) low = glm::min(low, c.at), high = glm::max(high, c.at);
    const CanvasClip& clip = clips.back();
    // The bounding box settles the cheap cases: hidden quads drop out and whole ones go in uncut.
    // Only those across an edge are cut, and their parts share the same data.
    if (clip.Hides(low, high)) return;
    batches->SetRoundClip(clip.RoundOver(low, high));
    if (clip.ShowsWhole(low, high)) return batches->Add(corners, data, more...);
    for (const CanvasClip::Shape& part : clip.Cut({corners.begin(), corners.end()})) batches->Add(part, data, more...);
  }
  template <class Data, class... More>
  void PutPosed(std::array<Corner, 4> corners, const Data& data, More... more) {
    for (Corner& c : corners) c.at = Place()(c.at);
    Put(corners, data, more...);
  }

  void Flush() {
    // Begin makes the batches only once there is a screen, so they may not be touched while
    // drawing is false.
    if (drawing) calls += batches->Draw(shapes.Texture());
  }
  // Asks for pixels, and makes room where the atlas is full.
  template <class Ask>
  Atlas::Spot Have(const Ask& ask) {
    if (auto spot = ask()) return *spot;
    // Quads already collected point into the atlas, so they must be drawn before it is cleared.
    // Spots handed out earlier are void afterwards; use each one before asking for the next. What
    // does not fit even then comes back as a default Spot.
    Flush();
    shapes.Clear();
    return ask().value_or(Atlas::Spot());
  }

  std::array<Corner, 4> CornersOf(const Atlas::Spot& spot, vec2 low, vec2 high, bool mirrored = false) const {
    vec2 from = vec2(spot.x, spot.y) / shapes.AtlasSize();
    vec2 to = vec2(spot.x + spot.width, spot.y + spot.height) / shapes.AtlasSize();
    if (mirrored) std::swap(from.x, to.x);
    return CornersOf(low, high, from, to);
  }

  Area SeenAt(const TextLayout& text, vec2 at) const;
  // In the style's colours, or all in one.
  struct Pen;
  void Letters(const TextLayout::Set& set, vec2 at, const TextStyle& style, float grown, const Colour* all);
  void DrawIcon(std::string_view name, const Area& area, const IconStyle& style);
};

Painter::Painter() : inner_(std::make_unique<Inner>()) {}
// Stands here because unique_ptr needs the complete Inner to delete it.
Painter::~Painter() = default;

void Painter::Begin(int pixelWidth, int pixelHeight, float scale) {
  Inner& in = *inner_;
  // CanvasSize and Box divide by the scale, so zero and less become 1.
  in.width = pixelWidth, in.height = pixelHeight, in.scale = scale > 0 ? scale : 1;
  in.poses.assign(1, CanvasPose{{in.scale, 0}, {0, in.scale}, {0, 0}});
  // Also drops entries that the last frame failed to take back.
  in.clips.assign(1, {});
  in.clips[0].Narrow({0, 0}, {pixelWidth, pixelHeight}, 0);
  in.fades.assign(1, {});
  in.calls = 0;
  in.drawing = Screen::Get() != nullptr;
  if (!in.drawing) return;
  if (!in.batches) in.batches = std::make_unique<Batches>();
  in.batches->SetSize(pixelWidth, pixelHeight);
  // The exchange stores the new number and gives back the old one.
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

// 1920 pixels at a scale of 1.5 are 1280 units.
vec2 Painter::CanvasSize() const { return vec2(inner_->width, inner_->height) / inner_->scale; }
int Painter::DrawCalls() const { return inner_->lastCalls; }
void Painter::SetRightToLeft(bool on) { inner_->rightToLeft = on; }
bool Painter::RightToLeft() const { return inner_->rightToLeft; }

void Painter::Box(const Area& area, const BoxStyle& style) {
  Inner& in = *inner_;
  if (in.ShowsNothing() || area.w <= 0 || area.h <= 0) return;
  const CanvasPose& pose = in.Place();
  vec2 low{area.x, area.y}, high{area.Right(), area.Bottom()};
  float scale = pose.Scale();
  if (in.IsPlain()) {
    // Edges lie on whole pixels.
    low = (glm::round(pose(low)) - pose.shift) / scale;
    // At least one pixel remains, so thin lines do not vanish: at scale 1.5, edges at 1 and 1.2
    // both round to pixel 2, and the box then reaches to pixel 3.
    high = glm::max((glm::round(pose(high)) - pose.shift) / scale, low + 1 / scale);
  }
  vec2 half = (high - low) / 2.0f, middle = (high + low) / 2.0f;
  float down = style.shadow.a > 0 ? style.shadowDown : 0, blur = style.shadow.a > 0 ? style.shadowBlur : 0;
  // The quad reaches beyond the box by the blur and one pixel for the soft edge. A shadow moved
  // down takes from the top and adds below: half a height of 20, a blur of 8 and 4 down give 25
  // above and 33 below at scale 1.
  vec2 reachLow = half + vec2(std::max(blur, 0.0f)) + 1 / scale, reachHigh = reachLow;
  reachLow.y = std::max(half.y + 1 / scale, reachLow.y - down);
  reachHigh.y = std::max(half.y + 1 / scale, reachHigh.y + down);
  Colour none{0, 0, 0, 0};
  Batches::Box box{half * scale,
                   std::min(style.radius, std::min(half.x, half.y)) * scale,
                   style.border > 0 ? style.border * scale : -1,  // its colour does not reach the edge's soft pixels
                   down * scale,
                   blur * scale,
                   in.Bytes(style.onlyShadow ? none : style.top),
                   in.Bytes(style.onlyShadow ? none : style.bottom),
                   in.Bytes(style.onlyShadow ? none : style.borderColour),
                   in.Bytes(style.shadow)};
  // The inner points are pixels from the box's middle, whichever part is drawn, so the strips
  // below show one continuous shape.
  auto put = [&](vec2 from, vec2 to) {  // counted from the middle
    in.PutPosed(in.CornersOf(middle + from, middle + to, from * scale, to * scale), box);
  };
  // What nobody sees of a large box is left out: the inside of a mere border, and what lies under another box.
  constexpr float CORNER = 0.3f;  // of the radius, by which a round corner reaches inwards
  bool empty = !style.onlyShadow && style.shadow.a <= 0 && style.top.a <= 0 && style.bottom.a <= 0;
  float rim = empty ? std::max(style.border, style.rim) : style.rim;
  // Half the size of the part left out, kept clear of the rim, the round corners and two more
  // pixels. At scale 1, a half width of 100 with a rim of 4 and a radius of 10 leaves 100 - 4 - 3
  // - 2 = 91.
  vec2 hole = half - rim - style.radius * CORNER - 2 / scale;
  if (rim <= 0 || hole.x < 12 || hole.y < 6) return put(-reachLow, reachHigh);
  // Top and bottom take the full width and the sides fit between them. The strips must not
  // overlap, or translucent pixels would be blended twice.
  put(-reachLow, {reachHigh.x, -hole.y});
  put({-reachLow.x, -hole.y}, {-hole.x, hole.y});
  put({hole.x, -hole.y}, {reachHigh.x, hole.y});
  put({-reachLow.x, hole.y}, reachHigh);
}

// Where a letter that stands still begins: its baseline on a whole pixel, its start on a quarter of one.
struct Painter::Inner::Pen {
  vec2 pixel;
  int quarter = 0;
  Pen(vec2 at, float size) : pixel(glm::floor(at + vec2(0, 0.5f))) {
    if (size >= LARGE_LETTER) {
      pixel.x = std::floor(at.x + 0.5f);
    } else {
      // A start at 10.6 gives pixel 10 and quarter 2; 10.9 rounds up to four quarters and becomes
      // pixel 11, quarter 0.
      quarter = int((at.x - pixel.x) * 4 + 0.5f);
      if (quarter == 4) quarter = 0, pixel.x += 1;
    }
  }
};

void Painter::Inner::Letters(const TextLayout::Set& set, vec2 at, const TextStyle& style, float grown,
                             const Colour* all) {
  bool plain = IsPlain();
  // Outside plain poses the scale is rounded up to a step of half a power of two: 1.3 is drawn at
  // about 1.41 and shrunk, so a growing text needs few sizes in the atlas.
  float drawnScale = DrawnScale();
  Batches::Sprite own{Bytes(all ? *all : style.colour), {}};
  for (const auto& g : set.glyphs) {
    vec2 from = at + vec2(g.x, g.y);
    if (!g.face) {
      float side = g.size * ICON_IN_TEXT;
      // Icons are left to the last pass and get neither shadow nor outline.
      if (!all) DrawIcon(set.icons[g.id], Area::Around(from + vec2(side / 2, 0), side, side), {});
      continue;
    }
    float size = g.size * drawnScale, thick = grown * drawnScale + g.face->GetUse().bolder * size;
    Pen pen(plain ? Place()(from) : vec2(0), size);
    // The letter's true extent is not known yet, so a generous margin around the pen is tested.
    // This keeps unseen letters out of the atlas.
    if (plain && clips.back().Hides(pen.pixel - size * 2, pen.pixel + size * 3)) continue;
    // Size and thickness count in 64ths of a pixel, so tiny differences share an entry; 18 pixels
    // are 1152. Posed letters have no quarter and use -1.
    DrawnShapes::LetterKey key{g.face, g.id, int(size * 64 + 0.5f), int(thick * 64 + 0.5f), plain ? pen.quarter : -1};
    Atlas::Spot spot = Have([&] { return shapes.Letter(key); });
    if (!spot.width) continue;
    Batches::Sprite sprite = own;
    if (!all && g.colour >= 0) sprite.colour = Bytes(set.colours[size_t(g.colour)].Faded(style.colour.a));
    vec2 corner(spot.left, spot.top), extent(spot.width, spot.height);
    if (plain)
      Put(CornersOf(spot, pen.pixel + corner, pen.pixel + corner + extent), sprite);
    else
      PutPosed(CornersOf(spot, from + corner / drawnScale, from + (corner + extent) / drawnScale), sprite);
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
  // All four corners are posed, as two would not bound a turned text. Dividing by the canvas scale
  // leads back from pixels to canvas units.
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
  // Comes before the check for drawing, so listeners hear of texts even without a screen, but not
  // of wholly faded ones.
  if (onText) onText(text, in.SeenAt(text, at));
  if (in.ShowsNothing()) return;
  float outline = style.outline * set.scale;
  // Shadow, outline and letters are painted from back to front. The shadow grows with the outline
  // to keep the same silhouette; without an offset it would lie right beneath them and is left
  // out.
  if (style.shadow.a > 0 && style.shadowDown != 0)
    in.Letters(set, at + vec2(0, style.shadowDown * set.scale), style, outline, &style.shadow);
  if (outline > 0) in.Letters(set, at, style, outline, &style.outlineColour);
  in.Letters(set, at, style, 0, nullptr);
}

void Painter::Inner::DrawIcon(std::string_view name, const Area& area, const IconStyle& style) {
  Batches::Sprite sprite{Bytes(style.tint), Grey(style.grey)};
  vec2 low{area.x, area.y}, high{area.Right(), area.Bottom()};
  vec2 size = (high - low) * DrawnScale();
  // On a screen 1080 pixels high the limit is 648, so an icon of 1296 is drawn at half its size
  // and stretched to twice that.
  float drawn = std::min(1.0f, LARGEST_ICON * float(height) / std::max(size.x, size.y));  // share of its size
  size = glm::max(glm::round(size * drawn), vec2(1));
  Atlas::Spot spot = Have([&] { return shapes.Icon(name, int(size.x), int(size.y)); });
  if (!spot.width) return;
  if (!IsPlain()) return PutPosed(CornersOf(spot, low, high, style.mirrored), sprite);
  vec2 extent = vec2(spot.width, spot.height) / drawn;
  vec2 corner = glm::round(Place()((low + high) / 2.0f) - extent / 2.0f);
  Put(CornersOf(spot, corner, corner + extent, style.mirrored), sprite);
}

void Painter::Icon(std::string_view name, const Area& area, const IconStyle& style) {
  // DrawIcon divides by the longer side, so empty areas must be stopped here.
  if (inner_->ShowsNothing() || name.empty() || area.w <= 0 || area.h <= 0) return;
  inner_->DrawIcon(name, area, style);
}

void Painter::Picture(TextureId texture, const Area& area, const Area& source, Colour tint, float radius, float grey) {
  Inner& in = *inner_;
  if (in.ShowsNothing() || !texture || area.w <= 0 || area.h <= 0) return;
  float scale = in.Place().Scale();
  vec2 low{area.x, area.y}, high{area.Right(), area.Bottom()}, half = (high - low) / 2.0f * scale;
  auto corners = in.CornersOf(low, high, -half, half);
  vec2 part = vec2(source.w, source.h) / (half * 2.0f);
  // Leads from pixels counted from the middle to places in the texture: -half lands on the
  // source's start, +half on its end. A negative source size flips the picture.
  vec4 place(part, vec2(source.x, source.y) + part * half);
  // Straight edges end with the quad; only round ones need the soft border.
  if (radius <= 0) half += 1.0f;
  float round = std::min(radius * scale, std::min(half.x, half.y));
  in.PutPosed(corners, Batches::Picture{half, place, round, in.Bytes(tint), in.Grey(grey)}, GLuint(texture));
}

void Painter::Ring(vec2 middle, float radius, float width, Colour colour, float from, float to) {
  bool whole = to - from >= 360;
  if (!whole) PushSector(middle, from, to);
  Colour none = colour.Faded(0);
  // A radius of half the side makes the box a circle, and its clear fill lets Box leave out the
  // middle.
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
  // Narrowing a copy of the clip in force means that an inner clip cannot show more than the outer
  // one.
  CanvasClip clip = in.clips.back();
  const CanvasPose& pose = in.Place();
  vec2 low = pose({area.x, area.y}), high = pose({area.Right(), area.Bottom()});
  // Rounded as in Box, so a clip and a box with the same edges end on the same pixels.
  if (in.IsPlain()) low = glm::round(low), high = glm::round(high);
  if (pose.IsUpright())
    clip.Narrow(low, high, radius * pose.Scale());
  else
    clip.Narrow({low, pose({area.Right(), area.y}), high, pose({area.x, area.Bottom()})});
  in.clips.push_back(std::move(clip));
}

void Painter::PushSector(vec2 middle, float from, float to) {
  CanvasClip clip = inner_->clips.back();
  clip.NarrowToSector(middle, inner_->Place(), from, to);
  inner_->clips.push_back(std::move(clip));
}

void Painter::PushPose(vec2 middle, vec2 scale, float degrees, vec2 shift) {
  float turn = glm::radians(degrees), c = degrees == 0 ? 1 : std::cos(turn), s = degrees == 0 ? 0 : std::sin(turn);
  CanvasPose own{vec2(c, s) * scale.x, vec2(-s, c) * scale.y, {0, 0}};
  // Chosen so that the middle lands on itself plus the shift. Doubling around (100, 50) gives a
  // shift of (-100, -50), which brings (200, 100) back to (100, 50).
  own.shift = middle + shift - (own.across * middle.x + own.down * middle.y);
  inner_->poses.push_back(inner_->Place().Then(own));
}

void Painter::PushFade(float alpha, float grey) {
  const auto& f = inner_->fades.back();
  // The alpha multiplies, so half within half is a quarter, and the clamp keeps an inner fade from
  // showing more than the outer one.
  inner_->fades.push_back({f.alpha * std::clamp(alpha, 0.0f, 1.0f), 1 - (1 - f.grey) * (1 - grey)});
}

namespace {
template <class T>
void TakeBack(std::vector<T>& stack, const char* what) {
  // The bottom entry stays, as drawing relies on it; a surplus pop is only logged.
  if (stack.size() > 1)
    stack.pop_back();
  else
    Log::Error("The canvas has no {0} to take back", what);
}
}  // namespace
void Painter::PopClip() { TakeBack(inner_->clips, "clip"); }
// Sectors lie on the same stack as clips, so the two must be taken back in reverse order of their
// pushes.
void Painter::PopSector() { TakeBack(inner_->clips, "sector"); }
void Painter::PopPose() { TakeBack(inner_->poses, "pose"); }
void Painter::PopFade() { TakeBack(inner_->fades, "fade"); }
