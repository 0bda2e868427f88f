/*
 * Draws the controls and marks that show a value, such as slots, bars, sliders, toggles, fields,
 * counters and short messages. State comes from the caller with each call, and nothing is
 * remembered and no input handled here, so movement is just another number in the next frame.
 * Places along a control are counted from its start and mirrored by In, while the pearl ring and
 * the field mirror themselves. Fades and clips are closed again in the function that opened them,
 * innermost first.
 */
#include "engine/paint/parts_common.h"

using namespace parts;

// Filled, locked and empty slots differ in what lies on the ground. The halo comes first as the
// slot has to cover its middle.
void DrawSlot(Painter& painter, const Area& slot, const SlotLook& look) {
  const auto& t = T();
  float radius = t.sizes.cardRadius;
  if (look.picked) DrawHalo(painter, slot, radius, 6);
  if (look.state == SlotLook::Filled) {
    painter.Box(slot, Under(Surface(t.Rarity(look.rarity), radius, t.sizes.border, t.colours.ink), t.shadows.plate));
    // A veil of cream quiets the rarity's colour behind the icon and leaves it at full strength in
    // an edge of 5.
    painter.Box(slot.Inset(5), Plain(t.colours.cream.Faded(0.55f), radius - 5));
    painter.Icon(look.icon, Square(slot.Middle(), slot.h * 0.7f));
    return DrawSlotMarks(painter, slot, look);
  }
  painter.Box(slot, Surface(t.fills.well, radius, 2, t.colours.wellBorder));
  if (look.state == SlotLook::Locked) {
    // The lock moves up only where a reason needs the room. In a slot 100 high it then spans 17 to
    // 61 and the reason 68 to 94.
    painter.Icon("lock", Square(slot.Middle() - vec2(0, look.reason.empty() ? 0 : slot.h * 0.11f), slot.h * 0.44f));
    Area line{slot.x + 6, slot.Bottom() - slot.h * 0.32f, slot.w - 12, slot.h * 0.26f};
    // A locked slot returns without marks. An empty reason is dropped by DrawLabel.
    return DrawLabel(painter, line, look.reason, Sized(t.texts.small, 18, t.fills.locked.text));
  }
  // An empty slot shows a pale icon of what belongs there, and can still carry the mark for a
  // better item.
  painter.Icon(look.icon, Square(slot.Middle(), slot.h * 0.6f), {.tint = {1, 1, 1, 0.35f}, .grey = 0.6f});
  DrawSlotMarks(painter, slot, look);
}

void DrawSlotMarks(Painter& painter, const Area& slot, const SlotLook& look) {
  const auto& t = T();
  if (!look.level.empty()) {
    TextStyle style = Sized(t.texts.small, 18, t.colours.cream);
    // Measured before the tag is placed, because In needs the final width to mirror it. The text
    // has 6 free on each side, and a single digit still gets a tag of 22.
    float width = std::max(22.0f, TextLayout(look.level, style).Size().x + 12);
    Area tag = In(painter, slot, {5, slot.h - 29, width, 24});
    painter.Box(tag, Plain(t.colours.ink.Faded(0.92f), 7));
    DrawLabel(painter, tag, look.level, style);
  }
  if (!look.better) return;
  // The mark sticks out of the slot by 8 at the top and at the end. DrawMark wants a middle, so
  // that is taken from the area after mirroring.
  DrawMark(painter, In(painter, slot, {slot.w - 22, -8, 30, 30}).Middle(), 30, "plus", t.fills.green);
}

void DrawMark(Painter& painter, vec2 middle, float size, std::string_view icon, const Fill& fill) {
  // Half the size as radius makes the square a circle.
  painter.Box(Square(middle, size),
              Under(Surface(fill, size / 2, T().sizes.thinBorder, T().colours.cream), T().shadows.plate));
  painter.Icon(icon, Square(middle, std::round(size * (icon == "plus" ? 0.6f : 0.75f))));
}

