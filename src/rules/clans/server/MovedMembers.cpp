// Whose city has moved to another account goes on there in his clan, with his rank and what he has earned in it.
#include "online/server/SnapshotRequests.h"
#include "rules/clans/server/ClanBook.h"
#include "services/backend/BackendServer.h"

namespace {
void Move(BackendCall& call, const std::string& from, const std::string& to) {
  auto pass = [&](const std::string& table, const std::string& column) {
    call.data.Run("UPDATE OR IGNORE " + table + " SET " + column + " = ? WHERE " + column + " = ?", {to, from});
  };
  ClanBook clans(call);
  if (clans.ClanOf(to).empty()) {
    pass("clanMembers", "player");
    pass("clanOrbRequests", "player");
  } else {
    clans.Remove(from);  // he stays where he is
  }
  pass("clanChestScores", "player");
  pass("clanOrbGifts", "receiver");
  pass("clanOrbGifts", "giver");
  call.data.Run("DELETE FROM clanApplications WHERE player = ?", {from});  // nobody waits for who is gone
  if (!clans.ClanOf(to).empty()) call.data.Run("DELETE FROM clanApplications WHERE player = ?", {to});
}

const bool isPluggedIn = (MoveClanMember = Move, true);
}  // namespace
