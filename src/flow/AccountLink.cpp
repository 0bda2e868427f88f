#include "flow/AccountLink.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "engine/files/preferences.h"
#include "engine/world/awaited.h"
#include "flow/GameFSM.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "online/WhoPlays.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/PlayerRequests.h"
#include "windows/common/account/SyncWindow.h"
#include "windows/common/popups/ErrorMessageManager.h"

namespace {
constexpr double LONGEST_UPLOAD = 20, LONGEST_ANSWER = 20;  // seconds
constexpr double LONGEST_SIGN_IN = 300;                     // the player types a password somewhere
constexpr double LONGEST_START = 300;                       // he may come back to a fight

constexpr const char* SIGNED_OUT = "SignedOut";  // when

// Another number once he has looked at something else: the start that follows opens the city to him for a while.
int TimesBack(const GameFSM& game) { return game.startUp.InitCount + game.startUp.InitBoostrapRunning(); }
}  // namespace

void AccountLink::LoginWithAccount(SignInKind kind, Reply<bool> answer) {
  game_.StartTask(Login(kind, std::move(answer)));
}
void AccountLink::LogoutOfAccount(SignInKind kind, Reply<bool> answer) {
  game_.StartTask(Leave(kind, false, std::move(answer)));
}
void AccountLink::UnlinkAccount(Reply<bool> answer) {
  game_.StartTask(Leave(QevOnlineManager::LinkedAccount(), true, std::move(answer)));
}
void AccountLink::AskAgain(SignInKind kind) { game_.StartTask(LoginAtRest(kind)); }

// What he did for a city that is being sent would not be in it. Where he is asked for the right one, he answers first.
void AccountLink::Cover(bool on) {
  if (!on) return SyncWindow::CloseAnywhere();
  if (!SaveConflicts::IsAsking()) QevWindow::Of<SyncWindow>().Open("OPTIONS_ACCOUNT", "SYNC_WINDOW_MSG");
}

// The city may be left for another one: all of it must be on the server first. The game may just have come back from
// the account's page, and not be signed in again yet.
Routine AccountLink::Upload(std::shared_ptr<bool> success) {
  auto isCalm = [] {
    return QevOnlineManager::IsOnline() && !CurrentGame::isStartingUp && !SaveGameManager::Instance->IsSaving();
  };
  for (int timesBack = -1; timesBack != TimesBack(game_);) {  // nothing of what he did in between is left behind
    *success = false;
    co_await Until(isCalm, LONGEST_UPLOAD);
    if (!QevOnlineManager::IsOnline()) co_return;
    Cover(true);  // the start after that page has taken it away
    timesBack = TimesBack(game_);
    auto scope = std::make_shared<Scope>();
    Awaited<bool> uploaded;
    SaveGameManager::Instance->UploadCompleteHandler.Add(scope.get(), uploaded.Taker());
    SaveGameManager::Instance->SaveGameAndUpload(true, "Account");
    co_await uploaded.Within(LONGEST_UPLOAD);
    *success = uploaded.Get().value_or(false);
  }
}

