#pragma once
#include "engine/base/colour.h"
#include "engine/world/component.h"
#include "rules/matches/definitions/FighterClassRestrictionsSV.h"

class Image;
class Text;

// How many gladiators of a class a match allows, and how many of them are taken: <FighterCounter/>.
class FighterQuantityCounter : public Component {
 public:
  inline static const Colour FORBIDDEN{1, 0.2f, 0.2f};      // the icon of a class that is barred
  Colour defaultColor, disabledColor{0.73f, 0.95f, 0.44f};  // while there is room, and when all places are taken
  bool quantityAsMultiplier = false;                        // x3 instead of 1/3
  float widthWithQuantity = 0, widthWithNoQuantity = 0;     // at the least; 0: as it comes
  DESCRIBED_CLASS(FighterQuantityCounter)

  // Shows what is allowed, and then follows what is placed.
  void Initialize(FighterClassRestrictionsSV& restriction);
  void Refresh();
  void RefreshQuantity(int remaining);
  void SetWidth(bool withQuantity);

 private:
  Ref<Image> classIcon;
  Ref<Text> quantityText;
  Ref<FighterClassRestrictionsSV> restrictionSV;
};
