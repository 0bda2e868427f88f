/*
 * Describes a map challenge and tells whether it stands on a given path, in a city and at a
 * difficulty.
 */
#include "data/matches/RandomMatchSnapshot.h"

DESCRIBE(RandomMatchSnapshot) {
  // Brings in the inherited fields, so only the new ones are listed.
  type.Base<MatchSnapshot>();
  FIELDS(pathTransformId, cityTransformId, endDate);
}

bool RandomMatchSnapshot::MatchWithPath(const std::string& pathId, const std::string& cityName,
                                        MatchDifficulties wanted) const {
  return pathId == pathTransformId && cityName == cityTransformId && wanted == difficulty;
}
