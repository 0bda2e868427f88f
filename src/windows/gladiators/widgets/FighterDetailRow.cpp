/*
 * Fills one line of a gladiator's details, either with a text value or with rarity stars. Both
 * Initialize overloads go through Show, which turns one display on and the other off, so a row can
 * be reused for either kind.
 */
#include "windows/gladiators/widgets/FighterDetailRow.h"

#include "engine/ui/text.h"
#include "windows/common/displays/RarityStars.h"

DESCRIBE(FighterDetailRow) {
  type.Base<Component>();
  FIELDS(infoTitleTxt, infoValueTxt, starsImgs, backgroundImg);
}

void FighterDetailRow::Show(const std::string& infoKey, bool hasStars, bool showBg) {
  infoTitleTxt->text = Words::Key(infoKey);
  infoValueTxt->object->SetActive(!hasStars);
  starsImgs->object->SetActive(hasStars);
  backgroundImg->SetActive(showBg);
}
void FighterDetailRow::Initialize(const std::string& infoKey, const std::string& value, bool showBg) {
  Show(infoKey, false, showBg);
  infoValueTxt->text = value;
}
void FighterDetailRow::Initialize(Rarity rarity, bool showBg) {
  Show("_RARITY", true, showBg);
  starsImgs->SetRarity(rarity);
}
