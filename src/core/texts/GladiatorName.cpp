#include "core/texts/GladiatorName.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/gladiators/FighterData.h"
#include "engine/base/letters.h"

std::string ReadableName(const FighterData& fighter) {
  bool isKey = fighter.type == FighterTypes::HERO || (fighter.isAI && fighter.name.starts_with("ENEMY_"));
  return isKey ? VeltrinLocalization::Get(fighter.name) : fighter.name;
}

std::string WithoutFamily(const std::string& name) {
  constexpr size_t SHORTEST = 4;  // letters: no first name that the game gives has fewer
  size_t end = name.find(' ');
  while (end != name.npos && ToLetters(name.substr(0, end)).size() < SHORTEST) end = name.find(' ', end + 1);
  return name.substr(0, end);
}
