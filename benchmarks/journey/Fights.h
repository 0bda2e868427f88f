#pragma once
#include "School.h"
#include "data/enums/MatchDifficulties.h"

// Goes to the map and fights: the road first, then what there is every day, then whatever is left. Fights run by
// themselves and are watched at double speed, but he leads those of a mission that beat him, or all.
class Fights {
 public:
  Fights(PlayedGame& game, Diary& diary, bool leadsAll) : game_(game), diary_(diary), leadsAll_(leadsAll) {}
  bool FightOne();
  const std::string& WhyNot() const { return whyNot_; }

 private:
  bool FightCampaign(MatchDifficulties difficulty);
  bool FightChallenge();
  bool FightEvent();
  bool FightLeague();
  bool StandsInArena();
  void Place(const School::Team& team);
  bool Play(Diary::Fight fight, const School::Team& team, bool leads = false);
  void PlayRounds(const School::Team& first);
  PlayedGame& game_;
  Diary& diary_;
  bool leadsAll_;
  std::string whyNot_;
  std::map<std::string, float> lastRatio_;                   // by mission, or challenge
  std::map<std::string, std::set<School::Classes>> beaten_;  // line-ups, by mission
  std::map<std::string, int> tried_;
  int leagueToday_ = 0, today_ = 0;
};
