#pragma once
#include "windows/fight/playing/FighterFloatingWidget.h"
#include "windows/fight/playing/SkillUiFeedback.h"

// The row of skills and conditions that act on one fighter, over its life.
class SkillsUiFeedbackGroup : public FighterFloatingWidget {
 public:
  SkillUiFeedback* skill = nullptr;  // copied for each
  DESCRIBED_CLASS(SkillsUiFeedbackGroup)
  SkillUiFeedback* GetExistingSkillUiFeedback(const std::string& id, bool createIfNotExist);
  bool IsAnyShown() const;

 private:
  std::vector<Ref<SkillUiFeedback>> skills_;
};