Routine AccountLink::Login(SignInKind kind, Reply<bool> answer) {
  SignIn& accounts = Services::Get().signIn;
  auto& passedOver = PlayFabCore::Instance->accountPassedOver;
  auto end = [this, answer, kind, &accounts, &passedOver](const char* failure) {
    Cover(false);
    passedOver.reset();
    if (*failure) accounts.End(kind), ErrorMessageManager::Tell({failure});
    answer(!*failure);
  };
  if (!QevOnlineManager::IsOnline()) {
    ErrorMessageManager::Tell({"ERROR_NETWORK"});
    answer(false);
    co_return;
  }
  passedOver = kind;
  Awaited<SignInResult> asked;
  accounts.Start(kind, asked.Taker());
  co_await asked.Within(LONGEST_SIGN_IN);
  const std::optional<SignInResult>& account = asked.Get();
  if (!account || !account->IsSignedIn()) {
    Log::Info("LoginWithApple: failed");
    bool isCancelled = account && account->outcome == SignInResult::Outcome::Cancelled;
    if (!isCancelled) ErrorMessageManager::Tell({"ACCOUNT_FAILED"});
    passedOver.reset();
    answer(false);
    co_return;
  }
  Log::Info("LoginWithApple: success");
  Cover(true);
  auto isSafe = std::make_shared<bool>(false);
  co_await Upload(isSafe);
  if (!*isSafe) co_return end("ERROR_NETWORK");
  const int timesBack = TimesBack(game_);
  Awaited<BackendResult<LinkAccount::Answer>> linked;
  Services::Get().backend.Ask(LinkAccount{account->token}, linked.Taker());
  co_await linked.Within(LONGEST_ANSWER);
  if (!linked.Get() || !linked.Get()->IsSuccess()) co_return end("ACCOUNT_FAILED");
  bool isOwn = linked.Get()->answer.playerId == CurrentGame::UserId();
  if (!isOwn && TimesBack(game_) != timesBack) co_await Upload(isSafe);
  if (!*isSafe) co_return end("ERROR_NETWORK");
  end("");
  if (isOwn) {
    ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get("ACCOUNT_LINKED"));
    co_return;
  }
  PlayFabCore::Instance->newestAccount = kind;
  ChangeCity(kind, "Logged into Apple");
}

Routine AccountLink::LoginAtRest(SignInKind kind) {
  co_await Until([this] { return game_.IsAtRest(); }, LONGEST_START);
  if (game_.IsAtRest() && QevOnlineManager::IsOnline()) co_return LoginWithAccount(kind, {});
  PlayFabCore::Instance->accountPassedOver.reset();  // the next start asks him
}

Routine AccountLink::Leave(std::optional<SignInKind> account, bool unlinks, Reply<bool> answer) {
  auto isSafe = std::make_shared<bool>(false);
  Cover(true);
  co_await Upload(isSafe);
  bool works = *isSafe;
  if (works && unlinks) {
    Awaited<bool> unlinked;
    QevOnlineManager::Instance->UnlinkAccount(unlinked.Taker());
    co_await unlinked.Within(LONGEST_ANSWER);
    works = unlinked.Get().value_or(false);
  }
  Cover(false);
  if (!works) ErrorMessageManager::Tell({"ERROR_NETWORK"});
  answer(works);
  if (!works) co_return;
  PlayFabCore::Instance->accountPassedOver = account;
  Preferences::SetText(SIGNED_OUT, std::to_string(DeviceClock::UtcNow().ticks));
  Preferences::Flush();
  ChangeCity(*account, unlinks ? "The account was unlinked" : "Logged out of Apple");
}

bool AccountLink::EndChange(bool works) {
  if (!changing_) return false;
  auto& passedOver = PlayFabCore::Instance->accountPassedOver;
  bool isLeaving = passedOver == changing_;
  if (isLeaving == works) Services::Get().signIn.End(*changing_);
  passedOver.reset();
  changing_.reset();
  if (works) return true;
  ForgetSigningOut();
  ErrorMessageManager::Tell({"ERROR_NETWORK"});
  return true;
}

bool AccountLink::HasJustSignedOut() {
  constexpr double LONGEST_WAY_BACK = 10;  // minutes
  DateTime when(std::atoll(Preferences::GetText(SIGNED_OUT).c_str()), DateKind::Utc);
  return std::abs((DeviceClock::UtcNow() - when).TotalMinutes()) < LONGEST_WAY_BACK;
}
void AccountLink::ForgetSigningOut() { Preferences::Delete(SIGNED_OUT); }

// If the game is busy with something else, SignInAgain begins as soon as it can.
void AccountLink::ChangeCity(SignInKind kind, const std::string& reason) {
  changing_ = kind;
  WhoPlays::SignOut();
  game_.startUp.PartialInitBoostrap(reason);
}
