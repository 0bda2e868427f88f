/*
 * Signs the player in and turns the server's answer into an AuthenticateRequest. The way in is
 * chosen in a fixed order: a set id, a linked account, the device's id, and last a name and
 * password made for this device. All of them send their login through SignInWith, which repeats
 * lost requests, and read the result with Understand. Most failures end in a request that is
 * finished but not successful, so whoever waits gets an answer and can go on without the server.
 */
#include "data/player/Ban.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserLocalData.h"
#include "data/serialization/QevSerializator.h"
#include "engine/base/guid.h"
#include "engine/base/log.h"
#include "engine/files/background.h"
#include "engine/files/codec/secrets.h"
#include "engine/files/codec/text_codes.h"
#include "engine/files/files.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "online/Uploader.h"
#include "online/UserNameLogin.h"
#include "online/Visit.h"
#include "online/WhoPlays.h"
#include "services/Backend.h"
#include "services/Device.h"
#include "services/Network.h"
#include "services/Services.h"
#include "services/SignIn.h"
#include "services/backend/UserNameRequests.h"

namespace {
// None when there is none, and when it can't be read.
template <class Record>
std::shared_ptr<Record> Read(const std::string& text) {
  if (text.empty()) return nullptr;
  std::string fault;
  auto record = QevSerializator<Record>::Deserialize(text, &fault);
  // Text that can't be read gives none, just as empty text does; callers to whom the difference
  // matters have to look at the text too.
  if (!record) Log::Error("[ERROR] The server's {0} can't be read: {1}", TypeOf<Record>().name, fault);
  return record;
}

using LoginResult = BackendResult<LoginWithCustomID::Answer>;

// One that doesn't come through is tried again: whoever isn't signed in can do nothing that needs the server. Not when
// somebody signs in anew meanwhile: he may be somebody else.
template <class Login>
void SignInWith(Login login, Reply<const LoginResult&> answer, int triesLeft = 4) {
  // Made once and then kept, so repeated tries carry the same visit.
  if (Visit::id.empty()) Visit::id = NewGuid();
  login.visit = Visit::id;
  Services::Get().backend.Ask(login, [=, begun = WhoPlays::TimesAskedInVain()](const LoginResult& result) {
    // The count was taken when the question was sent. If it has moved, somebody has begun to sign
    // in anew, and this answer is turned into a failure even if it succeeded.
    if (begun != WhoPlays::TimesAskedInVain())
      return answer({{BackendErrorCode::NoConnection, "It comes too late"}, {}});
    // Only a lost connection is worth another try, and only while somebody waits for the answer
    // and the network is up. Starting with 4, the login is sent at most four times; any other
    // error goes straight to the caller.
    bool isLost = result.error.code == BackendErrorCode::NoConnection && !answer.IsForgotten();
    if (!isLost || triesLeft <= 1 || !Services::Get().network.IsUp()) return answer(result);
    SignInWith(login, answer, triesLeft - 1);
  });
}

// Does more than translate: it also puts the session in place for later requests, so it must run
// only for a login that is meant to count. A failed login returns early and leaves the old session
// as it was.
AuthenticateRequest Understand(const LoginResult& login) {
  AuthenticateRequest request;
  request.LoginFinished = true;
  request.LoginSucceded = login.IsSuccess();
  if (!login.IsSuccess()) {
    Log::Warning("[WARNING] Nobody could be signed in: {0}", login.error.message);
    return request;
  }
  const auto& [playerId, userName, newlyCreated, created, lastLogin, session, time, standing, data] = login.answer;
  QevOnlineManager::session = session;
  auto profile = data.find(QevOnlineManager::USER_INFO_KEY);
  request.UserID = playerId;
  request.created = created;
  request.lastLogin = lastLogin;
  // Decided by whether the profile is there, not whether it can be read: an unreadable one leaves
  // NewUser false and savedProfile empty, so that its owner isn't taken for a new player.
  request.NewUser = profile == data.end();
  if (!request.NewUser) request.savedProfile = Read<UserInfo>(profile->second);
  if (request.savedProfile) request.savedProfile->OnLoad();
  if (auto uploader = data.find(Uploader::KEY); uploader != data.end()) request.uploader = uploader->second;
  const UserInfo* local = CurrentGame::User();
  // With "A" on the device and "B" signed in this is true. A device without an id, or an account
  // without a city, has nothing to be switched from or to.
  request.UserSwitched = !request.NewUser && local && !local->GetUserId().empty() && local->GetUserId() != playerId;
  request.Maintenance = standing.maintenance;
  request.ForceDataCheck = standing.takeOnline;
  request.Quarantined = standing.quarantine;
  request.banInfo = Read<BanInfo>(standing.ban);
  if (request.banInfo) request.banInfo->banned = true;
  // A ban that can't be read still counts as one. A readable one is judged by the time in the
  // server's answer, so changing the device's clock doesn't end it.
  request.Banned = !standing.ban.empty() && (!request.banInfo || IsBanned(*request.banInfo, time));
  return request;
}

// Leads this device to the city of an account while the account's provider is silent. Never logged: whoever knows it is
// this player. Everybody knows the player's own id, so a device that has no secret has none of these either.
std::string IdInPlaceOfAccount(const std::string& playerId) {
  const std::string& secret = Services::Get().device.GetFacts().uniqueId;
  // Empty means that there is no such id; both callers check for it before they link it or sign in
  // with it.
  return secret.empty() || playerId.empty() ? "" : secret + playerId;
}

// Three ways lead on from the provider's answer. With a token the account itself is used; after a
// cancelled sign-in nobody is signed in; and when the provider failed otherwise, the id linked on
// an earlier visit is tried.
void EnterByAccount(SignInKind kind, const SignInResult& account, Reply<const AuthenticateRequest&> answer) {
  Backend& backend = Services::Get().backend;
  auto enter = [answer, kind, &backend](const LoginResult& login) {
    AuthenticateRequest request = Understand(login);
    if (request.LoginSucceded) {
      request.account = kind;
      // Linked after each successful entry, to be there when the provider fails some other day.
      // The answer below doesn't wait for it.
      if (std::string id = IdInPlaceOfAccount(request.UserID); !id.empty()) backend.Ask(LinkCustomID{id, true});
    }
    answer(request);
  };
  // Unlinked on another device, or the game died before it was linked: the device goes back to its own city.
  auto enterOrLeave = [answer, kind, enter](const LoginResult& login) {
    if (login.error.code != BackendErrorCode::AccountNotFound || !QevOnlineManager::Instance) return enter(login);
    Log::Warning("[WARNING] {0}", login.error.message);
    // Ended before starting over, because AuthenticateWithDevice asks LinkedAccount, which would
    // pick this account again while it counts as signed in.
    Services::Get().signIn.End(kind);
    QevOnlineManager::Instance->AuthenticateWithDevice(answer);
  };
  if (account.IsSignedIn()) return SignInWith(LoginWithAccount{account.token}, enterOrLeave);
  // Built from the player whose city is on the device, as the provider hasn't said who he is.
  std::string id = IdInPlaceOfAccount(CurrentGame::UserId());
  if (account.outcome == SignInResult::Outcome::Cancelled || id.empty()) return answer({.LoginFinished = true});
  SignInWith(LoginWithCustomID{id, false}, enter);
}
}  // namespace

