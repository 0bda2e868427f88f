/*
 * Builds gladiators for a made-up player from a seed. MakeOne draws a single one at a given level:
 * look, rarity, experience, worn items and skills, and takes the power last. Make searches for the
 * level at which each of the first three reaches its share of the wanted power, with training and
 * forged items where levels are not enough, then fills the school with weaker ones modelled on
 * those three. The helpers draw from Random::General(), so the order of the draws is part of the
 * result.
 */
#include "rules/rivals/GrownGladiators.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "rules/gladiators/skills/FighterSkills.h"
#include "rules/items/QevEquipableItemManager.h"

namespace {
constexpr int BEST = 3;
constexpr int TOP_LEVEL = FighterData::LEVELS_PER_RANK * FighterData::MAX_RANKS_PLAYER - 1;
constexpr int WEAKEST = 110;  // power of a gladiator on its first day

// Null when no group is open at this level, or when the drawn group has no look of the drawn
// rarity and none under Rarity::NONE either.
const CharacterInfo* DrawLook(int hqLevel, Rarity rarity) {
  const FighterTypeUnlockSO& table = FighterTypeUnlockSO::Get();
  auto groups = table.GetUnlocksGroups(hqLevel);
  std::erase_if(groups, [](auto* group) { return group->comingSoon; });
  if (groups.empty()) return nullptr;
  const auto* group = Random::General().Pick(groups);
  for (Rarity wanted : {rarity, Rarity::NONE}) {
    auto looks = table.GetUnlockedFighters(hqLevel, group->fighterType, wanted, group->unlockGroup);
    if (!looks.empty()) return Random::General().Pick(looks);
  }
  return nullptr;
}

// Wealth 0.5 gives 2 plus or minus 0.8, so 1, 2 or 3 after rounding. At the ends the clamp keeps
// the result between R1 and the highest allowed.
Rarity DrawRarity(float wealth, Rarity highest) {
  float drawn = wealth * 4 + Random::General().Range(-0.8f, 0.8f);
  return Rarity(std::clamp(RoundToEven(drawn), int(Rarity::R1), int(highest)));
}

// One of the two that each slot offers.
void Teach(FighterData& fighter) {
  FighterManager::Instance().skills.GenerateFighterFixedSkills(fighter);
  for (bool passive : {false, true}) {
    const auto& offered = passive ? fighter.fixedPassiveSkills : fighter.fixedActiveSkills;
    for (int slot = 0; slot < (passive ? FighterSkills::PASSIVE_SLOTS : FighterSkills::ACTIVE_SLOTS); ++slot) {
      // Slot numbers are added to the first unlock of the kind, so the unlocks of one kind must
      // follow one another in the enum.
      auto unlock = UnlockTypes(int(passive ? UnlockTypes::PassiveSkill1 : UnlockTypes::ActiveSkill1) + slot);
      // The offers lie in pairs: slot 1 takes index 2 or 3. A list that is too short leaves the
      // slot untaught.
      size_t pick = size_t(2 * slot + Random::General().Range(0, 2));
      if (fighter.HasUnlock(unlock) && pick < offered.size())
        fighter.AddNewSkill(offered[pick], passive, fighter.GetUnlockLevel(unlock));
    }
  }
}

// The power is refreshed here because Make compares it right afterwards.
void Train(FighterData& fighter) {
  fighter.training = FighterSettings::Get().maxTraining;
  FighterManager::RefreshPower(fighter, false);
}

// Whoever has learned all grows on with what he wears.
void ForgeItems(FighterData& fighter, int wanted) {
  // Forges for real and does not only calculate: each call leaves the items at the level tried, or
  // at the highest that their kind allows.
  auto powerAt = [&](int level) {
    for (auto& item : fighter.GetAllItems())
      if (auto* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath))
        item->SetLevel(std::min(level, kind->equipmentInfo.maxForgeLevel));
    FighterManager::RefreshPower(fighter, false);
    return fighter.power;
  };
  // Halves the range down to the lowest level that is strong enough. If none is, it ends at
  // MAX_FORGE_LEVEL.
  int low = 0, high = EquipableItemData::MAX_FORGE_LEVEL;
  while (low < high) {
    int middle = (low + high) / 2;
    if (powerAt(middle) >= wanted)
      high = middle;
    else
      low = middle + 1;
  }
  // The last level tried need not be the one found, so that one is set again.
  powerAt(low);
}

