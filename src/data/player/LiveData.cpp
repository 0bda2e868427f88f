/*
 * Asks the server's clock whether the season still runs, and writes the record out as text for the
 * log.
 */
#include "data/player/LiveData.h"

#include "data/player/CurrentGame.h"
#include "engine/base/log.h"

// The end itself is excluded: with seasonEnd at 12:00:00, 11:59:59 is still active and 12:00:00 no
// longer.
bool LiveData::IsSeasonActive() const { return CurrentGame::ServerTime() < seasonEnd; }

std::string LiveData::ToString() const {
  using Log::ToText;
  return Log::Fill(
      "[LiveData]: fameOverride: {0}, prestigeOverride: {1}, seasonsAutomated: {2}, seasonEnd: {3}, SeasonIndex: {4}, "
      "Quarantine: {5}\nHas Server Time: {6}, Server Time: {7}, Days Away: {8}, Summer Skin Enabled {9} , Christmas "
      "Skin Enabled {10}",
      {ToText(fameOverride), ToText(prestigeOverride), ToText(seasonsAutomated), seasonEnd.ToIso(), ToText(seasonIndex),
       quarantine ? "<color=red><b>QUARANTINE!</b></color>" : "OK", ToText(serverTimeSet),
       authenticateUTC.Format("dd/MM/yyyy HH:mm:ss"), ToText(timeAway.TotalDays()), ToText(summerSkinEnabled),
       ToText(christmasSkinEnabled)});
}
