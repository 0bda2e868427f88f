#pragma once
#include "data/world_map/GameProgress.h"

struct GameData;

// The challenges beside the roads. A visit takes away what is won or over and brings new ones: normal ones every few
// hours, a harder one for so many wins. All of it is in the saved game before any of it is shown.
class MapChallenges {
 public:
  using Challenge = std::shared_ptr<RandomMatchSnapshot>;
  struct News {
    Challenge won;                     // since the last visit; it has left the saved game
    int normalWins = 0, hardWins = 0;  // towards a harder one, before that win
    Challenge epic, hard;
    std::vector<Challenge> normal;
  };
  static News Renew(GameData& game, DateTime now);

  // How many are due. With reset, wins that have reached their number are spent on one more.
  static int CheckCreationConditionsForHardAndEpicChallenges(GameProgress& progress, MatchDifficulties difficulty,
                                                             bool resetChallengesWon);
  static int CheckCreationConditionsForNormalChallenges(GameData& game, DateTime now);
};
