#pragma once
#include "data/clan_wars/ClanWarDetails.h"

// The members whom the server plays: each comes two or three times on the day of the fights and attacks where it
// helps most, or where the clan's officers want it. What they do follows from the war and the time alone, however often
// somebody looks.
class WarLife {
 public:
  // The lead in strength of team 0 counts in its favour; persons fight for themselves, and officers give orders.
  WarLife(ClanWarDetails& war, double lead, std::vector<std::string> persons, std::vector<std::string> officers)
      : war_(war), lead_(lead), persons_(std::move(persons)), officers_(std::move(officers)) {}
  int LiveThrough(DateTime from, DateTime until);  // how many fights there were

 private:
  struct Attack {
    int64_t ticks;
    size_t who;  // among the participants
    uint32_t seed;
  };
  std::vector<Attack> Plan(DateTime from, DateTime until) const;
  void Fight(const Attack& attack);
  int ChooseGoal(int team, DateTime now, class Random& chance) const;  // -1: none
  ClanWarDetails& war_;
  double lead_;
  std::vector<std::string> persons_, officers_;
};
