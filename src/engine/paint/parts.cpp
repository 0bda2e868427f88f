/*
 * Paints labels, panels, buttons, tabs and cards as layers of boxes, icons and texts. Later calls
 * cover earlier ones, so the order of the calls is the order of depth. Nothing is kept from one
 * call to the next: colours and sizes come from the theme, the state from the caller's look and
 * the reading direction from the painter. Places counted from a component's start are turned round
 * by In. The buttons share DrawKey for their body and LabelOn for the style of their words, while
 * DrawPair sets an icon and a word as one block.
 */
#include "engine/paint/parts_common.h"

using namespace parts;

// The area overrules the width, height and alignment of the fit that is passed in, so a caller
// decides with it over such things as the number of lines and the smallest size.
void DrawLabel(Painter& painter, const Area& area, std::string_view text, const TextStyle& style, Align align,
               TextFit fit) {
  // Callers may pass an optional word unchecked: an empty one is neither laid out nor reported
  // through onText.
  if (text.empty()) return;
  fit.width = area.w;
  fit.height = area.h;
  fit.align = align;
  fit.rightToLeft = painter.RightToLeft();
  // The alignment is already part of the layout, which therefore starts at the area's left edge in
  // any case. Only the height is centred here: a layout 24 high in an area of 40 starts 8 below
  // its top.
  TextLayout layout(text, style, fit);
  painter.Text(layout, {area.x, area.y + (area.h - layout.Size().y) / 2}, style);
}

// A disabled label takes the grey fill's text colour and outline, whatever fill is passed. A fill
// without an outline leaves the one of the theme's action style as it is.
TextStyle LabelOn(const Fill& fill, float size, bool disabled) {
  const Fill& shown = disabled ? T().fills.grey : fill;
  TextStyle style = Sized(T().texts.action, size, shown.text);
  return shown.outline > 0 ? Outlined(style, shown.outline) : style;
}

void parts::DrawPair(Painter& painter, const Area& area, std::string_view icon, float iconSize, std::string_view word,
                     const TextStyle& style, float gap, const IconStyle& iconStyle, int lines) {
  // An icon alone stands in the middle, which is the same place in both reading directions, so it
  // needs no In.
  if (word.empty()) return painter.Icon(icon, Square(area.Middle(), iconSize), iconStyle);
  // Without an icon its size and the gap must both be zero, or the word would lose room to
  // something that is not drawn.
  if (icon.empty()) iconSize = gap = 0;
  TextFit fit{.width = area.w - iconSize - gap,
              .height = area.h,
              .lines = lines,
              .smallest = 0.8f,
              .align = icon.empty() ? Align::Middle : Align::Start,
              .rightToLeft = painter.RightToLeft()};
  TextLayout layout(word, style, fit);
  // The second try lays the whole word out anew and is made only where the first one lost letters,
  // so other words never go below 0.8.
  if (layout.WasCut()) {  // small words are still better than half of them
    fit.smallest = 0.6f;
    layout = TextLayout(word, style, fit);
  }
  vec2 middle = area.Middle(), size = layout.Size();
  // A word alone was aligned to the middle of the full width, so its layout begins at the area's
  // edge.
  if (icon.empty()) return painter.Text(layout, {area.x, middle.y - size.y / 2}, style);
  // Icon, gap and word are centred as one block. In an area 200 wide with an icon of 40, a gap of
  // 10 and a word of 90, the icon starts at 30 and the word at 80.
  float start = (area.w - iconSize - gap - size.x) / 2;
  painter.Icon(icon, In(painter, area, {start, (area.h - iconSize) / 2, iconSize, iconSize}), iconStyle);
  Area place = In(painter, area, {start + iconSize + gap, 0, size.x, area.h});
  // The layout counts from the left of the room it was given, not from its first letter. With a
  // room of 150 and a word of 90 the shift is -60, which brings the letters back onto their place
  // beside the icon.
  float shift = painter.RightToLeft() ? size.x - fit.width : 0;  // such a text stands at the end of its room
  painter.Text(layout, {place.x + shift, middle.y - size.y / 2}, style);
}

