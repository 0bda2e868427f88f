#pragma once
#include "data/enums/UnlockTypes.h"

struct BuildingData;
struct FighterData;

// What bringing old saves up to date must ask of the game's rules. The start-up hands in an implementation.
class MigrationRules {
 public:
  struct Unlock {
    UnlockTypes type;
    int value;
  };
  struct Division {
    int fameToFallDivision = 0;
    int fameToAscendDivision = 0;
  };
  virtual ~MigrationRules() = default;

  // Gladiators. Heroes have a table of their own.
  virtual std::vector<Unlock> GetUnlocks(const FighterData& fighter, int metaLevel) = 0;
  virtual std::vector<std::string> GetRandomSkills(bool passive, FighterData& fighter, int count) = 0;
  virtual void GenerateFighterFixedSkills(FighterData& fighter) = 0;
  virtual int MaxTraining() = 0;
  virtual void ResetTrainingLost(FighterData& fighter) = 0;
  virtual float GetExpProgressInOldData(const FighterData& fighter) = 0;  // 0 to 1 within the level
  virtual float GetExpOfLevelStart(const FighterData& fighter, int metaLevel) = 0;

  // The city.
  virtual int GetCityLevel(int xp) = 0;
  // What the building's levels gave, from the first one on; none where the kind is not in use.
  virtual std::optional<std::vector<int>> GetXpGains(const BuildingData& building) = 0;
  virtual bool GiveBackOrbCost(const BuildingData& statue) = 0;  // false where the kind is not in use

  virtual std::vector<Division> OldLeague() = 0;  // before clans came; may be empty
  virtual std::vector<Division> NewLeague() = 0;
};