void DrawBubble(Painter& painter, vec2 middle, std::string_view icon, float size, const Fill& fill) {
  const auto& t = T();
  painter.Box(Square(middle, size),
              Under(Surface(t.fills.bronze, size / 2, t.sizes.border, t.colours.ink), t.shadows.button));
  // Smaller by 12, which leaves a bronze ring 6 wide.
  painter.Box(Square(middle, size - 12), Surface(fill, (size - 12) / 2));
  painter.Icon(icon, Square(middle, std::round(size * 0.64f)));
}

void DrawChip(Painter& painter, const Area& chip, std::string_view icon, std::string_view text) {
  const auto& t = T();
  painter.Box(chip, Plain(t.colours.ink.Faded(0.9f), std::min(10.0f, chip.h / 3)));
  float side = std::round(chip.h * (text.empty() ? 0.8f : 0.95f));
  bool isArabic = painter.RightToLeft();  // whose letters reach further down
  // The smaller size and the lift of 2 keep the deeper letters inside the chip.
  DrawPair(painter, chip.Inset(4, 0).Moved(0, isArabic ? -2 : 0), icon, side, text,
           Sized(t.texts.value, isArabic ? 18 : 20, t.fills.saffron.top), 6);
}

// Lays track, rest, next and value over one another from the back to the front. All shares count
// from the same start, so a part is seen only as far as it reaches beyond those drawn after it.
void DrawBar(Painter& painter, const Area& bar, const BarLook& look) {
  const auto& t = T();
  constexpr float INSIDE = 4;
  if (!look.bareAtZero || look.value > 0 || look.next > 0)
    painter.Box(bar, Plain(t.colours.track, bar.h / 2, t.sizes.thinBorder, t.colours.ink));
  Area room = bar.Inset(INSIDE);
  auto fill = [&](float share, const Fill& colours) {
    // Shares outside 0 to 1 are cut, so a bar never runs out of its track.
    float width = std::clamp(share, 0.0f, 1.0f) * room.w;
    if (width <= 0) return;
    // A nearly empty bar shows the start of a full one.
    bool narrow = width < room.h;
    Area shown = In(painter, room, {0, 0, width, room.h});
    // A box with round ends needs to be at least as wide as high. In a bar of 200 x 28 the room is
    // 192 x 20; a share of 0.05 is 9.6 wide, so a full circle of 20 is drawn and clipped to its
    // first 9.6.
    if (narrow) painter.PushClip(shown);
    painter.Box(narrow ? In(painter, room, {0, 0, room.h, room.h}) : shown, Surface(colours, room.h / 2));
    if (narrow) painter.PopClip();
  };
  if (look.rest) fill(1, *look.rest);
  // Must come before the value: the gain up to the next level is what sticks out behind it.
  fill(look.next, t.fills.next);
  fill(look.value, look.fill ? *look.fill : t.fills.green);
  float size = std::clamp(bar.h * 0.62f, 18.0f, 20.0f);
  // The negative inset gives the text back the 4 above and below that the fills leave free.
  DrawLabel(painter, room.Inset(6, -4), look.text, Outlined(Sized(t.texts.value, size, {1, 1, 1})));
}

void DrawSlider(Painter& painter, const Area& slider, float value, int steps, bool disabled) {
  const auto& t = T();
  constexpr float TRACK = 18, THUMB = 46, DOT = 6;
  value = std::clamp(value, 0.0f, 1.0f);
  // The thumb's middle runs from 9 to the width less 9, the centres of the track's round ends. For
  // a width of 218 the travel is 200, and a value of 0.25 puts it at 59. The thumb itself reaches
  // 14 beyond the slider at both ends.
  float middle = slider.h / 2, travel = slider.w - TRACK;
  painter.PushFade(disabled ? 0.5f : 1);
  Area track = In(painter, slider, {0, middle - TRACK / 2, slider.w, TRACK});
  painter.Box(track, Plain(t.colours.track, TRACK / 2, t.sizes.border, t.colours.ink));
  // Starts 4 inside the track and ends exactly at the thumb's middle, where the thumb hides its
  // round end.
  painter.Box(In(painter, slider, {4, middle - TRACK / 2 + 4, value * travel + TRACK / 2 - 4, TRACK - 8}),
              Surface(t.fills.saffron, TRACK / 2 - 4));
  for (int i = 0; i < steps; ++i) {
    // Five steps stand at 0, 0.25, 0.5, 0.75 and 1. A single one stands at the start, which also
    // avoids a division by zero. The value is not rounded to a step here.
    float at = steps > 1 ? float(i) / float(steps - 1) : 0;
    Colour dot = t.colours.cream.Faded(at <= value ? 0.6f : 0.45f);
    painter.Box(In(painter, slider, {TRACK / 2 + at * travel - DOT / 2, middle - DOT / 2, DOT, DOT}),
                Plain(dot, DOT / 2));
  }
  Area thumb = In(painter, slider, {TRACK / 2 + value * travel - THUMB / 2, middle - THUMB / 2, THUMB, THUMB});
  painter.Box(thumb, Under(Plain(t.fills.thumb.lip, THUMB / 2, t.sizes.border, t.colours.ink), t.shadows.button));
  // The lip shows 3 at the top and sides and 7 below, like a key's.
  painter.Box({thumb.x + 3, thumb.y + 3, THUMB - 6, THUMB - 10}, Surface(t.fills.thumb, (THUMB - 10) / 2));
  painter.PopFade();
}