// Grows the area by the width on all sides and the radius by as much, so that the curves stay
// parallel. The glow is a shadow that does not fall downwards; a width of 6 blurs it by 15.6. It
// has to be drawn before the component that covers its middle.
void parts::DrawHalo(Painter& painter, const Area& area, float radius, float width) {
  const Fill& gold = T().fills.saffron;
  BoxStyle halo = Surface(gold, radius + width);
  halo.top = T().fills.next.top;
  painter.Box(area.Inset(-width), Under(halo, {0, width * 2.6f, gold.bottom.Faded(0.85f)}));
}

// Panels.

PanelPlan PlanPanel(const Area& p, bool foot) {
  constexpr float RIBBON = 68, FOOT = 104, CLOSE = 64;
  const auto& s = T().sizes;
  PanelPlan plan;
  // The ribbon sticks out by 14 on both sides of the panel.
  plan.ribbon = {p.x - 14, p.y, p.w + 28, RIBBON};
  // There is no painter here to ask for a reading direction, so the button stands at the right in
  // both. It reaches 30 beyond the panel's edge.
  plan.close = {p.Right() - 34, p.y + 2, CLOSE, CLOSE};
  // The content starts below the ribbon, which ends at 68, and below the dentils, which end at 79.
  // With a foot, a panel 600 high ends its content at 496 less the group distance.
  float top = p.y + 88, bottom = p.Bottom() - (foot ? FOOT + s.group : s.edge);
  plan.content = {p.x + s.edge, top, p.w - 2 * s.edge, bottom - top};
  // Without a foot both areas stay empty, at zero. The buttons are 84 high in a foot of 104, which
  // leaves 10 above and below them.
  if (foot) {
    plan.foot = {p.x - 8, p.Bottom() - FOOT, p.w + 16, FOOT};
    plan.footButtons = {p.x + s.edge, p.Bottom() - 94, p.w - 2 * s.edge, 84};
  }
  return plan;
}

namespace {
void DrawFootLine(Painter& painter, const Area& foot, float inset) {
  painter.Box({foot.x + inset, foot.y + 6, foot.w - 2 * inset, 3}, Plain(T().colours.footLine, 0));
}

// Leaves out about one step at each end, but draws at least one block. A row of 520 gives 20 - 2 =
// 18 blocks; they take 17 * 26 + 14 = 456, so the first starts 32 from the edge.
void DrawDentils(Painter& painter, const Area& row) {
  constexpr float STEP = 26, WIDTH = 14, HEIGHT = 13;
  int count = std::max(1, int(std::round(row.w / STEP)) - 2);
  float x = row.x + (row.w - float(count - 1) * STEP - WIDTH) / 2;
  for (int i = 0; i < count; ++i)
    painter.Box({x + float(i) * STEP, row.y, WIDTH, HEIGHT}, Surface(T().fills.bronze, 2, 1.5f, T().colours.frameLine));
}
}  // namespace

void DrawRibbon(Painter& painter, const Area& ribbon, std::string_view title, std::string_view icon, bool isName) {
  const auto& t = T();
  painter.Box(ribbon,
              Under(Surface(t.fills.cinnabar, t.sizes.cardRadius, t.sizes.border, t.colours.ink), t.shadows.button));
  // The frame's fill is transparent, so that just its line is added to the ribbon's colour.
  painter.Box(ribbon.Inset(6), Frame(9, 2, t.colours.ribbonLine));
  TextStyle style = t.texts.title;
  // A name keeps its own spelling: this can switch the title's capitals off but never on.
  style.capitals &= !isName;
  // In a panel the close button covers the last 48 of the ribbon. Leaving 64 free on both sides
  // keeps the title clear of it and still in the middle.
  DrawPair(painter, ribbon.Inset(64, 0), icon, 46, title, style, 12);
}

