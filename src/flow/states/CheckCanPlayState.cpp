#include "core/texts/VeltrinLocalization.h"
#include "data/migrations/VersionText.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserLocalData.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"
#include "online/QevOnlineManager.h"
#include "windows/common/popups/BlockingWindows.h"

namespace {
std::string Text(const char* key, const std::vector<std::string>& values = {}) {
  return VeltrinLocalization::Get(key, values);
}

void Block(const char* title, const std::string& message, bool canTryAgain) {
  auto& window = QevWindow::Of<BlockPlayWindow>();
  window.OnRestartWanted.Add(GameFSM::Instance.Get(), &GameFSM::TryAgain);
  window.Open(Text(title), message, canTryAgain);
}

// By the server's clock, where the ban has a beginning.
TimeSpan TimeLeft(const BanInfo& ban) {
  if (!ban.banStart.IsSet()) return ban.remainingTime;
  return ban.banStart.AddSeconds(ban.banMinutes * 60.0) - CurrentGame::ServerTime();
}

bool IsBanned(const BanInfo& ban) {
  return ban.banned && (ban.banType == BanType::BAN_TYPE_UNDEFINED || TimeLeft(ban).ticks > 0);
}

void OpenBanWindow(const BanInfo& ban) {
  int64_t minutes = int64_t(TimeLeft(ban).TotalSeconds() / 60);
  std::string left = ban.banType == BanType::BAN_TYPE_UNDEFINED
                         ? Text("BAN_BODY_NO_TIME")
                         : Text("BAN_BODY", {std::to_string(minutes / 1440), std::to_string(minutes / 60 % 24),
                                             std::to_string(minutes % 60)});
  QevWindow::Of<BanWindow>().Open(Text("BAN_TITLE"), Text("BAN_MSG"), left);
}

// What was found too old may be a new version by now.
bool IsTooOld(const UpdateInfo& update) {
  return update.playForbidden && (update.playFabMinVersion.empty() ||
                                  VersionText::IsVersionGreater(update.playFabMinVersion, CurrentGame::gameVersion));
}

// Opens the window that speaks against playing; false where nothing does.
bool IsBlocked(const GameFSM& game) {
  const UserLocalData& device = *CurrentGame::userSaveGame;
  if (!GameFSM::ThereIsSpaceAvailable()) {
    Block("NO_DISK_SPACE_TITLE", Text("NO_DISK_SPACE_MSG", {std::to_string(GameFSM::MIN_DISK_SPACE / 1000000)}), false);
  } else if (game.requireOnlineFirstExecution && game.FirstExecution && device.user->GetUserId().empty()) {
    Block("FIRST_TIME_ONLINE_REQUIRED_TITLE", Text("FIRST_TIME_ONLINE_REQUIRED_MSG"), true);
  } else if (device.user->IsUnderMaintenance() && !QevOnlineManager::performingMaintenance) {
    Block("MAINTENANCE_MODE_TITLE", Text("MAINTENANCE_MODE_MSG"), false);
  } else if (device.banInfo && IsBanned(*device.banInfo)) {
    OpenBanWindow(*device.banInfo);
  } else if (IsTooOld(device.updateInfo)) {
    QevWindow::Of<ForceUpdateWindow>().Open();
  } else {
    return false;
  }
  return true;
}
}  // namespace

void CheckCanPlayState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  Report(!IsBlocked(*myOwner));
}

void CheckCanPlayState::Exit(FSMState* nextState) {
  CommonInitializationState::Exit(nextState);
  for (BlockingWindow* window : World::Get().FindAll<BlockingWindow>()) window->Close();
}
