/*
 * Keeps the device's single record of a clan war up to date and answers questions about it.
 * SetClanWarsDetails stores the first details whole and merges later ones field by field, then
 * copies the three rewards into the winning tokens. The queries go through Extra, which gives null
 * until extra data is known, and fall back to a neutral answer then. Pointers they return lead
 * into the record itself.
 */
#include "data/clan_wars/ClanWarsData.h"

#include "engine/base/log.h"

DESCRIBE(ClanWarsData) {
  FIELDS(winningResources, winningXp, winningFame, serverDetails, clanWarState, ClanWarsOrderDateInTicks);
}

namespace {
void MergeExtraData(ClanWarDetails::ExtraData& known, const ClanWarDetails::ExtraData& news) {
  known.clamp = news.clamp;
  known.compatVersion = news.compatVersion;
  known.deadZone = news.deadZone;
  known.lastEventEpoch = news.lastEventEpoch;
  known.ownerTeamId = news.ownerTeamId;
  // Replaces the whole list, so pointers from GetTeamData must not be kept across an update.
  known.teams = news.teams;
  known.tier = news.tier;
  known.warStartedAtInTicks = news.warStartedAtInTicks;
  known.yourXP = news.yourXP;
  known.yourFame = news.yourFame;
  // Arenas are paired by index up to the end of the shorter list. Just these four fields are
  // refreshed; the others, attackers among them, stay as they were.
  for (size_t i = 0; i < std::min(known.arenas.size(), news.arenas.size()); ++i) {
    known.arenas[i].score = news.arenas[i].score;
    known.arenas[i].lastStateChangeTicks = news.arenas[i].lastStateChangeTicks;
    known.arenas[i].heat1 = news.arenas[i].heat1;
    known.arenas[i].heat2 = news.arenas[i].heat2;
  }
}
}  // namespace

// Doesn't check that the news is about the same war. Ask IsTheSameClanWars beforehand, since the
// merge overwrites the owner and start that it compares.
void ClanWarsData::SetClanWarsDetails(const ClanWarDetails& news) {
  if (!serverDetails) {
    serverDetails = news;
  } else {
    ClanWarDetails& known = *serverDetails;
    known.yourScore = news.yourScore;
    known.enemyScore = news.enemyScore;
    known.isDetailed = news.isDetailed;
    known.timeLeftInTicks = news.timeLeftInTicks;
    known.isParticipant = news.isParticipant;
    known.xp = news.xp;
    known.fame = news.fame;
    known.reward1 = news.reward1;
    known.reward2 = news.reward2;
    known.reward3 = news.reward3;
    // Brief news stops here, so an absent list in it can't wipe out participants or extra data
    // that are known.
    if (news.isDetailed) {
      known.participants = news.participants;
      if (!known.extraData)
        known.extraData = news.extraData;
      else if (news.extraData)
        MergeExtraData(*known.extraData, *news.extraData);
    }
  }
  // Runs after either branch and sets rather than adds, so amounts put in by AddWinningResources
  // for these three tokens are replaced.
  SetWinningResources(ResourceTypes::TOKEN_MULTIPLAYER_WOOD, serverDetails->reward1);
  SetWinningResources(ResourceTypes::TOKEN_MULTIPLAYER_SILVER, serverDetails->reward2);
  SetWinningResources(ResourceTypes::TOKEN_MULTIPLAYER_GOLD, serverDetails->reward3);
}

void ClanWarsData::AddWinningResources(ResourceTypes type, int amount) {
  winningResources[type] += amount;
  Log::Info("[ClanWarsData] AddWinningResources: {0}", amount);
}

int ClanWarsData::GetWinningResources(ResourceTypes type) const {
  // Looks the type up without inserting it; one that was never set counts as 0.
  auto found = winningResources.find(type);
  return found == winningResources.end() ? 0 : found->second;
}

ClanWarDetails::ExtraData* ClanWarsData::Extra() {
  return serverDetails && serverDetails->extraData ? &*serverDetails->extraData : nullptr;
}

// Keeps the low 32 bits: 4294967301, which is 2^32 + 5, gives 5.
int ClanWarsData::GetLastEventSeen() const { return Extra() ? int(uint32_t(Extra()->lastEventEpoch)) : 0; }

void ClanWarsData::ForceDownloadClanWarsDetails() {
  // GetLastEventSeen then answers 0 until merged extra data brings a new number.
  if (Extra()) Extra()->lastEventEpoch = 0;
}

// With no extra data there is no version to conflict with, so any version passes.
bool ClanWarsData::IsCompatible(int version) const { return !Extra() || Extra()->compatVersion == version; }

bool ClanWarsData::HasExpired(DateTime serverTime, TimeSpan length) const {
  // The comparison is strict: a war begun at 10:00 with a length of 24 hours has not expired at
  // exactly 10:00 the next day.
  return Extra() && Extra()->warStartedAt() + length < serverTime;
}

bool ClanWarsData::IsTheSameClanWars(const ClanWarDetails& other) const {
  // With either side unknown nothing speaks against a match. Once both are known, an empty owner
  // matches nothing, not even another empty one.
  if (!Extra() || !other.extraData) return true;
  return !Extra()->ownerTeamId.empty() && Extra()->ownerTeamId == other.extraData->ownerTeamId &&
         Extra()->warStartedAtInTicks == other.extraData->warStartedAtInTicks;
}

ClanWarDetails::WarTeamData* ClanWarsData::GetTeamData(bool first) {
  size_t index = first ? 0 : 1;
  // Null also when the list is too short, as for the second team while one is listed.
  return Extra() && index < Extra()->teams.size() ? &Extra()->teams[index] : nullptr;
}

int ClanWarsData::GetCurrentWarTier() const { return Extra() ? Extra()->tier : 0; }

int ClanWarsData::GetScore(bool mine) const {
  return !serverDetails ? 0 : mine ? serverDetails->yourScore : serverDetails->enemyScore;
}

ClanWarDetails::WarArenaData* ClanWarsData::GetArenaData(int index) {
  return Extra() && index >= 0 && index < int(Extra()->arenas.size()) ? &Extra()->arenas[index] : nullptr;
}

std::string ClanWarsData::GetClanWarOwnerTeamId() const { return Extra() ? Extra()->ownerTeamId : ""; }

std::string ClanWarsData::GetClanWarStartDateString() const { return Extra() ? Extra()->warStartedAt().ToIso() : ""; }
