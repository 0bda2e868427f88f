#include "engine/ui/fight.h"

#include "engine/paint/parts.h"

DESCRIBE(LifeLine) {
  type.Base<Rect>();
  FIELDS(life, reachable, enemy);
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
  FIELDS(text, colour);
}
DESCRIBE(Banner) {
  type.Base<Rect>();
  FIELDS(title, stars, starsToWin);
}
DESCRIBE(Portrait) {
  type.Base<Rect>();
  FIELDS(enemy, acting);
}

LifeLine::LifeLine() { size = {108, 20}; }
void LifeLine::Draw(DrawContext& on) { DrawLifeBar(on.painter, on.area, {life, reachable, enemy}); }

NameTag::NameTag() { size = {0, 34}; }
void NameTag::Draw(DrawContext& on) { DrawNameTag(on.painter, on.area.Middle(), icon, label.Get(), power, enemy); }

void OrderLine::Draw(DrawContext& on) {
  DrawOrderLine(on.painter, on.area.Middle(), to, given);
  if (!given) DrawTargetRing(on.painter, to);
}

void DamageText::Draw(DrawContext& on) { DrawDamage(on.painter, on.area.Middle(), text, colour); }

Banner::Banner() { size = {576, 98}; }
void Banner::Draw(DrawContext& on) { DrawBanner(on.painter, on.area, title.Get(), stars, starsToWin); }

void Portrait::DrawOver(DrawContext& on) { DrawPortraitFrame(on.painter, on.area, enemy, acting); }
