/*
 * Sorts an event into one phase by testing in a fixed order: release, end, password, then whatever
 * forbids a fight and last the defence, so an earlier finding hides the later ones.
 */
#include "rules/league/EventStanding.h"

#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "data/player/UserInfo.h"
#include "rules/matches/definitions/MultiplayerEvent.h"

EventStanding EventStanding::Of(const MultiplayerEvent& event, DateTime now) {
  if (!event.IsReleased(now))
    return {event.IsInPreview(now) ? Phase::Preview : Phase::Hidden, "", event.GetStartDate()};
  std::string reason = event.CanBePlayed(now);
  if (event.HasEnded(now) > 0) return {Phase::Ended, reason, {}};
  auto record = CurrentGame::gameData ? CurrentGame::Multiplayer().SearchMultiplayerEvent(event.GetName()) : nullptr;
  DateTime end = event.GetStartDate().IsSet() ? event.GetEndDate() : DateTime();
  // Without a record no password can have been entered, so the event stays closed.
  if (event.HasPassword() && !(record && record->HasPassword(event.password)))
    return {Phase::PasswordProtected, "", end};
  const UserInfo* user = CurrentGame::User();
  bool stands = record && user && !record->IsOutdated(event.GetCurrentSeasonConfigIndex(*user, now));
  // A reason outranks the defence; isDefended still tells whether one stands.
  Phase phase = !reason.empty() ? Phase::HasError : stands ? Phase::ReadyToFight : Phase::ConfigureDefense;
  return {phase, reason, end, stands};
}
