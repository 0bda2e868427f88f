/*
 * Builds a gladiator's whole record from a class, a strength and a preset, and leaves to chance
 * what they don't settle. GenerateAIFighterData passes one record through steps whose order
 * matters: the class picks the power curve, the meta level that comes from it shifts the rarity,
 * and a skill slot is filled only once its unlock is on the record. Overrides are laid over the
 * preset for the name, the skin colours and the skills. The power and level helpers are static and
 * work without a record.
 */
#include "rules/gladiators/enemies/FighterBots.h"

#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/gladiators/skills/FighterSkills.h"

namespace {
constexpr int HIGHEST_SKILL_LEVEL = 3;

// How many levels an unlock is drawn from when a preset leaves it open.
int LevelsOf(UnlockTypes type) {
  // SetUnlocks uses the count as the open end of its draw, so 3 gives levels 0 to 2.
  if (FighterUnlockTables::IsSkill(type)) return 3;
  if (type == UnlockTypes::ArmorPart) return 5;
  if (type == UnlockTypes::UtilSlot) return 2;
  // Whatever gets this far has a single level, so a draw for it gives 0. The error doesn't stop
  // the generation.
  if (type > UnlockTypes::PassiveSkill3) Log::Error("[ERROR] Unrecognized UnlockType: {0}", EnumName(type));
  return 1;
}

// Heroes, ALL and classes whose own curve has no keys fall back to the base curve, so a class can
// be left without one in the settings.
const Curve& CurveOf(FighterTypes type) {
  const FighterSettings& settings = FighterSettings::Get();
  const Curve& own = type == FighterTypes::SWORD_SHIELD  ? settings.powerMetalevelForEnemyOneHand
                     : type == FighterTypes::DUAL_WEAPON ? settings.powerMetalevelForEnemyDual
                     : type == FighterTypes::SPEAR       ? settings.powerMetalevelForEnemySpear
                     : type == FighterTypes::TWO_HANDED  ? settings.powerMetalevelForEnemyTwoHands
                                                         : settings.powerMetalevelBase;
  return own.keys.empty() ? settings.powerMetalevelBase : own;
}

// A fraction above is the chance of one more.
Rarity DrawRarity(const FighterPresetSO& preset, int metaLevel) {
  Random& chance = Random::General();
  int drawn = chance.Range(int(preset.minRarity), int(preset.maxRarity) + 1);
  // With a curve value of 1.3, a chance of 0.5 makes 1.8 and adds 1, while 0.8 makes 2.1 and adds
  // 2. The clamp below keeps the sum within R1 to R5 however high the curve goes.
  if (const Curve& above = preset.raritiesAboveByLevel; !above.keys.empty())
    drawn += int(std::floor(above.At(float(metaLevel)) + chance.Value()));
  return Rarity(std::clamp(drawn, int(Rarity::R1), int(Rarity::R5)));
}

// The combat level's skill for each slot, where it names one, else the preset's.
template <class Slot, class List>
std::vector<Slot> Merge(const List& preset, const List* overrides) {
  // The longer list sets the number of slots. With one preset skill and two overrides of which
  // only the second names a skill, slot 0 keeps the preset's and slot 1 takes the override's.
  // Skill and level come from the same entry, so an override without a skill can't change just the
  // level.
  std::vector<Slot> slots(std::max(preset.size(), overrides ? overrides->size() : 0));
  for (size_t i = 0; i < slots.size(); ++i) {
    auto& from = overrides && i < overrides->size() && (*overrides)[i].skill ? *overrides : preset;
    if (i < from.size()) slots[i] = {from[i].skill.Get(), from[i].skillLevel};
  }
  return slots;
}
}  // namespace

