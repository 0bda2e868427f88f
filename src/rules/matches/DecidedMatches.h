#pragma once
#include "data/matches/MatchResult.h"
#include "engine/base/event.h"

class BaseMatch;

// A fight is decided with its last death; its result is written down when the winners have cheered. Until then a file
// keeps it: whatever ends the game in between, home makes up for it.
class DecidedMatches {
 public:
  static Event<const MatchResult&> OnDecided;  // for what may not be there any more when it is written down
  // Both stand in no file: whoever runs events knows them, or answers none until the server has sent the event.
  static inline std::function<BaseMatch*(const MatchSnapshot&)> stageOfEvent, eventOfBoard;

  static std::string Keep(std::shared_ptr<MatchResult> result);  // answers the name by which it is known here
  static void OnWrittenDown(const std::string& id);              // in the same step as what it has changed
  static bool IsWrittenDown(const std::string& id);              // and nothing after it
  static bool AreAny();                                          // of the player's
  // One of them whose match is known; whether it was won. The saved game names only the last: save before the next.
  static bool WriteDown();
};
