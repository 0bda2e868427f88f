/*
 * Keeps a gladiator's figures consistent as skills, unlocks, items and ascension change. Skills
 * live in two maps, active and passive, and the passive flag picks one through GetSkillList in
 * each skill method. Levels are stored from 0, so absence has to be told apart from level 0 by
 * SkillExist or HasUnlock. The described fields also drive CreateCopy, so a field left out of that
 * list is not copied unless it is done by hand.
 */
#include "data/gladiators/FighterData.h"

#include "engine/base/guid.h"
#include "engine/base/log.h"
#include "engine/base/random.h"

DESCRIBE(FighterData::LevelData) {
  type.Name("FighterData.LevelData");
  FIELDS(metaLvl, lvl, rank);
}

DESCRIBE(FighterData) {
  FIELDS(id, name, totalExperience, power, training, rarity, visualPrefab, combatPrefab, cityPrefab, type, inventory,
         normalizedHealth, lvlData, initialRank, activeSkills, passiveSkills, unlocks, savableSkinConfig, isAI,
         AImetalevelTweak, trainingLostDate, heroNumberOfPackagesPayed, isTrainingBoosterActive, skillGenerationSeed,
         fixedSkillsGenerated, someSkillHasBeenRevealed, skillRevealIndex, heroAscensionLevel, isHeroTestFigther,
         fixedActiveSkills, fixedPassiveSkills, CurrentHeat, enemyCustomModifiers);
  type.NoneWhenEmpty({"name", "visualPrefab", "combatPrefab", "cityPrefab"});
}

FighterData::FighterData() : id(NewGuid()) {}

FighterData::FighterData(const LevelData& level) : id(NewGuid()), lvlData(level) {}

std::shared_ptr<FighterData> FighterData::CreateCopy() const {
  // The constructor draws a new id, which the described id then overwrites. The modifier isn't
  // described and needs its own line; newUnlocks and metalevelReference start afresh in the copy.
  auto copy = std::make_shared<FighterData>();
  CopyFields(StaticType(), copy.get(), this);
  copy->m_eloModifier = m_eloModifier;
  return copy;
}

void FighterData::ModifyHeroAscensionLevel(int level) {
  // Levels count from 0, so the top one is 49: 60 becomes 49 and -3 becomes 0.
  heroAscensionLevel = std::clamp(level, 0, MAX_HERO_ASCENSION_LEVEL - 1);
}

float FighterData::GetAscensionProgress() const {
  // The level counts from 0, so level 0 already gives 1/50 = 0.02 and level 49 gives 1.
  return std::clamp(float(heroAscensionLevel + 1) / MAX_HERO_ASCENSION_LEVEL, 0.0f, 1.0f);
}

void FighterData::InitializeInventory() {
  inventory.Init({{SlotType::Head, 1},
                  {SlotType::LeftWeapon, 1},
                  {SlotType::RightWeapon, 1},
                  {SlotType::Utility1, 1},
                  {SlotType::Utility2, 1}},
                 false);
}

FighterData::ItemPtr FighterData::GetItem(SlotType slot) const {
  // Null when nothing is found for the slot; callers check before they use it.
  auto items = inventory.FindItemsBySlotType(slot);
  return items.empty() ? nullptr : items.front();
}

std::string FighterData::GetCacheThumbnailHash() const {
  // Empty slots and a missing skin add nothing: a bare gladiator at meta level 12 gives just "12".
  std::string hash = std::to_string(lvlData.metaLvl);
  for (SlotType slot : {SlotType::LeftWeapon, SlotType::RightWeapon, SlotType::Head})
    if (ItemPtr item = GetItem(slot)) hash += item->objPath;
  if (savableSkinConfig) hash += savableSkinConfig->Digest();
  return hash;
}

int FighterData::GetSkillLevel(const std::string& skill, bool passive, bool human) const {
  const Skills& skills = GetSkillList(passive);
  auto found = skills.find(skill);
  // A stored 2 reads as 3 for humans. A missing skill gives 0 either way, which without the human
  // flag looks the same as an owned skill at level 0.
  return found == skills.end() ? 0 : found->second + human;
}

void FighterData::AddNewSkill(const std::string& skill, bool passive, int level) {
  // An owned skill keeps its level; only a warning is logged.
  if (SkillExist(skill, passive))
    return Log::Warning(
        "You are triying to add an skill {0} Passive: {1} already owned by this fighter. You should call SkillExist "
        "before calling this method.",
        skill, passive);
  GetSkillList(passive)[skill] = level;
}

