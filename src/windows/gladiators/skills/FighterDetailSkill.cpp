/*
 * Draws a place for a skill, either learnt or empty. Initialize and EmptySkill both begin with
 * Show, which sets the button and hides the lock and the opening text, so a place that is used
 * again keeps no lock from before.
 */
#include "windows/gladiators/skills/FighterDetailSkill.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/ui/text.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/popups/WhyNot.h"
#include "windows/common/tooltips/QevTooltipButton.h"
#include "windows/gladiators/skills/FighterDetailSkillsReveal.h"

DESCRIBE(FighterDetailSkill) {
  type.Base<Component>();
  FIELDS(button, lock, revealIcon, opens, reveal);
}

void FighterDetailSkill::Show(SkillState state, const std::string& icon, const std::string& level, bool tells) {
  button->state = state;
  button->icon = icon;
  button->level = level;
  // EmptySkill leaves the tooltip's former skill in place, and this switch keeps it from being
  // told.
  button->Get<SkillTooltipButton>()->tooltipEnabled = tells;
  button->Get<VeltrinButton>()->SetInteractable(state != SkillState::Empty);
  lock->SetActive(false);
  opens->object->SetActive(false);
}

void FighterDetailSkill::Initialize(SkillScriptableObject& skill, int skillLvl) {
  // Levels count from 0 and are shown from 1, so level 0 reads "1".
  Show(SkillState::Ready, skill.spriteIcon, std::to_string(skillLvl + 1), true);
  button->fill = skill.IsActive() ? "cinnabar" : "teal";
  auto& tooltip = *button->Get<SkillTooltipButton>();
  tooltip.skill = &skill;
  tooltip.skillLvl = skillLvl;
}

// A text in opensAt means that the place is still locked, and it is shown beside the lock. These
// steps must follow Show, which hides both.
void FighterDetailSkill::EmptySkill(const std::string& opensAt, bool awaitsChoice) {
  Show(SkillState::Empty, awaitsChoice ? "question" : "", "", false);
  lock->SetActive(!opensAt.empty());
  opens->object->SetActive(!opensAt.empty());
  opens->text = opensAt;
  WhyNot::Say(*button, opensAt.empty() ? "" : VeltrinLocalization::Get("SKILL_COMES_LATER"));
}

void FighterDetailSkill::ToggleRevealIcon(bool toggle) { revealIcon->SetActive(toggle); }