void DrawToggle(Painter& painter, const Area& toggle, float on, std::string_view word, bool waiting) {
  const auto& t = T();
  // The thumb keeps 2 free all round: in a toggle of 100 x 40 it is 36 wide and moves from 2 to
  // 62.
  float thumb = toggle.h - 4, travel = toggle.w - thumb - 4;
  painter.PushFade(waiting ? 0.5f : 1);
  Fill back = t.fills.stone;
  // Switched off, the stone's two colours stand upside down; switched on, the other fill stands
  // upright. Between them both ends are mixed by the thumb's position.
  back.top = t.fills.stone.bottom.Mix(t.fills.on.top, on);
  back.bottom = t.fills.stone.top.Mix(t.fills.on.bottom, on);
  painter.Box(toggle, Surface(back, toggle.h / 2, t.sizes.border, t.colours.ink));
  float free = toggle.w - thumb - 14;
  // The word stands on the side that the thumb leaves free. In a toggle of 100 x 40 it has 50,
  // starting at 10 when on and at 37 when off.
  Area half = In(painter, toggle, {on > 0.5f ? 10 : thumb + 1, 0, free, toggle.h});
  // Full at both ends and gone at 0.5, where the word changes sides. A caller that swaps the word
  // at that moment does so unseen. This fade lies inside the one for waiting, so two pops follow.
  painter.PushFade(std::abs(2 * on - 1));  // one word makes way for the other
  DrawLabel(painter, half, word, Sized(t.texts.small, 18, {1, 1, 1}));
  painter.PopFade();
  Area knob = In(painter, toggle, {2 + on * travel, 2, thumb, thumb});
  painter.Box(knob, Plain(t.fills.thumb.lip, thumb / 2, t.sizes.border, t.colours.ink));
  painter.Box({knob.x + 3, knob.y + 3, thumb - 6, thumb - 10}, Surface(t.fills.thumb, (thumb - 10) / 2));
  painter.PopFade();
}

void DrawPearlRing(Painter& painter, vec2 middle, float value, std::string_view level, float scale) {
  const auto& t = T();
  constexpr int PEARLS = 24;
  constexpr float FROM = 225, SWEEP = 270;
  painter.Box(Square(middle, 96 * scale), Under(Plain(t.colours.night, 48 * scale), t.shadows.button));
  for (int i = 0; i < PEARLS; ++i) {
    // Runs clockwise from the lower left over the top to the lower right and leaves a gap below.
    // Dividing by one less than the number of pearls puts the last one exactly at the end, at 495
    // degrees, which is 135.
    float angle = glm::radians(FROM + SWEEP * float(i) / (PEARLS - 1));
    // Sine to the right and negative cosine downwards, as y grows down and the angle counts from
    // the top. The pearls reach from 38 to 46 and so lie between the inner disc's 36 and the outer
    // one's 48.
    vec2 at = middle + vec2(std::sin(angle), -std::cos(angle)) * 42.0f * scale;
    if (painter.RightToLeft()) at.x = 2 * middle.x - at.x;
    // Rounded to whole pearls: 0.5 lights 12, while 0.02 gives 0.48 and lights none.
    bool lit = float(i) < std::round(value * PEARLS);
    painter.Box(Square(at, 8 * scale),
                lit ? Surface(t.fills.saffron, 4 * scale) : Plain(t.colours.pearlOff, 4 * scale));
  }
  painter.Box(Square(middle, 72 * scale),
              Surface(t.fills.cinnabar, 36 * scale, t.sizes.border * scale, t.fills.bronze.top));
  TextStyle style = Outlined(Sized(t.texts.figure, 36 * scale, {1, 1, 1}), 2);
  DrawLabel(painter, Square(middle, 60 * scale), level, style);
}

