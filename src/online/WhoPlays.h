#pragma once
#include "engine/base/date.h"

struct AuthenticateRequest;

// The server takes the caller for whoever signed in last. The city on the screen may still be another's, or an older
// one of his: on the way from one account to another, or when he comes from another device.
namespace WhoPlays {
// The one rule: nothing of a player is read, spent, shown or sent before it is settled that the server means the player
// whose city is on the screen, and that no newer one of his waits online. Until then he plays as without a connection
// and is signed in again (flow/SignInAgain.h). The way to the server holds each request against it
// (services/Backend.h).
bool IsSettled();

// Whatever an earlier sign-in still brings comes too late then.
void SignOut();
// Whoever comes back a moment before his connection does is not signed out: his war, or his fight, would be over. He is
// signed in anew as soon as he rests.
void StayForNow();
int TimesAskedInVain();
// The server has let somebody in. His newest city may be another one by now.
void Doubt();

// The city on the screen goes on as that of whoever has signed in.
void Settle(const AuthenticateRequest& login);
// In this run it was settled for the same player, whose city on the server is still the same: he is not asked again.
bool WasSettled(const AuthenticateRequest& login);
bool WasSettledFor(const std::string& playerId);  // whatever the server has by now
}  // namespace WhoPlays