void DrawPanel(Painter& painter, const Area& p, std::string_view title, std::string_view icon, bool foot, bool isName) {
  const auto& t = T();
  PanelPlan plan = PlanPanel(p, foot);
  // The front begins 20 below the panel's top, so the ribbon stands out above it, and ends 4 above
  // the bottom.
  Area front{p.x, p.y + 20, p.w, p.h - 24};
  BoxStyle frame = Under(Surface(t.fills.bronze, t.sizes.cardRadius, t.sizes.border, t.colours.ink), t.shadows.window);
  // The plaster drawn next leaves 9 of the bronze at the sides and 10 above and below. Whoever
  // insets the plaster further must raise this value too.
  frame.rim = 10;
  painter.Box(front, frame);
  painter.Box({p.x + 9, p.y + 30, p.w - 18, p.h - 44}, Surface(t.fills.plaster, 6, 2, t.colours.frameLine));
  // The row begins 2 above the ribbon's lower edge and is drawn before it, so the blocks seem to
  // come out from under the ribbon.
  DrawDentils(painter, {p.x, p.y + 66, p.w, 13});
  DrawRibbon(painter, plan.ribbon, title, icon, isName);
  if (!foot) return;
  // The foot comes last because it lies over the lower part of the front and is wider than it by 8
  // on each side.
  painter.Box(plan.foot,
              Under(Surface(t.fills.foot, t.sizes.cardRadius, t.sizes.border, t.colours.ink), t.shadows.plate));
  DrawFootLine(painter, plan.foot, 6);
}

void DrawFootStrip(Painter& painter, const Area& strip) {
  const auto& t = T();
  // A negative distance throws the shadow upwards, onto what lies above the strip.
  painter.Box(strip, Under(Surface(t.fills.foot, 0), {-2, 10, t.shadows.plate.colour}));
  painter.Box({strip.x, strip.y, strip.w, 3}, Plain(t.colours.ink, 0));
  painter.Box({strip.x, strip.y + 4, strip.w, 3}, Plain(t.colours.footLine, 0));
}

// Buttons.

Area ButtonFace(const Area& b, float pressed) { return {b.x + 3, b.y + 3 + 4 * pressed, b.w - 6, b.h - 12}; }

namespace {
// Disabled wins over a fill of the caller's, and no fill means cream. The result refers to the
// theme's or the caller's own fill, which must live as long as it is used.
const Fill& FillOf(const ButtonLook& look) {
  return look.disabled ? T().fills.grey : look.fill ? *look.fill : T().fills.cream;
}
// Counts a button as a main one from the same height of 80 as DrawButton does.
float RadiusOf(const Area& button) { return button.h >= 80 ? T().sizes.mainRadius : T().sizes.buttonRadius; }

// Draws the lip and on it the face, without any content. Callers place theirs by ButtonFace with
// the same pressed value, so that it moves along with the face.
void DrawKey(Painter& painter, const Area& b, const ButtonLook& look) {
  const auto& t = T();
  const Fill& fill = FillOf(look);
  float radius = RadiusOf(b), up = 1 - look.pressed;
  // When fully pressed the body's top sinks by 4 and its bottom rises by 2, while the face sinks
  // by 4. The lip below the face thus shrinks from 9 to 3.
  Area body{b.x, b.y + 4 * look.pressed, b.w, b.h - 6 * look.pressed};
  BoxStyle base = Plain(fill.lip, radius, t.sizes.border, t.colours.ink);
  // At rest 9 of the lip shows below the face, which is the widest strip of the base that can be
  // seen.
  base.rim = 9;
  painter.Box(body, look.disabled ? base : Under(base, t.shadows.button, up));
  painter.Box(ButtonFace(b, look.pressed), Surface(fill, radius - 4, 2, fill.Rim()));
}
// Of the icons only "back" points along the reading direction and has to turn with it. A disabled
// icon loses its colour and some of its opacity.
IconStyle IconOf(const Painter& painter, const ButtonLook& look) {
  bool turnsRound = look.icon == "back" && painter.RightToLeft();
  return look.disabled ? IconStyle{{1, 1, 1, 0.7f}, 1, turnsRound} : IconStyle{.mirrored = turnsRound};
}
}  // namespace

