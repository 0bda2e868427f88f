/*
 * Decides during the start-up whether the player may go on. Entering looks for the first obstacle,
 * explains it in a window and reports whether there was none; leaving closes the blocking windows
 * again. The checks read the saved game of the device and the login of this start, so
 * CurrentGame::userSaveGame has to be loaded before this state is entered.
 */
#include "core/texts/VeltrinLocalization.h"
#include "data/player/Ban.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserLocalData.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "online/RemoteConfiguration.h"
#include "windows/common/popups/BlockingWindows.h"

namespace {
std::string InWords(const char* key, const std::vector<std::string>& values = {}) {
  return VeltrinLocalization::Get(key, values);
}

// The title is a text key, whereas the message is finished text, because some messages take
// values. The handler for trying again is bound before the window opens.
void Block(const char* title, const std::string& message, bool canTryAgain) {
  auto& window = QevWindow::Of<BlockPlayWindow>();
  window.OnRestartWanted.Add(GameFSM::Instance.Get(), &GameFSM::TryAgain);
  window.Open(InWords(title), message, canTryAgain);
}

void OpenBanWindow(const BanInfo& ban) {
  double seconds = TimeLeft(ban, CurrentGame::ServerTime()).TotalSeconds();
  // A ban that has run out counts as 0 minutes left. 100000 seconds give 1666 minutes, shown as 1
  // day (1666 / 1440), 3 hours (27 % 24) and 46 minutes (1666 % 60).
  int64_t minutes = std::max(int64_t(0), int64_t(seconds / 60));
  std::string left = ban.banType == BanType::BAN_TYPE_UNDEFINED
                         ? InWords("BAN_BODY_NO_TIME")
                         : InWords("BAN_BODY", {std::to_string(minutes / 1440), std::to_string(minutes / 60 % 24),
                                                std::to_string(minutes % 60)});
  QevWindow::Of<BanWindow>().Open(InWords("BAN_TITLE"), InWords("BAN_MSG"), left);
}

enum class Obstacle { None, Disk, FirstTime, Maintenance, Ban, OldVersion };

// The order of the checks decides what the player is told when several obstacles hold, as the
// first one found is returned. A missing PlayFabCore counts as not being signed in.
Obstacle FindObstacle(const GameFSM& game) {
  const UserLocalData& device = *CurrentGame::userSaveGame;
  const PlayFabCore* core = PlayFabCore::Instance;
  bool isSignedIn = core && core->authRequest.LoginSucceded;
  if (!GameFSM::ThereIsSpaceAvailable()) return Obstacle::Disk;
  if (game.requireOnlineFirstExecution && game.FirstExecution && device.user->GetUserId().empty() && !isSignedIn)
    return Obstacle::FirstTime;
  // Staff who have a player's city open are let past, since the flag that keeps the player out is
  // set on that very city.
  if (device.user->IsUnderMaintenance() && !QevOnlineManager::performingMaintenance) return Obstacle::Maintenance;
  // Whoever is signed in has heard it from the server, whose clock nobody can turn.
  bool isBanned = device.banInfo && (isSignedIn || IsBanned(*device.banInfo, CurrentGame::ServerTime()));
  if (isBanned) return Obstacle::Ban;
  // Without a connection nobody needs the newest version.
  bool isTooOld =
      isSignedIn && (RemoteConfiguration::GetForceUpdate() || SaveConflicts::NeedsUpdate(core->authRequest));
  return isTooOld ? Obstacle::OldVersion : Obstacle::None;
}

void Explain(Obstacle obstacle) {
  switch (obstacle) {
    case Obstacle::Disk:
      return Block("NO_DISK_SPACE_TITLE",
                   InWords("NO_DISK_SPACE_MSG", {std::to_string(GameFSM::MIN_DISK_SPACE / 1000000)}), false);
    case Obstacle::FirstTime:
      return Block("FIRST_TIME_ONLINE_REQUIRED_TITLE", InWords("FIRST_TIME_ONLINE_REQUIRED_MSG"), true);
    case Obstacle::Maintenance:
      return Block("MAINTENANCE_MODE_TITLE", InWords("MAINTENANCE_MODE_MSG"), false);
    case Obstacle::Ban:
      return OpenBanWindow(*CurrentGame::userSaveGame->banInfo);
    case Obstacle::OldVersion:
      return QevWindow::Of<ForceUpdateWindow>().Open();
    case Obstacle::None:
      return;
  }
}
}  // namespace

void CheckCanPlayState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  Obstacle obstacle = FindObstacle(*myOwner);
  Explain(obstacle);
  Report(obstacle == Obstacle::None);
  if (obstacle != Obstacle::None) SceneOperations::EndLoadingScreen();  // the gates of a new start would hide why
}

void CheckCanPlayState::Exit(FSMState* nextState) {
  CommonInitializationState::Exit(nextState);
  for (BlockingWindow* window : World::Get().FindAll<BlockingWindow>()) window->Close();
}
