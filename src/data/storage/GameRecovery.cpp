#include "data/storage/GameRecovery.h"

#include <set>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/pvp_events/MultiplayerEventData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/serialization/CompactSave.h"
#include "data/storage/SaveGameManager.h"

namespace {
// The short form holds only the latest of these.
template <class List>
void KeepLonger(List& read, const List& kept) {
  if (read.size() < kept.size()) read = kept;
}

// All gladiators come back under new ids. Where one of the defenders is not there, the best take over.
void FindDefenders(GameData& game, const RosterRecords::Fighters& before) {
  std::map<std::string, std::string> ids;
  std::set<std::string> found;  // two may have the same name and class
  for (auto& old : before)
    for (auto& now : game.fighters)
      if (now->name == old->name && now->type == old->type && !ids.contains(old->id) && found.insert(now->id).second)
        ids[old->id] = now->id;
  for (auto& event : game.multiplayerEvents) {
    event = std::make_shared<MultiplayerEventData>(*event);  // the city that is left goes on with the old one
    auto& defenders = event->fightersConfig;
    if (std::ranges::all_of(defenders, [&](const auto& defender) { return ids.contains(defender.fighterId); })) {
      for (auto& defender : defenders) defender.fighterId = ids[defender.fighterId];
      continue;
    }
    defenders.clear();
    for (auto& fighter : game.GetBest3Fighters(false)) defenders.push_back({fighter->id, {}, 0});
  }
}

// The short form knows what was reached in the season, not when it began or what is asked in it.
void KeepSeason(SeasonPassData& read, const SeasonPassData& kept) {
  if (read.m_seasonPassId != kept.m_seasonPassId) return;
  read.m_creationDate = kept.m_creationDate;
  read.m_version = kept.m_version;
  read.m_selectedMissions = kept.m_selectedMissions;
  read.m_missionSelectionCounters = kept.m_missionSelectionCounters;
}

// The short form has the sculptor's work, not the statue that it is for. The work is called like the statue.
void FindStatueInWork(GameData& game) {
  std::string kind;
  for (auto& [id, task] : game.taskSaveGame.activeTasks)
    if (task->type == TaskTypes::BUILDING_STATUE) kind = task->propertyId;
  const auto& known = game.GetCacheStatueBuilding();
  if ((known ? known->originalPrefab : "") == kind) return;
  game.RemoveCacheStatueBuilding();
  game.RemoveCacheBonusData();
  if (kind.empty()) return;
  auto statue = std::make_shared<BuildingData>(0.0f, 0.0f, 0.0f, 0, kind);
  statue->upgrading = true;
  game.AddCacheStatueBuilding(statue);
}
}  // namespace

void GameRecovery::CopyToProfile(const GameData& game, UserInfo& user) {
  if (!game.m_extraData) return;
  const GameData::ExtraData& extra = *game.m_extraData;
  user.SetUserName(extra.cityName);
  user.OverridePlayerPower(extra.power);
  user.OverrideFame(extra.fame);
  user.OverrideXp(extra.xp);
  user.OverridePrestige(extra.prestige);
  user.OverrideLevel(extra.cityLevel);
}

Event<std::shared_ptr<GameData>> GameRecovery::OnReplaced;

void GameRecovery::Replace(std::shared_ptr<GameData> game, const std::string& reason) {
  CurrentGame::gameData = game;
  if (QevResourcesManager* resources = QevResourcesManager::Instance) {
    resources->ResetAll();
    resources->Initialize(game);
  }
  OnReplaced(game);
  if (SaveGameManager* saves = SaveGameManager::Instance) {
    saves->SaveGameAndUpload(false, reason);
    saves->ForceLocalSave();  // the restart switches saving off, or it is off already
  }
}

bool GameRecovery::ReadOver(GameData& game, const std::string& base64, std::string* error) {
  auto rewards = game.pendingRewards, gifts = game.pendingRewardsFromGifts;
  auto gladiators = game.fighters;
  SeasonPassData season = game.m_seasonPassData;
  if (!CompactSave::Deserialize(base64, game, error)) return false;
  KeepLonger(game.pendingRewards, rewards);
  KeepLonger(game.pendingRewardsFromGifts, gifts);
  FindDefenders(game, gladiators);
  KeepSeason(game.m_seasonPassData, season);
  game.ForgetLostStatues();
  FindStatueInWork(game);
  return true;
}

bool GameRecovery::DeserializeAndReload(const std::string& base64,
                                        const std::function<void(const std::string& scene)>& restartGame,
                                        std::string* error) {
  // A record of its own: until the restart the city goes on with the old one, and what it does there is lost.
  auto restored = std::make_shared<GameData>(*CurrentGame::gameData);
  if (!ReadOver(*restored, base64, error)) return false;
  if (UserInfo* user = CurrentGame::User()) CopyToProfile(*restored, *user);
  Replace(restored, "RECOVERY");
  if (restartGame) restartGame("City");
  return true;
}
