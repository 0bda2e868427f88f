#pragma once
#include "rules/fight/Arena.h"

// What FightWatch sees, besides the rules: the dead lie there, and whoever rests stands upright on his cell, posed as
// his conditions ask for, in the outfit that he came in, and keeps nothing that he had for the time of a skill.
class FightLooks {
 public:
  // What has looked wrong in him for three seconds; else nothing. Asked four times a second.
  std::string FaultOf(const AbstractFighter& who, const Arena::Fighters& all);

 private:
  struct Sight {
    std::string outfit;  // in which he rested first
    std::string fault;
    int looks = 0;  // that have seen it
  };
  std::map<const AbstractFighter*, Sight> sights_;
};
