// Cheats that change the player's profile and put whole games in place.
#include "core/experience/ExperienceModuleGeneric.h"
#include "core/perks/PerksManager.h"
#include "data/storage/GameRecovery.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/CityCheats.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/ThePlayer.h"
#include "engine/base/guid.h"
#include "engine/base/letters.h"
#include "engine/base/log.h"
#include "engine/world/scenes.h"
#include "flow/GameFSM.h"
#include "flow/GameMigrationRules.h"
#include "flow/SceneOperations.h"
#include "rules/achievements/AchievementFeeders.h"
#include "rules/city/CityConstruction.h"
#include "rules/city/CityTotals.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/city/levels/BuildingTaskProperty.h"
#include "rules/rivals/GrownPlayer.h"
#include "windows/common/visits/VisitCityManager.h"

// Whoever has switched saving off wants the rest all the same.
void ThePlayer::Save() {
  if (SaveGameManager::Instance->IsActive()) DeveloperMenu::SaveGame();
}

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

// All trees and rocks.
void ClearGround(GameData& game) {
  game.removedObstacles.clear();
  for (const CityObstacle* obstacle : Assets::Template("scenes/City")->GetAllInChildren<CityObstacle>(true))
    game.RemoveObstacle(obstacle->GetId());
}

CHEAT("City", "LEVEL [SEED]") {
  ThePlayer::Game();
  int level = words.Number("level", 1, HIGHEST_LEVEL);
  int seed = words.Number("seed", 0, ThePlayer::MOST, 1);
  GrownPlayer grown = GrownPlayer::Make(level - 1, uint32_t(seed));
  // A rival can come from the same seed, and in a fight against him each gladiator would pass for his twin.
  for (auto& fighter : grown.game->fighters) fighter->id = NewGuid();
  GrowUp(*grown.user, *CurrentGame::User());
  ReplaceGame(grown.game);
}

CHEAT("Only buildings", "LEVEL") { CityCheats::CreateCityTolevel(words.Number("level", 1, HIGHEST_LEVEL)); }
CHEAT("City XP of buildings", "") { CityCheats::ReconfigureCityXP(); }
CHEAT("Clear the ground", "") { CityCheats::RemoveObstacles(); }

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

CHEAT("City XP", "NUMBER") { CityCheats::ModifyCityLevelByXp(words.Number("number", 0, ThePlayer::MOST)); }
CHEAT("City name", "NAME") { CityTotals::ChangeName(words.Text("name")); }
CHEAT("Fame", "NUMBER") { ThePlayer::User().OverrideFame(words.Number("number", 0, ThePlayer::MOST)); }
CHEAT("Prestige", "NUMBER") { ThePlayer::User().OverridePrestige(words.Number("number", 0, ThePlayer::MOST)); }
CHEAT("Clan level", "[LEVEL]") {
  PerksManager::ForceClanLevel = words.Any();
  if (words.Any()) PerksManager::ClanLevelForced = words.Number("level", 1, 100) - 1;
}

CHEAT("VIP", "[MINUTES]") {  // without a number: for ever, or not at all
  if (words.Any())
    CityCheats::SetVipUntil(CurrentGame::ServerTime().AddSeconds(60.0 * words.Number("minutes", 1, 60 * 24 * 366)));
  else
    CityCheats::OnClickVipPlayer();
}

CHEAT("Achievements again", "") { CityCheats::AchievementeTEST(); }
CHEAT("Save", "") { DeveloperMenu::SaveGame(); }
CHEAT("Restart", "") { GameFSM::Instance->startUp.RestartGame(); }
CHEAT("Go to city", "") { SceneOperations::GoToCityScene(); }
CHEAT("Visit own city", "") { VisitCityManager::VisitMyCityAsSpectator(); }
CHEAT("Go to map", "") { SceneOperations::GoToMapScene(); }
}  // namespace

// The last level of the headquarters for which a city of this level is large enough.
static int HqLevelOf(int cityLevel, const std::vector<int>& neededCityLevels) {
  if (neededCityLevels.empty() || cityLevel >= neededCityLevels.back()) return int(neededCityLevels.size());
  auto above = std::ranges::find_if(neededCityLevels, [=](int needed) { return needed > cityLevel; });
  return std::max(1, int(above - neededCityLevels.begin()) - 1);  // a house of level 0 is never finished
}

