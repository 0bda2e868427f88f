#pragma once
#include "data/city/BuildingData.h"
#include "data/city/GeneralBonusData.h"
#include "data/enums/StatType.h"

// The part of a saved game that keeps the city: buildings, resources, statues and bonuses.
struct CityRecords {
  static constexpr const char* HEADQUARTER_NAME = "Headquarters";
  using Building = std::shared_ptr<BuildingData>;
  using Bonus = std::shared_ptr<BonusData>;
  using Buildings = OrderedMap<std::string, Building>;

  OrderedMap<std::string, int> resources;  // by ResourceTypes name
  OrderedMap<std::string, int> orbs;
  Buildings buildings;
  OrderedMap<std::string, uint32_t> removedObstacles;  // the keys alone count
  OrderedMap<std::string, bool> unlockedResources;
  OrderedMap<std::string, uint32_t> statuesOwned;
  std::vector<Bonus> sculptorStatuesBonuses;
  BonusData::Group globalStatueBonuses;
  std::vector<std::shared_ptr<GeneralBonusData>> generalBonuses;
  std::vector<Bonus> clanDonationsBonuses;
  Building buildingStatueCache;  // what the sculptor's window is working on
  Bonus buildingStatueCacheBonusData;

  void AddBuilding(const std::string& id, Building building);
  void RemoveBuilding(const std::string& id) { buildings.erase(id); }
  Building GetBuilding(const std::string& id) const;
  Buildings& GetAllBuildings() { return buildings; }
  std::vector<Building> GetBuildingsByName(const std::string& prefabName) const;
  std::vector<int> GetBuildingLevels(const std::string& prefabName) const;
  int GetHqLevel() const;

  bool IsObstacleRemoved(const std::string& id) const { return removedObstacles.contains(id); }
  void RemoveObstacle(const std::string& id) { removedObstacles[id] = 0; }
  bool IsResourceUnlocked(ResourceTypes type) const;
  void UnlockResource(const std::string& key);
  void SetResources(OrderedMap<std::string, int> amounts) { resources = std::move(amounts); }
  void SetOrbs(OrderedMap<std::string, int> counts) { orbs = std::move(counts); }

  // Statues by the id of their kind.
  uint32_t GetOwnedStatues(const std::string& statue) const;
  void AddStatue(const std::string& statue, uint32_t quantity) { statuesOwned[statue] += quantity; }
  void SetStatues(const std::string& statue, uint32_t quantity) { statuesOwned[statue] = quantity; }
  void UseStatue(const std::string& statue, uint32_t quantity);  // refused when there are fewer

  void AddSculptorStatueBonus(Bonus bonus) { sculptorStatuesBonuses.push_back(std::move(bonus)); }
  void RemoveSculptorStatueBonus(const Bonus& bonus);
  Bonus GetStatueBonusData(const std::string& statueId) const;
  void RegisterGlobalStatueBonus(const BonusData& bonus) { globalStatueBonuses.RegisterBonus(bonus); }
  void RemoveGlobalStatueBonus(const BonusData* bonus) { globalStatueBonuses.RemoveBonus(bonus); }

  void AddDonationsBonus(Bonus bonus, const std::string& donationId, float value, ResourceTypes resource,
                         DateTime expirationDate);
  void RemoveDonation(const std::string& bonusId);
  bool HasSomeDonationActive() const { return !clanDonationsBonuses.empty(); }
  Bonus GetDonationBonusData(const std::string& bonusId) const;

  void AddGeneralBonus(const GeneralBonusData& bonus);  // one for each reason and type
  void RemoveGeneralBonus(const GeneralBonusData& bonus);
  void ForgetLostStatues();  // general bonuses of statues that do not stand in this city
  std::shared_ptr<GeneralBonusData> GetGeneralBonus(GeneralBonusReason reason, BonusTypes type) const;
  std::shared_ptr<GeneralBonusData> GetGeneralBonus(const std::string& sourceId) const;

  // Additive bonuses are summed; the others multiply what they leave, from 1.
  float GetAccumulatedBonus(BonusTypes type, const BonusData::Group& statues, bool additive,
                            const std::string& property = "") const;
  float GetGlobalAccumulatedBonus(BonusTypes type, bool additive, const std::string& property = "") const;
  float GetAccumulatedDonationsBonuses(BonusTypes type, bool additive, const std::string& property = "") const;
  // For stats with the names of their assets; those without a bonus are missing.
  OrderedMap<StatType, float> GetGlobalAccumulatedStatsBonus(
      const std::vector<std::pair<StatType, std::string>>& stats) const;

  void AddCacheStatueBuilding(Building statue) { buildingStatueCache = std::move(statue); }
  const Building& GetCacheStatueBuilding() const { return buildingStatueCache; }
  void RemoveCacheStatueBuilding() { buildingStatueCache = nullptr; }
  void AddCacheBonusData(Bonus bonus);  // none leaves the old one
  const Bonus& GetCacheBonusData() const { return buildingStatueCacheBonusData; }
  void RemoveCacheBonusData() { buildingStatueCacheBonusData = nullptr; }
};
