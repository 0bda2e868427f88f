/*
 * Measures, paints and reads out buttons, close crosses and tiles, and reads prices from the text
 * of layouts. MeasureWidth and MeasureHeight wish for room according to label, icon, prices and
 * time; Draw later fits the same values into the area it is given. A price or a time switches a
 * button to the higher form with a tray. HasChanged compares these values with a stored copy and
 * renews the copy when they differ.
 */
#include "engine/ui/button.h"

#include "engine/base/plain_text.h"
#include "engine/paint/parts.h"

DESCRIBE(PriceLabel) { FIELDS(icon, amount, lacking); }
DESCRIBE(Button) {
  type.Base<Pressable>();
  FIELDS(fill, label, icon, textSize, prices, time);
}
DESCRIBE(CloseButton) { type.Base<Pressable>(); }
DESCRIBE(Tile) {
  type.Base<Pressable>();
  FIELDS(icon, fill, label);
}

// Reads from the end: "gold 14,500 lacking" loses its last word and sets lacking, then the first
// blank parts the icon "gold" from the amount "14,500". A text without a blank, such as "gold",
// gives false.
bool type_detail::TextForm<PriceLabel>::From(PriceLabel& price, std::string_view text) {
  price.lacking = text.ends_with(" lacking");
  if (price.lacking) text = Trim(text.substr(0, text.rfind(' ')));
  size_t blank = text.find(' ');
  if (blank == std::string_view::npos) return false;
  price.icon = text.substr(0, blank);
  price.amount = Trim(text.substr(blank));
  return true;
}

namespace {
constexpr float SIDES = 20;  // from a label to the edge
constexpr float ICON = 40, GAP = 8;
constexpr float HEIGHT = 68, PRICED_HEIGHT = 84;
constexpr float TRAY_TEXT = 22, TRAY_ICON = 30, TRAY_GAP = 6;

float WidthOf(const std::string& text, const Fill& fill, float size) {
  return text.empty() ? 0 : std::ceil(TextLayout(text, LabelOn(fill, size)).Size().x);
}
}  // namespace

Button::Button() { across = Across::Middle; }

const Fill* Button::GetSurface() const { return &Theme::FindFill(fill); }

std::string Button::Says() const {
  std::string words = label.Get();
  for (auto& price : prices) words += (words.empty() ? "" : " ") + price.amount;
  if (!time.IsEmpty()) words += " " + time.Get();
  return words;
}

// A textSize above 0 wins. With a tray the label needs a height of 100 to reach 28; without one,
// saffron gets 32 from a height of 80 on.
float Button::LabelSize(float height) const {
  if (textSize > 0) return textSize;
  if (!prices.empty() || !time.IsEmpty()) return height >= 100 ? 28 : 24;
  return height < 80 ? 24 : fill == "saffron" ? 32 : 28;
}

void Button::Draw(DrawContext& on) {
  ButtonLook look{GetSurface(), label.Get(), icon, LabelSize(on.area.h), Depth(), on.disabled};
  if (prices.empty() && time.IsEmpty()) return DrawButton(on.painter, on.area, look);
  std::vector<Price> costs;
  for (auto& price : prices) costs.push_back({price.icon, price.amount, price.lacking, price.lowered});
  const std::string wait = time.Get();
  DrawPricedButton(on.painter, on.area, look, costs, {"clock", wait, false, timeLowered});
}

bool Button::HasChanged() {
  // Depth moves the face within which Inside places the children, so a press counts as a change
  // just where there are children; otherwise 0 stands for it.
  Known now{label.Get(), icon, time.Get(), prices, textSize, Children().empty() ? 0 : Depth()};
  if (now == known_) return false;
  known_ = std::move(now);
  return true;
}

Area Button::Inside(vec2 size) const {
  Area face = ButtonFace({0, 0, size.x, size.y}, Depth());
  return {face.x + padding.start, face.y + padding.top, face.w - padding.start - padding.end,
          face.h - padding.top - padding.bottom};
}

Rect::Wish Button::MeasureWidth() {
  if (label.IsEmpty() && icon.empty()) return Pressable::MeasureWidth();
  const Fill& face = *GetSurface();
  // A label 100 wide with an icon and no costs: rest is 40 + 48 = 88, so the wish runs from about
  // 168 to 188. The words may shrink to 0.8, the icon and the sides keep their size.
  float words = WidthOf(label.Get(), face, LabelSize(HEIGHT)), rest = 2 * SIDES;
  if (!icon.empty()) rest += words > 0 ? ICON + GAP : ICON;
  float tray = 0;
  for (auto& price : prices) tray += TRAY_ICON + 2 * TRAY_GAP + WidthOf(price.amount, face, TRAY_TEXT);
  if (!time.IsEmpty()) tray += TRAY_ICON + 2 * TRAY_GAP + WidthOf(time.Get(), face, TRAY_TEXT);
  // Long labels and many costs grow smaller where there is less room.
  return {std::max(words, tray) * 0.8f + rest, std::max(words + rest, tray + 2 * SIDES)};
}

Rect::Wish Button::MeasureHeight(float width) {
  if (!prices.empty() || !time.IsEmpty()) return {PRICED_HEIGHT, PRICED_HEIGHT};
  if (label.IsEmpty() && icon.empty()) return Pressable::MeasureHeight(width);
  return {Theme::Get().sizes.touch, HEIGHT};
}

CloseButton::CloseButton() {
  size = vec2(64);
  floats = true;
  anchor = {{1, 0}, {1, 0}, {1, 0}};
  at = {30, 2};  // over the end of the window's cornice
}
void CloseButton::Draw(DrawContext& on) { DrawClose(on.painter, on.area, Depth(), on.disabled); }

Tile::Tile() { size = vec2(84); }
void Tile::Draw(DrawContext& on) {
  DrawTile(on.painter, on.area,
           {.fill = &Theme::FindFill(fill),
            .label = label.Get(),
            .icon = icon,
            .pressed = Depth(),
            .disabled = on.disabled});
}
