#pragma once
#include "data/pvp_events/MatchResultSummary.h"
#include "data/pvp_events/MultiplayerEventData.h"
#include "data/pvp_events/PvpLogInfo.h"
#include "data/social/OnlineMessage.h"

struct FighterData;

// The part of a saved game that keeps matches against other players and the messages of the server.
struct MultiplayerRecords {
  using EventData = std::shared_ptr<MultiplayerEventData>;
  using Summary = std::shared_ptr<MatchResultSummary>;
  using Message = std::shared_ptr<OnlineMessage>;
  using LifeByFighter = OrderedMap<std::string, float>;

  std::vector<EventData> multiplayerEvents;
  OrderedMap<std::string, Summary> matchResultsLog;
  int onlineMatchesWin = 0;
  int onlineMatchesLost = 0;  // counts downwards
  std::string uniqueDeviceId;
  OrderedMap<std::string, OrderedMap<std::string, DateTime>> listOfLastFightsInEvents;  // by event and enemy
  OrderedMap<std::string, Message> onlineMessagesLog;
  PvpLogInfo pvpLog;

  EventData SearchMultiplayerEvent(const std::string& eventName) const;
  EventData FindOrMakeMultiplayerEvent(const std::string& eventName);
  void UpdateOrCreateMultiplayerEvent(EventData data);  // keeps the old one's scores and place
  void DeleteMultiplayerEvent(const std::string& eventName);
  std::vector<EventData> SearchFighterFromMultiplayerEvents(const FighterData& fighter) const;

  void RegisterMachsResultsInLog(const std::vector<Summary>& summaries);
  bool IsMatchResultSummaryAlreadyRegistered(const std::string& id) const { return matchResultsLog.contains(id); }
  std::vector<Summary> GetMatchResultsLog() const;  // newest first
  Summary GetMatchSummary(const std::string& id) const;
  Summary GetMatchSummaryUsingMatchSnapshotId(const std::string& snapshotId) const;
  void RemoveMatchSummary(const std::string& id) { matchResultsLog.erase(id); }

  // A match that was left unfinished is marked in the preferences, so that the mark outlives a killed game.
  static void SetFightersForOnGoingMatch(const LifeByFighter& lives, int famePenalty, const std::string& liveEventId);
  static bool ThereIsAnOnGoingMatch();
  static LifeByFighter GetFighterIdsForPenalty();
  static int GetFamePenalty();
  static std::string GetLiveEventForPenalty();  // or the one between players that counts the match; if any
  static void ClearFightersForOnGoingMatch();
  static void SetMultiplayerTimeOut(int value);
  static bool LastMultiplayerOverTimeOut();

  void AddPlayerToLastFightList(const std::string& eventId, const std::string& enemy, DateTime serverTime);
  TimeSpan CheckLastFight(const std::string& eventId, const std::string& enemy, DateTime serverTime) const;
  void ClearLastFights(const std::string& eventId, double secondsToClear, DateTime serverTime);

  void LogMultiplayerMatch(bool win) { win ? ++onlineMatchesWin : --onlineMatchesLost; }
  bool HasUniqueId() const { return !uniqueDeviceId.empty(); }
  const std::string& GetUniqueDeviceId() const { return uniqueDeviceId; }
  void SetNewUniqueDeviceId(const std::string& id) { uniqueDeviceId = id; }

  void RegisterOnlineMessagesInLog(const std::vector<Message>& messages);
  void RegisterSingleOnlineMessageInLog(const Message& message) { RegisterOnlineMessagesInLog({message}); }
  bool IsOnlineMessageAlreadyRegistered(const std::string& id) const { return onlineMessagesLog.contains(id); }
  Message GetOnlineMessage(const std::string& id) const;
  bool RemoveOnlineMessage(const std::string& id) { return onlineMessagesLog.erase(id) > 0; }
  void RemoveAllMessages() { onlineMessagesLog.clear(); }
  void RemoveExpiredMessages();                       // those whose action was performed
  std::vector<Message> GetOnlineMessagesLog() const;  // newest first, without the expired
};
