#pragma once
#include "data/matches/MatchSnapshot.h"

// A match that has been paid for and not been fought.
struct OngoingMatch {
  std::shared_ptr<MatchSnapshot> matchSnapshot;
  std::string id;  // in DecidedMatches, of the last match that was settled here
  std::string matchSnapshotUploadId;
  std::string attackerId;
  std::string defenderId;
  bool finished = false;
  DESCRIBED(OngoingMatch)
};
