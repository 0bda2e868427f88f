// Cheats that change the player's profile and put whole games in place.
#include "core/experience/ExperienceModuleGeneric.h"
#include "core/perks/PerksManager.h"
#include "data/storage/GameRecovery.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/world/scenes.h"
#include "flow/GameFSM.h"
#include "flow/GameMigrationRules.h"
#include "flow/SceneOperations.h"
#include "rules/achievements/AchievementsManager.h"
#include "rules/city/CityTotals.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/rivals/GrownCity.h"
#include "rules/rivals/GrownPlayer.h"
#include "services/Services.h"
#include "services/SignIn.h"
#include "services/backend/RivalGrowth.h"
#include "windows/common/visits/VisitCityManager.h"

void ThePlayer::Save() { SaveGameManager::Instance->SaveGame(true, true); }

namespace {
constexpr int HIGHEST_LEVEL = 60;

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
  GameRecovery::Replace(game, "CHEAT");
  GameFSM::Instance->FirstExecution = false;
  GameFSM::Instance->startUp.RestartGame();
}

void SetCityXp(int xp) {
  UserInfo& user = ThePlayer::User();
  user.OverrideXp(xp);
  user.OverrideLevel(CityTotals::GetCityLevel(xp));
}

CHEAT("City", "LEVEL [SEED]") {
  ThePlayer::Game();
  int level = words.Number("level", 1, HIGHEST_LEVEL);
  int seed = words.Number("seed", 0, ThePlayer::MOST, 1);
  GrownPlayer grown = GrownPlayer::Make(level - 1, uint32_t(seed));
  GrowUp(*grown.user, *CurrentGame::User());
  ReplaceGame(grown.game);
}

// Everything else stays, but for what was under way.
CHEAT("Only buildings", "LEVEL") {
  auto game = std::make_shared<GameData>(ThePlayer::Game());
  int level = words.Number("level", 1, HIGHEST_LEVEL);
  game->buildings.clear();
  game->taskSaveGame.ClearActiveTasks();
  game->taskSaveGame.ClearCompletedTasks();
  Random chance(1);
  GrownCity::Build(*game, std::max(1, int(RivalGrowth::OfCityLevel(level - 1).HqLevel)), level - 1, chance);
  SetCityXp(int(std::ceil(ExperienceModuleGeneric::City()->GetLevelTotalExp(level - 1))));
  ReplaceGame(game);
}

// What their levels have brought, and nothing else.
CHEAT("City XP of buildings", "") {
  int xp = 0;
  for (auto& [id, building] : ThePlayer::Game().buildings)
    if (auto gains = GameMigrationRules().GetXpGains(*building))
      for (size_t level = 0; level < std::min(gains->size(), size_t(std::max(0, building->level))); ++level)
        xp += (*gains)[level];
  SetCityXp(xp);
}

// All trees and rocks.
CHEAT("Clear the ground", "") {
  GameData& game = ThePlayer::Game();
  game.removedObstacles.clear();
  for (const CityObstacle* obstacle : Assets::Template("scenes/City")->GetAllInChildren<CityObstacle>(true))
    game.RemoveObstacle(obstacle->GetId());
  if (Scenes::Active() == "City") SceneOperations::GoToCityScene();
}

// With the houses in which they live.
CHEAT("Remove heroes", "") {
  GameData& game = ThePlayer::Game();
  auto fighters = std::erase_if(game.fighters, [](auto& fighter) { return fighter->type == FighterTypes::HERO; });
  std::vector<std::string> houses;
  for (auto& [id, building] : game.buildings)
    if (building->originalPrefab == "HeroResidence") houses.push_back(id);
  for (const std::string& id : houses) game.RemoveBuilding(id);
  Log::Info("<color=green>Removed {0} fighters</color>", fighters);
  for (size_t i = 0; i < houses.size(); ++i) Log::Info("<color=green>Removed hero residence</color>");
  if (fighters + houses.size() == 0) return;
  ThePlayer::Save();
  if (Scenes::Active() == "City") SceneOperations::GoToCityScene();
}

CHEAT("City XP", "NUMBER") { SetCityXp(words.Number("number", 0, ThePlayer::MOST)); }
CHEAT("City name", "NAME") { CityTotals::ChangeName(words.Text("name")); }
CHEAT("Fame", "NUMBER") { ThePlayer::User().OverrideFame(words.Number("number", 0, ThePlayer::MOST)); }
CHEAT("Prestige", "NUMBER") { ThePlayer::User().OverridePrestige(words.Number("number", 0, ThePlayer::MOST)); }
CHEAT("Clan level", "[LEVEL]") {
  PerksManager::ForceClanLevel = words.Any();
  if (words.Any()) PerksManager::ClanLevelForced = words.Number("level", 1, 100) - 1;
}

void SetVipUntil(DateTime end) {
  ThePlayer::Game().subscriptionExpiredDate = end;
  ThePlayer::Game().SetVip(CurrentGame::ServerTime());
}
CHEAT("VIP", "[MINUTES]") {  // without a number: for ever, or not at all
  if (words.Any())
    SetVipUntil(CurrentGame::ServerTime().AddSeconds(60.0 * words.Number("minutes", 1, 60 * 24 * 366)));
  else
    SetVipUntil(ThePlayer::Game().GetImVIP() ? DateTime() : DateTime(9999, 12, 31));
}

CHEAT("Achievements again", "") { AchievementsManager::Instance->Initialize(); }
// By which he was signed in elsewhere; the next start knows nothing of it.
CHEAT("Forget accounts", "") {
  for (SignInKind kind : {SignInKind::Games, SignInKind::Identity, SignInKind::Social})
    Services::Get().signIn.End(kind);
}
CHEAT("Save", "") { ThePlayer::Save(); }
CHEAT("Restart", "") { GameFSM::Instance->startUp.RestartGame(); }
CHEAT("Go to city", "") { SceneOperations::GoToCityScene(); }
CHEAT("Visit own city", "") { VisitCityManager::VisitMyCityAsSpectator(); }
CHEAT("Go to map", "") { SceneOperations::GoToMapScene(); }
}  // namespace