FighterBots::Fighter FighterBots::GenerateAIFighterData(FighterTypes type, int metalevelReference,
                                                        const Strength& strength, const FighterPresetSO* preset,
                                                        bool isAI, int initialRank,
                                                        const FighterGenerationOverrideFields* overrides) {
  static const FighterPresetSO nothingSettled{};
  static const FighterGenerationOverrideFields nothingChanged{};
  // Two fallbacks in turn: the default asset, then an empty preset if that one can't be loaded.
  // Together with the empty overrides they spare the code below any null checks.
  if (!preset) preset = Assets::Load<FighterPresetSO>("DefaultFighterPreset");
  if (!preset) preset = &nothingSettled;
  if (!overrides) overrides = &nothingChanged;

  auto fighter = std::make_shared<FighterData>();
  fighter->InitializeInventory();
  // The preset's class beats the one asked for. ALL must become a real class before SetLevel,
  // which looks up the power curve by class.
  fighter->type = preset->type.value_or(type);
  if (fighter->type == FighterTypes::ALL) fighter->type = FighterTypes(Random::General().Range(0, 4));
  fighter->initialRank = initialRank;
  fighter->isAI = isAI;
  fighter->metalevelReference = metalevelReference;
  SetLevel(*fighter, strength, *preset);
  fighter->training = Random::General().Range(preset->minTraining, preset->maxTraining + 1);
  fighter->name = overrides->OverrideName() ? overrides->fighterName : preset->fighterName;
  fighter->visualPrefab = preset->visualPrefab;
  fighter->cityPrefab = preset->cityPrefab;
  fighter->combatPrefab = preset->combatPrefab;
  fighter->rarity = DrawRarity(*preset, fighter->lvlData.metaLvl);
  SetEquipment(*fighter, *preset);
  SetUnlocks(*fighter, *preset);
  if (!preset->customEnemyModifiers.empty())
    fighter->enemyCustomModifiers = std::make_shared<std::vector<std::string>>(
        SerializableFighterStatModifier::ToTexts(preset->customEnemyModifiers));
  fighter->GetSkillGenerationSeed();
  // A bornNumber of 0 leaves the seed alone. Any other replaces it before the record goes to the
  // customization.
  if (preset->bornNumber) fighter->skillGenerationSeed = preset->bornNumber;
  customization_.RandomCustomizationForFighterData(
      *fighter,
      {.setSkillsAutomatically = preset->setSkillsAutomatically, .avoidHelmet = preset->avoidHelmet, .options = {}});

  // A pack wins over the preset's own skinConfig, and is asked with the visualPrefab that the
  // record has after the customization.
  const SkinConfigsPackSO* pack = preset->premiumSkinConfigsPack.Get();
  fighter->savableSkinConfig = pack ? pack->PickRandomSkinConfigForFighter(fighter->visualPrefab) : preset->skinConfig;
  if (overrides->OverrideSkinColorConfig()) {
    // The colours need a config to go into, so one is created when neither the pack nor the preset
    // gave any.
    if (!fighter->savableSkinConfig) fighter->savableSkinConfig.emplace().ToggleConfigurationNeeded();
    fighter->savableSkinConfig->PartialConfiguration(*overrides->skinConfigColorOverride);
  }
  // Has to follow SetUnlocks, since slots without their unlock are passed over.
  SetSkills(*fighter, Merge<Slot>(preset->activeSkills, &overrides->activeSkills), false,
            preset->setSkillsAutomatically);
  SetSkills(*fighter, Merge<Slot>(preset->passiveSkills, &overrides->passiveSkills), true,
            preset->setSkillsAutomatically);
  return fighter;
}

std::vector<FighterBots::Fighter> FighterBots::GenerateBunchOfAIFighterData(FighterTypes type, int power, int quantity,
                                                                            int combatMetaLevel) {
  std::vector<Fighter> fighters;
  // The strength is a power here, as isMetaLevel stays false; combatMetaLevel is only the
  // reference. Each gladiator is drawn separately, and a quantity of 0 or less gives an empty
  // list.
  for (int i = 0; i < quantity; ++i) fighters.push_back(GenerateAIFighterData(type, combatMetaLevel, {.value = power}));
  return fighters;
}

void FighterBots::SetLevel(FighterData& fighter, const Strength& strength, const FighterPresetSO& preset) {
  int metaLevel = strength.value;
  // The first source that is present decides: the preset's rank and level, its power, then the
  // strength passed in. A rank of 2 with level 3 gives 3 plus twice LEVELS_PER_RANK, and a missing
  // one of the two counts as 0. Only the power branch sets AImetalevelTweak.
  if (preset.rank || preset.level) {
    metaLevel = preset.level.value_or(0) + preset.rank.value_or(0) * FighterLevels::LEVELS_PER_RANK;
  } else if (preset.power || !strength.isMetaLevel) {
    // The multiplier applies to a preset's power alone: 200 with 1.5 becomes 300, while a power in
    // strength is taken as it is.
    int power = preset.power ? RoundToEven(float(*preset.power) * strength.powerMultiplier) : strength.value;
    // A power passed in is read on the curve of the class; a preset's is read on the base curve
    // unless its flag is set.
    bool realPower = !preset.power || preset.setRealPowerForDevelopment;
    metaLevel = GetMetaLevelBasedOnPower(fighter.type, power, realPower);
    fighter.AImetalevelTweak = GetMetalevelTweakForAI(fighter.type, power, realPower);
  }
  fighter.lvlData = FighterLevels::GetLevelDataFromMetaLevel(metaLevel);
}

