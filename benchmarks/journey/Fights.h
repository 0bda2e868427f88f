#pragma once
#include "School.h"
#include "data/enums/MatchDifficulties.h"

// Goes to the map and fights: the road first, then what there is every day, then whatever is left. Fights run by
// themselves, and are watched at double speed.
class Fights {
 public:
  Fights(PlayedGame& game, Diary& diary) : game_(game), diary_(diary) {}
  bool FightOne();
  const std::string& WhyNot() const { return whyNot_; }

 private:
  bool FightCampaign(MatchDifficulties difficulty);
  bool FightChallenge();
  bool FightEvent();
  bool FightLeague();
  bool StandsInArena();
  void Place(const std::vector<School::Gladiator>& team);
  // With the health that he asks of whom he sends first.
  bool Play(Diary::Fight fight, float health = School::SOUND);
  void PlayRounds(float health);
  PlayedGame& game_;
  Diary& diary_;
  std::string whyNot_;
  std::map<std::string, float> lastRatio_;  // by mission
  std::map<std::string, int> tried_;
  int leagueToday_ = 0, today_ = 0;
};