// Drawing and the setting of the caret both use this area, so a change moves them together.
Area FieldText(const Area& field) { return field.Inset(18, 4); }

void DrawField(Painter& painter, const Area& field, const FieldLook& look) {
  const auto& t = T();
  constexpr float CARET = 32;
  float radius = t.sizes.cardRadius;
  // An error decides the border even while the field is focused; the halo still shows the focus.
  Colour edge = !look.error.empty() ? t.colours.loss : look.focused ? t.colours.newBorder : t.colours.fieldBorder;
  if (look.focused) painter.Box(field.Inset(-4), Plain(t.colours.halo, radius + 4));
  painter.Box(field, Plain(t.fills.cream.top, radius, t.sizes.border, edge));
  Area room = FieldText(field);
  TextStyle style = t.texts.name;
  bool empty = look.text.empty();
  if (empty) style.colour = t.colours.muted.Faded(0.8f);
  bool right = painter.RightToLeft();
  // Laid out without a width, the text stays as long as it is. What does not fit is moved out by
  // scrolled and cut off by the clip.
  TextLayout layout(empty ? look.placeholder : look.text, style, {.rightToLeft = right});
  // In a room of 300 a text of 360 that is scrolled by 60 starts 60 before the room, which shows
  // its end. Right to left, it hangs on the right edge and moves to the right instead.
  float start = right ? room.Right() - layout.Size().x + look.scrolled : room.x - look.scrolled;
  // The 2 more on each side keep the caret visible at the very start and end.
  painter.PushClip(room.Inset(-2, 0));
  if (look.selectedTo > look.selectedFrom) {
    // Right to left, a later byte can stand further left, so the box starts at the smaller of the
    // two places. It is drawn before the text, to lie behind it.
    float a = layout.CaretAt(look.selectedFrom), b = layout.CaretAt(look.selectedTo);
    painter.Box({start + std::min(a, b), room.Middle().y - CARET / 2, std::abs(b - a), CARET},
                Plain(t.colours.halo.Faded(0.6f), 4));
  }
  painter.Text(layout, {start, room.Middle().y - layout.Size().y / 2}, style);
  if (look.caret >= 0) {
    // In an empty field the layout holds the placeholder, whose bytes the caret does not count. It
    // goes to the side where typing will begin.
    float at = empty ? (right ? layout.Size().x : 0) : layout.CaretAt(look.caret);
    painter.Box({start + at - 1, room.Middle().y - CARET / 2, 3, CARET}, Plain(t.colours.ink, 1));
  }
  painter.PopClip();
  // Stands below the field and so has to follow the PopClip. A layout needs 28 free under the
  // field for it.
  DrawLabel(painter, {field.x + 6, field.Bottom() + 4, field.w - 12, 24}, look.error,
            Sized(t.texts.small, 18, t.colours.loss), Align::Start);
}

void DrawBadge(Painter& painter, vec2 corner, std::string_view text) {
  constexpr float HEIGHT = 32;
  TextStyle style = Sized(T().texts.small, 19, {1, 1, 1});
  TextLayout layout(text, style);
  // Never narrower than high: a text 10 wide gives a circle of 32, one of 22 gives a pill of 40.
  float width = std::max(HEIGHT, layout.Size().x + 18);
  // Moves the badge's middle 6 inwards from the end corner and 4 down.
  Area badge = Area::Around(corner + vec2(painter.RightToLeft() ? 6 : -6, 4), width, HEIGHT);
  painter.Box(badge, Under(Surface(T().fills.red, HEIGHT / 2, T().sizes.border, T().colours.cream), T().shadows.plate));
  painter.Text(layout, badge.Middle() - layout.Size() / 2.0f, style);
}

