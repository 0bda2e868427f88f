#pragma once
#include "data/enums/TaskTypes.h"
#include "engine/base/event.h"
#include "rules/gladiators/levels/FighterExperience.h"
#include "rules/gladiators/levels/FighterUnlockTables.h"

// Experience, levels, ranks, health and training of gladiators. Levels count from 0 on one scale, ten to a rank.
class FighterLevels : public FighterExperience, public FighterUnlockTables {
 public:
  using LevelData = FighterData::LevelData;
  static constexpr int LEVELS_PER_RANK = FighterData::LEVELS_PER_RANK;
  static constexpr int MAX_RANKS_PLAYER = FighterData::MAX_RANKS_PLAYER;
  static constexpr int MAX_RANKS_WITH_OFFSET = 6;  // of enemies
  static constexpr int MAX_HERO_ASCENSION_LEVEL = FighterData::MAX_HERO_ASCENSION_LEVEL;
  static constexpr int FIGHTER_NAME_MAX_LENGH = 30;
  static constexpr float fighterPowerDifferenceBetweenLevels = 15.5f;  // power that counts as one level

  Event<FighterData&, int> OnAddExpHandler;      // as much as was given
  Event<FighterData&, float> OnHealthModified;   // 0 to 1
  Event<const LevelData&, int, bool> onLevelUp;  // total experience, whether it was a promotion
  Event<FighterData&> OnGladiatorLevelUp;        // for achievements: promotions do not count

  void AddExp(FighterData& fighter, int experience, bool consumable);
  void SetTotalExp(FighterData& fighter, int total);
  static bool IsLastLevel(const FighterData& fighter);
  void ForceLevelUp(FighterData& fighter);
  void ForcePromoteFighter(FighterData& fighter);
  static LevelData GetPromotedLevel(const LevelData& level) { return GetLevelDataFromMetaLevel(level.metaLvl + 1); }
  static LevelData GetLevelData(int rank, int level);
  static LevelData GetLevelDataFromMetaLevel(int metaLevel);
  static int GetMaxMetalevel(bool playerAchievable);
  // Grants what the present level brings. A skill slot opened earlier raises its skill instead.
  void AddUnocksAndUpgradeSkills(FighterData& fighter);

  void ModifyHealth(FighterData& fighter, float normalizedHealth);

  // When a trained gladiator next loses a point; nothing changes while a booster protects it.
  static void SetTrainingLost(FighterData& fighter, float seconds);
  static void SetTrainingLost(FighterData& fighter, DateTime date);
  static void ResetTrainingLost(FighterData& fighter);

  static TaskTypes GetFighterCurrentTask(const FighterData& fighter);
  static int GetNumberOfAvailableFighters();  // of the player, free to fight and on their feet
  static constexpr float FIT = 0.6f;          // health; whoever has less is badly wounded, and no help in a fight
  static int GetNumberOfFitGladiators();      // free to fight
  static int GetNumberOfHurtGladiators(float healthThreshold);  // free, with less health than that
  static std::string GetUnlockTypeIcon(UnlockTypes type);

  static std::string GetReadableRank(int metaLevel);
  static std::string GetReadableMetaLevel(int metaLevel);
  static std::string GetReadableRankAndMetaLevel(int metaLevel);
  static std::string GetReadableAscension(int ascensionLevel);
};
