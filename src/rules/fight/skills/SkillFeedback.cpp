/*
 * Raises the CombatFeedback events behind a skill's icons and particles, and changes a fighter's
 * life together with the matching icon. An action without a skill shows no icon, and an empty
 * effect name emits nothing.
 */
#include "rules/fight/skills/SkillFeedback.h"

#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/SkillScriptableObject.h"

void ShowSkillIcon(const ActionController& action, const AbstractFighter& over, const std::string& text) {
  if (auto* skill = action.GetSkill()) CombatFeedback::ShowIcon.Raise(*over.object, skill->spriteIcon, text);
}

void MarkNextLabel(const ActionController& action, const AbstractFighter& over, CombatFeedback::NextImage kind) {
  if (auto* skill = action.GetSkill())
    CombatFeedback::SetNextImageForLabel.Raise(*over.object, skill->spriteIcon, kind);
}

void EmitAt(const std::string& effect, vec3 place) {
  if (!effect.empty()) CombatFeedback::Effect.Raise(effect, place);
}
void EmitAt(const std::string& effect, const AbstractFighter& at) { EmitAt(effect, at.object->Position()); }

// The share is of the maximum, not of what is left: -0.25 with a maximum of 200 deals 50 damage.
// The icon is marked before the life changes, because it goes with the next number shown.
void ChangeLife(const ActionController& action, AbstractFighter& who, float share) {
  LifeModule& life = *who.MyLifeModule;
  float quantity = life.GetMaxLife() * share;
  if (quantity > 0) {
    if (life.GetPercentage() < 1) MarkNextLabel(action, who, CombatFeedback::NextImage::LIFE);
    life.AddLife(quantity);
  } else {
    MarkNextLabel(action, who, CombatFeedback::NextImage::DAMAGE);
    life.DoDamage(-quantity);
  }
}
