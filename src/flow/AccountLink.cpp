#include "flow/AccountLink.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/PlayerRequests.h"
#include "windows/common/popups/ErrorMessageManager.h"

namespace {
constexpr double LONGEST_UPLOAD = 20, LONGEST_ANSWER = 20;  // seconds
constexpr double LONGEST_SIGN_IN = 300;                     // the player types a password somewhere

void Tell(const char* key) { ErrorMessageManager::Instance().ShowError(VeltrinLocalization::Get(key)); }
bool IsOnline() { return QevOnlineManager::Instance && QevOnlineManager::Instance->IsReady(); }
}  // namespace

void AccountLink::LoginWithAccount(SignInKind kind, Reply<bool> answer) {
  game_.StartTask(Login(kind, std::move(answer)));
}
void AccountLink::LogoutOfAccount(SignInKind kind, Reply<bool> answer) {
  game_.StartTask(Logout(kind, std::move(answer)));
}
void AccountLink::UnlinkAccount(Reply<bool> answer) { game_.StartTask(Unlink(std::move(answer))); }

// The city may be left for another one: all of it must be on the server first.
Routine AccountLink::Upload(std::shared_ptr<bool> success) {
  if (!IsOnline()) co_return;
  co_await Until([] { return !SaveGameManager::Instance->IsSaving(); }, LONGEST_UPLOAD);
  auto scope = std::make_shared<Scope>();
  auto uploaded = std::make_shared<std::optional<bool>>();
  SaveGameManager::Instance->UploadCompleteHandler.Add(scope.get(), [uploaded](bool works) { *uploaded = works; });
  SaveGameManager::Instance->SaveGameAndUpload(true, "Account");
  Wait done = Until([uploaded] { return uploaded->has_value(); }, LONGEST_UPLOAD);
  co_await done;
  *success = uploaded->value_or(false);
}

Routine AccountLink::Login(SignInKind kind, Reply<bool> answer) {
  auto isSafe = std::make_shared<bool>(false);
  co_await Upload(isSafe);
  if (!*isSafe) {
    Tell("ERROR_NETWORK");
    answer(false);
    co_return;
  }
  SignIn& accounts = Services::Get().signIn;
  auto account = std::make_shared<std::optional<SignInResult>>();
  accounts.Start(kind, [account](const SignInResult& result) { *account = result; });
  Wait signedIn = Until([account] { return account->has_value(); }, LONGEST_SIGN_IN);
  co_await signedIn;
  if (!*account || !(*account)->IsSignedIn()) {
    Log::Info("LoginWithApple: failed");
    bool isCancelled = *account && (*account)->outcome == SignInResult::Outcome::Cancelled;
    if (!isCancelled) Tell("ACCOUNT_FAILED");
    answer(false);
    co_return;
  }
  Log::Info("LoginWithApple: success");
  auto link = std::make_shared<std::optional<BackendResult<LinkAccount::Answer>>>();
  Services::Get().backend.Ask(LinkAccount{(*account)->token}, [link](const auto& result) { *link = result; });
  Wait linked = Until([link] { return link->has_value(); }, LONGEST_ANSWER);
  co_await linked;
  if (!*link || !(*link)->IsSuccess()) {
    accounts.End(kind);
    Tell("ACCOUNT_FAILED");
    answer(false);
    co_return;
  }
  answer(true);
  if ((*link)->answer.playerId == Services::Get().backend.PlayerId()) {
    ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get("ACCOUNT_LINKED"));
    co_return;
  }
  PlayFabCore::Instance->newestAccount = kind;
  game_.startUp.PartialInitBoostrap("Logged into Apple");
}

Routine AccountLink::Logout(SignInKind kind, Reply<bool> answer) {
  auto isSafe = std::make_shared<bool>(false);
  co_await Upload(isSafe);
  if (!*isSafe) Tell("ERROR_NETWORK");
  answer(*isSafe);
  if (!*isSafe) co_return;
  Services::Get().signIn.End(kind);
  GoBackToOwnCity("Logged out of Apple");
}

Routine AccountLink::Unlink(Reply<bool> answer) {
  auto isSafe = std::make_shared<bool>(false);
  co_await Upload(isSafe);
  // The server may answer after the player has been told of an error: the account is gone then all the same, and the
  // device can't stay in a city that it will not find again.
  auto unlinked = std::make_shared<std::optional<bool>>(*isSafe ? std::nullopt : std::optional(false));
  if (*isSafe)
    QevOnlineManager::Instance->UnlinkAccount({&game_, [this, unlinked](bool works) {
                                                 if (works && *unlinked)
                                                   GoBackToOwnCity("The account was unlinked after all");
                                                 *unlinked = works;
                                               }});
  Wait done = Until([unlinked] { return unlinked->has_value(); }, LONGEST_ANSWER);
  co_await done;
  bool works = unlinked->value_or(false);
  if (!works) Tell("ERROR_NETWORK");
  *unlinked = works;
  answer(works);
  if (works) GoBackToOwnCity("The account was unlinked");
}

void AccountLink::GoBackToOwnCity(const std::string& reason) {
  justSignedOut = true;
  game_.startUp.PartialInitBoostrap(reason);
}
