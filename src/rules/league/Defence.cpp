/*
 * Finds the fighters placed for a defence in the current roster and reports their powers to the
 * backend with the event and its end.
 */
#include "rules/league/Defence.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "data/pvp_events/MultiplayerEventData.h"
#include "rules/league/server/LeagueRequests.h"
#include "services/Backend.h"
#include "services/Services.h"

Defence::Team Defence::Of(const MultiplayerEventData& placed) {
  Team team;
  for (auto& place : placed.fightersConfig)
    if (auto fighter = CurrentGame::Roster().GetFighter(place.fighterId)) team.push_back(fighter);
  return team;
}

void Defence::Tell(const MultiplayerEventData& placed, DateTime ends) {
  PlaceDefence defence{placed.eventId, {}, ends};
  for (auto& fighter : Of(placed)) defence.powers.push_back(fighter->power);
  // A team with nobody left is not reported.
  if (!defence.powers.empty()) Services::Get().backend.Ask(defence);
}