void DrawCounter(Painter& painter, const Area& counter, const CounterLook& look) {
  const auto& t = T();
  constexpr float ICON = 46, PLUS = 38;
  bool full = look.filled >= 1;
  Area pill = In(painter, counter, {8, 0, counter.w - 8, counter.h});  // begins beneath the icon
  painter.Box(pill, Under(Plain(t.colours.ink.Faded(0.86f), pill.h / 2, t.sizes.thinBorder, t.colours.plateBorder),
                          t.shadows.plate));
  painter.Icon(look.icon, In(painter, counter, {-1, (counter.h - ICON) / 2, ICON, ICON}));
  // With a capacity the amount moves up and spans 4 to 32, right above the track. The plus takes
  // 52 from the end instead of 16.
  float end = look.plus ? counter.w - 52 : counter.w - 16, line = look.filled >= 0 ? 18 : counter.h / 2;
  Area amount = In(painter, counter, {ICON, line - 14, end - ICON, 28});
  DrawLabel(painter, amount, look.amount, Sized(t.texts.value, 22, full ? t.colours.lossOnDark : t.colours.cream),
            Align::End, {.lines = 1, .smallest = 0.6f});  // millions are smaller, not cut
  if (look.filled >= 0) {
    Area track = In(painter, counter, {ICON, 32, end - ICON, 5});
    painter.Box(track, Plain(t.colours.night, 2.5f));
    // An amount above the capacity fills the track and no more.
    float width = std::min(look.filled, 1.0f) * track.w;
    const Fill& fill = full ? t.fills.red : t.fills.saffron;
    // The track is already mirrored, and In places the fill at the track's own start once more.
    if (width > 0) painter.Box(In(painter, track, {0, 0, width, 5}), Surface(fill, 2.5f));
  }
  if (!look.plus) return;
  Area plus = In(painter, counter, {counter.w - PLUS - 3, (counter.h - PLUS) / 2, PLUS, PLUS});
  painter.Box(plus, Surface(t.fills.green, PLUS / 2, 2, t.fills.green.lip));
  painter.Icon("plus", plus.Inset(7));
}

void DrawTooltip(Painter& painter, const Area& tip) {
  const auto& t = T();
  painter.Box(tip,
              Under(Plain(t.fills.cream.top, t.sizes.cardRadius, t.sizes.border, t.colours.ink), t.shadows.button));
}

namespace {
// Sizes a pill by its natural text. The 48 are the inset of 22 on both sides and 4 to spare. Where
// the canvas limits the width, DrawPair has less room and shrinks the word.
void DrawPill(Painter& painter, vec2 middle, float height, std::string_view icon, std::string_view text, Colour edge) {
  const auto& t = T();
  TextStyle style = Sized(t.texts.body, 22, t.colours.cream);
  style.lineHeight = 0;
  float words = TextLayout(text, style).Size().x, side = icon.empty() ? 0 : 34, gap = icon.empty() ? 0 : 10;
  float width = std::min(words + side + gap + 48, painter.CanvasSize().x - 48);
  Area pill = Area::Around(middle, width, height);
  painter.Box(pill, Under(Plain(t.colours.ink.Faded(0.94f), height / 2, t.sizes.thinBorder, edge), t.shadows.plate));
  DrawPair(painter, pill.Inset(22, 0), icon, side, text, style, gap);
}
}  // namespace

void DrawToast(Painter& painter, vec2 middle, std::string_view text, std::string_view icon) {
  DrawPill(painter, middle, 56, icon, text, T().colours.toastBorder);
}
void DrawHint(Painter& painter, vec2 middle, std::string_view text, const Fill* edge) {
  // Only the upper colour of the fill is used, as a border has a single one.
  DrawPill(painter, middle, 44, {}, text, (edge ? *edge : T().fills.saffron).top);
}
