/*
 * Computes a gladiator's stats from base values and the modifiers put on them, and condenses them
 * into one power. Initialize builds the entries from the base lists; if it hasn't run, the first
 * lookup through GetStat or GetDamageReduction does it with default values. Both ModifyStat
 * methods and ModifyDamageReduction compare the total before and after and raise an event if it
 * moved. Power is worked out anew on each call, while initiative is stored and needs another
 * SetInitiative after its sources change.
 */
#include "rules/fight/stats/FighterStats.h"

#include <limits>

#include "engine/base/log.h"
#include "rules/items/effects/DamageCondition.h"

DESCRIBE(FighterStats) { FIELDS(baseStats, baseDamageReductions); }
DESCRIBE(FighterStatsMonobehaviourWrapper) {
  type.Base<Component>();
  FIELDS(fighterStats);
}

namespace {
struct PowerStat {
  StatType type;
  float reference;
};
// A stat that equals its reference adds nothing to the power, and only the distance from it
// counts.
constexpr PowerStat STATS_FOR_POWER[] = {{StatType::ATTACK, 100},
                                         {StatType::DEFENSE, 100},
                                         {StatType::ARMOR, 50},
                                         {StatType::HEALTH, 500},
                                         {StatType::DAMAGE, 100}};
}  // namespace

// Drops all earlier factors, zeros included. For 0 the product becomes 1, so taking that zero off
// later leaves a neutral factor.
void FighterStats::Factor::Set(float v) {
  zeros_ = v == 0;
  value_ = v == 0 ? 1 : v;
}
// Zeros are counted and not multiplied in, since a product of 0 could not be divided back. With
// 1.5 and 0 put on, Get gives 0; once the 0 is removed it gives 1.5 again.
void FighterStats::Factor::Add(float v) {
  if (v == 0)
    ++zeros_;
  else
    value_ *= v;
}
void FighterStats::Factor::Remove(float v) {
  if (v == 0)
    zeros_ = std::max(0, zeros_ - 1);
  else
    value_ *= 1 / v;
}

void FighterStats::StatEntry::AddMultiplicativeModifier(float v) {
  if (v == 0) Log::Warning("[WARNING] You are registering a 0 value as multiplicative");
  factor_.Add(v);
}
void FighterStats::StatEntry::MultiplicativeModifier(float v) {
  if (v == 0) Log::Warning("[WARNING] You are registering a 0 value as multiplicative");
  factor_.Set(v);
}
void FighterStats::StatEntry::AddModifier(const SerializableFighterStatModifier& modifier, int level) {
  float value = modifier.GetValue(level);
  modifier.isAdditive ? AddAdditiveModifier(value) : AddMultiplicativeModifier(value);
}
// Computes the value anew, so the level must be the one it was added with. Put on as 10 and taken
// off as 12, it would leave -2 behind.
void FighterStats::StatEntry::RemoveModifier(const SerializableFighterStatModifier& modifier, int level) {
  float value = modifier.GetValue(level);
  modifier.isAdditive ? AddAdditiveModifier(-value) : factor_.Remove(value);
}
void FighterStats::StatEntry::Clean() {
  Additive = 0;
  factor_ = {};
}
std::string FighterStats::StatEntry::ToString() const {
  return Log::Fill("[StatEntry: {0} = {1}]", {EnumName(Stat->statType), Log::ToText(GetTotalValue())});
}

// Takes a factor off by multiplying with its reciprocal: 0.5 is undone by 2. The check keeps out a
// division by 0.
void FighterStats::DamageReductionEntry::RemoveModifier(const DamageReductionSV& sv, int level) {
  float chance = sv.GetChanceMultiplier(level);
  if (chance != 0) AddMultiplicativeModifier(1 / chance);
}
DamageTypes FighterStats::DamageReductionEntry::GetDamageType() const {
  return DamageReduction->damageCondition->damageType;
}

