#pragma once
#include "CityWork.h"
#include "Fights.h"
#include "School.h"

// Four sittings a day of five to ten minutes; the first of all takes twenty.
class FreePlayer {
 public:
  FreePlayer(uint32_t seed, std::string folder, bool leadsFights);
  void Play(int days);
  bool IsClean() const { return diary_.IsClean(); }

 private:
  void Sit(double seconds, double away);
  void Leave(Sitting& sitting);
  static inline const DateTime BEGINS{2026, 5, 4, 7};
  Random chance_;
  PlayedGame game_;
  Diary diary_{BEGINS};
  CityWork city_{game_, diary_};
  School school_;
  Fights fights_;
};
