#pragma once
#include "data/enums/FighterTypes.h"
#include "data/enums/Rarity.h"
#include "data/enums/TaskTypes.h"
#include "data/enums/UnlockTypes.h"
#include "engine/base/curve.h"
#include "rules/items/effects/FighterStatModifierSO.h"

class AutoHelmetLootTable;
class AutoUtilLootTable;
class AutoWeaponLootTable;

// How a gladiator busy with a task of the city is shown.
struct FighterStatus {
  std::string key;
  TaskTypes taskType = TaskTypes::NONE;
  std::string icon;
  static const FighterStatus* GetStatusClass(const std::vector<FighterStatus>& all, TaskTypes type);
  DESCRIBED(FighterStatus)
};

// What a designer sets for all gladiators: "Fighters/Settings".
class FighterSettings : public DataAsset {
 public:
  static const FighterSettings& Get();

  bool autoLevelUp = false;  // as soon as the experience is there
  bool clampExp = false;     // fights give no more than the next level needs
  int maxTraining = 10;
  std::map<UnlockTypes, std::string> unlockIcons;
  std::vector<FighterStatus> fightersStatus;

  std::vector<std::string> armourLooks;  // colours that each level of the unlock changes: "bronze:steel"
  std::map<FighterTypes, std::vector<std::string>> armourPieces;  // what each level above the first adds to the outfit

  std::string allFightersSprite;
  std::map<Rarity, int> fighterCostsByRarity;  // hard coins
  std::map<Rarity, std::vector<SerializableFighterStatModifier>> modifiersByRarity;

  // From power to level, counted from 1; a class without a curve of its own takes the first.
  Curve powerMetalevelBase;
  Curve powerMetalevelForEnemyOneHand;
  Curve powerMetalevelForEnemyDual;
  Curve powerMetalevelForEnemySpear;
  Curve powerMetalevelForEnemyTwoHands;
  std::vector<AssetRef<FighterStatSO>> statsForAI;  // in place of the class's own
  std::map<StatType, float> m_eloStatWeights;

  int skillsToChoose = 2;
  std::vector<std::string> firstTwoSkills;  // that the first lessons offer
  std::vector<std::string> secondTwoSkills;

  AssetRef<AutoWeaponLootTable> weaponsLootTable;
  AssetRef<AutoHelmetLootTable> helmetsLootTable;
  AssetRef<AutoUtilLootTable> utils1LootTable;
  AssetRef<AutoUtilLootTable> utils2LootTable;
  DESCRIBED_CLASS(FighterSettings)
};
