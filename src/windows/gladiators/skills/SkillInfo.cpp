#include "windows/gladiators/skills/SkillInfo.h"

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "windows/common/VeltrinButton.h"

DESCRIBE(SkillInfo) {
  type.Base<Component>();
  FIELDS(selectButton, skillImage, skillName, skillDesc, skilllevelText);
}

void SkillInfo::Initialize(SkillScriptableObject& shown, int skillLevel) {
  skill_ = &shown;
  skillImage->icon = shown.spriteIcon;
  skillName->text = Words::Key(shown.nameKey);
  skillDesc->text = shown.GetLocalizedDescriptionWithValues(skillLevel);
  skilllevelText->text = Words::Key("ITEM_LEVEL", {std::to_string(skillLevel + 1)});
}
