#include "devtools/DevelopmentMatch.h"

#include "data/matches/MatchSnapshot.h"
#include "data/player/CurrentGame.h"
#include "devtools/Cheats.h"
#include "devtools/Panel.h"
#include "engine/base/date.h"
#include "flow/SceneOperations.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/matches/factory/MatchsFactorySettings.h"

DESCRIBE(DevelopmentMatch) {
  type.Base<BaseMatch>();
  FIELDS(basePower, fixedSeed, randomSeed);
}

int DevelopmentMatch::GetTotalPower(MatchDifficulties difficulty) const {
  return int(std::nearbyint(MatchsFactorySettings::Get().GetPowerMult(difficulty) * float(basePower)));
}

std::shared_ptr<MatchSnapshot> DevelopmentMatch::GenerateDefaultDevelopmentMatch(MatchDifficulties difficulty) const {
  auto made = std::make_shared<MatchSnapshot>();
  made->id = made->missionNameKey = "development";
  made->date = DeviceClock::UtcNow();
  made->gameVersion = CurrentGame::gameVersion;
  made->compatibilityVersion = CurrentGame::compatibilityVersion;
  made->type = type;
  made->mode = mode;
  made->scene = scene;
  made->baseMatchName = name;
  made->originalBaseMatchReference = GetResourcesFolder();
  made->totalPower = basePower;
  made->playerInfo = MatchSides::GetPlayerInfo();
  made->enemyInfo = MatchSides::GetEnemyInfoForAI();
  made->fixedSeed = fixedSeed;
  made->randomSeed = randomSeed;
  made->costs = GetCosts(difficulty);
  EnemyLineUp::AddRoundToPlayerAndEnemy(*made, made->totalPower, 1);
  MatchsFactory::CompleteSnapshotWithCombatMode(*this, *made, false);
  return made;
}

CHEAT("Development match", "[NAME]") {
  std::string path = DevelopmentMatch::FOLDER + words.Text("name", "Default");
  auto* match = dynamic_cast<DevelopmentMatch*>(BaseMatch::LoadBaseMatchFromResources(path));
  if (!match) throw Cheats::Fault{"there is no \"" + path + "\""};
  if (!SceneOperations::GoToCombatScene(match->GenerateDefaultDevelopmentMatch(MatchDifficulties::NORMAL)))
    throw Cheats::Fault{"another scene is on its way"};
}
