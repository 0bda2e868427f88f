/*
 * Holds the outcome of a match in two layers: the whole match with its winner, loser and rewards,
 * and below it one result for each round, with the fighters split by who won. Winners and losers
 * are kept as a name and an id only, and their full data is looked up in the snapshot. Fields that
 * are saved stand beside some that live only in memory, so a new field is saved only once it is
 * also listed in the description.
 */
#pragma once
#include "data/matches/FighterResult.h"
#include "data/matches/MatchSnapshot.h"
#include "data/matches/ReplayMatchInfo.h"

// Declared only by name, which is enough for the shared pointers below.
class RewardsRegistry;

// How a match ended.
struct MatchResult {
  using FighterResult = ::FighterResult;
  using FighterResults = OrderedMap<std::string, FighterResult>;

  struct UserInfo {
    std::string name;
    std::string id;
    UserInfo() = default;
    // Copies just the name and the id, so a result can name a side without holding its fighters
    // and rounds.
    explicit UserInfo(const MatchPlayerInfo& side) : name(side.name), id(side.id) {}
    DESCRIBED(UserInfo)
  };

  struct RoundResult {
    int roundIndex = 0;
    // While this is unset, IAmTheWinner is false for everybody.
    std::optional<UserInfo> winner;
    std::optional<UserInfo> loser;
    int winnerFame = 0;
    int loserFame = 0;
    // By fighter id, as is the loser's map; ResultsOf decides which of the two belongs to a user.
    FighterResults winnerFightersResults;
    FighterResults loserFighterResults;

    void AddFighterResults(const FighterResult& result, bool win);
    bool IAmTheWinner(const std::string& userId) const { return winner && winner->id == userId; }
    const FighterResults& ResultsOf(const std::string& userId) const;
    const FighterResult* GetFighterResult(const std::string& fighterId, int round, const std::string& userId) const;
    DESCRIBED(RoundResult)
  };

  std::optional<UserInfo> winner;
  std::optional<UserInfo> loser;
  std::vector<RoundResult> roundResults;
  int totalWinnerFame = 0;
  int totalLoserFame = 0;
  // The accessors of both sides read through this pointer, so it has to be set before they are
  // called.
  std::shared_ptr<MatchSnapshot> matchSnapshot;
  SaveableRegistry fixedRewardsRegistry;
  SaveableRegistry randomRewardsRegistry;
  bool surrender = false;
  bool multiChests = false;
  bool simulated = false;
  std::shared_ptr<ReplayMatchInfo> replayInfo;
  int m_score = 0;

  // Not saved: a win that was not written down before, and the registries as the rules have loaded them.
  bool isFirstWin = false;
  // Goes with fixedRewardsRegistry: SetFixedsRewards resets it whenever the saved rewards are
  // replaced.
  std::shared_ptr<RewardsRegistry> loadedFixedRewardsRegistry;
  std::shared_ptr<RewardsRegistry> loadedRandomRewardsRegistry;

  bool IsWinner(const std::string& userId) const { return winner && winner->id == userId; }
  // With multiChests everybody gets a chest, the loser too. Otherwise it takes both a win and
  // random rewards that are not empty.
  bool BringsChest(const std::string& userId) const {
    return multiChests || (IsWinner(userId) && randomRewardsRegistry.HasRewards());
  }
  // The snapshot keeps ownership, so the pointer must not be held longer than the side lives
  // there. It is null when that side was not filled in.
  MatchPlayerInfo* GetAttackerInfo() const { return matchSnapshot->playerInfo.get(); }
  MatchPlayerInfo* GetDefenderInfo() const { return matchSnapshot->enemyInfo.get(); }
  MatchPlayerInfo* GetWinnerInfo() const { return SideOf(winner); }
  MatchPlayerInfo* GetLoserInfo() const { return SideOf(loser); }
  const RoundResult& GetRoundResult(int roundIndex) const;  // the last one past the end
  const FighterResults& GetAttackerFighterResults(int roundIndex) const;
  const FighterResults& GetDefenderFighterResults(int roundIndex) const;
  // One result for each gladiator of that user, over all rounds.
  FighterResults GetMergeRoundsFighterResults(const std::string& userId) const;
  int GetRoundsWon(const std::string& userId) const;
  void SetFixedsRewards(SaveableRegistry rewards);
  void SetReplayInfo(std::shared_ptr<ReplayMatchInfo> info) { replayInfo = std::move(info); }
  // Ask this first, since GetReplayInfo logs an error when it has only null to return.
  bool HasReplay() const { return replayInfo != nullptr; }
  std::shared_ptr<ReplayMatchInfo> GetReplayInfo() const;
  DESCRIBED(MatchResult)

 private:
  MatchPlayerInfo* SideOf(const std::optional<UserInfo>& user) const;
};
