#pragma once
#include "core/trade/Offer.h"
#include "data/enums/StatType.h"
#include "data/gladiators/FighterData.h"
#include "data/resources/QevResourcesCollection.h"
#include "rules/gladiators/levels/FighterUnlockTables.h"

// What a step up changes: the next one, or the one that was just taken.
struct GrowthStep {
  struct Stat {
    StatType type = StatType::ATTACK;
    std::string icon;
    int from = 0, to = 0;
  };
  bool isPromotion = false, isAscension = false;
  std::string from, to;  // "Level 3", in the player's language
  int fromPower = 0, toPower = 0;
  std::vector<Stat> stats;
  std::vector<FighterUnlockTables::UnlockEntry> unlocks;

  static GrowthStep Next(const FighterData& fighter);
  static GrowthStep Taken(const FighterData& fighter);
};

// What the player can do for the next step, and what it costs.
struct GrowthOffer : Offer {
  enum class Action { Nothing, LevelUp, Package, Ascend, Finish, Celebrate };  // Celebrate: its time is over
  Action action = Action::Nothing;  // the seconds of Finish are those that are left
  std::string titleKey;
  int packages = 0, allPackages = 0;  // of a hero's level: bought, and in all

  static GrowthOffer Of(FighterData& fighter);
};

// Taking the offers that a hero has for itself; false when nothing has happened.
class HeroGrowth {
 public:
  static bool BuyPackage(FighterData& hero);
  static bool Ascend(FighterData& hero);
};