float FighterBots::GetTweakedMetalevel(FighterTypes type, int power, bool realPower) {
  const Curve& curve = realPower ? CurveOf(type) : FighterSettings::Get().powerMetalevelBase;
  // The curve's levels are one above meta levels. A curve value of 7.4 becomes 6.4, which the next
  // two methods split into meta level 6 and a tweak of 0.4; a value of 0.5 would fall below zero
  // and is held at 0.
  return std::clamp(curve.At(float(power)) - 1, 0.0f, float(FighterLevels::GetMaxMetalevel(false) - 1));
}

int FighterBots::GetMetaLevelBasedOnPower(FighterTypes type, int power, bool realPower) {
  return int(std::floor(GetTweakedMetalevel(type, power, realPower)));
}

float FighterBots::GetMetalevelTweakForAI(FighterTypes type, int power, bool realPower) {
  // Call it with the same arguments as GetMetaLevelBasedOnPower, or level and fraction won't
  // belong together.
  float level = GetTweakedMetalevel(type, power, realPower);
  return level - std::floor(level);
}

void FighterBots::SetEquipment(FighterData& fighter, const FighterPresetSO& preset) {
  static const FighterPresetSO::Items none;
  // A fixed item wins, and the list is drawn from only when its path is empty. If the picked path
  // is empty too, the slot stays bare. The utility slots have no list, hence the empty one.
  auto wear = [&](SlotType slot, const FighterPresetSO::Item& item, const FighterPresetSO::Items& others) {
    std::string path = item.Path();
    if (path.empty() && !others.empty()) path = Random::General().Pick(others).Path();
    if (!path.empty()) fighter.AddItem(std::make_shared<EquipableItemData>(path), slot);
  };
  wear(SlotType::RightWeapon, preset.rightSlotItem, preset.rightSlotRandomItems);
  wear(SlotType::LeftWeapon, preset.leftSlotItem, preset.leftSlotRandomItems);
  wear(SlotType::Head, preset.helmetSlot, preset.helmetSlotRandomItems);
  wear(SlotType::Utility1, preset.utility1Slot, none);
  wear(SlotType::Utility2, preset.utility2Slot, none);
}

void FighterBots::SetUnlocks(FighterData& fighter, const FighterPresetSO& preset) {
  // A level of -1 is drawn, for an ArmorPart from 0 to 4; any other level is passed on unchanged.
  for (auto [type, level] : preset.unlocks)
    fighter.AddOrUpgradeUnlock(type, level == -1 ? Random::General().Range(0, LevelsOf(type)) : level);
}

void FighterBots::SetSkills(FighterData& fighter, const std::vector<Slot>& slots, bool passive, bool automatically) {
  // Named skills are added first, whether or not their slot is unlocked. A level of -1 is clamped
  // to 0 here and raised in the second pass.
  for (const Slot& slot : slots)
    if (slot.skill) fighter.AddNewSkill(slot.skill->ID(), passive, std::clamp(slot.level, 0, HIGHEST_SKILL_LEVEL));
  size_t last = passive ? 3 : 2;
  UnlockTypes first = passive ? UnlockTypes::PassiveSkill1 : UnlockTypes::ActiveSkill1;
  // Actives have two slots and passives three. Without automatic skills the loop ends with the
  // listed slots; with them it goes on through the rest. The unlock is found by adding the index
  // to the first one, so the values of each kind must stay consecutive in UnlockTypes.
  for (size_t i = 0; i < last; ++i) {
    if (i >= slots.size() && !automatically) break;
    Slot slot = i < slots.size() ? slots[i] : Slot();
    FillSkillUsingUnlocksHelper(slot.skill, slot.level == -1, UnlockTypes(int(first) + int(i)), int(i), passive,
                                automatically, fighter);
  }
}

void FighterBots::FillSkillUsingUnlocksHelper(SkillScriptableObject* skill, bool setSkillLevelBasedOnUnlockLevel,
                                              UnlockTypes unlock, int skillIndex, bool passive,
                                              bool assignRandomSkillIfEmpty, FighterData& fighter) {
  if (!fighter.HasUnlock(unlock)) return;
  auto owned = fighter.GetSkillAtIndex(skillIndex, passive);
  // A skill already in the slot is kept, and the one passed in is then ignored. An empty slot
  // takes that one, or a random one if allowed; when no random skill is found either, it stays
  // empty.
  if (!owned) {
    if (!skill && assignRandomSkillIfEmpty) {
      FighterSkills::Skills random = skills_.GetRandomSkills(passive, fighter, 1, false);
      if (!random.empty()) skill = random.front();
    }
    if (!skill) return;
    fighter.AddNewSkill(skill->ID(), passive, 0);
    owned = skill->ID();
  }
  // Raises the skill that is really in the slot, which may differ from the argument. A level set
  // by the preset is left alone, because the flag is then false.
  if (setSkillLevelBasedOnUnlockLevel) fighter.LevelUpSkill(*owned, passive, fighter.GetUnlockLevel(unlock));
}
