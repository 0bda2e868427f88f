#include "data/player/CurrentGame.h"
#include "data/player/UserLocalData.h"
#include "data/serialization/QevSerializator.h"
#include "engine/base/log.h"
#include "engine/files/background.h"
#include "online/AuthenticateRequest.h"
#include "online/QevOnlineManager.h"
#include "services/Backend.h"
#include "services/Device.h"
#include "services/Services.h"
#include "services/backend/PlayerRequests.h"

namespace {
using UserData = std::map<std::string, std::string>;

// None when it is missing, and when it can't be read.
template <class Record>
std::shared_ptr<Record> Read(const UserData& data, const char* key) {
  auto found = data.find(key);
  if (found == data.end() || found->second.empty()) return nullptr;
  std::string fault;
  auto record = QevSerializator<Record>::Deserialize(found->second, &fault);
  if (!record) Log::Error("[ERROR] {0} on the server can't be read: {1}", key, fault);
  return record;
}

AuthenticateRequest Understand(const BackendResult<LoginWithCustomID::Answer>& login) {
  AuthenticateRequest request;
  request.LoginFinished = true;
  request.LoginSucceded = login.IsSuccess();
  if (!login.IsSuccess()) {
    Log::Warning("[WARNING] Nobody could be signed in: {0}", login.error.message);
    return request;
  }
  const UserData& data = login.answer.userData;
  request.UserID = login.answer.playerId;
  request.created = login.answer.created;
  request.NewUser = !data.contains(QevOnlineManager::USER_INFO_KEY);
  request.savedProfile = Read<UserInfo>(data, QevOnlineManager::USER_INFO_KEY);
  request.banInfo = Read<BanInfo>(data, QevOnlineManager::BAN_KEY);
  const UserInfo* local = CurrentGame::User();
  request.UserSwitched =
      !request.NewUser && local && !local->GetUserId().empty() && local->GetUserId() != request.UserID;
  request.Banned = request.banInfo && request.banInfo->banned;
  if (const UserInfo* profile = request.savedProfile.get()) {
    request.savedProfile->OnLoad();
    request.Maintenance = profile->maintenance;
    request.Banned |= profile->banned;
    request.ForceDataCheck = profile->forceMaintenanceUpdate;
  }
  return request;
}
}  // namespace

void QevOnlineManager::AuthenticateWithDevice(Reply<const AuthenticateRequest&> answer) {
  if (!InternetAvailable()) {
    Log::Warning(OFFLINE_WARNING);
    return Background::OnMainThread([answer] { answer({.LoginFinished = true}); });
  }
  // Never logged: whoever knows it is this player.
  const std::string& device = Services::Get().device.GetFacts().uniqueId;
  Services::Get().backend.Ask(LoginWithCustomID{device, true},
                              {this, [answer](const auto& login) { answer(Understand(login)); }});
}
