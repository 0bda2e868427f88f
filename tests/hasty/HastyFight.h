#pragma once
#include "Trial.h"

// One fight led by a hasty player, with FightWatch looking on. Then its film must go as it went. The seed decides on
// the fight and on the player's temper.
class HastyFight : public Trial {
 public:
  HastyFight(uint32_t seed, std::string folder) : Trial(std::move(folder)), seed_(seed) {}
  std::string Play() override { return Play(nullptr); }
  std::string PlayAgain(const Steps& steps) override { return Play(&steps); }

 private:
  std::string Play(const Steps* steps);
  std::string Fight(const Steps* steps) const;
  std::string ShowFilm() const;
  bool HasRounds() const;
  std::string Film() const { return folder_ + "/film.json"; }
  uint32_t seed_;
};
