#pragma once
#include "data/matches/MatchSnapshot.h"
#include "engine/base/date.h"

class MultiplayerEvent;
struct GameData;
struct MatchResultSummary;
struct MultiplayerEventData;
struct UserInfo;

// The snapshots of fights between players: one side attacks, the computer leads the defence that the other has placed.
class OnlineMatches {
 public:
  using Snapshot = std::shared_ptr<MatchSnapshot>;
  using Fighters = std::vector<std::shared_ptr<FighterData>>;
  // By difficulty, the upper end excluded.
  static constexpr int MIN_METALEVEL_VARIATION_FOR_MP_DUMMY_NORMAL = -2,
                       MAX_METALEVEL_VARIATION_FOR_MP_DUMMY_NORMAL = 2;
  static constexpr int MIN_METALEVEL_VARIATION_FOR_MP_DUMMY_HARD = 3, MAX_METALEVEL_VARIATION_FOR_MP_DUMMY_HARD = 4;
  static constexpr int MIN_METALEVEL_VARIATION_FOR_MP_DUMMY_EPIC = 5, MAX_METALEVEL_VARIATION_FOR_MP_DUMMY_EPIC = 7;

  static Snapshot GenerateOnlineMatch(MultiplayerEvent& event, const UserInfo& enemyUserInfo,
                                      const MultiplayerEventData& enemyEventData, const GameData& enemyGameData,
                                      MatchDifficulties difficulty, DateTime serverDateTime,
                                      const std::string& idOfMatchSummaryIfRenvenge);
  // Against somebody invented, when there is nobody else.
  static Snapshot GenerateOnlineMatchWithDummyEnemy(MultiplayerEvent& event, DateTime serverDateTime,
                                                    MatchDifficulties difficulty);
  // In which the player places his own defence.
  static Snapshot GenerateMultiplayerEventConfigMatch(MultiplayerEvent& multiplayerEvent, DateTime serverDateTime);
  // The header, and one side as its record has it; whose defence it is decides about the arena.
  static void GeneratePartialOnlineMatch(MatchSnapshot& newMatch, MultiplayerEvent& multiplayerEvent,
                                         const MultiplayerEventData* enemyMultiplayerEventData,
                                         MatchDifficulties difficulty, const Fighters& fighters,
                                         DateTime serverDateTime, const UserInfo& who, bool isPlayer);
  static std::shared_ptr<MatchPlayerInfo> GenerateDummyPlayer(const MatchPlayerInfo& realPlayerReference,
                                                              MatchDifficulties difficulty);
  static int GetMetaLevelDifficultyVariationForDummyEnemies(MatchDifficulties difficulty);
  // For an attack on the player, by what the attackers had left.
  static int GetHardsCoindsForOnlineMatchs(const MatchResultSummary& summary);

 private:
  static void Finish(MatchSnapshot& match, const MultiplayerEvent& event, MatchDifficulties difficulty);
};
