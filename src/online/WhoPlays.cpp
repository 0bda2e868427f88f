/*
 * Tracks whether the signed-in player and the city on the screen belong together. PlayFabCore
 * holds the state: a flag that Settle raises and Doubt lowers, and the city last settled.
 * IsSettled also compares the server's player with the local one, so the flag alone is not enough.
 */
#include "online/WhoPlays.h"

#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "online/PlayFabCore.h"
#include "services/Backend.h"
#include "services/Services.h"

namespace {
int timesAskedInVain = 0;

// Without a saved profile the time stays unset, and player and uploader alone tell two such logins
// apart.
PlayFabCore::KnownCity CityOf(const AuthenticateRequest& login) {
  return {login.UserID, login.uploader, login.savedProfile ? login.savedProfile->lastTimeWriteOnlineUtc : DateTime()};
}
}  // namespace

bool WhoPlays::IsSettled() {
  const PlayFabCore* core = PlayFabCore::Instance;
  if (!core || !core->_alreadyChecked || !Services::Exist()) return false;
  const Backend& server = Services::Get().backend;
  return server.IsSignedIn() && server.PlayerId() == CurrentGame::UserId();
}

void WhoPlays::SignOut() {
  StayForNow();
  Doubt();
  if (Services::Exist()) Services::Get().backend.SignOut();
}
void WhoPlays::StayForNow() { ++timesAskedInVain; }
int WhoPlays::TimesAskedInVain() { return timesAskedInVain; }
void WhoPlays::Doubt() {
  if (PlayFabCore* core = PlayFabCore::Instance) core->_alreadyChecked = false;
}

// Needs a living PlayFabCore, unlike Doubt and IsSettled.
void WhoPlays::Settle(const AuthenticateRequest& login) {
  PlayFabCore::Instance->_alreadyChecked = true;
  PlayFabCore::Instance->lastCity = CityOf(login);
}
bool WhoPlays::WasSettled(const AuthenticateRequest& login) { return PlayFabCore::Instance->lastCity == CityOf(login); }
bool WhoPlays::WasSettledFor(const std::string& playerId) {
  return !playerId.empty() && PlayFabCore::Instance->lastCity.player == playerId;
}
