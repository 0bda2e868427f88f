// Whose city has moved to another account goes on there in his clan, with his rank.
#include "online/server/SnapshotRequests.h"
#include "rules/clans/server/ClanBook.h"
#include "services/backend/BackendServer.h"

namespace {
void Move(BackendCall& call, const std::string& from, const std::string& to) {
  ClanBook clans(call);
  if (clans.ClanOf(from).empty()) return;
  if (!clans.ClanOf(to).empty()) return clans.Remove(from);  // he stays where he is, and nobody waits for who is gone
  call.data.Run("UPDATE clanMembers SET player = ? WHERE player = ?", {to, from});
  call.data.Run("DELETE FROM clanApplications WHERE player = ?", {to});
}

const bool isPluggedIn = (MoveClanMember = Move, true);
}  // namespace
