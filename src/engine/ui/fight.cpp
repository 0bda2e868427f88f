/*
 * Overlays of a fight, each a rectangle that hands its fields to a painting function and keeps no
 * drawing logic of its own. Most are painted over their area, while tag, order line and damage
 * number are placed around its middle. NameTag and DamageText take their size from their content:
 * HasChanged measures it into wanted_, and the measuring methods only return what was stored
 * there.
 */
#include "engine/ui/fight.h"

#include "engine/paint/parts.h"

DESCRIBE(LifeLine) {
  type.Base<Rect>();
  FIELDS(life, reachable, before, enemy);
}
DESCRIBE(NameTag) {
  type.Base<Rect>();
  FIELDS(icon, power, label, enemy);
}
DESCRIBE(OrderLine) {
  type.Base<Rect>();
  FIELDS(to, given);
}
DESCRIBE(DamageText) {
  type.Base<Rect>();
  FIELDS(text, word, icons, colour);
}
DESCRIBE(Banner) {
  type.Base<Rect>();
  FIELDS(title, stars, starsToWin, lost, swords);
}
DESCRIBE(Portrait) {
  type.Base<Rect>();
  FIELDS(enemy, acting);
}

DESCRIBE(FightCard) {
  type.Base<Rect>();
  FIELDS(chosen);
}

LifeLine::LifeLine() { size = {108, 20}; }
void LifeLine::Draw(DrawContext& on) { DrawLifeBar(on.painter, on.area, {life, reachable, enemy, before}); }

NameTag::NameTag() { size = {0, 34}; }
void NameTag::Draw(DrawContext& on) { DrawNameTag(on.painter, on.area.Middle(), icon, label.Get(), power, enemy); }
// exchange stores the new width and hands back the old one: going from 80 to 95 gives true once,
// then false while the words stay the same.
bool NameTag::HasChanged() {
  float wanted = MeasureNameTag(label.Get(), power);
  return std::exchange(wanted_, wanted) != wanted;
}

void OrderLine::Draw(DrawContext& on) {
  DrawOrderLine(on.painter, on.area.Middle(), to, given);
  if (!given) DrawTargetRing(on.painter, to);
}

void DamageText::Draw(DrawContext& on) { DrawDamage(on.painter, on.area.Middle(), {text, word, icons, colour}); }
// Measures afresh from the fields, so unlike wanted_ it is right before any HasChanged has run.
vec2 DamageText::Needs() const { return MeasureDamage({text, word, icons, colour}); }
bool DamageText::HasChanged() {
  vec2 wanted = Needs();
  return std::exchange(wanted_, wanted) != wanted;
}
Rect::Wish DamageText::MeasureWidth() { return {wanted_.x, wanted_.x}; }
Rect::Wish DamageText::MeasureHeight(float) { return {wanted_.y, wanted_.y}; }

Banner::Banner() { size = {576, 98}; }
void Banner::Draw(DrawContext& on) { DrawBanner(on.painter, on.area, {title.Get(), stars, starsToWin, lost, swords}); }

void Portrait::Draw(DrawContext& on) { DrawPortraitFrame(on.painter, on.area, enemy, acting); }
void Portrait::DrawOver(DrawContext& on) { DrawPortraitBorder(on.painter, on.area, acting); }

const Fill* FightCard::GetSurface() const { return &Theme::Get().fills.foot; }
void FightCard::Draw(DrawContext& on) { DrawFightCard(on.painter, on.area, chosen); }
