/*
 * Turns a finger's place along a horizontal track into a value and draws the thumb there. Press
 * and drag both run through Follow into Set, which clamps and raises onChange only for a new
 * value; SetQuietly stores unclamped, so Value clamps when read.
 */
#include "engine/ui/slider.h"

#include "engine/paint/parts.h"
#include "engine/ui/words.h"

DESCRIBE(Slider) {
  type.Base<Rect>();
  FIELDS(lowest, highest, places);
  type.FieldAs("value", &Slider::value_);
}

namespace {
constexpr float TRACK = 18;  // high; the thumb's middle stops so much before the ends
}

Slider::Slider() {
  touch = Touch::Solid;
  size = {0, 64};
  least.x = 160;
}

void Slider::Set(float value) {
  value = std::clamp(value, lowest, std::max(lowest, highest));
  float before = std::exchange(value_, value);
  if (before != value) onChange.Raise(value);
}

Area Slider::TouchArea(const Area& area) const {
  float height = std::max(area.h, Theme::Get().sizes.touch);
  return {area.x, area.Middle().y - height / 2, area.w, height};
}

// A list around it may scroll when the finger moves across the track.
bool Slider::TakesDrag(const PointerEvent& e) {
  vec2 way = glm::abs(e.at - e.pressedAt);
  return IsInteractable() && way.x >= way.y;
}

void Slider::Follow(const PointerEvent& e) {
  if (!IsInteractable() || Size().x <= TRACK) return;
  // At a width of 218 the thumb's middle runs from 9 to 209, so x = 109 gives 100 / 200 = 0.5.
  float share = std::clamp((FromCanvas(e.at).x - TRACK / 2) / (Size().x - TRACK), 0.0f, 1.0f);
  if (Language::IsRightToLeft()) share = 1 - share;
  // With 5 places, 0.6 becomes round(2.4) / 4 = 0.5.
  if (places > 1) share = std::round(share * float(places - 1)) / float(places - 1);
  Set(lowest + (highest - lowest) * share);
}

void Slider::Draw(DrawContext& on) {
  float share = highest > lowest ? (Value() - lowest) / (highest - lowest) : 0;
  DrawSlider(on.painter, on.area, share, places, on.disabled);
}
