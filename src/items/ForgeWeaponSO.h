#pragma once
#include "engine/files/assets.h"

// What a forge level makes of an item: the one table "ForgeWeaponsData".
class ForgeWeaponSO : public DataAsset {
 public:
  struct Level {
    float xpMultiplier = 1;
    float statsMultiplier = 1;
    int baseValue = 0;
    float rarityMultiplier = 1;
    float goldMultiplier = 1;
    int forgeStone = 0;
    float sellPriceMultiplier = 1;
    DESCRIBED(Level)
  };
  std::string table;  // the levels' rows: "Balance/ForgeWeapons"
  std::vector<Level> levels;
  float GetStatsMultiplier(int level) const;
  float GetSellPriceMultiplier(int level) const;
  static const ForgeWeaponSO* Load();
  DESCRIBED_CLASS(ForgeWeaponSO)

 protected:
  void OnLoaded() override;

 private:
  const Level& AtLevel(int level) const;
};
