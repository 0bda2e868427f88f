#pragma once
#include "engine/ui/token.h"

class FighterDetailSkillsReveal;
class SkillScriptableObject;
class Text;

// A place for a skill: what was learnt, what waits to be chosen, or when it opens. It tells of its skill when it is
// held.
class FighterDetailSkill : public Component {
 public:
  DESCRIBED_CLASS(FighterDetailSkill)
  void Initialize(SkillScriptableObject& skill, int skillLvl);
  void EmptySkill(const std::string& opensAt = "", bool awaitsChoice = false);
  void Toggle(bool toggle) { button->object->SetActive(toggle); }
  void ToggleRevealIcon(bool toggle);
  SkillButton& Button() const { return *button; }
  FighterDetailSkillsReveal& Reveal() const { return *reveal; }

 private:
  void Show(SkillState state, const std::string& icon, const std::string& level, bool tells);
  Ref<SkillButton> button;
  Ref<Object> lock, revealIcon;
  Ref<Text> opens;
  Ref<FighterDetailSkillsReveal> reveal;
};
