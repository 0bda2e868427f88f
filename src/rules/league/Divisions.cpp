/*
 * Moves the player's division to where his fame settles in the league and, on a change, stores it,
 * outdates the league's defence, asks for a save and tells the listeners.
 */
#include "rules/league/Divisions.h"

#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "data/player/UserInfo.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "rules/league/LeagueEvent.h"

Event<int, int> Divisions::OnDivisionChange;

int Divisions::CheckDivisionChange() {
  UserInfo& user = *CurrentGame::User();
  int current = user.GetDivision(), now = current;
  const LeagueEvent& league = LeagueEvent::Get();
  league.CheckDivisionChange(user.GetFame(), current, now);
  Log::Info("DIVISION CHANGE CHECK, Fame {0} Current Division {1} New Division {2}", user.GetFame(), current, now);
  if (now == current) return current;
  user.SetDivision(now);
  if (auto defence = CurrentGame::Multiplayer().SearchMultiplayerEvent(league.GetName())) defence->ForceOutdate();
  SaveAndUploadSoon();
  // Raised last, so listeners already find the new division in UserInfo and the old defence
  // outdated.
  OnDivisionChange.Raise(current, now);
  return current;
}
