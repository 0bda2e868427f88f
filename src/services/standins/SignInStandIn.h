#pragma once
#include "services/SignIn.h"
#include "services/standins/StandIn.h"

// One account of each kind for this machine; it stays signed in from run to run.
class SignInStandIn final : public SignIn, public StandIn {
 public:
  using StandIn::StandIn;
  void Start(SignInKind kind, Reply<const SignInResult&> done) override;
  void End(SignInKind kind) override;
  bool IsSignedIn(SignInKind kind) const override;
  std::string UserId(SignInKind kind) const override;

  bool isCancelled = false;  // the player closes the page
};
