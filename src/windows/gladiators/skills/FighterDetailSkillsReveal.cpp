/*
 * Shows the icons of two skills and remembers both with their level, so that a press can open them
 * in the selection window. Initalize has to come before a press, since the handler passes on what
 * it stored.
 */
#include "windows/gladiators/skills/FighterDetailSkillsReveal.h"

#include "engine/ui/image.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "windows/common/VeltrinButton.h"
#include "windows/gladiators/skills/SkillSelectionWindow.h"

DESCRIBE(FighterDetailSkillsReveal) {
  type.Base<Component>();
  FIELDS(m_skill0Img, m_skill1Img);
}

void FighterDetailSkillsReveal::OnCreate() {
  // Without a button on the same object the icons are still shown, but there is nothing to press.
  if (auto* button = Get<VeltrinButton>())
    button->OnClickEvent.Add(this, &FighterDetailSkillsReveal::OnSkillDescriptionButtonClicked);
}

void FighterDetailSkillsReveal::Initalize(SkillScriptableObject& skill0, SkillScriptableObject& skill1, int skillLvl) {
  object->SetActive(true);
  // Only addresses are kept, so the skills must live as long as they can be pressed here.
  m_skill0 = &skill0;
  m_skill1 = &skill1;
  m_skillLevel = skillLvl;
  m_skill0Img->icon = skill0.spriteIcon;
  m_skill1Img->icon = skill1.spriteIcon;
}

void FighterDetailSkillsReveal::OnSkillDescriptionButtonClicked(Object&) {
  QevWindow::Of<SkillSelectionWindow>().OpenForPreview(m_skillLevel, {m_skill0, m_skill1});
}
