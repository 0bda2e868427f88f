/*
 * Puts ChooseWay through a table of logins and states of the city on the device and compares the
 * way it picks. Nothing is started or loaded, since the function needs only its two arguments. A
 * flag that a row leaves out keeps the default of its type, so each row shows just what sets it
 * apart.
 */
#include <gtest/gtest.h>

#include "flow/ChooseWay.h"

namespace {
// A row for each player who was led to the wrong city once, or could be.
TEST(ChooseWayTest, NobodyLosesACityUnasked) {
  const AuthenticateRequest in{.LoginSucceded = true}, beginner{.LoginSucceded = true, .NewUser = true},
      banned{.LoginSucceded = true, .Banned = true}, stopped{.LoginSucceded = true, .Maintenance = true},
      given{.LoginSucceded = true, .ForceDataCheck = true}, other{.LoginSucceded = true, .UserSwitched = true},
      account{.LoginSucceded = true, .UserSwitched = true, .account = SignInKind::Identity},
      givenToAccount{
          .LoginSucceded = true, .UserSwitched = true, .ForceDataCheck = true, .account = SignInKind::Identity};
  struct Case {
    // Completes the sentence that a failure prints after "whoever".
    const char* who;
    AuthenticateRequest login;
    CityOnDevice here;
    Way way;
  };
  // Neighbouring rows often differ in one flag. With the city online, a login alone means Stay,
  // but ForceDataCheck makes it TakeOnline. An account whose player has a sent city leads to a
  // question; without isSent his own city is saved first, and mustWait doesn't change that, though
  // it means Wait in a plain login.
  const std::vector<Case> cases = {
      {"has no connection", {}, {.isOnlineOne = true}, Way::Offline},
      {"is banned", banned, {.isOnlineOne = true}, Way::Offline},
      {"has his city in the hands of the staff", stopped, {.isOnlineOne = true}, Way::Offline},
      {"has no room for his online city", in, {.isNew = true, .mustWait = true}, Way::Wait},
      {"has just begun", beginner, {.isNew = true}, Way::Stay},
      {"goes on", in, {.isOnlineOne = true}, Way::Stay},
      {"has lost his city", in, {.isNew = true}, Way::TakeOnline},
      {"comes from another device", in, {}, Way::AskWhich},
      {"plays on there while he takes its city", in, {.isUntouched = true}, Way::TakeOnline},
      {"gets his city back from the staff", given, {.isOnlineOne = true}, Way::TakeOnline},
      {"signs in with an account", account, {.isSent = true}, Way::AskForAccount},
      {"does so while the staff changes the account's city", givenToAccount, {.isSent = true}, Way::AskForAccount},
      {"has closed the game instead of an answer", account, {}, Way::SaveOwnFirst},
      {"did that, and has no room now", account, {.mustWait = true}, Way::SaveOwnFirst},
      {"signs in on a new device", account, {.isNew = true}, Way::TakeOnline},
      {"signs out", other, {.hasSignedOut = true}, Way::TakeOnline},
      {"has played on since he signed out", other, {.isUntouched = true}, Way::AskWhich},
  };
  for (const Case& c : cases) EXPECT_EQ(int(ChooseWay(c.login, c.here)), int(c.way)) << "whoever " << c.who;
}
}  // namespace
