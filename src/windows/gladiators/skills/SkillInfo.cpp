/*
 * Fills a card with the picture, name, description and figures of a skill at one level. It also
 * keeps the skill's address, by which the card can later say which skill was chosen.
 */
#include "windows/gladiators/skills/SkillInfo.h"

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "windows/common/VeltrinButton.h"

DESCRIBE(SkillInfo) {
  type.Base<Component>();
  FIELDS(selectButton, skillImage, skillName, skillDesc, skilllevelText, skillCost, skillReach);
}

void SkillInfo::Initialize(SkillScriptableObject& shown, int skillLevel) {
  skill_ = &shown;
  skillImage->icon = shown.spriteIcon;
  skillName->text = Words::Key(shown.nameKey);
  skillDesc->text = shown.GetLocalizedDescriptionWithValues(skillLevel);
  // The level counts from 0, so 2 is shown as 3.
  skilllevelText->text = Words::Key("ITEM_LEVEL", {std::to_string(skillLevel + 1)});
  auto tell = [](Text& figure, int value) {
    figure.text = std::to_string(value);
    // The parent is switched, so that whatever stands around the figure goes with it: a cost of 3
    // shows it, 0 hides it.
    figure.object->Parent()->SetActive(value > 0);
  };
  tell(*skillCost, shown.GetSkillPoints(skillLevel));
  tell(*skillReach, shown.GetReachToTell(skillLevel));
}