static int LevelOf(const BuildingTaskProperty& table, int hqLevel) {
  const auto& levels = table.levels;
  auto above = std::ranges::find_if(levels, [=](const auto& level) { return level.hqLevel > hqLevel; });
  return above == levels.end() ? int(levels.size()) : std::max(1, int(above - levels.begin()) - 1);
}

// Everything else stays, but for what was under way. The city finds a place for each building when it opens.
void CityCheats::CreateCityTolevel(int level, bool buildDecorations) {
  auto game = std::make_shared<GameData>(ThePlayer::Game());
  Log::Info("CITY TO LEVEL: {0}", level);
  game->buildings.clear();
  game->taskSaveGame.ClearActiveTasks();
  game->taskSaveGame.ClearCompletedTasks();
  const Building* headquarters = CityConstruction::FindTemplate(GameData::HEADQUARTER_NAME);
  int hqLevel = HqLevelOf(
      level, dynamic_cast<const HeadquaterTaskProperty&>(*headquarters->GetBuildTaskProperty()).neededCityLevels);
  Log::Info("HQ LEVEL: {0}", hqLevel);
  for (const Building* kind : CityConstruction::LoadTemplates()) {
    const std::string& name = kind->GetOriginalPrefabName();
    bool isWanted = kind->category != BuildingCategories::SCULPTOR_STATUE &&
                    ToUpperCase(name).find("FREE") == std::string::npos &&
                    (buildDecorations || kind->category != BuildingCategories::DECORATION);
    const BuildingTaskProperty* table = kind->GetBuildTaskProperty();
    if (!isWanted || !table) continue;
    Log::Error("Entra con el building {0}", name);  // so that each kind stands out in a long log
    int count = table->GetMaxAllowed(hqLevel), itsLevel = kind == headquarters ? hqLevel : LevelOf(*table, hqLevel);
    for (int i = 0; i < count; ++i) {
      auto record = std::make_shared<BuildingData>(0.f, 0.f, 0.f, itsLevel, name);
      game->AddBuilding(record->id, record);
    }
    if (count > 0) Log::Info("Added {0} {1} at level {2}", count, name, itsLevel);
  }
  ModifyCityLevelByXp(XpOfBuildings(*game));
  ClearGround(*game);
  ReplaceGame(game);
}

// What their levels have brought, and nothing else.
int CityCheats::XpOfBuildings(const GameData& game) {
  int total = 0;
  for (auto& [id, building] : game.buildings) {
    int xp = 0;
    if (auto gains = GameMigrationRules().GetXpGains(*building))
      for (size_t level = 0; level < std::min(gains->size(), size_t(std::max(0, building->level))); ++level)
        xp += (*gains)[level];
    Log::Info("{0}  LVL: {1} XP: {2}", building->originalPrefab, building->level, xp);
    total += xp;
  }
  return total;
}
void CityCheats::ReconfigureCityXP() { ModifyCityLevelByXp(XpOfBuildings(ThePlayer::Game())); }
void CityCheats::ModifyCityLevelByXp(int xp) {
  UserInfo& user = ThePlayer::User();
  user.OverrideXp(std::max(0, xp));
  user.OverrideLevel(CityTotals::GetCityLevel(xp));
}

void CityCheats::RemoveObstacles() {
  ClearGround(ThePlayer::Game());
  if (Scenes::Active() == "City") SceneOperations::GoToCityScene();
}

void CityCheats::SetVipUntil(DateTime end) {
  ThePlayer::Game().subscriptionExpiredDate = end;
  ThePlayer::Game().SetVip(CurrentGame::ServerTime());
}
void CityCheats::OnClickVipPlayer() { SetVipUntil(ThePlayer::Game().GetImVIP() ? DateTime() : DateTime(9999, 12, 31)); }
void CityCheats::AchievementeTEST() {
  ThePlayer::Game();
  AchievementsRetroactivity::CheckRetroAchievements();
}
