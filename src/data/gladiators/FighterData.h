#pragma once
#include "data/enums/FighterTypes.h"
#include "data/enums/Rarity.h"
#include "data/enums/UnlockTypes.h"
#include "data/gladiators/SavableSkinConfig.h"
#include "data/items/EquipableItemData.h"
#include "data/items/Inventory.h"
#include "engine/base/date.h"

// One gladiator outside a fight: the player's own, a recruit, an enemy, a hero. What moves it between levels and ranks
// are the rules of the gladiators' folder; here are its figures and the small questions about them.
struct FighterData {
  static constexpr int LEVELS_PER_RANK = 10;
  static constexpr int MAX_RANKS_PLAYER = 5;
  static constexpr int MAX_HERO_ASCENSION_LEVEL = 50;

  struct LevelData {
    int metaLvl = 0;  // rank * LEVELS_PER_RANK + lvl
    int lvl = 0;      // within the rank
    int rank = 0;
    DESCRIBED(LevelData)
  };
  using Skills = OrderedMap<std::string, int>;  // id to level, from 0, in order of learning
  using ItemPtr = std::shared_ptr<EquipableItemData>;

  std::string id;
  std::string name;
  int totalExperience = 0;
  int power = 0;
  int training = 0;
  Rarity rarity = Rarity::R1;
  std::string visualPrefab;
  std::string combatPrefab;
  std::string cityPrefab;
  FighterTypes type = FighterTypes::SWORD_SHIELD;
  Inventory<EquipableItemData> inventory;
  float normalizedHealth = 1;
  LevelData lvlData;
  int initialRank = 0;
  Skills activeSkills;
  Skills passiveSkills;
  OrderedMap<UnlockTypes, int> unlocks;
  std::optional<SavableSkinConfig> savableSkinConfig;
  bool isAI = false;
  float AImetalevelTweak = 0;
  DateTime trainingLostDate;  // when the next point of training is lost
  int heroNumberOfPackagesPayed = 0;
  bool isTrainingBoosterActive = false;
  int skillGenerationSeed = 0;  // 0: not drawn yet
  bool fixedSkillsGenerated = false;
  bool someSkillHasBeenRevealed = false;
  int skillRevealIndex = 0;
  int heroAscensionLevel = 0;
  bool isHeroTestFigther = false;
  std::vector<std::string> fixedActiveSkills;  // two for each slot
  std::vector<std::string> fixedPassiveSkills;
  int CurrentHeat = 0;
  std::shared_ptr<std::vector<std::string>> enemyCustomModifiers;  // of a generated one: "HealthModifier x0.9"

  // Not saved.
  std::vector<UnlockTypes> newUnlocks;  // by the last level-up or promotion
  int metalevelReference = 0;           // for generated enemies: the match's level in place of their own
  float m_eloModifier = 1;

  FighterData();
  explicit FighterData(const LevelData& level);
  // With the same id; shares the custom modifiers.
  std::shared_ptr<FighterData> CreateCopy() const;

  int GetMetaLevel(bool humanReadable) const { return lvlData.metaLvl + humanReadable; }
  int GetCurrentRank(bool humanReadable) const { return lvlData.rank + humanReadable; }
  int GetRelativeLevel(bool humanReadable) const { return lvlData.lvl + humanReadable; }
  int GetAscensionLevel(bool humanReadable) const { return heroAscensionLevel + humanReadable; }
  int GetExp() const { return totalExperience; }
  void ModifyXp(int xp) { totalExperience = std::max(0, xp); }
  bool IsMaxLevelReached() const { return IsMaxLevelReached(lvlData.metaLvl); }
  static bool IsMaxLevelReached(int metaLevel) { return metaLevel + 1 == LEVELS_PER_RANK * MAX_RANKS_PLAYER; }
  bool IsFinalLevelReached() const { return lvlData.metaLvl + 2 == LEVELS_PER_RANK * MAX_RANKS_PLAYER; }
  static int GetMaxAscensionLevel(bool humanReadable) { return MAX_HERO_ASCENSION_LEVEL - !humanReadable; }
  bool IsMaxHeroAscensionReached() const { return IsMaxHeroAscensionReached(heroAscensionLevel); }
  static bool IsMaxHeroAscensionReached(int level) { return level + 1 >= MAX_HERO_ASCENSION_LEVEL; }
  void ModifyHeroAscensionLevel(int level);
  float GetAscensionProgress() const;
  void SetCurrentHeat(int heat) { CurrentHeat = std::max(0, heat); }

