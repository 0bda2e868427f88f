#pragma once
#include "engine/base/type.h"
#include "services/Reply.h"

// Accounts that a player has elsewhere: with the platform's games service, an identity provider, a social network.
ENUM(SignInKind, int, Games, Identity, Social)

struct SignInResult {
  enum class Outcome { SignedIn, Cancelled, Failed };
  Outcome outcome = Outcome::Failed;
  std::string userId, name;
  std::string token;  // what the backend accepts as proof; never logged
  bool IsSignedIn() const { return outcome == Outcome::SignedIn; }
};

class SignIn {
 public:
  virtual ~SignIn() = default;
  virtual void Start(SignInKind kind, Reply<const SignInResult&> done) = 0;
  virtual void End(SignInKind kind) = 0;
  virtual bool IsSignedIn(SignInKind kind) const = 0;
  virtual std::string UserId(SignInKind kind) const = 0;
};