// The one that he signed in with last goes before others.
std::optional<SignInKind> QevOnlineManager::LinkedAccount() {
  SignInKind newest = PlayFabCore::Instance ? PlayFabCore::Instance->newestAccount : SignInKind::Identity;
  // The newest may come twice, which does no harm: with Games as the newest the order is Games,
  // Identity, Games. An account marked as passed over is skipped each time.
  for (SignInKind kind : {newest, SignInKind::Identity, SignInKind::Games}) {
    bool isPassedOver = PlayFabCore::Instance && PlayFabCore::Instance->accountPassedOver == kind;
    if (!isPassedOver && Services::Get().signIn.IsSignedIn(kind)) return kind;
  }
  return {};
}

void QevOnlineManager::UnlinkAccount(Reply<bool> answer) {
  std::optional<SignInKind> kind = LinkedAccount();
  if (!kind || !IsReady()) return Background::OnMainThread([answer] { answer(false); });
  // The leading colons name the request; without them this would mean the method itself.
  Services::Get().backend.Ask(::UnlinkAccount{Services::Get().signIn.UserId(*kind)},
                              [answer](const auto& result) { answer(result.IsSuccess()); });
}

void QevOnlineManager::AuthenticateWithDevice(Reply<const AuthenticateRequest&> answer) {
  if (!InternetAvailable()) {
    Log::Warning(OFFLINE_WARNING);
    return Background::OnMainThread([answer] { answer({.LoginFinished = true}); });
  }
  // Never logged: whoever knows an id is this player.
  auto enterById = [this, &answer](const std::string& id) {
    // The outer function runs before this method returns and may refer to the answer; the inner
    // one runs when the server replies, so it needs a copy.
    SignInWith(LoginWithCustomID{id, true}, {this, [answer](const LoginResult& login) { answer(Understand(login)); }});
  };
  if (const PlayFabCore* core = PlayFabCore::Instance.Get(); core && core->useCustomID)
    return enterById(core->customId);
  // Nobody else is signed in instead: that would be another city.
  if (std::optional<SignInKind> kind = LinkedAccount())
    return Services::Get().signIn.Start(
        *kind, {this, [answer, kind, begun = WhoPlays::TimesAskedInVain()](const SignInResult& account) {
                  // The provider may take its time, and whoever began to sign in meanwhile must
                  // not be overtaken by this account.
                  if (begun != WhoPlays::TimesAskedInVain()) return answer({.LoginFinished = true});
                  EnterByAccount(*kind, account, answer);
                }});
  const std::string& id = Services::Get().device.GetFacts().uniqueId;
  // Without an id of the device, a stored name and password take its place.
  if (id.empty()) return UserNameLogin::Authenticate(std::move(answer));
  enterById(id);
}

