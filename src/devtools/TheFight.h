#pragma once
#include "data/gladiators/FighterData.h"
#include "devtools/Cheats.h"
#include "rules/matches/CombatManager.h"

// What cheats for fights work on. A fault while nobody fights.
struct TheFight {
  static CombatManager& Running() {
    if (!CombatManager::Instance || !CombatManager::Instance->Arena.Initialized) throw Cheats::Fault{"nobody fights"};
    return *CombatManager::Instance;
  }
  static std::string NameOf(const AbstractFighter& fighter) { return fighter.GetFighterName(); }  // as players see it
  static AbstractFighter& Find(const std::string& name) {
    for (AbstractFighter* fighter : Running().GetFighters())
      if (NameOf(*fighter) == name) return *fighter;
    throw Cheats::Fault{"nobody here is called \"" + name + "\""};
  }
};
