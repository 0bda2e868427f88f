/*
 * Binds the display to one restriction at a time. Initialize paints the first state and subscribes
 * to the restriction's refresh event; from then on Refresh asks for the difference and
 * RefreshQuantity turns it into text and colour. Icon and text are both optional.
 */
#include "windows/common/displays/FighterQuantityCounter.h"

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/gladiators/classes/FighterClasses.h"

DESCRIBE(FighterQuantityCounter) {
  type.Base<Component>();
  FIELDS(defaultColor, disabledColor, quantityAsMultiplier, widthWithQuantity, widthWithNoQuantity, classIcon,
         quantityText);
}

void FighterQuantityCounter::Initialize(FighterClassRestrictionsSV& restriction) {
  // A counter that is used again must let go of its former restriction, or that one would go on
  // refreshing it.
  if (restrictionSV) restrictionSV->OnRefresh.Remove(this, &FighterQuantityCounter::Refresh);
  restrictionSV = restriction;
  restriction.OnRefresh.Add(this, &FighterQuantityCounter::Refresh);
  bool isHero = restriction.fighterType == FighterTypes::HERO, isAllowed = restriction.quantity > 0;
  if (classIcon) {
    bool isAnyClass = restriction.fighterType == FighterTypes::ALL;
    classIcon->icon = isAnyClass ? "helmet" : FighterClasses::GetClassSprite(restriction.fighterType);
    classIcon->tint = isAllowed ? Colour() : FORBIDDEN;
  }
  if (!quantityText) return;
  if (isHero) SetWidth(true);
  // A barred class hides its number, but heroes show theirs even as "x0".
  quantityText->object->SetActive(isAllowed || isHero);
  // This form stands until the first refresh, whatever quantityAsMultiplier says.
  quantityText->text = "x" + std::to_string(restriction.quantity);
}

void FighterQuantityCounter::Refresh() {
  if (restrictionSV) RefreshQuantity(restrictionSV->GetFightersTypeDiff());
}

void FighterQuantityCounter::RefreshQuantity(int remaining) {
  if (!restrictionSV) return;
  std::string allowed = std::to_string(restrictionSV->quantity);
  Colour color = remaining < 1 ? disabledColor : defaultColor;
  if (classIcon) classIcon->tint = color;
  if (!quantityText) return;
  // With 3 allowed and 2 remaining this gives "1/3", or "x3" as a multiplier.
  quantityText->text =
      quantityAsMultiplier ? "x" + allowed : std::to_string(restrictionSV->quantity - remaining) + "/" + allowed;
  quantityText->colour = color;
}

void FighterQuantityCounter::SetWidth(bool withQuantity) {
  if (Rect* place = Get<Rect>()) place->least.x = withQuantity ? widthWithQuantity : widthWithNoQuantity;
}
