/*
 * Finds a skill's entry by id, or copies the template for a new one. The id is not set here: until
 * the caller initializes the copy, the next search misses it.
 */
#include "windows/fight/playing/SkillsUiFeedbackGroup.h"

#include "engine/world/world.h"

DESCRIBE(SkillsUiFeedbackGroup) {
  type.Base<FighterFloatingWidget>();
  FIELDS(skill);
}

SkillUiFeedback* SkillsUiFeedbackGroup::GetExistingSkillUiFeedback(const std::string& id, bool createIfNotExist) {
  for (auto& known : skills_)
    if (known && known->Id == id) return known;
  if (!createIfNotExist) return nullptr;
  return skills_.emplace_back(World::Get().Instantiate(*skill, object));
}

bool SkillsUiFeedbackGroup::IsAnyShown() const {
  return std::ranges::any_of(skills_, [](auto& known) { return known && known->object->IsActive(); });
}
