/*
 * Measures single blows in a small arena without waiting for animations: damage, dice and the
 * figures of a fighter are read straight from the rules. The tests share one pattern: take a
 * figure, change one stat or condition, take it again and compare. Where dice decide, a count over
 * many throws stands for the single result.
 */
#include "rules/fight/AttackRules.h"
#include "rules/fight/TargetBanner.h"
#include "rules/fight/skills/skill_fixture.h"
#include "rules/fight/skills/who.h"

namespace {
// Each counts for its own kind of blow: one more of it is worth one plain blow more, and leaves the others alone.
TEST(BlowsTest, WhatMakesABlowHarder) {
  // Whose stat is raised matters: some belong to the striker, others to the one who is struck, and
  // the blow itself goes from ME to ENEMY in each case.
  struct Case {
    const char* whose;
    StatType stat;
    AttackTypes blow;
    bool isCritic = false;
  };
  constexpr Case CASES[] = {{ME, StatType::BACKSTAB_DAMAGE_MULTIPLIER, AttackTypes::BACK},
                            {ENEMY, StatType::BACKSTAB_DAMAGE_RECEIVED_MULTIPLIER, AttackTypes::BACK},
                            {ENEMY, StatType::COUNTER_DAMAGE_RECEIVED_MULTIPLIER, AttackTypes::COUNTER},
                            {ME, StatType::CRITICAL_DAMAGE_MULTIPLIER, AttackTypes::NORMAL, true}};
  for (const Case& c : CASES) {
    SCOPED_TRACE(EnumName(c.stat));
    // A new arena for each case, so that a raised stat does not reach the next one.
    SkillTest arena;
    arena.Add(ME, FighterTypes::SPEAR, {0, 0}, true);
    arena.Add(ENEMY, FighterTypes::SPEAR, {1, 0}, false);
    arena.Start();
    auto takes = [&](AttackTypes blow, bool isCritic) {
      return arena.Who(ENEMY).CalculateDamage(arena.Who(ME), blow, isCritic, 1);
    };
    float plain = takes(AttackTypes::NORMAL, false), before = takes(c.blow, c.isCritic);
    ASSERT_GT(plain, 0);
    arena.Who(c.whose).MyStats->ModifyStat(c.stat, 1, true, false);
    // If a plain blow took 10 and this one 15, one more of the stat must make it 25. A hundredth
    // of the plain blow is left for rounding.
    EXPECT_NEAR(takes(c.blow, c.isCritic), before + plain, plain * 0.01f);
    EXPECT_FLOAT_EQ(takes(AttackTypes::NORMAL, false), plain);
  }
}

TEST(BlowsTest, WhoeverHasNoDefenceFromBehindNeverWardsOffSuchABlow) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::SPEAR, {0, 0}, true);
  arena.Add(ENEMY, FighterTypes::SPEAR, {1, 0}, false);
  arena.Start();
  arena.Who(ENEMY).MyStats->ModifyStat(StatType::BACK_DEFENSE_MULTIPLIER, 0, false, true);
  // A negative result of the dice means that the defender wards the blow off. Some of the hundred
  // plain blows must end so, or the zero for blows from behind would prove nothing.
  auto wardsOff = [&](AttackTypes blow) {
    int count = 0;
    for (int i = 0; i < 100; ++i) count += AttackRules::RollDiceForSucceses(arena.Who(ME), arena.Who(ENEMY), blow) < 0;
    return count;
  };
  EXPECT_GT(wardsOff(AttackTypes::NORMAL), 0);
  EXPECT_EQ(wardsOff(AttackTypes::BACK), 0);
}

TEST(BlowsTest, NoBannerWardsOffTheWorstBlow) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::SPEAR, {0, 0}, true);
  arena.Start();
  arena.Who(ME).MyStats->ModifyStat(StatType::ATTACK, 0, false, true);
  auto& banner = *World::Get().Instantiate(*Assets::Template("Weapons/Banner")).Get<TargetBanner>();
  banner.Initialize(0, false);
  // Even with an attack of 0 a banner must take at least one success, so that it can be struck
  // down.
  EXPECT_GE(AttackRules::RollDiceForSucceses(arena.Who(ME), banner.Fighter(), AttackTypes::NORMAL), 1);
}

TEST(BlowsTest, AConditionThatEndsLeavesNothingBehind) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::SPEAR, {0, 0}, true);
  arena.Add(ENEMY, FighterTypes::SPEAR, {1, 0}, false);
  arena.Start();
  AbstractFighter& who = arena.Who(ENEMY);
  // All stats by the list of their names, so that a new one is covered without a change here, and
  // two values that are no stats.
  auto figures = [&] {
    std::vector<float> all{who.DamageMultiplier(), float(who.m_canAttackAllies)};
    for (auto& [name, stat] : TypeOf<StatType>().names) all.push_back(who.GetStatValue(StatType(stat)));
    return all;
  };
  const std::vector<float> before = figures();
  auto hasChanged = [&] {
    // Undoing a change may leave a trace of rounding, so smaller differences than 0.01 do not
    // count.
    return !std::ranges::equal(figures(), before, [](float now, float then) { return std::abs(now - then) < 0.01f; });
  };
  int changes = 0;
  for (DamageCondition* condition : Assets::LoadAll<DamageCondition>("Damage Conditions")) {
    arena.Suffer(ENEMY, condition->name.c_str());
    changes += hasChanged();
    // Two turns fewer must end the condition, and its removal has to give back each figure it
    // changed.
    who.Conditions.GetActiveConditionController(condition->damageType)->DecreaseTurns(2);
    EXPECT_FALSE(hasChanged()) << condition->name;
  }
  // At least three conditions must have changed something, or the comparison after their end would
  // say little.
  EXPECT_GE(changes, 3);
}
}  // namespace
