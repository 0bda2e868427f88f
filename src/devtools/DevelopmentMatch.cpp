/*
 * Makes match snapshots from a development match found by name in its resources folder. Begin
 * fills in what both kinds share. GenerateDefaultDevelopmentMatch adds a first round and lets the
 * combat mode complete it, while GenerateDummyMatch puts copies of given fighters on the enemy's
 * places. What cannot be done is thrown as a Cheats::Fault, whose words the developer's window
 * shows.
 */
#include "devtools/DevelopmentMatch.h"

#include "data/matches/MatchSnapshot.h"
#include "data/player/CurrentGame.h"
#include "devtools/Cheats.h"
#include "engine/base/date.h"
#include "engine/base/guid.h"
#include "flow/SceneOperations.h"
#include "rules/fight/ScenarioTrapPreset.h"
#include "rules/matches/definitions/CombatModeSO.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/matches/factory/MatchsFactorySettings.h"

DESCRIBE(DevelopmentMatch) {
  type.Base<BaseMatch>();
  FIELDS(basePower, fixedSeed, randomSeed);
}

int DevelopmentMatch::GetTotalPower(MatchDifficulties difficulty) const {
  // Halves go to the even number in the usual rounding mode: a power of 101 times 1.5 is 151.5 and
  // gives 152, but 99 gives 148.5 and so 148.
  return int(std::nearbyint(MatchsFactorySettings::Get().GetPowerMult(difficulty) * float(basePower)));
}

const DevelopmentMatch& DevelopmentMatch::Find(std::string_view name) {
  std::string path = FOLDER + std::string(name);
  // The cast gives null for a match of another type as well, so that ends in the same fault as a
  // missing one.
  auto* match = dynamic_cast<DevelopmentMatch*>(BaseMatch::LoadBaseMatchFromResources(path));
  if (!match) throw Cheats::Fault{"there is no \"" + path + "\""};
  return *match;
}

std::shared_ptr<MatchSnapshot> DevelopmentMatch::Begin(MatchDifficulties difficulty) const {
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
  // The power is taken without the multiplier of GetTotalPower; in here the difficulty goes only
  // into the costs.
  made->totalPower = basePower;
  made->playerInfo = MatchSides::GetPlayerInfo();
  made->enemyInfo = MatchSides::GetEnemyInfoForAI();
  made->fixedSeed = fixedSeed;
  made->randomSeed = randomSeed;
  made->costs = GetCosts(difficulty);
  return made;
}

std::shared_ptr<MatchSnapshot> DevelopmentMatch::GenerateDefaultDevelopmentMatch(MatchDifficulties difficulty) const {
  auto made = Begin(difficulty);
  EnemyLineUp::AddRoundToPlayerAndEnemy(*made, made->totalPower, 1);
  MatchsFactory::CompleteSnapshotWithCombatMode(*this, *made, false);
  return made;
}

std::shared_ptr<MatchSnapshot> DevelopmentMatch::GenerateDummyMatch(
    const std::string& scenario, ScenarioTrapPreset* trapPresets,
    const std::vector<std::shared_ptr<FighterData>>& fighters) const {
  constexpr int HQ_LEVEL = 10;  // whose rounds there are
  constexpr float FACING = 270;
  // Indexed by the number of fighters: two stand at z 3 and -3. Four or more find no entry, get no
  // cells and end in the fault below.
  const std::vector<vec3> PLACES[] = {{}, {{5, 0, 0}}, {{5, 0, 3}, {5, 0, -3}}, {{5, 0, 0}, {5, 0, 3}, {5, 0, -3}}};

  auto made = Begin(MatchDifficulties::NORMAL);
  made->scene = scenario;
  // Replaces the seeds of the asset with the low 32 bits of the time, so these matches differ from
  // one to the next.
  made->fixedSeed = made->randomSeed = int(uint32_t(made->date.ticks));
  auto* rounds = dynamic_cast<const RoundsCombatMode*>(combatModeSO.Get());
  if (rounds) made->maxRounds = rounds->GetRoundsCount(true, HQ_LEVEL);
  // Returns before the fighters are looked at: in this case they are not used, and their number is
  // not checked either.
  if (rounds && !trapPresets) {
    EnemyLineUp::GenerateNewRoundSnapshot(*made, *rounds, 0, nullptr);
    return made;
  }
  std::vector<ScenarioTrapPreset::TrapSafeCell> cells;
  if (trapPresets) {
    EnemyLineUp::RegisterTrapsFromTrapsPreset(*made, trapPresets);
    cells = trapPresets->GetSafeCells(int(fighters.size()), {});
  } else if (fighters.size() < std::size(PLACES)) {
    for (vec3 place : PLACES[fighters.size()]) cells.push_back({place, FACING});
  }
  // The loop below reads cells[i] for each fighter and relies on this check.
  if (cells.size() < fighters.size()) throw Cheats::Fault{"there is no room for so many"};
  EnemyLineUp::AddRoundToPlayerAndEnemy(*made, made->totalPower, 1);
  for (size_t i = 0; i < fighters.size(); ++i) {
    auto copy = fighters[i]->CreateCopy();
    // The copy gets an id of its own and full health, so the fighter handed in keeps both as they
    // were.
    copy->id = NewGuid();
    copy->normalizedHealth = 1;
    made->AddFighter(*copy, cells[i].position, cells[i].GetRotation(), 1, 0, false);
  }
  return made;
}

CHEAT("Development match", "[NAME]") {
  const DevelopmentMatch& match = DevelopmentMatch::Find(words.Text("name", "Default"));
  if (!SceneOperations::GoToCombatScene(match.GenerateDefaultDevelopmentMatch(MatchDifficulties::NORMAL)))
    throw Cheats::Fault{"another scene is on its way"};
}