// Chooses between three arrangements: a tall button with the icon on top, a single block of icon
// and label, or a label with a note under it. A price first takes its tray from the end, and the
// rest is laid out in what remains.
void DrawButton(Painter& painter, const Area& b, const ButtonLook& look) {
  constexpr float TALL = 120, MAIN = 80, PRICE = 120;
  const auto& t = T();
  DrawKey(painter, b, look);
  Area room = ButtonFace(b, look.pressed).Inset(12, 0);
  TextStyle style = LabelOn(FillOf(look), look.size, look.disabled);
  if (!look.price.amount.empty()) {
    Area tray = In(painter, room, {room.w - PRICE, 12, PRICE, room.h - 24});
    painter.Box(tray, Plain(t.colours.ink.Faded(0.82f), 12));
    Colour amount = look.price.lacking ? t.colours.lossOnDark : t.colours.cream;
    DrawPair(painter, tray.Inset(6, 0), look.price.icon, 34, look.price.amount, Sized(t.texts.value, 26, amount), 8,
             IconOf(painter, look));
    // The tray's 120 and a gap of 8 are gone from the room, and everything below has to measure by
    // this smaller one.
    room = In(painter, room, {0, 0, room.w - PRICE - 8, room.h});
  }
  // The icon takes roughly 0.08 to 0.68 of the face's height and the label 0.69 to 0.97. A narrow
  // button limits the icon by its width. This arrangement returns before the note, which it does
  // not show.
  if (b.h >= TALL && !look.icon.empty()) {
    float icon = std::min(room.w, std::round(room.h * 0.6f));
    painter.Icon(look.icon, Square({room.x + room.w / 2, room.y + room.h * 0.38f}, icon), IconOf(painter, look));
    return DrawLabel(painter, {room.x, room.y + room.h * 0.69f, room.w, room.h * 0.28f}, look.label, style);
  }
  // The icon follows the button's height but keeps 4 free above and below within the face. A
  // button of 84 gets an icon of 56, one of 60 gets 36.
  float icon = std::min(std::round(b.h * (b.h >= MAIN ? 2.0f / 3 : 0.6f)), room.h - 8), gap = b.h >= MAIN ? 12 : 8;
  if (look.note.empty())
    return DrawPair(painter, room, look.icon, icon, look.label, style, gap, IconOf(painter, look), 2);
  // With a second line the icon stands at the start and both lines share the rest.
  if (!look.icon.empty()) {
    icon = std::min(b.h * 0.72f, 84.0f);
    painter.Icon(look.icon, In(painter, room, {8, (room.h - icon) / 2, icon, icon}), IconOf(painter, look));
    // The icon has 8 before it and 8 behind it, hence 16.
    room = In(painter, room, {icon + 16, 0, room.w - icon - 16, room.h});
  }
  // A fifth of the way towards the fill's lower colour makes the note quieter than the label on
  // any fill, the disabled one included.
  TextStyle note = Sized(t.texts.second, 20, style.colour.Mix(FillOf(look).bottom, 0.2f));
  // The two lines meet 6 below the middle, because the label gets 38 of the height and the note
  // 26.
  DrawLabel(painter, {room.x, room.Middle().y - 32, room.w, 38}, look.label, style);
  DrawLabel(painter, {room.x, room.Middle().y + 6, room.w, 26}, look.note, note);
}

