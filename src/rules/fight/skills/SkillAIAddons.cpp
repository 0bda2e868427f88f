/*
 * Turns a fighter's remaining life, or the number of fighters able to strike someone, into a vote
 * from MIN to MAX.
 */
#include "rules/fight/skills/SkillAIAddons.h"

#include "rules/fight/Arena.h"

DESCRIBE(HealthSkillAIAddon) {
  type.Base<SkillAIDirectorAddon>();
  FIELDS(high, low, lessIsBetter);
}
DESCRIBE(SurroundedAIAddon) {
  type.Base<SkillAIDirectorAddon>();
  FIELDS(target, allys);
}

int HealthSkillAIAddon::EvaluateAddon(const AbstractFighter&, const AbstractFighter& target, vec3) const {
  float life = target.MyLifeModule->GetPercentage();
  // With the default bounds, life at 0.5 votes NORMAL, while exactly 0.85 already counts as high.
  if (life >= high) return lessIsBetter ? MIN : MAX;
  if (life <= low) return lessIsBetter ? MAX : MIN;
  return NORMAL;
}

int SurroundedAIAddon::EvaluateAddon(const AbstractFighter& executer, const AbstractFighter& aimed, vec3) const {
  const AbstractFighter& subject = target ? aimed : executer;
  // The comparison picks the side: a player's executer with allys false gets the enemies.
  auto near = executer.MyArena->GetFighters(executer.IsPlayer() == allys);
  auto count =
      std::count_if(near.begin(), near.end(), [&](auto* f) { return f != &subject && f->CanAttackTo(subject); });
  // Five attackers still vote 2.
  return int(std::min<long>(count, MAX));
}
