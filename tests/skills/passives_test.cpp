/*
 * Checks passive skills by a table: each row names a skill, something that happens in the fight, a
 * value to look at and what it should be. The small functions at the top build the middle two
 * parts, so that a row reads like a sentence. For each row a new arena is set up and started, the
 * owner's life is halved, the event is played, and after a moment the value is compared. Errors
 * written to the log meanwhile fail the row too.
 */
#include "skills/skill_fixture.h"

namespace {
constexpr const char *ME = "me", *ENEMY = "enemy", *ALLY = "ally", *FAR = "far";

struct PassiveCase {
  const char* skill;
  std::function<void(SkillTest&)> happens;  // after the fight has begun
  // Whatever is looked at comes back as a float, conditions as 0 or 1 and attack types as their
  // number, so that one comparison serves for all rows.
  std::function<float(SkillTest&)> seen;
  float expected;
};

// Gives the factor on a stat and not the stat itself: 1 means unchanged, 1.2 a fifth more. The
// names are looked up when the row is played, since the fighters don't exist yet when the table is
// built.
auto Factor(const char* who, StatType stat) {
  return [=](SkillTest& t) { return t.Who(who).MyStats->GetStat(stat)->Multiplier(); };
}
auto LifeOf(const char* who) {
  return [=](SkillTest& t) { return SkillTest::Life(t.Who(who)); };
}
void Nothing(SkillTest&) {}
// A blow of 1 damage, just enough to count as a hit.
auto Hits(const char* by, const char* whom) {
  return
      [=](SkillTest& t) { t.Who(whom).ApplyDamage({.attacker = &t.Who(by), .damage = 1, .playHitAnimation = false}); };
}
auto Dies(const char* who) {
  return [=](SkillTest& t) { t.Who(who).MyLifeModule->SetLife(0); };
}
// The fifth blow of a neighbour against the owner.
float FifthBlow(SkillTest& t) {
  AttackResultPtr blow;
  // Each round needs a new result, since whoever listens may change it: a dodged or blocked blow
  // carries another attack type. The type of the last one is returned.
  for (int i = 0; i < 5; ++i) {
    blow = std::make_shared<AttackResult>();
    blow->attackType = AttackTypes::NORMAL;
    blow->damage = 5;
    blow->successes = 1;
    blow->attacker = t.Who(ENEMY);
    blow->target = t.Who(ME);
    blow = t.Who(ENEMY).OnAttack.Raise(blow);
  }
  return float(blow->attackType);
}
// Returns two functions that belong together: the first puts the condition on the owner, the
// second tells whether it is active, as 1 or 0.
auto Suffers(const char* condition, DamageTypes kind) {
  return std::pair(
      [=](SkillTest& t) {
        DamageConditionEntry entry{
            .damageCondition = AssetRef<DamageCondition>("Damage Conditions/" + std::string(condition)), .time = 2};
        t.Who(ME).ApplyDamage({.attacker = &t.Who(ENEMY), .playHitAnimation = false, .condition = &entry});
      },
      [=](SkillTest& t) { return float(t.Who(ME).IsConditionActive(kind)); });
}

// What each passive skill does at its first level: one ally beside its owner, one enemy before it and one far away.
TEST(PassivesTableTest, EveryPassiveSkillDoesWhatItSays) {
  // Both are tried on the same skill: resistance to stun must keep the stun off (0) but let
  // blindness through (1), so it can't be a general immunity.
  auto stun = Suffers("StunDamageCondition", DamageTypes::STUN);
  auto blind = Suffers("BlindnessDamageCondition", DamageTypes::BLIND);
  const PassiveCase cases[] = {
      {"BackstabMasterPassiveSkill", Nothing, Factor(ME, StatType::BACKSTAB_DAMAGE_MULTIPLIER), 1.2f},
      {"PreciseHitsPassiveSkill", Nothing, Factor(ME, StatType::CRITICAL_CHANCES), 1.8f},  // the sword adds some
      {"BackProtectionPassiveSkill", Nothing, Factor(ME, StatType::BACKSTAB_DAMAGE_RECEIVED_MULTIPLIER), 0.8f},
      {"UnstopablePassiveSkill", Nothing, Factor(ME, StatType::PUSH_MULTIPLIER), 0.7f},
      {"GainDamagePerHitDonePassiveSkill", Hits(ME, ENEMY), Factor(ME, StatType::DAMAGE), 1.03f},
      {"GainDamagePerHitReceivedPassiveSkill", Hits(ENEMY, ME), Factor(ME, StatType::DAMAGE), 1.03f},
      {"WoundedRagePassiveSkill", Nothing, Factor(ME, StatType::DAMAGE), 1.075f},
      {"RegainHealthWhenEnemyDiesPassiveSkill", Dies(FAR), LifeOf(ME), 0.6f},
      {"RegainHealthWhenAllyDiesPassiveSkill", Dies(ALLY), LifeOf(ME), 0.65f},
      {"_LooseHealthWhenAllyDiesPassiveSkill", Dies(ALLY), LifeOf(ME), 0.3f},
      {"IncreaseAttackWhenAllyDiesPassiveSkill", Dies(ALLY), Factor(ME, StatType::ATTACK), 1.1f},
      {"IncreaseAttackWhenEnemyDiesPassiveSkill", Dies(FAR), Factor(ME, StatType::ATTACK), 1.06f},
      {"CompanyBoostPassiveSkill", Nothing, Factor(ME, StatType::ATTACK), 1.03f},
      {"IAmAlonePassiveSkill", Nothing, Factor(ME, StatType::DAMAGE), 1},
      {"IAmAlonePassiveSkill", Dies(ALLY), Factor(ME, StatType::DAMAGE), 1.06f},
      {"DefensiveAuraPassiveSkill", Nothing, Factor(ALLY, StatType::DEFENSE), 1.08f},
      {"DefensiveAuraPassiveSkill", Dies(ME), Factor(ALLY, StatType::DEFENSE), 1},
      {"FearPassiveSkill", Nothing, Factor(ENEMY, StatType::ATTACK), 0.94f},
      {"FearPassiveSkill", Nothing, Factor(FAR, StatType::ATTACK), 1},
      {"CounterClassSpecializationDualPassiveSkill", Nothing,
       [](SkillTest& t) { return t.Who(ME).GetDefenseMultiplierByType(FighterTypes::DUAL_WEAPON); }, 1.1f},
      {"ExtraAttackPassiveSkill", Nothing, [](SkillTest& t) { return t.Who(ME).GetStatValue(StatType::ATTACK_POINTS); },
       2},
      {"Corvessa AutoDodgeAttackPassiveSkill", Nothing, FifthBlow, float(AttackTypes::DODGE)},
      {"Astoran AutoBlockPassiveSkill", Nothing, FifthBlow, float(AttackTypes::BLOCK)},
      {"Corvessa Rage PassiveSkill",
       [](SkillTest& t) {
         // The ally uses an active skill on itself, and it is the owner's damage that is expected
         // to rise, by 2 percent.
         t.combat->SkillsManager->ApplyActiveSkill(t.Skill("DodgeTrapSkill"), t.Who(ALLY), &t.Who(ALLY), {}, false,
                                                   true);
       },
       Factor(ME, StatType::DAMAGE), 1.02f},
      {"ResistanceToStunPassiveSkill", stun.first, stun.second, 0},
      {"ResistanceToStunPassiveSkill", blind.first, blind.second, 1},
      {"WeaponSpecializationAxesPassiveSkill", Nothing, Factor(ME, StatType::DAMAGE), 1},
      {"_DamageIncreaseModifier_x2", Nothing, Factor(ME, StatType::DAMAGE), 2},
  };
  for (const PassiveCase& c : cases) {
    SCOPED_TRACE(c.skill);
    // A fight changes its fighters, so no row may inherit another's arena. The case with the
    // fallen ally would spoil those that need him alive.
    SkillTest arena;
    Log::Capture log;
    // The owner has its ally on one side and an enemy on the other. The second enemy stands
    // further off, so that a skill for neighbours, such as the one that frightens, can be seen not
    // to reach it.
    arena.Add(ME, FighterTypes::SWORD_SHIELD, {0, 0}, true, c.skill, true);
    arena.Add(ALLY, FighterTypes::SPEAR, {-1, 0}, true);
    arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {1, 0}, false);
    arena.Add(FAR, FighterTypes::DUAL_WEAPON, {-2, 4}, false);
    arena.Start();
    // Half a life leaves room both ways: a skill that heals can show 0.6 or 0.65 and one that
    // costs life 0.3. At full life the healing could not be seen.
    arena.Who(ME).MyLifeModule->SetLifeProgress(0.5f);
    c.happens(arena);
    arena.Run(0.2f);
    // The smallest change expected in the table is 0.02, five times this tolerance, so a skill
    // that does nothing can't slip through.
    EXPECT_NEAR(c.seen(arena), c.expected, 0.004f);
    for (auto& line : log.Lines())
      if (line.level == LogLevel::Error) ADD_FAILURE() << line.text;
  }
}
}  // namespace
