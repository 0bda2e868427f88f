/*
 * Loads the fighter stats templates from the assets, initialises a copy of each filled one and
 * checks its stats and power at the first and the fiftieth level. A second test feeds short texts
 * such as "DamageModifier x1.3" to the modifier parser.
 */
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "rules/gladiators/FighterStatsTemplate.h"

namespace {
TEST(FighterStatsAssetsTest, EveryClassAndHeroHasAllStatsAndStartsAtTheSamePower) {
  Log::Capture log;
  int checked = 0;
  for (auto* made : Assets::LoadAll<FighterStatsTemplate>("Fighters/Stats")) {
    if (made->fighterStats.baseStats.empty()) continue;  // only common to the others
    ++checked;
    auto stats = made->fighterStats.Clone();
    stats->Initialize(0, 60, 0, 0);
    for (auto& [name, value] : TypeOf<StatType>().names) {
      auto* entry = stats->GetStat(StatType(value));
      ASSERT_TRUE(entry) << made->name << " lacks " << name;
      EXPECT_GE(entry->GetTotalValue(), 0) << made->name << " " << name;
    }
    for (auto& [name, value] : TypeOf<DamageTypes>().names)
      if (name != "FIRE" && name != "ICE" && name != "NONE") {
        EXPECT_TRUE(stats->GetDamageReduction(DamageTypes(value))) << made->name << " " << name;
      }
    EXPECT_EQ(stats->GetPower(true), 100) << made->name;
    // The fiftieth level should add 49 * 15.5 = 759.5, so about 859.5 is expected, give or take 2.
    stats->Initialize(49, 60, 0, 0);
    EXPECT_NEAR(stats->GetPower(true), 100 + 49 * 15.5, 2) << made->name;
  }
  // Without a lower bound the test would pass on a folder that yields no templates.
  EXPECT_GE(checked, 8);
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST(FighterStatsAssetsTest, ModifiersAreWrittenShort) {
  SerializableFighterStatModifier modifier;
  ASSERT_TRUE(ValueFromText(modifier, "DamageModifier x1.3"));
  EXPECT_EQ(modifier.GetStatType(), StatType::DAMAGE);
  EXPECT_FALSE(modifier.isAdditive);
  EXPECT_EQ(modifier.baseValue, 1.3f);
  ASSERT_TRUE(ValueFromText(modifier, "AttackPointsModifier -1"));
  EXPECT_TRUE(modifier.isAdditive);
  EXPECT_EQ(modifier.baseValue, -1);
  // An x marks a factor and a sign an addition, so a bare 1.3 is refused, as are a missing number
  // and a second value.
  for (const char* wrong : {"", "DamageModifier", "DamageModifier 1.3", "DamageModifier x", "DamageModifier x1 x2"})
    EXPECT_FALSE(ValueFromText(modifier, wrong)) << wrong;
}
}  // namespace
