/*
 * Declares the card for one skill, which also hands out its skill and picture to the window that
 * animates it.
 */
#pragma once
#include "engine/world/component.h"

class Image;
class SkillScriptableObject;
class Text;
class VeltrinButton;

// A skill with what it does at a level.
class SkillInfo : public Component {
 public:
  DESCRIBED_CLASS(SkillInfo)
  void Initialize(SkillScriptableObject& shown, int skillLevel);
  // Needs Initialize first, as there is no skill before.
  SkillScriptableObject& Skill() const { return *skill_; }
  const Image& Picture() const { return *skillImage; }
  Ref<VeltrinButton> selectButton;

 private:
  Ref<Image> skillImage;
  Ref<Text> skillName, skillDesc, skilllevelText, skillCost, skillReach;
  // Not owned; the skill has to outlive its use by the card.
  SkillScriptableObject* skill_ = nullptr;
};
