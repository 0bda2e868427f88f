/*
 * Adds points to an arena of the running clan war and shows how the arenas stand. The typed cheat
 * and the panel's buttons meet in AddPoints, which sends an AddWarPoints request to the backend.
 * The handler addsPoints books it there as the end of an attack, and on success the client asks
 * for the war's details again. Callbacks look the manager up anew, since the war can be over by
 * the time they run.
 */
#include "devtools/Cheats.h"
#include "devtools/Panel.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clan_wars/server/ClanWarRules.h"
#include "rules/clan_wars/server/ClanWars.h"
#include "services/Services.h"
#include "services/backend/BackendServer.h"

// What can be done to the clan's war without fighting it.

// As if a fight of the caller's had brought them, wherever and whenever he could not fight. Players' servers don't know
// it.
struct AddWarPoints {
  // The arena's place in the war's graph, not the number from 1 that the panel and the cheat use.
  int arenaIndex = 0;
  int points = 0;
  // Empty, because success is all the caller has to learn.
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(AddWarPoints)
};
DESCRIBE(AddWarPoints) { FIELDS(arenaIndex, points); }
DESCRIBE(AddWarPoints::Answer) {}

namespace {
ClanWarsManager& TheWar() {
  ClanWarsManager* wars = ClanWarsManager::Instance;
  if (!wars || !wars->GetClanWarData()) throw Cheats::Fault{"the clan is not at war"};
  return *wars;
}

const BackendRow<AddWarPoints> addsPoints([](BackendCall& call, const AddWarPoints& request) {
  ClanWars wars(call);
  // Without a running war the search is skipped and me stays null, so one failure covers both a
  // missing war and a player who isn't in it.
  auto war = wars.Running(ClanBook(call).ClanOf(call.playerId));
  Participant* me = war ? ClanWarRules::FindParticipant(war->details, call.playerId) : nullptr;
  if (!me) throw BackendFailure{BackendErrorCode::FunctionFailed, "the player has no part in a war"};
  // The attack is ended on the details of the local war, so Keep has to follow.
  ClanWarRules::EndAttack(war->details, *me, request.arenaIndex, request.points, call.server.Now());
  wars.Keep(*war);
  return AddWarPoints::Answer{};
});

// Arenas count from 1, as the player's side sees them.
void AddPoints(int arena, int points) {
  // Arena 1 is asked for as 0, and the point found there gives the graph index that the request
  // needs.
  int place = TheWar().ClanWarGraph().GetCapturePointSeenAt(arena - 1)->GetGraphIndex();
  Services::Get().backend.Ask(AddWarPoints{place, points}, [](const BackendResult<AddWarPoints::Answer>& result) {
    if (!result.IsSuccess()) return Panel::Tell(result.error.message);
    if (ClanWarsManager::Instance) ClanWarsManager::Instance->GetClanWarsDetails();
  });
}

constexpr int MOST_WAR_POINTS = 1000;  // more than any arena takes

const Cheats::Entry warPoints{"War points", "ARENA POINTS", [](Cheats::Words& words) {
                                // The arena is read in a statement of its own, because C++ leaves
                                // the order in which arguments are evaluated open.
                                int arena = words.Number("arena", 1, TheWar().ClanWarGraph().CapturePointsCount());
                                AddPoints(arena, words.Number("points", 1, MOST_WAR_POINTS));
                              }};
}  // namespace

PANEL("Clan war") {
  ClanWarsManager* wars = ClanWarsManager::Instance;
  if (!wars) return {{"There are no wars"}};
  std::vector<Panel::Row> rows{Panel::Shows("State", [] {
    ClanWarsManager* wars = ClanWarsManager::Instance;
    return wars ? EnumName(wars->GetState()) : std::string("over");
  })};
  // The arena rows need the war's graph, so without its data the state is the only row.
  if (!wars->GetClanWarData()) return rows;
  for (int arena = 1; arena <= wars->ClanWarGraph().CapturePointsCount(); ++arena) {
    Panel::Row row{"Arena " + std::to_string(arena)};
    row.value = [arena]() -> std::string {
      ClanWarsManager* war = ClanWarsManager::Instance;
      if (!war || !war->GetClanWarData()) return "over";
      int score = war->ClanWarGraph().GetCapturePointSeenAt(arena - 1)->Score;
      // The score is counted from team 1's side. A score of -3 reads as 3 for a player of the
      // other team.
      return std::to_string(war->IsTeam1() ? score : -score);
    };
    for (int points : {1, 2, 3})
      row.buttons.push_back({"+" + std::to_string(points), [arena, points] { AddPoints(arena, points); }});
    rows.push_back(std::move(row));
  }
  return rows;
}
