#pragma once
#include "data/gladiators/FighterData.h"

// How long wounds take to heal, by the gladiator's level: Balance/Healing.
namespace HealingTable {
// Seconds until full health, before the infirmary's own factor.
float GetHealingTime(const FighterData& fighter);
}  // namespace HealingTable
