/*
 * Shows values, short texts and icons: bars, rings, badges, signs, chips and notices. Most pass
 * their fields to a drawing function when they are painted, with colours from the theme. Sign and
 * Chip take their width from their text and therefore report when it changes. Bar instead uses
 * HasChanged to set off an animation.
 */
#include "engine/ui/display.h"

#include "engine/paint/parts.h"
#include "engine/world/tween.h"

DESCRIBE(Bar) {
  type.Base<Rect>();
  FIELDS(value, next, fill, rest, text, bareAtZero);
}
DESCRIBE(PearlRing) {
  type.Base<Rect>();
  FIELDS(value, level);
}
DESCRIBE(Badge) {
  type.Base<Rect>();
  FIELDS(text);
}
DESCRIBE(Sign) {
  type.Base<Rect>();
  FIELDS(text, fill);
}
DESCRIBE(Mark) {
  type.Base<Rect>();
  FIELDS(icon, fill);
}
DESCRIBE(Chip) {
  type.Base<Rect>();
  FIELDS(icon, text);
}
DESCRIBE(Divider) { type.Base<Rect>(); }
DESCRIBE(Notice) {
  type.Base<Rect>();
  FIELDS(kind, text, icon);
}

// The first call takes over the value at once, so a new bar doesn't grow from zero. Later, from
// 0.2 to 0.6, shown_ glides there while Draw reads it. The old tween is killed first, or two would
// write shown_ together. The result is false because the value doesn't alter the bar's size.
bool Bar::HasChanged() {
  if (!known_) {
    shown_ = value;
  } else if (*known_ != value) {
    Tweens::Kill(*this);
    Tweens::To(
        *this, [this] { return shown_; }, [this](float v) { shown_ = v; }, value, Theme::Get().motion.bar)
        .Easing(Ease::OutCubic);
  }
  known_ = value;
  return false;
}
void Bar::Draw(DrawContext& on) {
  const Fill* others = rest.empty() ? nullptr : &Theme::FindFill(rest);
  DrawBar(on.painter, on.area, {shown_, next, &Theme::FindFill(fill), others, text.Get(), bareAtZero});
}
Rect::Wish Bar::MeasureWidth() { return {80, 160}; }
Rect::Wish Bar::MeasureHeight(float) {
  float height = text.IsEmpty() ? 18 : 30;
  return {height, height};
}

PearlRing::PearlRing() { size = vec2(96); }
// The ring is drawn for a width of 96; an area 48 wide gives a scale of 0.5.
void PearlRing::Draw(DrawContext& on) { DrawPearlRing(on.painter, on.area.Middle(), value, level, on.area.w / 96); }

Badge::Badge() {
  floats = true;
  anchor = {{1, 0}, {1, 0}, {0.5f, 0.5f}};
  size = {32, 32};
}
void Badge::Draw(DrawContext& on) {
  if (!text.empty()) DrawBadge(on.painter, on.area.Middle(), text);
}

namespace {
float WidthOf(const std::string& text, float size) {
  TextStyle style = Theme::Get().texts.value;
  style.size = size;
  return std::ceil(TextLayout(text, style).Size().x);
}
}  // namespace

// exchange stores the new text and hands back the old one for the comparison.
bool Sign::HasChanged() { return std::exchange(known_, text.Get()) != text.Get(); }
void Sign::Draw(DrawContext& on) {
  // The tag starts at the right edge where the script runs from right to left.
  float start = on.painter.RightToLeft() ? on.area.x + on.area.w : on.area.x;
  DrawTag(on.painter, {start, on.area.y}, text.Get(), Theme::FindFill(fill), on.area.w);
}
Rect::Wish Sign::MeasureWidth() {
  constexpr float SHRINKS_TO = 0.8f;
  float word = WidthOf(text.Get(), 18);
  // A word 101 wide wishes for 103 to 123: the letters may shrink to 0.8, the 22 around them stay.
  return {std::ceil(word * SHRINKS_TO) + 22, word + 22};
}
Rect::Wish Sign::MeasureHeight(float) { return {32, 32}; }

Mark::Mark() {
  floats = true;
  anchor = {{1, 0}, {1, 0}, {0.5f, 0.5f}};
  size = vec2(30);
}
void Mark::Draw(DrawContext& on) { DrawMark(on.painter, on.area.Middle(), on.area.h, icon, Theme::FindFill(fill)); }

bool Chip::HasChanged() { return std::exchange(known_, text) != text; }
void Chip::Draw(DrawContext& on) { DrawChip(on.painter, on.area, icon, text); }
Rect::Wish Chip::MeasureWidth() {
  // A text 60 wide takes 110 with an icon and 76 without. With no text the chip is a square of 36.
  float width = text.empty() ? 36 : WidthOf(text, 20) + (icon.empty() ? 16 : 50);
  return {width, width};
}
Rect::Wish Chip::MeasureHeight(float) { return {28, text.empty() ? 36.0f : 28.0f}; }

Divider::Divider() { size.y = 2; }
void Divider::Draw(DrawContext& on) {
  Colour line = Theme::Get().colours.cardBorder.Faded(0.6f);
  on.painter.Box(on.area, {.top = line, .bottom = line});
}

Notice::Notice() { anchor = {vec2(0.5f), vec2(0.5f), vec2(0.5f)}; }
// Notices are centred on the middle of their area, whose size is not passed on; every kind but
// Toast is drawn as a hint, without the icon.
void Notice::Draw(DrawContext& on) {
  if (kind == NoticeKind::Toast)
    DrawToast(on.painter, on.area.Middle(), text.Get(), icon);
  else
    DrawHint(on.painter, on.area.Middle(), text.Get());
}