// Builds all entries afresh, so modifiers are lost and pointers from GetStat or GetDamageReduction
// no longer hold. A level of -1 must not be passed, as IsInitialized takes it for the mark of an
// object not set up.
void FighterStats::Initialize(int level, int maxLevel, float progress, bool debugMode, float metalevelTweak) {
  level_ = level;
  maxLevel_ = maxLevel;
  progress_ = std::clamp(progress, 0.0f, 1.0f);
  metaLevelTweak_ = metalevelTweak;
  statEntries_.fill(std::nullopt);
  damageReductionEntries_.clear();
  for (auto& base : baseStats) {
    if (!base.stat) {
      Log::Error("[ERROR] Stats must have all statsSO set");
      continue;
    }
    auto& entry = statEntries_[size_t(base.stat->statType)];
    // Of two base stats with the same type the first wins, and the second is only reported.
    if (entry) {
      Log::Error("Duplicate stat in base stats: {0}", EnumName(base.stat->statType));
      continue;
    }
    entry.emplace(StatEntry());
    entry->Stat = base.stat.Get();
    // Debug mode takes the fixed default and ignores level, progress and tweak.
    entry->BaseValue = debugMode ? base.defaultValue : base.GetValue(level, progress, metalevelTweak);
  }
  for (auto& reduction : baseDamageReductions) {
    if (!reduction.damageReductionModifier) {
      Log::Error("[ERROR] Damage Reductions shouldn't contain null references");
      continue;
    }
    auto [entry, isNew] = damageReductionEntries_.try_emplace(reduction.GetDamageType());
    if (!isNew) {
      Log::Error("Duplicate damage reduction in base reductions: {0}", EnumName(reduction.GetDamageType()));
      continue;
    }
    // Base reductions are read at level 0, whatever the fighter's level.
    entry->second.BaseChance = reduction.GetChanceMultiplier(0);
    entry->second.DamageReduction = reduction.damageReductionModifier.Get();
  }
}

// Lets an object answer before its set-up, with the default value of each stat. A later Initialize
// replaces all of it.
void FighterStats::EnsureInitialized() {
  if (!IsInitialized()) Initialize(0, std::numeric_limits<int>::max(), 0, true, 0);
}

// Null means that the base stats lack this type, so callers must check. The pointer leads into
// statEntries_ and isn't the caller's to delete.
FighterStats::StatEntry* FighterStats::GetStat(StatType type) {
  EnsureInitialized();
  auto& entry = statEntries_[size_t(type)];
  if (entry) return &*entry;
  Log::Error("{0} isn't added in base stats", EnumName(type));
  return nullptr;
}

const FighterStatSO::SerializableFighterStat* FighterStats::GetBaseStat(StatType type) const {
  for (auto& base : baseStats) {
    if (!base.stat)
      Log::Error("NULL STAT 2");
    else if (base.stat->statType == type)
      return &base;
  }
  return nullptr;
}

// Tells what a stat would be at another level under the present modifiers. It changes a copy, so
// the live entry stays and no event is raised. A progress of -1 stands for the current one.
std::optional<FighterStats::StatEntry> FighterStats::SampleStat(StatType type, int level, float progress) {
  StatEntry* entry = GetStat(type);
  if (!entry) return std::nullopt;
  StatEntry sample = *entry;
  sample.BaseValue = entry->Stat->GetValue(level, progress == -1 ? progress_ : progress, 0);
  return sample;
}

void FighterStats::RegisterStatsModifiers(const std::vector<SerializableFighterStatModifier>& all, int level) {
  for (auto& m : all) ModifyStat(m, level, true);
}
void FighterStats::UnregisterStatsModifiers(const std::vector<SerializableFighterStatModifier>& all, int level) {
  for (auto& m : all) ModifyStat(m, level, false);
}

void FighterStats::ModifyStat(const SerializableFighterStatModifier& modifier, int level, bool registers) {
  StatEntry* entry = GetStat(modifier.GetStatType());
  if (!entry) return;
  float old = entry->GetTotalValue();
  registers ? entry->AddModifier(modifier, level) : entry->RemoveModifier(modifier, level);
  // A modifier that doesn't move the total is silent: a second factor of 0 leaves it at 0 and
  // raises nothing.
  if (entry->GetTotalValue() != old) OnStatChanged.Raise(*entry, old);
}

// With overwrite the quantity replaces the whole sum or product, including what other sources have
// put on. Taking their modifiers off afterwards would then cut into the new value.
void FighterStats::ModifyStat(StatType type, float quantity, bool isAdditive, bool overwrite) {
  StatEntry* entry = GetStat(type);
  if (!entry) return;
  float old = entry->GetTotalValue();
  if (isAdditive)
    overwrite ? entry->AdditiveModifier(quantity) : entry->AddAdditiveModifier(quantity);
  else
    overwrite ? entry->MultiplicativeModifier(quantity) : entry->AddMultiplicativeModifier(quantity);
  if (entry->GetTotalValue() != old) OnStatChanged.Raise(*entry, old);
}

