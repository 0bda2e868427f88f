#pragma once
#include "data/clan_wars/ClanWarDetails.h"
#include "data/enums/ResourceTypes.h"
#include "data/serialization/SerializedDictionary.h"

ENUM(ClanWarState, int32_t, None, Searching, InWar, Ended = 10, CalculateWarResults, InPreview)

DICTIONARY(ResourceTypesIntDictionary, ResourceTypes, int)

// One clan war as the device keeps it: what the backend says of it, and what the player won.
struct ClanWarsData {
  static constexpr int MAX_WINNING_XP = 10;
  static constexpr int MAX_WINNING_FAME = 1300;

  ResourceTypesIntDictionary winningResources;  // war tokens
  int winningXp = 0;
  int winningFame = 0;
  std::optional<ClanWarDetails> serverDetails;
  ClanWarState clanWarState = ClanWarState::None;
  int64_t ClanWarsOrderDateInTicks = 0;  // before which the player gives no new order
  DateTime ClanWarsOrderDate() const { return DateTime(ClanWarsOrderDateInTicks, DateKind::Utc); }

  // Brief details leave what is known of teams and arenas in place.
  void SetClanWarsDetails(const ClanWarDetails& downloaded);
  void SetWinningResources(ResourceTypes type, int amount) { winningResources[type] = amount; }
  void AddWinningResources(ResourceTypes type, int amount);
  int GetWinningResources(ResourceTypes type) const;
  void AddWinningXP(int xp) { winningXp = std::min(winningXp + xp, MAX_WINNING_XP); }
  int GetWinningXP() const { return winningXp; }
  void AddWinningFame(int fame) { winningFame = std::min(winningFame + fame, MAX_WINNING_FAME); }
  int GetWinningFame() const { return winningFame; }

  int GetLastEventSeen() const;
  void ForceDownloadClanWarsDetails();
  bool IsCompatible(int version) const;
  bool HasExpired(DateTime serverTime, TimeSpan length) const;
  bool IsTheSameClanWars(const ClanWarDetails& other) const;
  ClanWarDetails::WarTeamData* GetTeamData(bool first);
  int GetCurrentWarTier() const;
  int GetScore(bool mine) const;
  ClanWarDetails::WarArenaData* GetArenaData(int index);
  std::string GetClanWarOwnerTeamId() const;  // empty without extra data, as is the next
  std::string GetClanWarStartDateString() const;
  DESCRIBED(ClanWarsData)

 private:
  ClanWarDetails::ExtraData* Extra();
  const ClanWarDetails::ExtraData* Extra() const { return const_cast<ClanWarsData*>(this)->Extra(); }
};
