/*
 * Holds the storage of the static events through which fight code reports to whoever shows or
 * counts it.
 */
#include "rules/fight/CombatFeedback.h"

// ApplyDamage hands over the damage negated, so 12 points arrive as -12, and reports a counter as
// a normal attack.
Event<Object&, float, AttackTypes, bool, DamageTypes> CombatFeedback::ShowDamageLabel;
Event<Object&, float> CombatFeedback::ShowLifeLabel;
Event<Object&, const DamageConditionEntry&> CombatFeedback::ShowConditionLabel;
Event<Object&, const DamageConditionEntry&, bool> CombatFeedback::ShowInmuneLabel;
Event<Object&, const std::string&, const std::string&> CombatFeedback::ShowIcon;
Event<Object&> CombatFeedback::ShowInterrumptedLabel;
Event<Object&, const std::string&, CombatFeedback::NextImage> CombatFeedback::SetNextImageForLabel;
Event<const std::string&> CombatFeedback::ShowError;
Event<const std::string&> CombatFeedback::PlaySound;
Event<const std::string&, vec3> CombatFeedback::SoundAt;
Event<const std::string&, vec3> CombatFeedback::Effect;
Event<const std::string&, vec3, vec3> CombatFeedback::EffectTowards;
// Raised for obstacle damage to fighters who are not the player's, and for stuns that a player's
// fighter inflicts.
Event<CombatFeedback::Quest> CombatFeedback::CombatAction;
Event<AbstractFighter&> CombatFeedback::GladiatorKilled;
