// Whose city has moved to another account fights on there, and what he has won in the war is his.
#include "online/server/SnapshotRequests.h"
#include "rules/clan_wars/server/ClanWarRules.h"
#include "rules/clan_wars/server/ClanWars.h"
#include "services/backend/BackendServer.h"

namespace {
void MoveInWar(BackendCall& call, const std::string& from, const std::string& to) {
  ClanWars wars(call);
  auto war = wars.Running(ClanBook(call).ClanOf(to));
  Participant* who = war ? ClanWarRules::FindParticipant(war->details, from) : nullptr;
  if (!who || ClanWarRules::FindParticipant(war->details, to)) return;
  who->id = to;
  for (auto& place : war->details.extraData->arenas)
    for (auto& attacker : place.attackers)
      if (attacker.id == from) attacker.id = to;
  wars.Keep(*war);
}

const bool movesWarriors = (MoveWarrior = MoveInWar, true);
}  // namespace
