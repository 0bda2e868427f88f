#pragma once
#include "data/gladiators/FighterData.h"
#include "engine/world/component.h"

class Image;
class SkillScriptableObject;
class VeltrinButton;

// Stands in for a skill's place: the two that it will offer. Pressed, it tells of both.
class FighterDetailSkillsReveal : public Component {
 public:
  DESCRIBED_CLASS(FighterDetailSkillsReveal)
  void Initalize(SkillScriptableObject& skill0, SkillScriptableObject& skill1, int skillLvl);
  void ToggleOff() { object->SetActive(false); }

 protected:
  void OnCreate() override;

 private:
  void OnSkillDescriptionButtonClicked(Object&);
  Ref<Image> m_skill0Img, m_skill1Img;
  SkillScriptableObject *m_skill0 = nullptr, *m_skill1 = nullptr;
  int m_skillLevel = 0;
};