// Raises no event, and leaves base values and damage reductions as they are.
void FighterStats::UnregisterAllStatModifiers() {
  for (auto& entry : statEntries_)
    if (entry) entry->Clean();
}

FighterStats::DamageReductionEntry* FighterStats::GetDamageReduction(DamageTypes type) {
  EnsureInitialized();
  auto found = damageReductionEntries_.find(type);
  if (found != damageReductionEntries_.end()) return &found->second;
  Log::Error("{0} isn't added in damage reduction.", EnumName(type));
  return nullptr;
}

void FighterStats::ModifyDamageReduction(const DamageReductionSV& sv, int level, bool registers) {
  DamageReductionEntry* entry = GetDamageReduction(sv.GetDamageType());
  if (!entry) return;
  float old = entry->GetTotalChanceMultiplier();
  registers ? entry->AddModifier(sv, level) : entry->RemoveModifier(sv, level);
  if (entry->GetTotalChanceMultiplier() != old) OnDamageReductionChanged.Raise(*entry, old);
}

float FighterStats::GetPowerFloat(bool realPower) {
  float power = 100;
  for (auto [type, reference] : STATS_FOR_POWER) {
    StatEntry* entry = GetStat(type);
    if (!entry) continue;
    float total = entry->GetTotalValue(), classFactor = 1;
    if (!realPower) {
      // A modifier within about 1 percent of 1, or not above 0, is left alone. With 1.2 and a
      // weight of 0.5 the divisor is 1.1, so a total of 110 counts as 100. Without eloStatWeight
      // the divisor is 1.
      if (EloModifier > 0 && (EloModifier < 0.99f || EloModifier > 1.01f)) {
        float weight = eloStatWeight ? std::clamp(eloStatWeight(type), 0.0f, 1.0f) : 0;
        total /= 1 + (EloModifier - 1) * weight;
      }
      // GetStat has found an entry made from baseStats, so the pointer is good as long as that
      // list hasn't changed since Initialize. modiferByClass must not be 0.
      classFactor = GetBaseStat(type)->modiferByClass;
    }
    // With a weight of 0.5, a total of 120 against a reference of 100 adds 10.
    power += entry->Stat->powerWeight * (total / classFactor - reference);
  }
  return power;
}

int FighterStats::GetPower(bool realPower) {
  // The clamp works in double because a float can't hold 2147483647 and would round it up beyond
  // int. In the default rounding mode halves go to the even neighbour, so 102.5 gives 102.
  return int(std::nearbyint(std::clamp(double(GetPowerFloat(realPower)), 5.0, 2147483647.0)));
}

void FighterStats::SetInitiative() {
  auto total = [this](StatType type) {
    StatEntry* entry = GetStat(type);
    return entry ? entry->GetTotalValue() : 0;
  };
  // Attack 100, 3 movement points and armor 50 give 300 - 10 = 290. A missing stat counts as 0.
  float initiative = std::floor(total(StatType::ATTACK) * total(StatType::MOVEMENT_POINTS) -
                                total(StatType::ARMOR) / ARMOR_NUMBER_TWEAK);
  // Replaces only the base value, so modifiers on initiative still apply on top. Without
  // initiative among the base stats nothing is stored.
  if (auto* base = GetBaseStat(StatType::INITIATIVE))
    GetStat(StatType::INITIATIVE)->HackBaseValue(initiative * base->modiferByClass);
}

std::shared_ptr<FighterStats> FighterStats::Clone() const {
  auto copy = std::make_shared<FighterStats>();
  copy->level_ = level_;
  copy->maxLevel_ = maxLevel_;
  copy->progress_ = progress_;
  copy->metaLevelTweak_ = metaLevelTweak_;
  copy->baseStats = baseStats;
  copy->baseDamageReductions = baseDamageReductions;
  copy->statEntries_ = statEntries_;
  for (auto& [type, entry] : damageReductionEntries_) {
    auto& made = copy->damageReductionEntries_[type];
    // The total becomes the copy's base: 0.8 with a multiplier of 0.5 turns into 0.4, and the
    // multiplier starts again at 1. Modifiers of the original must therefore not be taken off the
    // copy, unlike those in statEntries_, which are copied as they stand.
    made.BaseChance = entry.GetTotalChanceMultiplier();
    made.DamageReduction = entry.DamageReduction;
  }
  return copy;
}
