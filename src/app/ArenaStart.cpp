/*
 * Opens the game directly at the fight of one mission. Begin prepares what a fight needs, texts,
 * prefabs, game data and a team, and starts Open as a task of a component whose object survives
 * the change of scenes. Open makes the match, loads its scene and hands the match to the
 * CombatManager found there. Leaving a fight leads back to Open with the next seed.
 */
#include "app/ArenaStart.h"

#include "core/scenes/PrefabForInstantiate.h"
#include "core/texts/LocalizationManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/NewPlayer.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/plain_text.h"
#include "engine/base/random.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "services/Device.h"
#include "services/Services.h"

DESCRIBE(ArenaStart) { type.Base<Component>(); }

CampaignMatch& FindMission(const std::string& nameOrNumber) {
  // Missions count from 0, so -1 fits none when the text is no number. A text such as "3" finds
  // the first mission that has either this name or this index.
  int number = -1;
  ReadNumber(nameOrNumber, number);
  for (CampaignMatch* mission : CampaignMatch::All())
    if (mission->name == nameOrNumber || mission->totalMissionIndex == number) return *mission;
  throw std::runtime_error("there is no mission \"" + nameOrNumber + "\"");
}

namespace {
void AddTeam(GameData& game, const CampaignMatch& mission, uint32_t seed) {
  struct Member {
    FighterTypes type;
    float power, health;
  };
  constexpr Member TEAM[] = {{FighterTypes::SWORD_SHIELD, 1.1f, 0.95f}, {FighterTypes::SPEAR, 1, 1},
                             {FighterTypes::DUAL_WEAPON, 1, 1},         {FighterTypes::TWO_HANDED, 0.9f, 0.55f},
                             {FighterTypes::SWORD_SHIELD, 0.8f, 1},     {FighterTypes::DUAL_WEAPON, 0.7f, 0}};
  // Comes before the fighters are generated, so that the same seed can give the same team.
  Random::General().Seed(seed);
  int power = mission.recommendedPower.empty() ? 300 : mission.recommendedPower.front();
  // With a recommended power of 300, a member of power 1 is asked for with 150 and one of 1.1 with
  // 165.
  for (const Member& member : TEAM) {
    auto made = FighterManager::Instance().bots.GenerateAIFighterData(
        member.type, 0, {.value = int(member.power * float(power) / 2)}, nullptr, false);
    if (!made) continue;
    made->normalizedHealth = member.health;
    game.AddFighter(made);
  }
  BuildingData infirmary(0, 0, 0, 1, "Infirmary");  // where the fallen are healed
  game.buildings[infirmary.id] = std::make_shared<BuildingData>(infirmary);
}
}  // namespace

void ArenaStart::Begin(const std::string& mission, uint32_t seed, bool isWatched) {
  auto& texts = LocalizationManager::getInstance();
  if (!texts.LoadLanguageV2(Services::Get().device.GetFacts().language)) texts.LoadLanguageV2("EN");
  Object& root = World::Get().Create("ArenaStart");
  root.staysAcrossScenes = true;
  PrefabForInstantiate::InstantiatePrefabs(root);
  // A game that is there already is kept, and below it gets a team only if it has no fighters.
  if (!CurrentGame::gameData) CurrentGame::gameData = MakeNewGame();
  if (!CurrentGame::userSaveGame) CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  CampaignMatch& chosen = FindMission(mission);
  if (CurrentGame::gameData->fighters.empty()) AddTeam(*CurrentGame::gameData, chosen, seed);
  if (QevResourcesManager::Instance) QevResourcesManager::Instance->Initialize(CurrentGame::gameData);
  auto& start = root.Add<ArenaStart>();
  // There is no city to go to: the arena opens again, for another fight.
  CombatManager::Leave = [self = Ref(start), &chosen, next = seed, isWatched](EXIT_REASON, bool) mutable {
    // The component may be gone by then, hence the test. The lambda keeps its own count: after a
    // start with seed 7 come 8, 9 and so on.
    if (self) self->StartTask(self->Open(chosen, ++next, isWatched));
  };
  start.StartTask(start.Open(chosen, seed, isWatched));
}

Routine ArenaStart::Open(CampaignMatch& mission, uint32_t seed, bool isWatched) {
  constexpr double LONGEST_LOAD = 30, LONGEST_INTRO = 60;
  auto match = isWatched ? ArenaFight::Prepare(mission, MatchDifficulties::NORMAL, seed)
                         : MatchsFactory::GenerateMatchSnapshot(mission, MatchDifficulties::NORMAL, true);
  // The match and the manager must agree on who the local player is.
  if (isWatched) match->playerInfo->id = CombatManager::localUserId = CurrentGame::UserId();
  match->isPaid = true;
  match->randomSeed = int(seed);
  auto load = Scenes::Load(match->scene);
  // The wait ends after 30 seconds even if the scene has not come, so the manager may be missing
  // below.
  Wait opened = Until([load] { return load->isDone; }, LONGEST_LOAD);
  co_await opened;
  Ref<CombatManager> combat = World::Get().Find<CombatManager>();
  if (!combat) co_return;
  combat->Initialize(match);
  if (!isWatched) co_return;
  // Also ends when the manager disappears, or after 60 seconds; that is why it is tested once more
  // before the start.
  Wait ready = Until([combat] { return !combat || combat->IsIn(combat->idleState); }, LONGEST_INTRO);
  co_await ready;
  if (combat) combat->StartCombat();
}
