#pragma once
#include "data/gladiators/FighterData.h"
#include "data/tasks/Task.h"

class FighterStats;

// What the main page of a gladiator tells and allows, apart from how it looks.
struct GladiatorPage {
  struct Progress {
    float value = 0;
    std::string text;
  };
  Progress health, growth;
  std::string healing, training, learning;  // what it is busy with, and for how long
  bool isHero = false;
  bool isAscending = false;  // a hero beyond its last level: growth counts ascensions
  bool isAtTop = false;      // nothing is left to reach
  bool canHeal = false, canTrain = false, canSell = false;
  bool canGrow = false;  // a level, a rank, an ascension
  std::string growthKey;
  std::string refusal;                                  // why no house takes it, although it is ready
  std::string noHealing, noTraining, noGrowth, noSale;  // why each of them can't be

  static GladiatorPage Of(FighterData& fighter, FighterStats& stats);
};

// The timed tasks of gladiators, which the city keeps.
namespace GladiatorTasks {
using TaskPtr = std::shared_ptr<Veltrin::TaskManaging::Task>;
TaskPtr Find(const FighterData& fighter, TaskTypes type);
std::string Describe(const FighterData& fighter, TaskTypes type);  // with the time that is left; empty without one
}  // namespace GladiatorTasks

// What a gladiator is doing, as lists tell it.
struct GladiatorStatus {
  std::string icon, key;
  static GladiatorStatus Of(const FighterData& fighter);
};

// How gladiators are called wherever they are shown.
namespace GladiatorWords {
std::string GetGladiatorName(const FighterData& fighter);  // heroes have theirs in every language
std::string RankAndLevel(int metaLevel);
}  // namespace GladiatorWords
