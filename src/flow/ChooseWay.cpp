/*
 * Picks the way by a chain of checks where the first match wins, so their order is part of the
 * rule.
 */
#include "flow/ChooseWay.h"

Way ChooseWay(const AuthenticateRequest& login, const CityOnDevice& here) {
  const bool byAccount = login.account && login.UserSwitched;
  if (byAccount && !here.isNew && !here.isSent) return Way::SaveOwnFirst;
  if (here.mustWait) return Way::Wait;
  if (!login.LoginSucceded || login.Maintenance || login.Banned) return Way::Offline;
  if (login.NewUser) return Way::Stay;
  if (login.ForceDataCheck && !byAccount) return Way::TakeOnline;
  if (here.isOnlineOne && !login.UserSwitched) return Way::Stay;
  // After a switch of user, an untouched city is not enough to skip the question.
  if (here.isNew || (login.UserSwitched ? here.hasSignedOut : here.isUntouched)) return Way::TakeOnline;
  return byAccount ? Way::AskForAccount : Way::AskWhich;
}