  bool IsHealed() const { return normalizedHealth == 1; }
  bool IsDead() const { return normalizedHealth == 0; }

  void InitializeInventory();  // one slot each for head, weapons and utilities
  bool AddItem(ItemPtr item) { return inventory.AddItem(std::move(item)); }
  bool AddItem(ItemPtr item, SlotType slot) { return inventory.AddItem(std::move(item), slot); }
  void RemoveItem(const ItemPtr& item) { inventory.RemoveItem(item, false); }
  ItemPtr GetItem(SlotType slot) const;
  std::vector<ItemPtr> GetAllItems() const { return inventory.FindItemsBySlotType(SlotType::Generic); }
  std::string GetCacheThumbnailHash() const;  // changes with whatever a thumbnail shows

  bool SkillExist(const std::string& skill, bool passive) const { return GetSkillList(passive).contains(skill); }
  Skills& GetSkillList(bool passive) { return passive ? passiveSkills : activeSkills; }
  const Skills& GetSkillList(bool passive) const { return passive ? passiveSkills : activeSkills; }
  int GetSkillLevel(const std::string& skill, bool passive, bool human) const;  // 0 when not owned
  void AddNewSkill(const std::string& skill, bool passive, int level);
  void LevelUpSkill(const std::string& skill, bool passive, int level = -1);  // -1: one up
  void AddOrLevelUpSkill(const std::string& skill, bool passive);
  void RemoveSkill(const std::string& skill, bool passive);
  std::optional<std::string> GetSkillAtIndex(int index, bool passive) const;
  void LevelUpSkillByIndex(int index, bool passive, int level = -1);
  void RevealSkill(int index);
  bool HasRevealedSkills() const { return someSkillHasBeenRevealed; }
  bool HasToGenerateFixedSkills() const { return !fixedSkillsGenerated && type != FighterTypes::HERO; }
  void RegisterFixedSkills(const std::string& first, const std::string& second, bool active);
  void ClearFixedSkills(bool active) { (active ? fixedActiveSkills : fixedPassiveSkills).clear(); }
  void SetFixedSkillsGenerated(bool generated) { fixedSkillsGenerated = generated; }
  int GetSkillGenerationSeed();  // drawn once in the gladiator's life

  bool HasUnlock(UnlockTypes unlock, int level = -1) const;  // -1: at any level, else at exactly that one
  int GetUnlockLevel(UnlockTypes unlock) const;              // -1 when absent
  void AddOrUpgradeUnlock(UnlockTypes unlock, int level);
  bool IsNewUnlock(UnlockTypes unlock) const;
  void ClearNewUnlocksList() { newUnlocks.clear(); }
  void AddHeroUnlocks();
  int ArmorLevel() const { return std::max(0, GetUnlockLevel(UnlockTypes::ArmorPart)); }

  bool HasTrainingLost() const { return training > 0 && trainingLostDate.IsSet() && !isTrainingBoosterActive; }
  DateTime GetTrainingLostDate() const { return trainingLostDate.ToUtc(); }
  void SetTrainingLostDate(DateTime date) { trainingLostDate = date; }
  void RemoveTrainingLostDate() { trainingLostDate = {}; }
  void DisableTrainingBoosterIfAny() { isTrainingBoosterActive = false; }

  std::string GetTypeForAnalytics() const { return EnumName(type) + "_" + visualPrefab; }
  static bool FighterDataPowerComparer(const FighterData& a, const FighterData& b) { return a.power > b.power; }

  DESCRIBED(FighterData)
};
