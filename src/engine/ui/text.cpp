/*
 * Lays out a text for the room it gets and paints it in a colour that suits the surface below.
 * Measuring and placing go through the same Set, so the wished size and the final lines follow the
 * same rules for shrinking. PlaceChildren keeps the layout in set_, and Draw only paints that;
 * colour and vertical place are worked out at each drawing.
 */
#include "engine/ui/text.h"

#include "engine/paint/theme.h"
#include "engine/ui/words.h"

DESCRIBE(Text) {
  type.Base<Rect>();
  FIELDS(text, style, textSize, tone, colour, align, down, lines, rich);
}

namespace {
constexpr float SHRINKS_TO = 0.8f;
constexpr float PARAGRAPH_LINES = 1.35f;  // of the size: longer texts need air between their lines

// Judged by the surface's text colour: bright letters, with more than half of the possible sum of
// 3, mean a dark ground.
bool IsDark(const Fill& surface) {
  const Colour& text = surface.text;
  return text.r + text.g + text.b > 1.5f;
}
}  // namespace

TextStyle Text::Style() const {
  TextStyle s = Theme::FindText(style);
  if (textSize > 0) s.size = textSize;
  if (text.IsName()) s.capitals = false;
  // Only a style without a line height of its own gets the paragraph's, and only where the number
  // of lines is open.
  if (lines == 0 && s.lineHeight == 0) s.lineHeight = PARAGRAPH_LINES;
  return s;
}

Colour Text::ColourOn(const Fill* surface) const {
  // A colour of its own wins over both tone and surface.
  if (colour) return *colour;
  const auto& c = Theme::Get().colours;
  bool dark = surface && IsDark(*surface);
  switch (tone) {
    case Tone::Second:
      return dark ? c.sand : c.muted;
    case Tone::Gain:
      return dark ? c.gainOnDark : c.gain;
    case Tone::Loss:
      return dark ? c.lossOnDark : c.loss;
    case Tone::Bonus:
      return dark ? c.bonusOnDark : c.bonus;
    case Tone::Plain:
      break;
  }
  return dark ? c.cream : Theme::FindText(style).colour;
}

bool Text::RunsRightToLeft() const { return Language::IsRightToLeft(); }

bool Text::HasChanged() {
  // Compares what the layout depends on. Tone, colour and down are left out because Draw reads
  // them afresh; a new field that alters the lines must be added here and to Known.
  if (known_.language == Language::Version() && known_.text == Shown() && known_.style == style &&
      known_.size == textSize && known_.lines == lines && known_.align == align && known_.rich == rich)
    return false;
  known_ = {Shown(), style, textSize, lines, align, rich, Language::Version()};
  return true;
}

TextLayout Text::Set(vec2 room, float smallest) const {
  return TextLayout(Shown(), Style(),
                    {.width = room.x,
                     .height = room.y,
                     .lines = room.x > 0 ? lines : 0,
                     .smallest = smallest,
                     .align = align,
                     .rightToLeft = RunsRightToLeft(),
                     .rich = rich});
}

// Labels shrink before they wrap; whole sentences wrap, and shrink only where they lack room.
TextLayout Text::Set(vec2 room) const {
  constexpr int MOST_OF_A_LABEL = 2;
  // No width means measuring: nothing shrinks, and the line limit is dropped as well.
  if (room.x <= 0) return Set(room, 1);
  if (lines != 0 && lines <= MOST_OF_A_LABEL) return Set(room, SHRINKS_TO);
  TextLayout whole = Set(room, 1);
  return whole.WasCut() ? Set(room, SHRINKS_TO) : whole;
}

Rect::Wish Text::MeasureWidth() {
  float whole = std::ceil(Set({0, 0}).Size().x);
  // What may take several lines shrinks as well, which leaves room for their ragged ends; paragraphs fit anywhere that
  // holds a few words.
  float least = lines == 1 ? whole * SHRINKS_TO : whole / float(std::max(lines, 2));
  // At size 20 a paragraph never asks for more than 160 as its least width.
  if (lines == 0) least = std::min(least, Style().size * 8);
  return {std::ceil(least), whole};
}

Rect::Wish Text::MeasureHeight(float width) {
  float height = std::ceil(Set({width, 0}).Size().y);
  return {height, height};
}

void Text::PlaceChildren() {
  set_ = Set(Size());
  Rect::PlaceChildren();
}

void Text::Draw(DrawContext& on) {
  TextStyle drawn = Style();
  drawn.colour = ColourOn(on.surface);
  // In an area 60 high, a text of 40 leaves 20, so it starts 10 down when in the middle.
  float left = on.area.h - set_.Size().y;
  float y = down == Align::Start ? 0 : down == Align::End ? left : left / 2;
  on.painter.Text(set_, {on.area.x, on.area.y + y}, drawn);
}