namespace {
// Icons with their amounts, one behind the other in the middle of a tray. Where they are too wide, first the room
// between them shrinks, then all; many stand in two rows before they get too small to read.
class PriceRow {
 public:
  explicit PriceRow(bool rightToLeft) : rightToLeft_(rightToLeft) {}
  // The text is laid out without a width, so that Fit can add up natural widths. The icon is kept
  // as a view: the caller's string has to outlive the row.
  void Add(const Price& price, Colour colour) {
    TextStyle style = Sized(T().texts.value, 22, colour);
    parts_.push_back({price.icon, TextLayout(price.amount, style, {.rightToLeft = rightToLeft_}), style});
  }
  // Only the width counts here, as the tray's height is set to a full icon's. Two parts never
  // split. With a width of 254 the room is 240; parts that still take 400 when tightened would
  // shrink to 0.6 and so go into two rows.
  bool NeedsTwoRows(float width) const {
    constexpr float READABLE = 0.75f;
    return parts_.size() > 2 && Fit(parts_, {0, 0, width, ICON}).scale < READABLE;
  }
  // The tray must have the width that NeedsTwoRows was asked with when its height was chosen, or
  // the rows and the height would not match.
  void Draw(Painter& painter, const Area& tray, const IconStyle& iconStyle) const {
    Parts all = parts_;
    if (!NeedsTwoRows(tray.w)) return DrawRow(painter, tray, all, iconStyle);
    // The first row gets the odd one: five parts stand as three and two.
    size_t first = (all.size() + 1) / 2;
    DrawRow(painter, {tray.x, tray.y + 2, tray.w, tray.h / 2 - 2}, all.first(first), iconStyle);
    DrawRow(painter, {tray.x, tray.y + tray.h / 2, tray.w, tray.h / 2 - 2}, all.subspan(first), iconStyle);
  }

 private:
  static constexpr float ICON = 30;
  struct Part {
    std::string_view icon;
    TextLayout text;
    TextStyle style;
  };
  using Parts = std::span<const Part>;
  // Measures one row in two steps. Three texts of 40 take 252 with normal distances and 222 with
  // tight ones, so in a room of 240 they are tightened but keep their size.
  struct Fit {
    float icon = ICON, gap = 6, between = 12, width, scale;
    Fit(Parts parts, const Area& tray) {
      float room = tray.w - 14;
      if (Measure(parts) > room) icon = 27, gap = 3, between = 6;
      width = Measure(parts);
      // A row is never enlarged. It shrinks by the stricter of width and height, with the icon's
      // size as the row's height.
      scale = std::min({1.0f, room / width, tray.h / icon});
    }
    float Measure(Parts parts) const {
      // The loop adds a distance after the last part too, which this start takes off again.
      float sum = -between;
      for (const Part& p : parts) sum += icon + gap + p.text.Size().x + between;
      return sum;
    }
  };
  static void DrawRow(Painter& painter, const Area& tray, Parts parts, const IconStyle& iconStyle) {
    Fit fit(parts, tray);
    // The places below are counted at full size and may lie outside the tray. The pose shrinks
    // them towards its middle: a row of 260 in a tray of 200 starts at -30 and is scaled by 186 /
    // 260, about 0.72.
    if (fit.scale < 1) painter.PushPose(tray.Middle(), vec2(fit.scale), 0, {});
    float x = (tray.w - fit.width) / 2;
    for (const Part& p : parts) {
      vec2 size = p.text.Size();
      painter.Icon(p.icon, In(painter, tray, {x, (tray.h - fit.icon) / 2, fit.icon, fit.icon}), iconStyle);
      Area place = In(painter, tray, {x + fit.icon + fit.gap, (tray.h - size.y) / 2, size.x, size.y});
      painter.Text(p.text, {place.x, place.y}, p.style);
      x += fit.icon + fit.gap + size.x + fit.between;
    }
    if (fit.scale < 1) painter.PopPose();
  }
  std::vector<Part> parts_;
  bool rightToLeft_;
};
}  // namespace

