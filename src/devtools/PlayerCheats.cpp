// Cheats that change the player's saved game.
#include "data/enums/ResourceTypes.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/GameRecovery.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/Cheats.h"
#include "flow/GameFSM.h"
#include "rules/map/MapPlan.h"
#include "rules/rivals/GrownPlayer.h"

namespace {
constexpr int HIGHEST_LEVEL = 60, MOST = 1'000'000'000;

GameData& TheGame() {
  if (!CurrentGame::gameData || !CurrentGame::User()) throw Cheats::Fault{"no game runs yet"};
  return *CurrentGame::gameData;
}

// The account, the device and its dates stay the player's own.
void GrowUp(const UserInfo& grown, UserInfo& user) {
  user.customUsername = grown.customUsername;
  user.lvl = grown.lvl;
  user.xp = grown.xp;
  user.fame = grown.fame;
  user.division = grown.division;
  user.playerPower = grown.playerPower;
}

// The game starts anew with it, so that nobody goes on with a part of the old one.
void ReplaceGame(std::shared_ptr<GameData> game) {
  game->uploadId = CurrentGame::gameData->uploadId;
  CurrentGame::gameData = game;
  QevResourcesManager::Instance->OverwriteResources(game);
  GameRecovery::OnReplaced(game);
  SaveGameManager::Instance->ForceLocalSave();
  GameFSM::Instance->FirstExecution = false;
  GameFSM::Instance->RestartGame();
}

const Cheats::Entry city{"City", "LEVEL [SEED]", [](Cheats::Words& words) {
                           TheGame();
                           int level = words.Number("level", 1, HIGHEST_LEVEL);
                           int seed = words.Number("seed", 0, MOST, 1);
                           GrownPlayer grown = GrownPlayer::Make(level - 1, uint32_t(seed));
                           GrowUp(*grown.user, *CurrentGame::User());
                           ReplaceGame(grown.game);
                         }};

const Cheats::Entry give{"Give", "RESOURCE NUMBER", [](Cheats::Words& words) {
                           TheGame();
                           auto resource = words.Of<ResourceTypes>("resource");
                           int number = words.Number("number", -MOST, MOST);
                           auto& resources = *QevResourcesManager::Instance;
                           resources.SetResource(resource, std::max(0, resources.GetResource(resource) + number));
                           SaveGameManager::Instance->SaveGame();
                         }};

// One star for each difficulty.
const Cheats::Entry missions{
    "Won missions", "PATH COUNT [DIFFICULTY]", [](Cheats::Words& words) {
      GameData& game = TheGame();
      const auto& paths = MissionPath::All();
      int path = words.Number("path", 0, int(paths.size()) - 1);
      int most = int(paths[size_t(path)]->Missions().size());
      int count = words.Number("count", 1, most);
      int stars = int(words.Of("difficulty", MatchDifficulties::NORMAL)) + 1;
      if (!MapProgressRules::UnlockPaths(game, size_t(path), size_t(count - 1)))
        throw Cheats::Fault{"the city has no caravan"};
      auto& campaign = MapProgressRules::CampaignOf(game.progress);
      for (int i = 0; i <= path; ++i)
        for (auto& [name, mission] : campaign.pathProgress[paths[size_t(i)]->Id()].missionsData)
          mission.stars = std::max(mission.stars, stars);
      SaveGameManager::Instance->SaveGame();
    }};
}  // namespace
