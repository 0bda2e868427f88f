/*
 * Draws a tint or a price as a picture with an optional number, and the tiles on which a tint or a
 * colour is picked. One item serves both uses: for a tint it colours the liquid inside a bottle,
 * for a currency it hides the liquid and puts the currency's icon in the bottle's place. The tiles
 * wrap such an item and hand a click on to whoever set onChoose.
 */
#include "windows/looks/UICustomizationItem.h"

#include "engine/base/figures.h"
#include "engine/ui/surface.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/ResourceFollower.h"

DESCRIBE(UICustomizationItem) {
  type.Base<Component>();
  FIELDS(liquid, bottle, number);
}
DESCRIBE(TintSlot) {
  type.Base<Component>();
  FIELDS(item);
}
DESCRIBE(ColorSlot) {
  type.Base<TintSlot>();
  FIELDS(brushStroke, label);
}

void UICustomizationItem::Initialize(const TintReward& reward, int amount, bool showNumber) {
  static const std::map<TintType, std::string> BOTTLES{
      {TintType::Medium, "medium"}, {TintType::Premium, "premium"}, {TintType::Skin, "skin"}};
  auto found = BOTTLES.find(reward.m_tintType);
  std::string kind = found == BOTTLES.end() ? "basic" : found->second;
  // The same item may have shown a currency before, which switches the liquid off.
  liquid->object->SetActive(true);
  liquid->icon = "tint-" + kind;
  liquid->tint = reward.m_color;
  bottle->icon = "bottle-" + kind;
  SetNumber(showNumber && amount > 0 ? std::to_string(amount) : "");
}

void UICustomizationItem::Initialize(ResourceTypes currency, int amount) {
  liquid->object->SetActive(false);
  bottle->icon = ResourceFollower::IconOf(currency);
  SetNumber(Grouped(amount));
  // A price starts plain, so SetRedText has to come after this call.
  SetRedText(false);
}

void UICustomizationItem::SetNumber(const std::string& text) {
  // An item may have no number at all; then only the picture is shown.
  if (!number) return;
  number->text = text;
  number->object->SetActive(!text.empty());
}
void UICustomizationItem::SetRedText(bool state) {
  if (number) number->tone = state ? Tone::Loss : Tone::Plain;
}

void TintSlot::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    // Looked up at the click, so onChoose may be set or replaced after creation.
    if (onChoose) onChoose();
  });
}

void TintSlot::ShowBottle(const TintReward& tint, int uses) { item->Initialize(tint, uses, true); }
void ColorSlot::SetTint(int index, Colour colour, const TintReward* tint) {
  brushStroke->top = brushStroke->bottom = colour;
  brushStroke->object->SetActive(!tint);
  item->object->SetActive(tint != nullptr);
  if (tint) item->Initialize(*tint, 0, false);
  label->text = Words::Key("_COLOR", {std::to_string(index + 1)});
}
void TintSlot::Select(bool on) { Get<SurfaceButton>()->look = on ? SurfaceLook::Picked : SurfaceLook::Card; }
