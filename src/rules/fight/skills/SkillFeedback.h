#pragma once
#include "rules/fight/CombatFeedback.h"

class ActionController;

// What actions show over fighters: their skill's icon, alone or beside the next number, and particles.
void ShowSkillIcon(const ActionController& action, const AbstractFighter& over, const std::string& text = "");
void MarkNextLabel(const ActionController& action, const AbstractFighter& over, CombatFeedback::NextImage kind);
void EmitAt(const std::string& effect, vec3 place);
void EmitAt(const std::string& effect, const AbstractFighter& at);
// Adds, or takes, a share of the fighter's full life.
void ChangeLife(const ActionController& action, AbstractFighter& who, float share);
