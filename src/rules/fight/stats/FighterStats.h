/*
 * Holds a gladiator's computed stats in two tables, one by stat type and one by damage type, built
 * by Initialize from the public base lists. Each entry keeps its base apart from what modifiers
 * contribute, so these can come and go while the base stays. Modifiers should go through
 * FighterStats and not straight to an entry, because only that path raises the change events.
 * Lookups set the object up with defaults if need be, which is why they aren't const.
 */
#pragma once
#include "engine/base/event.h"
#include "engine/world/component.h"
#include "rules/fight/stats/DamageReductionModifierSO.h"
#include "rules/items/effects/FighterStatModifierSO.h"

// The computed stats of one gladiator, and its power: the one number by which gladiators are compared.
class FighterStats : public Mortal {
 public:
  using DamageReductionSV = DamageReductionModifierSO::DamageReductionModifierSV;
  static constexpr float ARMOR_NUMBER_TWEAK = 5;

  // A factor that may be put on and taken off again, 0 included.
  class Factor {
   public:
    // The product is kept behind a zero and shows again when the last zero goes.
    float Get() const { return zeros_ ? 0 : value_; }
    void Set(float v);
    void Add(float v);
    void Remove(float v);

   private:
    float value_ = 1;
    // Zero factors now in force; it doesn't fall below 0.
    int zeros_ = 0;
  };

  class StatEntry {
   public:
    float BaseValue = 0;
    float Additive = 0;
    // Borrowed from the base stat's reference and not owned here.
    FighterStatSO* Stat = nullptr;
    float Multiplier() const { return factor_.Get(); }
    // Additions come before the factor, whatever the order of registering: base 100, 20 added and
    // a factor of 1.5 give 180.
    float GetTotalValue() const { return (BaseValue + Additive) * Multiplier(); }
    int GetTotalIntValue() const { return int(std::floor(GetTotalValue() + 1e-3f)); }  // 100 * 1.18f is below 118
    void AddAdditiveModifier(float v) { Additive += v; }
    void AdditiveModifier(float v) { Additive = v; }
    void AddMultiplicativeModifier(float v);
    void MultiplicativeModifier(float v);
    void AddModifier(const SerializableFighterStatModifier& modifier, int level);
    void RemoveModifier(const SerializableFighterStatModifier& modifier, int level);
    // Leaves the modifiers in place, and raises no event because the entry knows of none.
    void HackBaseValue(float v) { BaseValue = v; }
    void Clean();
    std::string ToString() const;

   private:
    Factor factor_;
  };

  class DamageReductionEntry {
   public:
    float BaseChance = 1;
    float ChanceMultiplier = 1;
    DamageReductionModifierSO* DamageReduction = nullptr;
    // A single immunity brings the total to 0. Being a count, it lets several overlap and end one
    // by one.
    int Immunities = 0;
    float GetTotalChanceMultiplier() const { return Immunities > 0 ? 0 : BaseChance * ChanceMultiplier; }
    void AddModifier(const DamageReductionSV& sv, int level) {
      AddMultiplicativeModifier(sv.GetChanceMultiplier(level));
    }
    void RemoveModifier(const DamageReductionSV& sv, int level);
    void AddMultiplicativeModifier(float v) { ChanceMultiplier = ChanceMultiplier == 0 ? v : ChanceMultiplier * v; }
    void HackBaseValue(float v) { BaseChance = v; }
    // BaseChance and Immunities stay.
    void Clean() { ChanceMultiplier = 1; }
    DamageTypes GetDamageType() const;
  };

  // Fill both lists before Initialize. Entries don't follow later edits, and GetPowerFloat relies
  // on list and entries matching.
  std::vector<FighterStatSO::SerializableFighterStat> baseStats;
  std::vector<DamageReductionSV> baseDamageReductions;
  // Raised after the change, so the entry already holds the new total.
  Event<StatEntry&, float> OnStatChanged;  // with the old total
  Event<DamageReductionEntry&, float> OnDamageReductionChanged;

  void Initialize(int level, int maxLevel, float progress, float metalevelTweak) {
    Initialize(level, maxLevel, progress, false, metalevelTweak);
  }
  void Initialize(int level, int maxLevel, float progress, bool debugMode, float metalevelTweak);
  // Both fields start at -1. Initialize clamps progress to the range from 0 to 1, so once it has
  // run only the level could still hold the mark.
  bool IsInitialized() const { return level_ != -1 && progress_ != -1; }

  StatEntry* GetStat(StatType type);
  const FighterStatSO::SerializableFighterStat* GetBaseStat(StatType type) const;
  std::optional<StatEntry> SampleStat(StatType type, int level, float progress);
  void RegisterStatModifier(const SerializableFighterStatModifier& m, int level) { ModifyStat(m, level, true); }
  void UnregisterStatModifier(const SerializableFighterStatModifier& m, int level) { ModifyStat(m, level, false); }
  void RegisterStatsModifiers(const std::vector<SerializableFighterStatModifier>& all, int level);
  void UnregisterStatsModifiers(const std::vector<SerializableFighterStatModifier>& all, int level);
  // One method both puts on and takes off, as registers says. A removal needs the modifier and
  // level of its registration to cancel it.
  void ModifyStat(const SerializableFighterStatModifier& modifier, int level, bool registers);
  void ModifyStat(StatType type, float quantity, bool isAdditive, bool overwrite);
  void UnregisterAllStatModifiers();

  void RegisterDamageReductionModifier(const DamageReductionSV& sv, int level) {
    ModifyDamageReduction(sv, level, true);
  }
  void UnregisterDamageReductionModifier(const DamageReductionSV& sv, int level) {
    ModifyDamageReduction(sv, level, false);
  }
  void ModifyDamageReduction(const DamageReductionSV& sv, int level, bool registers);
  DamageReductionEntry* GetDamageReduction(DamageTypes type);

  // The real power counts the class's factors in, the shown one leaves them and the Elo factor out.
  int GetPower(bool realPower);
  // Neither rounded nor limited, so unlike GetPower it can fall below 5.
  float GetPowerFloat(bool realPower);
  // Fights order their turns by it. It follows from other stats, as they are now.
  void SetInitiative();
  // Listeners of the two events aren't carried over to the copy.
  std::shared_ptr<FighterStats> Clone() const;

  int GetLevel() const { return level_; }
  int GetMaxLevel() const { return maxLevel_; }
  float GetProgress() const { return progress_; }
  float GetMetaLevelTweak() const { return metaLevelTweak_; }
  // Only the shown power uses it, dividing it out; 1 is neutral.
  float EloModifier = 1;

  // How much of the Elo factor reaches a stat; the gladiators' rules set it.
  static inline std::function<float(StatType)> eloStatWeight;

  DESCRIBED(FighterStats)

 private:
  void EnsureInitialized();

  // Indexed by the enum's value. An empty slot means that the base stats lack that type.
  std::array<std::optional<StatEntry>, CountOf(StatType())> statEntries_;
  std::map<DamageTypes, DamageReductionEntry> damageReductionEntries_;
  int level_ = -1;
  int maxLevel_ = -1;
  float progress_ = -1;
  float metaLevelTweak_ = -1;
};

// Carries the stats of a model or of a class's template.
class FighterStatsMonobehaviourWrapper : public Component {
 public:
  // Made along with the component, so there are stats to fill from the start.
  std::shared_ptr<FighterStats> fighterStats = std::make_shared<FighterStats>();
  DESCRIBED_CLASS(FighterStatsMonobehaviourWrapper)
};
