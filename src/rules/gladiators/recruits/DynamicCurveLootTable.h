#pragma once
#include "engine/base/curve.h"
#include "rules/gladiators/classes/UnlockGroup.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "rules/items/loot/GenericLootTable.h"
#include "rules/items/loot/LimiterLoot.h"

// An entry that comes up from some level on.
struct DynamicCurveLootItem : GenericLootInfo {
  Curve chanceCurve;            // by distance: 0 at its level, 1 at twice that; without one, the table's
  float lvlForCurveCenter = 0;  // 0: at every level as at its own
  float metaLevelLimit = 0;     // it is passed over in draws for less
  float maxChance = 1;
  std::optional<LimiterLoot> limiterLoot;  // less of it for whoever has had much
  // Whoever has unlocked one of the groups gets it as if its level were reached.
  bool m_fighterUnlockHack = false;
  UnlockGroup m_fighterUnlockGroup1 = UnlockGroup::NONE;
  UnlockGroup m_fighterUnlockGroup2 = UnlockGroup::NONE;

  float GetLvlForCurveCenter() const { return IsUnlocked() ? 1 : lvlForCurveCenter; }
  float GetMetaLevelLimit() const { return IsUnlocked() ? 0 : metaLevelLimit; }
  float GetChance(float lootMetaLevel, const Curve& tableCurve, bool limited = true) const;
  DESCRIBED(DynamicCurveLootItem)

 private:
  bool IsUnlocked() const;
};

class DynamicCurveLootTable : public GenericLootTable {
 public:
  Curve chanceCurve;
  std::vector<DynamicCurveLootItem> itemList;
  float GetMetaLevelLimit(const GenericLootInfo& entry) const override {
    return static_cast<const DynamicCurveLootItem&>(entry).GetMetaLevelLimit();
  }
  DESCRIBED_CLASS(DynamicCurveLootTable)

 protected:
  std::vector<Candidate> PrepareItemList(const RandomItemOptions& options, float lootMetaLevel,
                                         const Filter& filter) override;
};

// Tokens of a group of heroes, while the player has use for them.
struct HeroTokenLootItem : DynamicCurveLootItem {
  HeroTokenType tokenType = HeroTokenType::ASTORAN_TOKEN;
  bool CanReceibe() const { return HeroFightersUnlocks::Get().CanReceiveMoreTokensOfType(tokenType); }
  DESCRIBED(HeroTokenLootItem)
};

class HeroTokenDinamycLootTable : public GenericLootTable {
 public:
  Curve chanceCurve;
  std::vector<HeroTokenLootItem> itemList;
  DESCRIBED_CLASS(HeroTokenDinamycLootTable)

 protected:
  std::vector<Candidate> PrepareItemList(const RandomItemOptions& options, float lootMetaLevel,
                                         const Filter& filter) override;
};
