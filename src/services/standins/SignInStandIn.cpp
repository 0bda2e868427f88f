/*
 * Signs in without asking anyone: a successful start stores a made-up user id under a key for its
 * kind, and the presence of that key is all that IsSignedIn looks at. End deletes it at once,
 * without the queue.
 */
#include "services/standins/SignInStandIn.h"

#include "engine/files/preferences.h"

namespace {
std::string KeyOf(SignInKind kind) { return "SignedIn" + EnumName(kind); }
}  // namespace

void SignInStandIn::Start(SignInKind kind, Reply<const SignInResult&> done) {
  WriteDown("Start", EnumName(kind));
  Answer([this, kind, done](bool works) {
    SignInResult result;
    // A failure wins over a cancellation and leaves the result's default outcome.
    if (works && isCancelled) result.outcome = SignInResult::Outcome::Cancelled;
    if (works && !isCancelled) {
      std::string id = EnumName(kind) + "-player";
      Preferences::SetText(KeyOf(kind), id);
      result = {SignInResult::Outcome::SignedIn, id, "Player", "proof-of-" + id};
    }
    done(result);
  });
}

void SignInStandIn::End(SignInKind kind) {
  WriteDown("End", EnumName(kind));
  Preferences::Delete(KeyOf(kind));
  Preferences::Flush();
}

bool SignInStandIn::IsSignedIn(SignInKind kind) const { return Preferences::Has(KeyOf(kind)); }
std::string SignInStandIn::UserId(SignInKind kind) const { return Preferences::GetText(KeyOf(kind)); }