void DrawPricedButton(Painter& painter, const Area& b, const ButtonLook& look, std::span<const Price> prices,
                      const Price& time) {
  const auto& t = T();
  DrawKey(painter, b, look);
  PriceRow row(painter.RightToLeft());
  auto colourOf = [&t](const Price& p, Colour plain) {
    // A price that cannot be paid shows so even where a bonus has lowered it.
    return p.lacking ? t.colours.lossOnDark : p.lowered ? t.colours.bonusOnDark : plain;
  };
  for (const Price& p : prices) row.Add(p, colourOf(p, t.colours.cream));
  // The time is the last part of the row and is left out where it has no amount.
  if (!time.amount.empty()) row.Add(time, colourOf(time, t.colours.sand));
  float down = 4 * look.pressed, side = b.w < 260 ? 10 : 12, width = b.w - 2 * side;
  // Asked only after all parts are in the row, since the answer depends on them. A button 90 high
  // gets a tray of 36 for one row and of 50.4 for two.
  float height = row.NeedsTwoRows(width) ? b.h * 0.56f : b.h >= 100 ? 46 : b.h < 80 ? 32 : 36;
  // Ends 4 above the face's lower edge and sinks with it. The label gets what is left between the
  // face's top and the tray: 38 for one row on a button 100 high.
  Area tray{b.x + side, b.Bottom() - 13 - height + down, width, height};
  Area head{b.x + 12, b.y + 3 + down, b.w - 24, tray.y - b.y - 3 - down};
  float share = painter.RightToLeft() ? 0.72f : 0.85f;  // Arabic letters reach further down
  DrawLabel(painter, head, look.label, LabelOn(FillOf(look), std::min(look.size, head.h * share), look.disabled));
  painter.Box(tray, Plain(t.colours.ink.Faded(0.82f), 10));
  row.Draw(painter, tray, IconOf(painter, look));
}

void DrawTile(Painter& painter, const Area& tile, const ButtonLook& look) {
  DrawKey(painter, tile, look);
  Area face = ButtonFace(tile, look.pressed);
  if (look.label.empty())
    return painter.Icon(look.icon, Square(face.Middle(), std::round(face.h * 0.66f)), IconOf(painter, look));
  // Leaves the label its strip of 28 at the bottom: a face 80 high gets an icon of 52, with its
  // middle 30 below the top.
  float side = std::round(std::min(face.h * 0.66f, face.h - 28));
  painter.Icon(look.icon, Square({face.Middle().x, face.y + (face.h - 22) / 2 + 1}, side), IconOf(painter, look));
  TextStyle style = LabelOn(FillOf(look), 18, look.disabled);
  // Takes back the outline that LabelOn may have set for the fill.
  style.outline = 0;
  DrawLabel(painter, {face.x + 5, face.Bottom() - 28, face.w - 10, 24}, look.label, style, Align::Middle,
            {.lines = 1, .smallest = 0.66f});
}

void DrawClose(Painter& painter, const Area& button, float pressed, bool disabled) {
  ButtonLook look{.fill = &T().fills.red, .pressed = pressed, .disabled = disabled};
  DrawKey(painter, button, look);
  painter.Icon("close", Square(ButtonFace(button, pressed).Middle(), 32), IconOf(painter, look));
}

void DrawTab(Painter& painter, const Area& tab, const TabLook& look) {
  const auto& t = T();
  constexpr float RAISED = 7, DEEPER = 20;
  // A chosen tab starts 7 higher and ends one border width lower, in the colour of the surface it
  // opens. Where that surface begins at the tab's lower edge, the tab can cover its border line.
  Area body = look.chosen ? Area{tab.x, tab.y - RAISED, tab.w, tab.h + RAISED + t.sizes.border} : tab;
  const Fill& surface = look.surface ? *look.surface : t.fills.plaster;
  BoxStyle style = look.chosen ? Plain(surface.top, t.sizes.cardRadius, t.sizes.border, t.colours.ink)
                               : Surface(t.fills.stone, t.sizes.cardRadius, t.sizes.border, t.colours.ink);
  painter.PushClip(body);  // its lower edge lies beneath the surface
  // The box is 20 taller than the clip, so that its lower corners and border are cut off and the
  // sides run straight down.
  painter.Box({body.x, body.y, body.w, body.h + DEEPER}, style);
  if (look.chosen) painter.Box({body.x + 12, body.y + 6, body.w - 24, 6}, Surface(t.fills.cinnabar, 3));
  painter.PopClip();
  TextStyle word = Sized(t.texts.name, 22, look.chosen ? t.colours.ink : t.colours.cream);
  // Placed by the tab and not by its raised body, so the word hardly moves when the tab is chosen.
  DrawPair(painter, tab.Inset(14, 0).Moved(0, look.chosen ? 3 : 2), look.icon, 36, look.label, word, 8);
}

