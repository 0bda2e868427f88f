#pragma once
#include "data/pvp_events/MatchResultSummary.h"
#include "engine/world/component.h"
#include "rules/matches/definitions/MultiplayerEvent.h"
#include "services/Reply.h"

class Building;
namespace Veltrin::TaskManaging {
class Task;
}

// Keeps the events between players that there are, the game's own and those of the server's board, and what others did
// to the player's defence while he was away.
class MultiplayerEventsController : public Component {
 public:
  static constexpr const char* MULTIPLAYER_EVENTS_BOARD_COLLECTION_NAME = "multiPlayerEventsBoard";
  using EventPtr = std::shared_ptr<MultiplayerEvent>;
  using Summary = std::shared_ptr<MatchResultSummary>;
  using Summaries = std::vector<Summary>;
  static Ref<MultiplayerEventsController> Instance;
  static Event<> OnNewMultiplayerResultsRequestEnds;

  int maxResultsSummariesLogLength = 30;
  DESCRIBED_CLASS(MultiplayerEventsController)

  const std::vector<MultiplayerEvent*>& GetAllLocalEvents() const { return localMultiplayerEvents_; }
  const std::vector<EventPtr>& GetCachedEventsFromServer() const { return serverCachedEvents_; }
  MultiplayerEvent* GetLocalEvent(const std::string& id) const;
  MultiplayerEvent* GetCachedEventFromServer(const std::string& id) const;
  MultiplayerEvent* Find(const std::string& id) const;    // of either kind
  std::vector<MultiplayerEvent*> GetKnownEvents() const;  // of both kinds
  // Whose defence must be placed anew for the season that runs.
  std::vector<MultiplayerEvent*> GetOutdadedEvents() const;

  // Answers in any case; without the server with what was known.
  void RetrieveMultiplayerEventsBoardEntries(Reply<const std::vector<EventPtr>&> answer = {});
  void RetrieveAndUpdateMultiplayerEvent(MultiplayerEvent& event, Reply<bool> answer);
  void ClearExpiredMultiplayerEventsData(bool local);

  void CheckForNewMultiplayerResults();
  bool TryRegisterNewMatchResult(const Summary& summary);
  bool ThereAreNewMatchResults() const { return !listOfNewMatchResults_.empty(); }
  int CountNewMatchResults() const { return int(listOfNewMatchResults_.size()); }
  // The new ones, the newest first. Processed they move into the saved log, which then held the others.
  Summaries ProcessAndRetrieveNewMultiplayerResults(bool process, Summaries& log, int& fameDifference);
  void CompletelyRemoveMatchResult(const MatchResultSummary& summary);
  bool CanBeAvenged(const MatchResultSummary& attack) const;
  // Rankings learn scores from uploads of the city: asks for one where they go by what has happened.
  void UpdateAllLeaderboardsScores(LeaderboardUptdateTrigger trigger) const;
  static int GetFameFromResults(const Summaries& results);
  static void ClaimOnlineMatchReward(MatchResultSummary& summary);  // the caller saves

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  static BaseMatch* EventOf(const MatchSnapshot& match);  // of the board; none until it is there
  void TakeBoard(const std::vector<MultiplayerEventBoardEntry>& entries);
  void TakeAttack(int64_t number, const std::string& told);  // by the server
  void KeepOwnFight(const MultiplayerEvent& event, MatchResult& result);
  void MakeRoomInLog(int coming);
  void OnBuildingTask(Building& building, Veltrin::TaskManaging::Task& task);
  std::vector<MultiplayerEvent*> localMultiplayerEvents_;
  std::vector<EventPtr> serverCachedEvents_;
  std::vector<EventPtr> leftTheBoard_;  // somebody may still fight in them
  bool knowsBoard_ = false;             // asked for without its window, too
  Summaries listOfNewMatchResults_;
  int64_t lastAttack_ = 0;  // of those that wait
};
