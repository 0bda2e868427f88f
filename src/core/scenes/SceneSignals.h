#pragma once
#include "engine/base/event.h"

struct GameData;
struct MatchResult;
struct MatchSnapshot;
struct SerializableChainedMatch;
struct UserInfo;
enum class MatchDifficulties : int32_t;

// Another player to fight: anybody of like strength, or, with an enemy, that very one.
struct OpponentWish {
  std::string eventId;
  MatchDifficulties difficulty{};
  std::string enemyUserId;
  std::string revengeOf;  // the summary of the match that is avenged
  bool firstCandidate = false;
};

// What the game's flow tells every room of the scene that runs, and what they ask of it.
struct SceneSignals {
  static Event<const UserInfo&> SceneInitialized;  // with whose scene it is
  static Event<> SceneExit;                        // a scene change has begun

  static Event<> WantsHome;  // also from another player's city
  static Event<> WantsMap;
  static Event<> WantsClanWars;
  static Event<std::shared_ptr<MatchSnapshot>> WantsCombat;
  static Event<std::shared_ptr<MatchSnapshot>> WantsToExplore;              // the arena, before the fight is paid for
  static Event<std::shared_ptr<SerializableChainedMatch>, int> WantsStage;  // of a chained match
  static Event<const OpponentWish&> WantsOpponent;
  static Event<std::shared_ptr<MatchResult>> WantsReplay;
  static Event<std::shared_ptr<GameData>, std::shared_ptr<UserInfo>> WantsVisit;  // to that player's city
};
