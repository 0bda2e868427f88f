/*
 * Draws a marker from a set of bits, one for each shape, together with a colour, an opacity and an
 * area scale. The state methods only change these values, and Draw reads them each frame.
 * DefaultMarker is the common ground: it clears the other bits, so methods that build on it call
 * it first and add theirs after. A marker with a fighter follows him late in the frame.
 */
#include "windows/fight/playing/FighterWorldMarker.h"

#include "engine/base/log.h"
#include "windows/fight/playing/FloorShapes.h"
#include "windows/fight/playing/LifeBar.h"

DESCRIBE(FighterWorldMarker) {
  type.Base<View>();
  FIELDS(friendColor, enemyColor, neutralColor, disabledColor, defaultRadius, areaRadius, minOpacityForlifeBar,
         yOffset);
}

namespace {
constexpr float SELECTED_RADIUS = 1.25f;  // shares of the resting ring's
constexpr float PULSES = 1.3f;            // a second
}  // namespace

void FighterWorldMarker::Initialize(ColorScheme scheme, AbstractFighter* fighter, LifeBar* bar) {
  fighter_ = fighter;
  // A dead fighter's marker is switched off before its bar, place and colour are touched.
  if (fighter && fighter->IsDead()) return object->SetActive(false);
  if (bar) lifeBar_ = bar;
  if (fighter) UpdatePosition(fighter->object->Position());
  SetScheme(scheme);
  DefaultMarker(0.5f);
}

void FighterWorldMarker::ToggleLifeBar(bool on) {
  if (fighter_ && lifeBar_) lifeBar_->object->SetActive(on);
}

Colour FighterWorldMarker::GetColor(ColorScheme scheme) const {
  switch (scheme) {
    case ColorScheme::Friend:
      return friendColor;
    case ColorScheme::Enemy:
      return enemyColor;
    case ColorScheme::Neutral:
      return neutralColor;
    case ColorScheme::Disabled:
      return disabledColor;
    default:
      return GetColor(scheme_);
  }
}

// NoChange and Disabled are not remembered. Disabled therefore colours the marker only until
// SetOpacity takes the colour from scheme_ again.
void FighterWorldMarker::SetScheme(ColorScheme scheme) {
  if (scheme != ColorScheme::NoChange && scheme != ColorScheme::Disabled) scheme_ = scheme;
  colour_ = GetColor(scheme);
}

void FighterWorldMarker::SetOpacity(float opacity) {
  shownOpacity_ = opacity;
  colour_ = GetColor(scheme_);
  // The bar stays readable when the ring is faint: at opacity 0.5 it gets 0.7, at 1 it gets 1.
  if (fighter_ && lifeBar_) lifeBar_->SetOpacity(std::max(opacity, minOpacityForlifeBar));
}

void FighterWorldMarker::ToggleOff() {
  alreadySelected_ = false;
  parts_ = 0;
}

void FighterWorldMarker::DefaultMarker(float opacity) {
  SetOpacity(opacity);
  ToggleOff();
  if (!defaultDisabled_) parts_ = DEFAULT;
}

void FighterWorldMarker::CanBeSelectedMarker(float area) {
  // Repeated calls while aiming must not start over, since DefaultMarker would wipe a SELECTED bit
  // set in between.
  if (!alreadySelected_) {
    DefaultMarker(1);
    parts_ |= CAN_BE_SELECTED;
    alreadySelected_ = true;
  }
  if (area > 0) ChangeScale(area);
}

void FighterWorldMarker::SelectedMarker(float area) {
  SetOpacity(1);
  // A marker already offered for choice keeps its rings beneath the new one; any other shows the
  // chosen ring alone.
  if (!alreadySelected_) ToggleOff();
  parts_ |= SELECTED;
  if (area > 0) ChangeScale(area);
}

void FighterWorldMarker::NegativeMarker() {
  DefaultMarker(0.5f);
  parts_ |= NEGATIVE;
}

void FighterWorldMarker::SetArea(float cells, ColorScheme color) {
  // Must precede ChangeScale, because it clears the AREA bit set there.
  DefaultMarker(1);
  ChangeScale(cells);
  SetScheme(color);
  SetOpacity(0.5f);
}

void FighterWorldMarker::ChangeScale(float cells) {
  parts_ |= AREA;
  // Fractions are cut off: 2.9 cells read entry 2, about 3.84. Negative reach reads entry 0, and 9
  // cells are logged and held at the last entry, 9.97.
  size_t index = size_t(std::max(cells, 0.0f));
  if (index >= std::size(AREA_SIZES_TABLE)) {
    Log::Error("[ERROR] You have to add more positions to the AREA_SIZES_TABLE");
    index = std::size(AREA_SIZES_TABLE) - 1;
  }
  areaScale_ = AREA_SIZES_TABLE[index];
}

void FighterWorldMarker::ToggleDefaultMarker(bool on) {
  defaultDisabled_ = !on;
  parts_ = on ? parts_ | DEFAULT : parts_ & ~DEFAULT;
}

void FighterWorldMarker::UpdatePosition(vec3 position) { object->SetPosition(position + vec3(0, yOffset, 0)); }

float FighterWorldMarker::GetRadius() const {
  if (defaultDisabled_) return 0;
  // The resting ring wins if both are shown, giving 1.5 with the default radius; a chosen ring
  // alone gives 1.5 * 1.25 = 1.875.
  return Shows(DEFAULT) ? defaultRadius : Shows(SELECTED) ? defaultRadius * SELECTED_RADIUS : 0;
}

void FighterWorldMarker::OnLateFrame() {
  if (fighter_) UpdatePosition(fighter_->object->Position());
}

// The bar is an object of its own and would otherwise stay on screen.
void FighterWorldMarker::OnDisable() { ToggleLifeBar(false); }

void FighterWorldMarker::Draw(DrawList& list) {
  using Deaths = AbstractFighter::MEMORABLE_DEATHS;
  bool liesElsewhere = fighter_ && fighter_->MemorableDeathReceiver != Deaths::None;  // than his place says
  if (!parts_ || liesElsewhere) return;
  vec3 middle = vec3(ShownPlace(list)[3]);
  FloorShapes floor(list, middle, vec3(colour_.r, colour_.g, colour_.b), shownOpacity_ * opacity);
  float radius = defaultRadius, beat = float(std::fmod(list.time * PULSES, 1.0));
  if (Shows(AREA)) floor.Disc(areaScale_ * areaRadius);
  if (Shows(DEFAULT)) floor.Ring(radius, 0.13f);
  if (Shows(DEFAULT) && shownOpacity_ >= 1 && !Shows(AREA)) floor.Glow(radius);
  // Runs outwards and fades: at beat 0.5 the ring is 1.225 times as wide and half as strong.
  if (Shows(CAN_BE_SELECTED)) floor.Ring(radius * (1 + 0.45f * beat), 0.1f, 1 - beat);
  if (Shows(SELECTED)) {
    floor.Glow(radius * SELECTED_RADIUS);
    floor.Ring(radius * SELECTED_RADIUS, 0.24f);
  }
  if (Shows(NEGATIVE)) floor.Cross(radius * 0.6f, 0.2f);
}
