/*
 * Finds another player's game by id and hands it to the answer. The backend's profile decides the
 * way: a rival is made on the spot from it, anybody else is downloaded in two steps, first the
 * user and then the game. Each failure on the way answers with null.
 */
#include "rules/rivals/OtherPlayer.h"

#include "data/player/UserInfo.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "engine/files/background.h"
#include "online/QevOnlineManager.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/StatisticRequests.h"

namespace {
using Answer = Reply<std::shared_ptr<GrownPlayer>>;

void LoadUploaded(const std::string& playerId, const Answer& answer) {
  QevOnlineManager::Instance->DownloadUserInfo(
      [answer, playerId](std::shared_ptr<UserInfo> user) {
        // Without the user the game is not asked for.
        if (!user) return answer(nullptr);
        user->SetUserId(playerId);
        SaveGameManager::DownloadByUploadId(playerId, [answer, user](std::shared_ptr<GameData> game) {
          answer(game ? std::make_shared<GrownPlayer>(GrownPlayer{game, user}) : nullptr);
        });
      },
      playerId);
}
}  // namespace

void OtherPlayer::Load(const std::string& playerId, Answer answer) {
  if (!QevOnlineManager::IsOnline()) return Background::OnMainThread([answer] { answer(nullptr); });
  // The id and the answer are captured by value, because the reply may come after Load has
  // returned.
  Services::Get().backend.Ask(GetPlayerProfile{playerId}, [answer, playerId](const auto& found) {
    if (!found.IsSuccess()) {
      Log::Error("[ERROR] Something wrong downloading userInfo from user: {0}", playerId);
      return answer(nullptr);
    }
    if (!found.answer.player.isRival) return LoadUploaded(playerId, answer);
    answer(std::make_shared<GrownPlayer>(GrownPlayer::Make(found.answer.player)));
  });
}
