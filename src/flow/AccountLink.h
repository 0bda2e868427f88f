#pragma once
#include "engine/world/routine.h"
#include "services/Reply.h"
#include "services/SignIn.h"

class GameFSM;

// Signing in with an account that the player has elsewhere, and out again. The account then leads to his city from any
// device.
class AccountLink {
 public:
  explicit AccountLink(GameFSM& game) : game_(game) {}
  // Answers whether the player is signed in, or out, as he wished; why not, he has been told.
  void LoginWithAccount(SignInKind kind, Reply<bool> answer);
  void LogoutOfAccount(SignInKind kind, Reply<bool> answer);
  // The account that he is signed in with leads to his city no more; the device goes back to its own.
  void UnlinkAccount(Reply<bool> answer);
  // He was asked which city he wants to live in, and has played on here instead of an answer. He is asked again as soon
  // as the server has what he did.
  void AskAgain(SignInKind kind);

  // The way into the city of an account, or out of it, that the start-up is to finish. Where it can't, the player stays
  // whose city is on the screen, and is told so: nobody plays on between two cities.
  bool IsChanging() const { return changing_.has_value(); }
  bool EndChange(bool works);  // false: there was none

  // The device goes back to its own city without a question, since the one that is left is on the server. Not if the
  // way back took so long that somebody has played on.
  static bool HasJustSignedOut();
  static void ForgetSigningOut();

 private:
  Routine Login(SignInKind kind, Reply<bool> answer);
  Routine Leave(std::optional<SignInKind> account, bool unlinks, Reply<bool> answer);
  Routine LoginAtRest(SignInKind kind);
  void ChangeCity(SignInKind kind, const std::string& reason);
  static void Cover(bool on);
  Routine Upload(std::shared_ptr<bool> success);
  GameFSM& game_;
  std::optional<SignInKind> changing_;  // the account
};
