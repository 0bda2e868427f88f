#include "core/texts/GladiatorName.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/gladiators/FighterData.h"

std::string ReadableName(const FighterData& fighter) {
  bool isKey = fighter.type == FighterTypes::HERO || (fighter.isAI && fighter.name.starts_with("ENEMY_"));
  return isKey ? VeltrinLocalization::Get(fighter.name) : fighter.name;
}
