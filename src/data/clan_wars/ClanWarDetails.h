/*
 * Holds a clan war as nested plain records: the war has optional extra data, that has teams and
 * arenas, and those have orders and attackers. Moments are stored as tick counts, and small
 * methods turn them into UTC dates on demand, so there is no second copy to keep in step.
 * ClanWarsData keeps one such record and merges later ones into it.
 */
#pragma once
#include "data/clan_wars/Participant.h"
#include "engine/base/date.h"
#include "engine/files/json.h"

// One clan war as one clan, and one player of it, sees it. Moments are in ticks since the year 1; 0 is unset.
struct ClanWarDetails {
  struct WarOrder {
    std::string playerId;
    int orderType = 0;
    int targetIndex = 0;
    std::string extraData;
    DateTime time;
    int64_t timeInTicks = 0;
    std::string ToString() const;
    DESCRIBED(WarOrder)
  };

  // Serves both the running war, in ExtraData, and the finished one, in ClanWarHistory.
  struct WarTeamData {
    std::string teamId;
    std::string teamName;
    int warPoints = 0;
    std::string bannerBase64;
    int totalRank = 0;
    int totalPrestige = 0;
    int memberCount = 0;
    int xp = 0;
    std::vector<WarOrder> orders;
    std::string ToString() const;
    DESCRIBED(WarTeamData)
  };

  // Stands in an arena's list of attackers, and in ClanWarHistory for the war as a whole.
  struct WarAttackerEntry {
    std::string id;
    std::string name;
    int score = 0;
    int attackCount = 0;
    int state = 1;
    bool isYourTeam = true;
    int64_t nextAttackTicks = 0;
    std::string ToString() const;
    DESCRIBED(WarAttackerEntry)
  };

  // One capture point; 1 and 2 are the two teams.
  struct WarArenaData {
    int score = 0;  // above 0 favours team 1
    float multiplier = 1, multiplier1 = 1, multiplier2 = 1;
    int deadZone1 = 10, deadZone2 = 10;
    int clamp1 = 50, clamp2 = 50;
    int fame = 65, fame1 = 65, fame2 = 65;
    float heat1 = 0, heat2 = 0;
    int64_t lastEventSeen = 0;
    int64_t heatTime1InTicks = 0, heatTime2InTicks = 0;
    std::vector<WarAttackerEntry> attackers;
    int64_t nextAttackTicks = 0, nextAttackTicks2 = 0;
    int64_t lastStateChangeTicks = 0;
    // An unset 0 comes out as the first moment of the year 1, not as a missing date; the same goes
    // for the other methods like it.
    DateTime lastStateChange() const { return DateTime(lastStateChangeTicks, DateKind::Utc); }
    DateTime heatTime1() const { return DateTime(heatTime1InTicks, DateKind::Utc); }
    DateTime heatTime2() const { return DateTime(heatTime2InTicks, DateKind::Utc); }
    DESCRIBED(WarArenaData)
  };

  struct WarPlayer {
    std::string id;
    int playerPower = 0;
    std::string ToString() const;
    DESCRIBED(WarPlayer)
  };

  // One entry of the log, in spite of the plural; the list is ExtraData::eventLogs.
  struct EventLogs {
    std::string teamId;
    std::string playerId;
    int arena = 0;
    int64_t time = 0;
    AnyJson extra;
    DESCRIBED(EventLogs)
  };

  // What both clans share.
  struct ExtraData {
    std::string ownerTeamId;  // the clan that this record belongs to
    // ClanWarsData hands on the low 32 bits of this as the last event seen, and sets it to 0 to
    // force a download.
    int64_t lastEventEpoch = 0;
    int deadZone = 10;
    int clamp = 50;
    int compatVersion = 0;
    int tier = 0;
    int yourXP = 0;
    int yourFame = 0;
    // When ClanWarsData merges later news, maxXP, maxFame, endDateInTicks, eventLogs and
    // maxPointsPerArena keep the values they had.
    int maxXP = 0;
    int maxFame = 0;
    std::vector<WarTeamData> teams;  // first the clan that set the war up
    std::vector<WarArenaData> arenas;
    int64_t warStartedAtInTicks = 0;
    int64_t endDateInTicks = 0;
    // No value is distinct from an empty list.
    std::optional<std::vector<EventLogs>> eventLogs;
    int maxPointsPerArena = 0;
    DateTime warStartedAt() const { return DateTime(warStartedAtInTicks, DateKind::Utc); }
    DateTime endDate() const { return DateTime(endDateInTicks, DateKind::Utc); }
    std::string ToString() const;
    DESCRIBED(ExtraData)
  };

  int yourScore = 0;
  int enemyScore = 0;
  int xp = 0;
  int fame = 0;
  int reward1 = 0;
  int reward2 = 0;
  int reward3 = 0;
  // Decides whether ClanWarsData takes extraData and participants from this record when it already
  // holds one.
  bool isDetailed = false;
  bool isParticipant = false;
  std::optional<ExtraData> extraData;
  int64_t timeLeftInTicks = 0;  // the moment at which the war ends
  int64_t lastHeartbeatInTicks = 0;
  std::optional<std::vector<Participant>> participants;

  // Falls below zero once the end has passed, and lies far below it while the field is still 0.
  TimeSpan timeLeft() const { return DateTime(timeLeftInTicks, DateKind::Utc) - DeviceClock::UtcNow(); }
  DateTime lastHeartbeat() const { return DateTime(lastHeartbeatInTicks, DateKind::Utc); }
  std::string ToString() const;
  DESCRIBED(ClanWarDetails)
};