// Has a generator of its own, so making an id takes no draw from the one that shapes the
// gladiator.
std::string IdOf(uint32_t seed) {
  Random chance(seed);
  std::string id;
  for (int length : {8, 4, 4, 4, 12}) {
    if (!id.empty()) id += '-';
    for (int i = 0; i < length; ++i) id += "0123456789abcdef"[chance.Range(0, 16)];
  }
  return id;
}

float WealthOf(int metaLevel) { return float(metaLevel) / TOP_LEVEL; }
}  // namespace

GrownGladiators::Fighter GrownGladiators::MakeOne(int hqLevel, int metaLevel, float wealth, uint32_t seed) {
  // Must stand before the first draw and live until the return, as the helpers take no generator
  // from here.
  SeededDraws own(seed);
  auto fighter = std::make_shared<FighterData>();
  fighter->id = IdOf(seed);
  fighter->InitializeInventory();
  fighter->rarity = DrawRarity(wealth, Rarity::R4);
  const CharacterInfo* look = DrawLook(hqLevel, fighter->rarity);
  if (!look) return nullptr;
  fighter->type = look->gladiatorType;
  fighter->visualPrefab = look->visualPrefab;
  fighter->cityPrefab = look->cityPrefab;
  fighter->combatPrefab = look->combatPrefab;
  fighter->lvlData = FighterLevels::GetLevelDataFromMetaLevel(metaLevel);
  fighter->initialRank = Random::General().Range(0, fighter->lvlData.rank + 1);
  auto& levels = *FighterLevels::ExpModule();
  // Experience lies within the first nine tenths of the level: from 100 to 200 it is 100 to 190.
  // The max covers a level after which the total no longer rises.
  float begins = levels.GetLevelTotalExp(metaLevel), ends = levels.GetLevelTotalExp(metaLevel + 1);
  fighter->totalExperience = int(begins + std::max(0.0f, ends - begins) * Random::General().Value() * 0.9f);
  fighter->training = Random::General().Range(0, FighterSettings::Get().maxTraining / 2 + 1);
  fighter->GetSkillGenerationSeed();
  FighterStatueEquipmentOptions worn;
  for (Rarity* rarity :
       {&worn.rightItemRarity, &worn.leftItemRarity, &worn.util1Rarity, &worn.util2Rarity, &worn.helmetRarity})
    *rarity = DrawRarity(wealth, Rarity::R5);
  FighterManager::Instance().customization.RandomCustomizationForFighterData(
      *fighter, {.removeVisualPrefabsBecauseOfRarity = true, .options = worn});
  // Neighbouring seeds lie 8 apart here, so the items of two gladiators have different ids as long
  // as each wears at most 8.
  uint32_t item = seed * 8;
  for (auto& its : fighter->GetAllItems()) its->id = IdOf(++item);
  Teach(*fighter);
  FighterManager::RefreshPower(*fighter, false);
  return fighter;
}

std::vector<GrownGladiators::Fighter> GrownGladiators::Make(int count, int hqLevel, int power, uint32_t seed) {
  std::vector<Fighter> all;
  int best = 0;
  for (int i = 0; i < count; ++i) {
    // Each seed has a block of 64 numbers, one for each gladiator.
    uint32_t own = seed * 64 + uint32_t(i);
    if (i < BEST) {
      if (i > 0 && power - best < WEAKEST / 2) break;  // who has just begun has no more of them
      // The lowest level at which it is strong enough; each makes up for those before it.
      int wanted = (power - best) / (BEST - i), low = 0, high = TOP_LEVEL;
      while (low < high) {
        int middle = (low + high) / 2;
        // The same seed at every step: only level and wealth differ, and the gladiator made after
        // the search is the one that was tried.
        auto tried = MakeOne(hqLevel, middle, WealthOf(middle), own);
        if (!tried) return all;
        (tried->power >= wanted ? high : low) = tried->power >= wanted ? middle : middle + 1;
      }
      all.push_back(MakeOne(hqLevel, low, WealthOf(low), own));
      if (!all.back()) break;
      // Still too weak after the search means that levels alone do not suffice.
      if (all.back()->power < wanted) Train(*all.back());
      if (all.back()->power < wanted) ForgeItems(*all.back(), wanted);
      best += all.back()->power;
    } else {
      // The first of the rest has 92% of its model's level, the next 84%, and from the ninth on
      // 30%. A model at level 40 gives 36 first. All three models exist here, since the loop
      // breaks when one of them fails.
      int level = all[size_t(i % BEST)]->lvlData.metaLvl * (100 - std::min(70, 8 * (i - BEST + 1))) / 100;
      all.push_back(MakeOne(hqLevel, level, WealthOf(level), own));
    }
  }
  std::erase(all, nullptr);
  return all;
}