namespace {
constexpr const char* LOGIN_FILE = "Login.json";
constexpr size_t LOGIN_LENGTH = 20;

struct StoredLogin {
  std::string UserData, UserDataPassword;  // the name, and the password
  DESCRIBED(StoredLogin)
};
DESCRIBE(StoredLogin) { FIELDS(UserData, UserDataPassword); }

// None where one of the two is missing.
std::optional<StoredLogin> ReadLogin(const std::string& path) {
  StoredLogin login;
  auto text = Files::Read(path);
  if (!text || !FromJson(*text, login) || login.UserData.empty() || login.UserDataPassword.empty()) return {};
  return login;
}

std::optional<StoredLogin> MakeLogin(const std::string& path) {
  // Each byte becomes two hex digits, so 10 random bytes give the 20 characters of LOGIN_LENGTH.
  auto chance = [] { return ToHex(RandomBytes(LOGIN_LENGTH / 2)); };
  StoredLogin login{chance(), chance()};
  // A login that couldn't be written is given up: an account made with it could not be found again
  // at the next start.
  return Files::Write(path, ToJson(login)) ? std::optional(login) : std::nullopt;
}

void Enter(const StoredLogin& login, bool mayRegister, Reply<const AuthenticateRequest&> answer) {
  Backend& backend = Services::Get().backend;
  SignInWith(LoginWithUserName{login.UserData, login.UserDataPassword}, [=, &backend](const LoginResult& result) {
    // An unknown name is the usual case on the first start, and also when the game ended between
    // writing the file and registering. Then the account is made and entered.
    if (!mayRegister || result.error.code != BackendErrorCode::AccountNotFound) return answer(Understand(result));
    backend.Ask(RegisterUser{login.UserData, login.UserDataPassword}, [=](const auto& made) {
      // Passing false keeps this from registering twice: if the new account isn't found either,
      // that result is the answer.
      if (made.IsSuccess()) return Enter(login, false, answer);
      Log::Warning("[WARNING] No account could be made: {0}", made.error.message);
      answer({.LoginFinished = true});
    });
  });
}
}  // namespace

void UserNameLogin::Authenticate(Reply<const AuthenticateRequest&> answer) {
  std::string path = Files::DataFolder() + "/" + LOGIN_FILE;
  // The stored pair goes first, since a new one means a new account and with it another city.
  std::optional<StoredLogin> login = ReadLogin(path);
  if (!login) login = MakeLogin(path);
  if (login) return Enter(*login, true, std::move(answer));
  Log::Error("[ERROR] The name and password of this device can't be kept");
  Background::OnMainThread([answer] { answer({.LoginFinished = true}); });
}
