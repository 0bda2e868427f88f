/*
 * Brings a headless game to the city frame by frame, puts a grown player's data in place of the
 * player's and, if asked, leads the clan into a war by moving the device's clock between waits.
 * The waits for a state are bounded, so a game that stalls gives false and doesn't hang. The order
 * counts: a step begins only when the state before it was reached.
 */
#include "support/grown_city.h"

#include "app/Game.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/storage/SaveGameManager.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/ClanController.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/rivals/GrownPlayer.h"

void BecomeGrown(int cityLevel) {
  GrownPlayer grown = GrownPlayer::Make(cityLevel, 7);
  UserInfo& user = *CurrentGame::User();
  // The made user takes the running player's id and the current version first, as the assignment
  // below overwrites the whole record.
  grown.user->userID = user.userID;
  grown.user->compatibilityVersion = CurrentGame::compatibilityVersion;
  user = *grown.user;
  *CurrentGame::gameData = *grown.game;
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
}

namespace {
constexpr int LONGEST_WAIT = 60 * 20, TO_SAVE = 60 * 5;  // frames

template <class Test>
bool GoesOnUntil(Game& game, Test test) {
  // At most 1200 frames; the test is asked again after them, so a state reached in the very last
  // one still counts.
  for (int i = 0; i < LONGEST_WAIT && !test(); ++i) game.Frame();
  return test();
}

// Founds a clan, which has found members and an enemy some days later, and waits for the fights to begin.
bool GoesToWar(Game& game) {
  auto isAt = [&](ClanWarState state) {
    return GoesOnUntil(game, [state] { return ClanWarsManager::Instance->GetState() == state; });
  };
  Clan::CreateClan({.teamName = "The Hasty Hands"}, {});
  if (!GoesOnUntil(game, Clan::HasClan)) return false;
  DeviceClock::Advance(TimeSpan::Days(DAYS_TO_FIND_MEMBERS));
  ClanController::Instance->Refresh();
  if (!GoesOnUntil(game, [] { return Clan::Current()->memberCount > 1; })) return false;
  ClanWarsManager::Instance->TryToStartClanWars();
  if (!isAt(ClanWarState::Searching)) return false;
  DeviceClock::Advance(TimeSpan::Minutes(1));
  if (!isAt(ClanWarState::InPreview)) return false;
  DeviceClock::Advance(TimeSpan::Hours(ClanWarsRemoteProperties::Get().clanWarPreviewDurationInHours));
  return isAt(ClanWarState::InWar);
}
}  // namespace

bool MakeGrownCity(int cityLevel, const std::string& folder, bool isAtWar) {
  Options options;
  options.headless = options.experienced = true;
  options.dataFolder = folder;
  Game game(options);
  game.Begin();
  auto isInCity = [] {
    GameFSM* flow = GameFSM::Instance;
    return flow && flow->fsm && flow->fsm->GetCurrentState() == &flow->cityState && !CurrentGame::isStartingUp &&
           !SceneOperations::IsTransitionAcitve();
  };
  if (!GoesOnUntil(game, isInCity)) return false;
  BecomeGrown(cityLevel);
  if (isAtWar && !GoesToWar(game)) return false;
  // The game is a local and ends with this function, so 300 more frames give work still under way
  // time to finish.
  for (int i = 0; i < TO_SAVE; ++i) game.Frame();
  return true;
}
