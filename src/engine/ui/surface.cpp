/*
 * Gives windows and the things on them their painted ground, and names the fill that matches it.
 * For surfaces and surface buttons one look picks both the drawing and the fill, through DrawLook
 * and FillOf, which have to stay in step. A panel notes in HasChanged whether it has a foot, and
 * both its drawing and the room for its content follow from that. A backdrop takes a picture of
 * the screen at its first blurred drawing and keeps it until ShowScene drops it.
 */
#include "engine/ui/surface.h"

#include "engine/paint/parts.h"
#include "engine/render/screen.h"
#include "engine/ui/motion.h"

DESCRIBE(Panel) {
  type.Base<Rect>();
  FIELDS(title, icon);
  type.Operation("Close", &Panel::Close);
}
DESCRIBE(Foot) { type.Base<Rect>(); }
DESCRIBE(Surface) {
  type.Base<Rect>();
  FIELDS(look);
}
DESCRIBE(SurfaceButton) {
  type.Base<Pressable>();
  FIELDS(look);
}
DESCRIBE(Backdrop) {
  type.Base<Pressable>();
  FIELDS(blurred);
}

Panel::Panel() { touch = Touch::Solid; }
const Fill* Panel::GetSurface() const { return &Theme::Get().fills.plaster; }

void Panel::Close() {
  // The search starts at the parent because Panel has a Close operation itself and would otherwise
  // find its own. The nearest ancestor with such an operation gets the call; only when there is
  // none does the panel close by itself.
  for (Object* o = object->Parent(); o; o = o->Parent())
    for (auto& c : o->Components())
      if (c->GetType().FindOperation("Close")) return CallAround(*o, "Close");
  Motion::Close(*this);
}

void Panel::Draw(DrawContext& on) { DrawPanel(on.painter, on.area, title.Get(), icon, hasFoot_, title.IsName()); }

bool Panel::HasChanged() {
  bool has = std::any_of(Children().begin(), Children().end(),
                         [](Rect* c) { return c->object->IsActiveSelf() && dynamic_cast<Foot*>(c); });
  // Only a foot that is a direct child and active itself counts. The exchange stores the new state
  // and compares the old one, so a change is reported once, when the foot appears or goes.
  return std::exchange(hasFoot_, has) != has;
}

Area Panel::Inside(vec2 size) const {
  // Planned from a corner at 0, 0, so the result is in the panel's own coordinates. It must use
  // the same hasFoot_ as Draw, or the content would not fit the painted field.
  Area field = PlanPanel({0, 0, size.x, size.y}, hasFoot_).content;
  return {field.x + padding.start, field.y + padding.top, field.w - padding.start - padding.end,
          field.h - padding.top - padding.bottom};
}

// The foot's buttons stand 24 inside the panel's sides and 10 above its end.
Foot::Foot() {
  floats = true;
  anchor = {{0, 1}, {1, 1}, {0.5f, 1}};
  at = {0, -10};
  // The anchors span the parent's whole width, so this width is a difference: a panel 600 wide
  // gets a foot of 552.
  size = {-48, 84};
  arrange = Arrange::Row;
  gap = Theme::Get().sizes.group;
}
const Fill* Foot::GetSurface() const { return &Theme::Get().fills.foot; }

namespace {
// Looks without a case of their own, such as Card, Row and Tip, count as cream. A new look on
// another ground needs a case here as well as in DrawLook, which draws nothing for a look it
// doesn't list.
const Fill* FillOf(SurfaceLook look) {
  const auto& fills = Theme::Get().fills;
  switch (look) {
    case SurfaceLook::Locked:
      return &fills.locked;
    case SurfaceLook::Chosen:
      return &fills.cinnabar;
    case SurfaceLook::Placed:
      return &fills.teal;
    case SurfaceLook::Well:
      return &fills.well;
    case SurfaceLook::Frame:
      return &fills.sky;
    case SurfaceLook::Plate:
    case SurfaceLook::Strip:
      return &fills.foot;
    default:
      return &fills.cream;
  }
}

void DrawLook(Painter& painter, const Area& area, SurfaceLook look) {
  switch (look) {
    case SurfaceLook::Card:
      return DrawCard(painter, area, CardState::Plain);
    case SurfaceLook::New:
      return DrawCard(painter, area, CardState::New);
    case SurfaceLook::Locked:
      return DrawCard(painter, area, CardState::Locked);
    case SurfaceLook::Picked:
      return DrawCard(painter, area, CardState::Picked);
    case SurfaceLook::Chosen:
      return DrawCard(painter, area, CardState::Chosen);
    case SurfaceLook::Placed:
      return DrawCard(painter, area, CardState::Placed);
    case SurfaceLook::Row:
      return DrawRow(painter, area);
    case SurfaceLook::Page:
      return DrawSurface(painter, area);
    case SurfaceLook::Well:
      return DrawWell(painter, area);
    case SurfaceLook::Frame:
      return DrawPictureFrame(painter, area);
    case SurfaceLook::Plate:
      return DrawPlate(painter, area);
    case SurfaceLook::Strip:
      return DrawFootStrip(painter, area);
    case SurfaceLook::Tip:
      return DrawTooltip(painter, area);
  }
}
}  // namespace

Surface::Surface() { touch = Touch::Solid; }
const Fill* Surface::GetSurface() const { return FillOf(look); }
void Surface::Draw(DrawContext& on) { DrawLook(on.painter, on.area, look); }
void Surface::DrawOver(DrawContext& on) {
  if (look == SurfaceLook::Frame) DrawPictureBorder(on.painter, on.area);
}

const Fill* SurfaceButton::GetSurface() const { return FillOf(look); }
void SurfaceButton::Draw(DrawContext& on) { DrawLook(on.painter, on.area, look); }
void SurfaceButton::DrawOver(DrawContext& on) {
  if (look == SurfaceLook::Frame) DrawPictureBorder(on.painter, on.area);
}

Backdrop::Backdrop() { anchor.max = vec2(1); }
bool Backdrop::IsTaken() const { return !blurred || texture_ || !Screen::Get(); }

void Backdrop::Draw(DrawContext& on) {
  // Once texture_ is set, later drawings reuse it. The flush comes first, so that what has been
  // painted so far is on the screen when its picture is taken.
  if (blurred && !texture_ && Screen::Get()) {
    on.painter.Flush();
    texture_ = Screen::Get()->TakeBackdrop();
  }
  const Colour& night = Theme::Get().colours.night;
  on.painter.Backdrop(blurred ? texture_ : 0, blurred ? night.Faded(0.45f) : Colour(0, 0, 0, 0.5f));
}