// Surfaces.

void DrawCard(Painter& painter, const Area& card, CardState state) {
  const auto& t = T();
  float radius = t.sizes.buttonRadius, border = t.sizes.border;
  if (state == CardState::Picked) DrawHalo(painter, card, radius, 6);
  // Three boxes in one another give two rings of 3 each, their radii growing with them. Only the
  // outermost has a shadow, as it would otherwise fall onto the rings.
  if (state == CardState::Chosen) {
    painter.Box(card.Inset(-6), Under(Plain(t.colours.ink, radius + 6), t.shadows.plate));
    painter.Box(card.Inset(-3), Surface(t.fills.saffron, radius + 3));
    return painter.Box(card, Surface(t.fills.cinnabar, radius, border, t.colours.ink));
  }
  // Plain, New and Picked share the cream fill and differ by their border, and by the halo drawn
  // above.
  const Fill& fill = state == CardState::Locked   ? t.fills.locked
                     : state == CardState::Placed ? t.fills.teal
                                                  : t.fills.cream;
  bool pressable = state == CardState::Picked || state == CardState::Placed;
  Colour edge = state == CardState::New ? t.colours.newBorder : pressable ? t.colours.ink : t.colours.pictureBorder;
  painter.Box(card, Under(Surface(fill, radius, border, edge), t.shadows.plate, 0.6f));
}

void DrawRow(Painter& painter, const Area& row) {
  painter.Box(row, Surface(T().fills.cream, T().sizes.cardRadius, 2, T().colours.cardBorder));
}
void DrawSurface(Painter& painter, const Area& surface) {
  painter.Box(surface, Surface(T().fills.cream, T().sizes.cardRadius, T().sizes.border, T().colours.ink));
}
void DrawWell(Painter& painter, const Area& well) {
  painter.Box(well, Surface(T().fills.well, T().sizes.cardRadius - 2, 2, T().colours.wellBorder));
}
void DrawPictureFrame(Painter& painter, const Area& frame) {
  painter.Box(frame, Surface(T().fills.sky, T().sizes.cardRadius));
  DrawPictureBorder(painter, frame);
}
void DrawPictureBorder(Painter& painter, const Area& frame) {
  // Transparent inside, so it can be drawn over a picture.
  painter.Box(frame, Frame(T().sizes.cardRadius, T().sizes.border, T().colours.pictureBorder));
}
void DrawPlate(Painter& painter, const Area& plate) {
  const auto& t = T();
  painter.Box(plate,
              Under(Plain(t.colours.ink.Faded(0.86f), t.sizes.cardRadius, 2, t.colours.plateBorder), t.shadows.plate));
}

void DrawTag(Painter& painter, vec2 corner, std::string_view word, const Fill& fill, float most) {
  constexpr float SIDES = 22;
  TextStyle style = Sized(T().texts.small, 18, {1, 1, 1});
  const TextFit fit{.rightToLeft = painter.RightToLeft()};
  TextLayout layout(word, style, fit);
  // For a width of 122 the word has 100; if it takes 160, its size falls from 18 to 11.25. It
  // stops at half, so a very long word makes the tag wider than the given width.
  if (float share = (most - SIDES) / layout.Size().x; share < 1) {
    style.size *= std::max(share, 0.5f);
    layout = TextLayout(word, style, fit);
  }
  float width = layout.Size().x + SIDES;
  // The corner is the one at the start: right to left, the tag grows to the left from it.
  Area tag{painter.RightToLeft() ? corner.x - width : corner.x, corner.y, width, 32};
  painter.Box(tag, Surface(fill, 8, 2, T().colours.ink));
  painter.Text(layout, tag.Middle() - layout.Size() / 2.0f, style);
}
