#pragma once
#include "data/enums/ResourceTypes.h"
#include "rules/city/CityEntities.h"
#include "rules/rewards/RandomReward.h"

class RewardsRegistry;

// What every level of the city gives, by the level that was left.
class CityLevelUpRewardsSO : public DataAsset {
 public:
  struct Level {
    std::vector<RewardCollection> fixedRewards;
    std::vector<RandomReward> randomRewards;
    int lootMetaLevel = 1;
    DESCRIBED(Level)
  };
  std::vector<Level> levels;  // none in the file: those of Balance/CityRewards.csv
  DESCRIBED_CLASS(CityLevelUpRewardsSO)

 protected:
  void OnLoaded() override;
};

// The city's experience, which is the player's own, and the sums over its buildings. Levels count from 0.
class CityTotals {
 public:
  explicit CityTotals(const CityEntities& entities) : entities_(entities) {}

  AssetRef<CityLevelUpRewardsSO> levelUpRewards;
  // Experience, the level now, the share of it that is earned, whether it is new, and where it came from.
  Event<int, int, float, bool, Object*> OnAddXp;
  static Event<int> OnLevelUp;  // the new level
  DESCRIBED(CityTotals)

  void AddXp(int xp, Object* source);
  static int GetCityLevel();
  static int GetCityLevel(int experience);
  static float GetCityLevelProgress();
  static int GetExperienceToLevel(int level);
  static int GetTotalExperienceToLevel(int level);
  static int GetCityXP() { return GetCityTotalXP() - GetTotalExperienceToLevel(GetCityLevel()); }
  static int GetCityTotalXP();
  static int GetHqLevel();
  int GetMaxHqLevel() const;
  static int GetCityLevelForNextHq();  // as players read it, from 1 on; 0 when the headquarters can't grow

  using Amounts = OrderedMap<std::string, int>;  // by the resource's name
  int CalculateBuildingsCapacities(ResourceTypes type) const;
  std::shared_ptr<Amounts> GetAllMaxCapacities() const;
  int GetBaseProduction(ResourceTypes resource) const;  // an hour
  void CacheProduction();
  void CacheCapacity() { capacityDictionary = *GetAllMaxCapacities(); }
  static int GetCityBaseProduction(ResourceTypes resource);
  static int GetCityBaseCapacity(ResourceTypes type);
  float GetResidenceBonification() const;

  const CityLevelUpRewardsSO::Level* GetLevelRewards(int level) const;
  // Stored among the pending ones at once.
  RewardsRegistry GenerateCityLevelUpRewards(int level, bool storeInGiftRewards) const;
  static void ChangeName(const std::string& newName);

 private:
  const CityEntities& entities_;
  static inline Amounts productionDictionary, capacityDictionary;
};
