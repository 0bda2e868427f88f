#pragma once
#include "engine/files/assets.h"

struct EquipableItemData;
struct EquipableItemDefinition;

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
  using Item = std::shared_ptr<EquipableItemData>;
  float WEAPON_SECONDARY_XP_MODIFIER = 1.5f;  // by which what an item is worth shrinks when it is melted down
  std::string table;                          // the levels' rows: "Balance/ForgeWeapons"
  std::vector<Level> levels;
  float GetStatsMultiplier(int level) const;
  float GetSellPriceMultiplier(int level) const;
  float GetGoldMultiplier(int metalevel) const;
  int GetForgeStone(int metalevel) const;

  int GetExpToASelectLevel(const EquipableItemData& item, int level) const;  // from there to the next
  int GetExpToNextLevelFromWeapon(const EquipableItemData& item) const;
  int GetXPForItemAndLevel(const EquipableItemData& item, int level) const;  // what that step is worth to another item
  int GetExpRemainToMaxLevel(const EquipableItemData& item) const;
  int GetMeltedExp(const EquipableItemData& item) const;  // of a plain item, before what it has learnt
  int GetWildCardExp(const EquipableItemDefinition& wildCard, const EquipableItemData& main) const;
  int GetExpToSumFromWeapon(const std::vector<Item>& weapons, const EquipableItemData& main) const;
  // Of the bar that shows the way to the next level: 0 to 1.
  float GetExpBarRatio(const EquipableItemData& item) const;
  float GetExpGainBarRatio(const EquipableItemData& main, const std::vector<Item>& secondary) const;
  static const ForgeWeaponSO* Load();
  DESCRIBED_CLASS(ForgeWeaponSO)

 protected:
  void OnLoaded() override;

 private:
  const Level& AtLevel(int level) const;
  float StepOf(const EquipableItemData& item, int level) const;
};
