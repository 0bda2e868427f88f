/*
 * Turns a fighter's name and health into text, looking up the name only where it is a key.
 */
#include "core/texts/GladiatorName.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/gladiators/FighterData.h"
#include "engine/base/figures.h"

std::string ReadableName(const FighterData& fighter) {
  bool isKey = fighter.type == FighterTypes::HERO || (fighter.isAI && fighter.name.starts_with("ENEMY_"));
  return isKey ? VeltrinLocalization::Get(fighter.name) : fighter.name;
}

// Rounds down first: 0.996 becomes 0.99 and shows 99%, where Percent alone would show 100%.
std::string ReadableHealth(float share) { return Percent(std::floor(share * 100) / 100); }
