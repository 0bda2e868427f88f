/*
 * Lists the fields of a finished war and prints it, with the lines for teams and attackers coming
 * from the ClanWarDetails types.
 */
#include "data/clan_wars/ClanWarHistory.h"

#include "engine/base/log.h"

DESCRIBE(ClanWarHistory) {
  FIELDS(teams, xp, fame, maxXP, maxFame, timeInTicks, startDateInTicks, attackers, xpOfBattles, fameOfBattles, yourXP);
  FIELDS(yourFame, yourPrize);
}
DESCRIBE(ClanRankEntryPoints) { FIELDS(points, reward1, reward2, reward3); }

std::string ClanWarHistory::ToString() const {
  std::string text = Log::Fill("[ClanWarHistory]: {0} [Teams: {1}], [Attackers:{2}]",
                               {time().ToIso(), std::to_string(teams.size()), std::to_string(attackers.size())});
  // The indent goes before a team's first line; the lines of its orders start at the margin.
  for (auto& team : teams) text += "\n    " + team.ToString();
  for (auto& attacker : attackers) text += "\n    " + attacker.ToString();
  return text;
}
