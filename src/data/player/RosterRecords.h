#pragma once
#include "data/gladiators/FighterData.h"
#include "data/tasks/TaskManagerData.h"

// The part of a saved game that keeps the gladiators: who is there, who can be hired, what they may still learn, and
// how strong they are together. Gladiators are shared: whoever got one changes it in place.
struct RosterRecords {
  static constexpr int NUM_FIGHTERS_FOR_AVERAGE = 3;
  using Fighter = std::shared_ptr<FighterData>;
  using Fighters = std::vector<Fighter>;

  Fighters fighters;
  Fighters fightersToHire;
  OrderedMap<std::string, std::vector<std::string>> pendingSkillsToSelect;  // skills to choose from, by gladiator
  int pendingSkillsLevel = 0;                                               // of the latest choice
  Fighter pendingFighterToHire;                                             // hired, not yet presented
  // Groups of gladiators that may appear, by how they were opened.
  std::vector<int> unlockedFightersByInApp;  // bought and not yet delivered
  std::vector<int> unlockedGladiatorsByInApp;
  std::vector<int> unlockedFighters;
  OnlineTaskManagerData taskSaveGame;
  bool isCorvessaAvailable = false;

  void AddFighter(Fighter fighter);
  Fighter GetFighter(const std::string& id) const;
  void RemoveFighter(const Fighter& fighter);
  void SetFighters(Fighters all) { fighters = std::move(all); }
  void AddFighterNewSkill(int index, const std::string& skill, bool isPassive);
  void RemoveFighterSkill(int index, const std::string& skill, bool isPassive);
  void OrderPlayerFightersByPower();
  TaskTypes GetFighterCurrentTask(const FighterData& fighter) const;  // NONE without one
  bool IsFreeToFight(const FighterData& fighter) const;               // also when finished work waits for a touch
  void SetFightersName();
  const std::string& GetFightersName() const { return fightersName; }
  bool IsCorvessaAvailable() const { return isCorvessaAvailable; }

  int GetFightersAverageMetalevel() const;
  Fighters GetBest3Fighters(bool includeHeroes) const;
  int GetBestFightersAverageMetalevel() const;
  int GetBestFighterMetalevel() const;
  int GetBestFightersPower(bool mean) const;
  int GetFightersPowerAverage() const;
  int GetFightersTweakedMetalevel() const;

  void ClearFightersToHire() { fightersToHire.clear(); }
  void SetFightersToHire(Fighters all) { fightersToHire = std::move(all); }
  void RemoveFighterToHire(const Fighter& fighter) { std::erase(fightersToHire, fighter); }
  bool ThereIsAPendingFighterToHire() const { return pendingFighterToHire != nullptr; }
  const Fighter& GetPendingFighterToHire() const { return pendingFighterToHire; }
  void SetPendingFighterToHire(Fighter fighter) { pendingFighterToHire = std::move(fighter); }
  void RemovePendingFighterToHire() { pendingFighterToHire = nullptr; }

  void AddPendingSkill(const std::string& id, std::vector<std::string> skills, int skillsLevel);
  bool FighterHasPendingSkills(const std::string& id) const { return pendingSkillsToSelect.contains(id); }
  const std::vector<std::string>* GetPendingSkills(const std::string& id) const;
  auto& GetAllPendingSkills() { return pendingSkillsToSelect; }
  int GetPendingSkillsLevel() const { return pendingSkillsLevel; }
  void RemovePendingSkills(const std::string& id) { pendingSkillsToSelect.erase(id); }
  void ClearAllPendingSkills() { pendingSkillsToSelect.clear(); }

  bool IsFighterUnlocked(int unlockGroup) const;
  void RegisterNewFighterUnlocked(int unlockGroup);
  void RegisterNewFighterUnlockedByInApp(int unlockGroup);
  void AddToUnlockGroup(int unlockGroup);
  bool IsThisFigtherUnlockByInApp(int unlockGroup) const;
  void RemoveFigtherUnlockedByInApp(int unlockGroup) { std::erase(unlockedFightersByInApp, unlockGroup); }
  bool ThereIsNewFighterTypeUnlockByInApp() const { return !unlockedFightersByInApp.empty(); }

 private:
  std::string fightersName;  // of all, with commas between
};
