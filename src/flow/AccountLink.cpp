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
#include "windows/common/popups/ErrorMessageManager.h"

namespace {
constexpr double LONGEST_UPLOAD = 20, LONGEST_ANSWER = 20;  // seconds
constexpr double LONGEST_SIGN_IN = 300;                     // the player types a password somewhere

constexpr const char* SIGNED_OUT = "SignedOut";  // when

void Tell(const char* key) { ErrorMessageManager::Instance().ShowError(VeltrinLocalization::Get(key)); }
}  // namespace

void AccountLink::LoginWithAccount(SignInKind kind, Reply<bool> answer) {
  game_.StartTask(Login(kind, std::move(answer)));
}
void AccountLink::LogoutOfAccount(SignInKind kind, Reply<bool> answer) {
  game_.StartTask(Logout(kind, std::move(answer)));
}
void AccountLink::UnlinkAccount(Reply<bool> answer) { game_.StartTask(Unlink(std::move(answer))); }

// The city may be left for another one: all of it must be on the server first. The game may just have come back from
// the account's page, and not be signed in again yet.
Routine AccountLink::Upload(std::shared_ptr<bool> success) {
  auto isCalm = [] {
    return QevOnlineManager::IsOnline() && !CurrentGame::isStartingUp && !SaveGameManager::Instance->IsSaving();
  };
  co_await Until(isCalm, LONGEST_UPLOAD);
  if (!QevOnlineManager::IsOnline()) co_return;
  auto scope = std::make_shared<Scope>();
  Awaited<bool> uploaded;
  SaveGameManager::Instance->UploadCompleteHandler.Add(scope.get(), uploaded.Taker());
  SaveGameManager::Instance->SaveGameAndUpload(true, "Account");
  co_await uploaded.Within(LONGEST_UPLOAD);
  *success = uploaded.Get().value_or(false);
}

Routine AccountLink::Login(SignInKind kind, Reply<bool> answer) {
  SignIn& accounts = Services::Get().signIn;
  auto& passedOver = PlayFabCore::Instance->accountPassedOver;
  auto end = [answer, kind, &accounts, &passedOver](const char* failure) {
    passedOver.reset();
    if (*failure) accounts.End(kind), Tell(failure);
    answer(!*failure);
  };
  if (!QevOnlineManager::IsOnline()) {
    Tell("ERROR_NETWORK");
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
    if (!isCancelled) Tell("ACCOUNT_FAILED");
    passedOver.reset();
    answer(false);
    co_return;
  }
  Log::Info("LoginWithApple: success");
  auto isSafe = std::make_shared<bool>(false);
  co_await Upload(isSafe);
  if (!*isSafe) co_return end("ERROR_NETWORK");
  Awaited<BackendResult<LinkAccount::Answer>> linked;
  Services::Get().backend.Ask(LinkAccount{account->token}, linked.Taker());
  co_await linked.Within(LONGEST_ANSWER);
  if (!linked.Get() || !linked.Get()->IsSuccess()) co_return end("ACCOUNT_FAILED");
  end("");
  if (linked.Get()->answer.playerId == CurrentGame::UserId()) {
    ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get("ACCOUNT_LINKED"));
    co_return;
  }
  PlayFabCore::Instance->newestAccount = kind;
  change_ = {kind, false};
  ChangeCity("Logged into Apple");
}

Routine AccountLink::Logout(SignInKind kind, Reply<bool> answer) {
  auto isSafe = std::make_shared<bool>(false);
  co_await Upload(isSafe);
  if (!*isSafe) Tell("ERROR_NETWORK");
  answer(*isSafe);
  if (!*isSafe) co_return;
  PlayFabCore::Instance->accountPassedOver = kind;
  change_ = {kind, true};
  GoBackToOwnCity("Logged out of Apple");
}

bool AccountLink::EndChange(bool works) {
  if (!change_) return false;
  if (change_->isSigningOut == works) Services::Get().signIn.End(change_->kind);
  PlayFabCore::Instance->accountPassedOver.reset();
  change_.reset();
  if (works) return true;
  ForgetSigningOut();
  Tell("ERROR_NETWORK");
  return true;
}

Routine AccountLink::Unlink(Reply<bool> answer) {
  auto isSafe = std::make_shared<bool>(false);
  co_await Upload(isSafe);
  // The server may answer after the player has been told of an error: the account is gone then all the same, and the
  // device can't stay in a city that it will not find again.
  Awaited<bool> unlinked;
  auto wasTold = std::make_shared<bool>(false);
  if (*isSafe)
    QevOnlineManager::Instance->UnlinkAccount({&game_, [this, taker = unlinked.Taker(), wasTold](bool works) {
                                                 taker(works);
                                                 if (works && *wasTold)
                                                   GoBackToOwnCity("The account was unlinked after all");
                                               }});
  else
    unlinked.Taker()(false);
  co_await unlinked.Within(LONGEST_ANSWER);
  bool works = unlinked.Get().value_or(false);
  if (!works) Tell("ERROR_NETWORK");
  *wasTold = true;
  answer(works);
  if (works) GoBackToOwnCity("The account was unlinked");
}

bool AccountLink::HasJustSignedOut() {
  constexpr double LONGEST_WAY_BACK = 10;  // minutes
  DateTime when(std::atoll(Preferences::GetText(SIGNED_OUT).c_str()), DateKind::Utc);
  return std::abs((DeviceClock::UtcNow() - when).TotalMinutes()) < LONGEST_WAY_BACK;
}
void AccountLink::ForgetSigningOut() { Preferences::Delete(SIGNED_OUT); }

void AccountLink::GoBackToOwnCity(const std::string& reason) {
  Preferences::SetText(SIGNED_OUT, std::to_string(DeviceClock::UtcNow().ticks));
  Preferences::Flush();
  ChangeCity(reason);
}

// If the game is busy with something else, SignInAgain begins as soon as it can.
void AccountLink::ChangeCity(const std::string& reason) {
  WhoPlays::SignOut();
  game_.startUp.PartialInitBoostrap(reason);
}
