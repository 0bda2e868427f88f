#pragma once
#include <set>

#include "Diary.h"
#include "rules/city/CityManager.h"
#include "rules/city/levels/BuildingTaskProperty.h"

// What a sitting leaves to do: it ends, and then the player is away.
struct Sitting {
  DateTime end;
  double away = 0;  // seconds
  bool isLeaving = false;
  double Left() const { return (end - PlayedGame::Now()).TotalSeconds(); }
};

// Harvests, finishes and builds: whatever is missed most and takes as long as he is away.
class CityWork {
 public:
  CityWork(PlayedGame& game, Diary& diary) : game_(game), diary_(diary) {}
  bool Harvest();
  bool Finish();
  bool Build(const Sitting& sitting);
  void Trade();                    // what the stores can't hold any more becomes gold
  static double SecondsToReady();  // until the next work is done

 private:
  struct Step {
    Ref<Building> standing;  // none: a new one
    Building* kind;
    int level;
    const BuildingTaskProperty::BuildingTaskPropertyLevels* table;
    int Cost(ResourceTypes type) const;
  };
  std::vector<Step> FindSteps() const;
  static const Step* FindGoal(const std::vector<Step>& steps);
  static std::set<std::string> FindWanted(const std::vector<Step>& steps, const Step* goal);
  static float HowMissed(const Step& step, const std::set<std::string>& wanted);
  static float UsesSurplus(const Step& step);
  static bool AffordsLater(const Step& goal, const Step& step, double seconds);
  bool Begin(const Step& step);
  PlayedGame& game_;
  Diary& diary_;
};
