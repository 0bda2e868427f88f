#pragma once
#include "data/migrations/MigrationRules.h"
#include "data/player/GameData.h"

// What migrations put right in old gladiators.
class GladiatorRepairs {
 public:
  GladiatorRepairs(GameData& game, MigrationRules& rules) : game_(game), rules_(rules) {}

  // Adds what the levels should have unlocked, and takes away skills beyond what is unlocked.
  void FixUnlocksAndSkills();
  void FixSkill(FighterData& fighter, MigrationRules::Unlock unlock, UnlockTypes type, int skillIndex, bool passive);
  void UniteResistances();
  void GenerateFixedSkills();
  void ReplaceTaunt();
  void ReplaceOfferedTaunt();

  void MoveExperienceToNewCurve();
  void RemoveTrainingLostTasks();
  void TrainEverybody();

  void NameCityTemplates();
  void ReplaceLooks();
  void FixSkinConfigsBecauseOfBandages();
  void FixHairBearColors();

 private:
  void LimitSkills(FighterData& fighter, bool passive);
  void RemoveTrainingLostTasks(Veltrin::TaskManaging::TaskManagerData::Tasks& tasks);
  GameData& game_;
  MigrationRules& rules_;
};
