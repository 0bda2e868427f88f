// Cheats for the school.
#include "devtools/ThePlayer.h"
#include "engine/base/random.h"
#include "rules/city/CityManager.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/levels/FighterExperience.h"
#include "rules/rewards/GroupUnlockStatueSO.h"
#include "rules/rivals/GrownGladiators.h"
#include "windows/gladiators/fighter/FighterWindow.h"

namespace {
constexpr int LEVELS = FighterData::LEVELS_PER_RANK * FighterData::MAX_RANKS_PLAYER;

// As its owner would have trained it, whether or not there is a bed.
CHEAT("Gladiator", "LEVEL [CLASS]") {
  GameData& game = ThePlayer::Game();
  int level = words.Number("level", 1, LEVELS);
  auto type = words.Of("class", FighterTypes::ALL);
  for (int tries = 0; tries < 200; ++tries) {
    auto made = GrownGladiators::MakeOne(std::max(1, game.GetHqLevel()), level - 1, float(level) / LEVELS,
                                         uint32_t(Random::General().Range(1, ThePlayer::MOST)));
    if (!made || (type != FighterTypes::ALL && made->type != type)) continue;
    game.AddFighter(made);
    if (CityManager* city = CityManager::Instance; city && !CurrentGame::isSpectator)
      city->gladiators.AddGladiator(made, false);  // the yards list him
    return ThePlayer::Save();
  }
  throw Cheats::Fault{"there is none of that class at this headquarters"};
}

// Breaks a statue that costs nothing and presents who was in it, whether or not there is a bed.
CHEAT("Newcomer", "STATUE") {
  std::string name = words.Text("statue");
  const auto* statue = Assets::Load<StatueSO>("Statues/" + name);
  if (!statue) throw Cheats::Fault{"there is no statue \"" + name + "\""};
  if (!CityManager::Instance || CurrentGame::isSpectator) throw Cheats::Fault{"that takes a city"};
  if (ThePlayer::Game().ThereIsAPendingFighterToHire()) throw Cheats::Fault{"another one waits for a word"};
  StatueOpenedInCity::presentNewGladiator(*statue);
}

// The way up of the first one of a class.
CHEAT("Evolution", "CLASS") {
  auto type = words.Of<FighterTypes>("class");
  for (auto& fighter : ThePlayer::Game().fighters)
    if (fighter->type == type) return QevWindow::Of<FighterWindow>().OpenEvolution(fighter);
  throw Cheats::Fault{"the player has none of that class"};
}

// A gladiator for every bed that is free, of about the level of those who are there.
CHEAT("Full school", "") {
  GameData& game = ThePlayer::Game();
  if (!CityManager::Instance) throw Cheats::Fault{"that takes a city"};
  auto& fighters = game.fighters;
  auto guests = std::count_if(fighters.begin(), fighters.end(), [](auto& f) { return f->type == FighterTypes::HERO; });
  int level = std::clamp(game.GetFightersAverageMetalevel() + 1, 1, LEVELS);
  for (int beds = CityManager::Instance->gladiators.GetMaxGladiatorsAllowed() + int(guests) - int(fighters.size());
       beds > 0; --beds)
    Cheats::Must("Gladiator", {std::to_string(level)});
}

CHEAT("Heal all", "") {
  for (auto& fighter : ThePlayer::Game().fighters) FighterManager::Instance().levels.ModifyHealth(*fighter, 1);
}
CHEAT("Train all", "") {
  for (auto& fighter : ThePlayer::Game().fighters) {
    fighter->training = FighterSettings::Get().maxTraining;
    FighterLevels::ResetTrainingLost(*fighter);
  }
}
// All that their next level asks for.
CHEAT("Seasoned gladiators", "") {
  for (auto& fighter : ThePlayer::Game().fighters)
    FighterExperience::SetCurrentMetalevelXPToLevelPercentaje(*fighter, 1);
}
CHEAT("Forget skill choices", "") { ThePlayer::Game().ClearAllPendingSkills(); }
}  // namespace
