#include "devtools/Cheats.h"
#include "devtools/Panel.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "services/Backend.h"
#include "services/Services.h"

// What can be done to the clan's war without fighting it.

namespace {
ClanWarsManager& TheWar() {
  ClanWarsManager* wars = ClanWarsManager::Instance;
  if (!wars || !wars->GetClanWarData()) throw Cheats::Fault{"the clan is not at war"};
  return *wars;
}

// As if a fight there had brought them. Arenas count from 1, as the player's side sees them.
void AddPoints(int arena, int points) {
  ClanWarsManager& wars = TheWar();
  ClanWarsCapturePoint* point = wars.ClanWarGraph().GetCapturePointSeenAt(arena - 1);
  Services::Get().backend.Ask(ClanWarsAttackStarted{point->GetGraphIndex()});
  wars.PostAttackResult(point->GetGraphIndex(), points);
}

const Cheats::Entry warPoints{"War points", "ARENA POINTS", [](Cheats::Words& words) {
                                int arena = words.Number("arena", 1, TheWar().ClanWarGraph().CapturePointsCount());
                                AddPoints(arena, words.Number("points", 1, 3));
                              }};
}  // namespace

PANEL("Clan war") {
  ClanWarsManager* wars = ClanWarsManager::Instance;
  if (!wars) return {{"There are no wars"}};
  std::vector<Panel::Row> rows{Panel::Shows("State", [] {
    ClanWarsManager* wars = ClanWarsManager::Instance;
    return wars ? EnumName(wars->GetState()) : std::string("over");
  })};
  if (!wars->GetClanWarData()) return rows;
  for (int arena = 1; arena <= wars->ClanWarGraph().CapturePointsCount(); ++arena) {
    Panel::Row row{"Arena " + std::to_string(arena)};
    row.value = [arena]() -> std::string {
      ClanWarsManager* war = ClanWarsManager::Instance;
      if (!war || !war->GetClanWarData()) return "over";
      int score = war->ClanWarGraph().GetCapturePointSeenAt(arena - 1)->Score;
      return std::to_string(war->IsTeam1() ? score : -score);
    };
    for (int points : {1, 2, 3})
      row.buttons.push_back({"+" + std::to_string(points), [arena, points] { AddPoints(arena, points); }});
    rows.push_back(std::move(row));
  }
  return rows;
}
