#pragma once
#include "rules/gladiators/heroes/HeroFigtherSO.h"

// What the tokens of each kind are for.
ENUM(HeroTokenType, int32_t, ASTORAN_TOKEN, MINOTAUR_TOKEN, CORVESSA_TOKEN)

// All heroes, and what their levels and ascensions cost: "Balance/HeroLevels".
class HeroFightersUnlocks {
 public:
  using Heroes = std::vector<const HeroFigtherSO*>;
  struct LevelUpData {
    QevResourcesCollection::List costPerPackage;
    int numberOfPackages = 1;  // up to the next level
    float time = 0;            // in seconds
    int m_ascensionCosts = 0;  // in tokens, by ascension; a column beside the levels
    DESCRIBED(LevelUpData)
  };
  static const HeroFightersUnlocks& Get();
  Heroes heroes;
  std::vector<LevelUpData> levelUpData;

  const HeroFigtherSO* GetHeroByName(const std::string& name) const;
  const FighterStats* GetHeroStats(const std::string& name) const;  // to clone
  int GetCurrentLevelTotalPackages(int level) const { return Level(level).numberOfPackages; }
  const QevResourcesCollection::List& GetCurrentPackageCost(int level) const { return Level(level).costPerPackage; }
  Heroes GetAllHeroes() const { return GetGroup(ResourceTypes::ASTORAN_HERO_TOKEN); }
  Heroes GetAllCriatures() const { return GetGroup(ResourceTypes::VIZUDAZOD_HERO_TOKEN); }
  Heroes GetCorvessa() const { return GetGroup(ResourceTypes::CORVESSA_TOKEN); }
  // While a hero of their group is missing or can still ascend.
  bool CanReceiveMoreTokensOfType(HeroTokenType type) const;
  std::vector<ResourceTypes> GetAllHerosResources() const;
  // Of the next ascension; none, with an error, for others than heroes.
  std::optional<QevResourcesCollection> GetAscensionCost(const FighterData& fighter) const;

 private:
  const LevelUpData& Level(int level) const;
  Heroes GetGroup(ResourceTypes token) const;
};