void FighterData::LevelUpSkill(const std::string& skill, bool passive, int level) {
  if (!SkillExist(skill, passive))
    return Log::Warning(
        "You are triying to Level Up an skill which this fighter doesn't owns it. You should call SkillExist before "
        "calling this method.");
  int& owned = GetSkillList(passive)[skill];
  // Any level but -1 replaces the old one, even with a lower value.
  owned = level == -1 ? owned + 1 : level;
}

// The first call gives level 0, the next one level 1.
void FighterData::AddOrLevelUpSkill(const std::string& skill, bool passive) {
  if (SkillExist(skill, passive))
    LevelUpSkill(skill, passive);
  else
    AddNewSkill(skill, passive, 0);
}

void FighterData::RemoveSkill(const std::string& skill, bool passive) {
  if (!GetSkillList(passive).erase(skill))
    Log::Warning(
        "You are triying to remove an skill that isn't owned by this fighter. You should call SkillExist before "
        "calling this method.");
}

std::optional<std::string> FighterData::GetSkillAtIndex(int index, bool passive) const {
  const Skills& skills = GetSkillList(passive);
  // The range check must precede the iterator arithmetic, which is undefined past the end.
  if (index < 0 || index >= int(skills.size())) return std::nullopt;
  return (skills.begin() + index)->first;
}

void FighterData::LevelUpSkillByIndex(int index, bool passive, int level) {
  if (auto skill = GetSkillAtIndex(index, passive))
    LevelUpSkill(*skill, passive, level);
  else
    Log::Error("[ERROR] Skill index is major than registered skills. Passives: {1}", index, passive);
}

void FighterData::RevealSkill(int index) {
  someSkillHasBeenRevealed = true;
  skillRevealIndex = index;
}

void FighterData::RegisterFixedSkills(const std::string& first, const std::string& second, bool active) {
  auto& skills = active ? fixedActiveSkills : fixedPassiveSkills;
  // Each call appends a pair, so the third fills places 4 and 5. Nothing is replaced;
  // ClearFixedSkills has to run before a new set is registered.
  skills.push_back(first);
  skills.push_back(second);
}

int FighterData::GetSkillGenerationSeed() {
  // The range starts at 1 because 0 marks a seed not drawn yet. The seed is a described field, so
  // copies made after the draw share it.
  if (skillGenerationSeed == 0) skillGenerationSeed = Random::General().Range(1, 9999);
  return skillGenerationSeed;
}

bool FighterData::HasUnlock(UnlockTypes unlock, int level) const {
  auto found = unlocks.find(unlock);
  return found != unlocks.end() && (level == -1 || found->second == level);
}

// -1 keeps an absent unlock apart from one held at level 0; ArmorLevel folds both into 0.
int FighterData::GetUnlockLevel(UnlockTypes unlock) const {
  auto found = unlocks.find(unlock);
  return found == unlocks.end() ? -1 : found->second;
}

void FighterData::AddOrUpgradeUnlock(UnlockTypes unlock, int level) {
  // This check must come before the assignment below, which creates the entry. Only a first unlock
  // joins newUnlocks; a higher level of a known one does not.
  if (!HasUnlock(unlock))
    newUnlocks.push_back(unlock);
  else if (unlocks[unlock] == level)
    Log::Warning(
        "[WARNING] You are unlocked an unlock: {0} with the same value as the already registered. Check data for "
        "errors.",
        EnumName(unlock));
  unlocks[unlock] = level;
}

bool FighterData::IsNewUnlock(UnlockTypes unlock) const {
  return std::find(newUnlocks.begin(), newUnlocks.end(), unlock) != newUnlocks.end();
}

// Unlocks already held keep their level. The missing ones enter at 0 and count as new until
// ClearNewUnlocksList.
void FighterData::AddHeroUnlocks() {
  for (auto unlock : {UnlockTypes::ActiveSkill1, UnlockTypes::ActiveSkill2, UnlockTypes::PassiveSkill1,
                      UnlockTypes::PassiveSkill2, UnlockTypes::PassiveSkill3})
    if (!HasUnlock(unlock)) AddOrUpgradeUnlock(unlock, 0);
}
