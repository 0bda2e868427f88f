#include "devtools/Cheats.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "services/Backend.h"
#include "services/Services.h"

// What can be done to the clan's war without fighting it.

namespace {
const Cheats::Entry warPoints{"War points", "ARENA POINTS", [](Cheats::Words& words) {
                                ClanWarsManager* wars = ClanWarsManager::Instance;
                                if (!wars || !wars->GetClanWarData()) throw Cheats::Fault{"the clan is not at war"};
                                int arena = words.Number("arena", 1, wars->ClanWarGraph().CapturePointsCount());
                                int points = words.Number("points", 1, 3);
                                ClanWarsCapturePoint* point = wars->ClanWarGraph().GetCapturePointSeenAt(arena - 1);
                                Services::Get().backend.Ask(ClanWarsAttackStarted{point->GetGraphIndex()});
                                wars->PostAttackResult(*point, points);
                              }};
}  // namespace
