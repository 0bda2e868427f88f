/*
 * Checks passive skills in small fights, most of them through one table. A row names a skill,
 * something that happens in the fight and a way to read the outcome as a number, and each row is
 * played in an arena of its own. The helpers above the table build those functions; they look
 * fighters up by name when called, because no arena exists yet when the table is made. The tests
 * after it cover what doesn't fit a row: several rounds, levels, simultaneous deaths and skills
 * that work on one another.
 */
#include <filesystem>

#include "rules/fight/AttackSequence.h"
#include "rules/fight/skills/IDebuffable.h"
#include "rules/fight/skills/skill_fixture.h"
#include "rules/fight/skills/who.h"

namespace {
constexpr const char* FAR = "far";

struct PassiveCase {
  const char* skill;
  std::function<void(SkillTest&)> happens;  // after the fight has begun
  // Flags, counts and attack types are turned into a float as well, so that one comparison serves
  // all rows.
  std::function<float(SkillTest&)> seen;
  float expected;
  // Tight enough to tell 1.02 from 1.03. Rows that count chances give their own, measured in tries
  // out of a hundred.
  float tolerance = 0.004f;
  FighterTypes type = FighterTypes::SWORD_SHIELD;  // of its owner
};

// The multiplier is read rather than the value, so that a row doesn't depend on the base numbers
// of a class.
auto Factor(const char* who, StatType stat) {
  return [=](SkillTest& t) { return t.Who(who).MyStats->GetStat(stat)->Multiplier(); };
}
auto LifeOf(const char* who) {
  return [=](SkillTest& t) { return SkillTest::Life(t.Who(who)); };
}
// How many times the life that he would have without his skills.
float LifeFactor(SkillTest& t) {
  auto& health = *t.Who(ME).MyStats->GetStat(StatType::HEALTH);
  // The total divided by its multiplier is the life without skills. With 100 doubled to 200 this
  // gives 200 * 2 / 200 = 2; had the maximum stayed at 100 in spite of the stat, it would give 1
  // and the row would fail.
  return t.Who(ME).MyLifeModule->GetMaxLife() * health.Multiplier() / health.GetTotalValue();
}
void Nothing(SkillTest&) {}
// The damage of 1 is there only to name an attacker and a victim; it hardly changes anybody's
// life.
auto Hits(const char* by, const char* whom) {
  return
      [=](SkillTest& t) { t.Who(whom).ApplyDamage({.attacker = &t.Who(by), .damage = 1, .playHitAnimation = false}); };
}
auto Dies(const char* who) {
  return [=](SkillTest& t) { t.Who(who).MyLifeModule->SetLife(0); };
}
// Only builds the blow and deals nothing. It takes effect when a test raises it through a
// fighter's event or puts it into an AttackSequence.
AttackResultPtr Blow(SkillTest& t, const char* by, const char* whom, float damage = 5) {
  auto blow = std::make_shared<AttackResult>();
  blow->attackType = AttackTypes::NORMAL;
  blow->damage = damage;
  blow->successes = 1;
  blow->attacker = t.Who(by);
  blow->target = t.Who(whom);
  return blow;
}
// The sixth blow of a neighbour against the owner.
float SixthBlow(SkillTest& t) {
  AttackResultPtr blow;
  // Every round makes a new blow, so only a count kept by the skill can make the sixth differ. The
  // result is whatever the listeners hand back, which is why the type is read from the returned
  // blow.
  for (int i = 0; i < 6; ++i) blow = t.Who(ENEMY).OnAttack.Raise(Blow(t, ENEMY, ME));
  return float(blow->attackType);
}
// In how many of a hundred tries something happens.
template <class Try>
auto OfHundred(Try happens) {
  // All hundred tries run in the same arena without a fresh start. Each try therefore has to
  // restore life and clear away what it caused, or it would spill into the next one.
  return [=](SkillTest& t) {
    int count = 0;
    for (int i = 0; i < 100; ++i) count += happens(t);
    return float(count);
  };
}
bool TakesHold(SkillTest& t, const char* who) {
  auto all = t.Who(who).Conditions.GetAllDamageConditionControllers();
  // Taking off all the turns that are left ends the condition. Otherwise it would still be found
  // in the next try and be counted again.
  for (auto* c : all) c->DecreaseTurns(int(c->GetTurns()));
  return !all.empty();
}
bool MyBlowLeavesACondition(SkillTest& t) {
  // Healed before each blow, so that a hundred of them don't wear the enemy down.
  t.Who(ENEMY).MyLifeModule->SetLifeProgress(1);
  Hits(ME, ENEMY)(t);
  return TakesHold(t, ENEMY);
}
bool Blinds(SkillTest& t) {
  // The entry lives on the stack and is passed by pointer, so it has to outlast the call to
  // ApplyDamage.
  DamageConditionEntry entry{.damageCondition = AssetRef<DamageCondition>("Damage Conditions/BlindnessDamageCondition"),
                             .time = 2};
  t.Who(ME).ApplyDamage({.attacker = &t.Who(ENEMY), .playHitAnimation = false, .condition = &entry});
  return TakesHold(t, ME);
}
bool MyBlowHeals(SkillTest& t) {
  t.Who(ME).MyLifeModule->SetLifeProgress(0.5f);
  t.Who(ME).OnAttack.Raise(Blow(t, ME, ENEMY));
  // The healing needs a moment to arrive. From 0.5 it should lead to 0.53, so a try counts only if
  // 3 % of the full life came back.
  t.Run(0.4f);
  return SkillTest::Life(t.Who(ME)) > 0.529f && SkillTest::Life(t.Who(ME)) < 0.531f;
}
// A blow of 10 hurts whoever struck with 5.
bool ComesBack(SkillTest& t) {
  // Both start each try with full life, so neither dies within the hundred and the difference
  // comes from this blow alone. Any amount other than 5 counts as a miss.
  t.Who(ME).MyLifeModule->SetLifeProgress(1);
  t.Who(ENEMY).MyLifeModule->SetLifeProgress(1);
  float before = t.Who(ENEMY).MyLifeModule->GetCurrentLife();
  t.Who(ME).ApplyDamage({.attacker = &t.Who(ENEMY), .damage = 10, .playHitAnimation = false});
  return std::abs(before - t.Who(ENEMY).MyLifeModule->GetCurrentLife() - 5) < 0.01f;
}
bool GivesSecondWind(SkillTest& t) {
  auto& wind = t.Skill("HealOverTimeSkill");
  Hits(ME, ENEMY)(t);
  t.Who(ENEMY).MyLifeModule->SetLifeProgress(1);
  auto running = t.combat->Arena.SkillsManager->GetAllActiveSkills(t.Who(ME), wind);
  // The healing it started is taken away again, since one that still ran would make the next try
  // look like a success.
  for (ActionController* action : running) action->RemoveAction(true, true);
  return !running.empty();
}
// What the third skill against an enemy does beyond the first, as a share of a blow's damage.
float ThirdSkill(SkillTest& t) {
  auto& skill = t.Skill("Brondur HammerThrowSkill");
  float lost[3];
  for (float& now : lost) {
    t.Who(ENEMY).MyLifeModule->SetLifeProgress(1);
    t.combat->Arena.SkillsManager->ApplyActiveSkill(skill, t.Who(ME), &t.Who(ENEMY), {}, false, true);
    // Long enough for the throw to land before the loss is read.
    t.Run(4);
    now = 1 - SkillTest::Life(t.Who(ENEMY));
  }
  // The first two throws must cost the same, which shows that the extra comes with the third and
  // doesn't build up.
  EXPECT_NEAR(lost[0], lost[1], 0.001f);
  // The skill's own value is its share of a blow's damage. If that were 2 and the third throw cost
  // 1.2 times the first, the extra would be 0.2 * 2 = 0.4 of a blow.
  return (lost[2] / lost[0] - 1) * skill.GetAcion(0)->value;
}
// How much of what is suffered under the taunt goes into the next blow.
float RevengeBlow(SkillTest& t) {
  // It is the ally who taunts and suffers here, not the owner of the passive skill.
  t.combat->Arena.SkillsManager->ApplyActiveSkill(t.Skill("Astoran TauntRevengeSkill"), t.Who(ALLY), &t.Who(ALLY), {},
                                                  false, true);
  t.Run(3);
  t.Who(ALLY).ApplyDamage({.attacker = &t.Who(ENEMY), .damage = 40, .playHitAnimation = false});
  // The blow itself brings 0, so all its damage comes from what was suffered: 12 out of 40 gives
  // the expected 0.3.
  return t.Who(ALLY).OnAttack.Raise(Blow(t, ALLY, ENEMY, 0))->damage / 40;
}
void EndsMyStep(SkillTest& t) {
  // There are four fighters, so after at most four ended steps the owner should have had his turn.
  for (int i = 0; i < 4 && !t.Who(ME).IsMyTurn(); ++i) {
    t.combat->Arena.TurnsManager->StepTarget->EndStep();
    t.Run(1);
  }
  // Set again because the others may have hurt him while their steps passed. From here only the
  // end of his own step should move his life, from 0.5 to 0.52.
  t.Who(ME).MyLifeModule->SetLifeProgress(0.5f);
  t.Who(ME).EndStep();
  t.Run(1);
}
// Somebody lands beside the owner, and another one has his step there.
void IsShovedIn(SkillTest& t) {
  // This cell adjoins the owner's. The one who is moved doesn't have the step, so the aura has to
  // notice him without any move of his own.
  t.Who(FAR).object->SetPosition(QevGrid::GetPosition({0, 1}));
  t.combat->Arena.TurnsManager->StepTarget = &t.Who(ALLY);
}
auto Against(FighterTypes type) {
  return [=](SkillTest& t) { return t.Who(ME).GetDefenseMultiplierByType(type); };
}
// Gives both columns of a row: first deals the condition to the owner, second tells whether it is
// active on him.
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
  auto stun = Suffers("StunDamageCondition", DamageTypes::STUN);
  auto blind = Suffers("BlindnessDamageCondition", DamageTypes::BLIND);
  auto bleed = Suffers("BleedDamageCondition", DamageTypes::BLEED);
  auto poison = Suffers("PoisonDamageCondition", DamageTypes::POISON);
  auto points = [](SkillTest& t) { return float(t.combat->skillPointsManagerPlayer->SkillPoints); };
  // The owner starts each row with half his life, so healing by 0.1 reads as 0.6 and a loss of 0.2
  // as 0.3. Several skills have a second row as a counterpart, where the effect must be absent:
  // the aura after its owner's death, fear on somebody far away, a blinding blow against
  // resistance to stun. Rows that expect 100 or 0 out of a hundred keep the tight tolerance, so a
  // single exception fails them.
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
      {"FearPassiveSkill", IsShovedIn, Factor(FAR, StatType::ATTACK), 0.94f},
      {"CounterClassSpecializationDualPassiveSkill", Nothing,
       [](SkillTest& t) { return t.Who(ME).GetDefenseMultiplierByType(FighterTypes::DUAL_WEAPON); }, 1.1f},
      {"ExtraAttackPassiveSkill", Nothing, [](SkillTest& t) { return t.Who(ME).GetStatValue(StatType::ATTACK_POINTS); },
       2},
      {"Corvessa AutoDodgeAttackPassiveSkill", Nothing, SixthBlow, float(AttackTypes::DODGE)},
      {"Astoran AutoBlockPassiveSkill", Nothing, SixthBlow, float(AttackTypes::BLOCK)},
      {"Corvessa Rage PassiveSkill",
       [](SkillTest& t) {
         // The ally uses a skill on himself, and it is the owner's damage that should rise for it.
         t.combat->Arena.SkillsManager->ApplyActiveSkill(t.Skill("DodgeTrapSkill"), t.Who(ALLY), &t.Who(ALLY), {},
                                                         false, true);
       },
       Factor(ME, StatType::DAMAGE), 1.02f},
      {"ResistanceToStunPassiveSkill", stun.first, stun.second, 0},
      {"ResistanceToStunPassiveSkill", blind.first, blind.second, 1},
      {"WeaponSpecializationAxesPassiveSkill", Nothing, Factor(ME, StatType::DAMAGE), 1},
      {"WeaponSpecializationSwordsPassiveSkill", Nothing, Factor(ME, StatType::DAMAGE), 1.05f},
      {"WeaponSpecializationHammersPassiveSkill", Nothing, Factor(ME, StatType::DAMAGE), 1.05f, 0.004f,
       FighterTypes::TWO_HANDED},
      {"CounterClassSpecializationShieldPassiveSkill", Nothing, Against(FighterTypes::SWORD_SHIELD), 1.1f},
      {"CounterClassSpecializationSpearPassiveSkill", Nothing, Against(FighterTypes::SPEAR), 1.1f},
      {"CounterClassSpecializationTwoHandsPassiveSkill", Nothing, Against(FighterTypes::TWO_HANDED), 1.1f},
      {"LifeStealPassiveSkill", Nothing, OfHundred(MyBlowHeals), 40, 12},
      {"ReflectDamagePassiveSkill", Nothing, OfHundred(ComesBack), 15, 4},
      {"Vizudazod SecondWindPassiveSkill", Nothing, OfHundred(GivesSecondWind), 10, 6},
      {"Brondur LightningPassiveSkill", Nothing, ThirdSkill, 0.4f, 0.01f, FighterTypes::TWO_HANDED},
      {"Astoran RevengePassiveSkill", Nothing, RevengeBlow, 0.3f},
      {"RegenerationPassiveSkill", EndsMyStep, LifeOf(ME), 0.52f},
      {"TacticPointsPassiveSkill", Nothing, points, 6 + 3},
      {"BannerCouragePassiveSkill", Nothing, Factor(ALLY, StatType::DEFENSE), 1.1f},
      {"ResistanceToBleedPassiveSkill", bleed.first, bleed.second, 0},
      {"ResistanceToBlindPassiveSkill", blind.first, blind.second, 0},
      {"ResistanceToPoisonPassiveSkill", poison.first, poison.second, 0},
      {"ResistanceToStunPassiveSkill", Nothing, Factor(ME, StatType::DEFENSE), 1.03f},
      {"ResistanceToBleedPassiveSkill", Nothing, Factor(ME, StatType::ARMOR), 1.05f},
      {"ResistanceToBlindPassiveSkill", Nothing, Factor(ME, StatType::ATTACK), 1.03f},
      {"ResistanceToPoisonPassiveSkill", Nothing, Factor(ME, StatType::DAMAGE), 1.02f},
      {"ResistanceToAllPassiveSkill", Nothing, OfHundred(Blinds), 80, 8},
      {"PowerUpArmorPassiveSkill", Nothing, Factor(ME, StatType::ARMOR), 1.3f},
      {"PowerUpAttackPassiveSkill", Nothing, Factor(ME, StatType::ATTACK), 1.3f},
      {"PowerUpDamagePassiveSkill", Nothing, Factor(ME, StatType::DAMAGE), 1.12f},
      {"PowerUpDefensePassiveSkill", Nothing, Factor(ME, StatType::DEFENSE), 1.15f},
      {"PowerUpMovementPointsPassiveSkill", Nothing,
       [](SkillTest& t) {
         // One point is added, so the row reads the difference from the base value instead of a
         // factor.
         return t.Who(ME).GetStatValue(StatType::MOVEMENT_POINTS) -
                t.Who(ME).MyStats->GetStat(StatType::MOVEMENT_POINTS)->BaseValue;
       },
       1},
      {"_ArmorIncreaseModifier_x3", Nothing, Factor(ME, StatType::ARMOR), 3},
      {"_ArmorIncreaseModifier_x4", Nothing, Factor(ME, StatType::ARMOR), 4},
      {"_ArmorReductionModifier_0.5", Nothing, Factor(ME, StatType::ARMOR), 0.5f},
      {"_AttackReductionModifier_0.5", Nothing, Factor(ME, StatType::ATTACK), 0.5f},
      {"_AttackReductionModifier_0.7", Nothing, Factor(ME, StatType::ATTACK), 0.7f},
      {"_DamageIncreaseModifier_x2", Nothing, Factor(ME, StatType::DAMAGE), 2},
      {"_DamageReductionModifier_0.5", Nothing, Factor(ME, StatType::DAMAGE), 0.5f},
      {"_DamageReductionModifier_0.7", Nothing, Factor(ME, StatType::DAMAGE), 0.7f},
      {"_DefenseReductionModifier_0.5", Nothing, Factor(ME, StatType::DEFENSE), 0.5f},
      {"_DefenseReductionModifier_0.7", Nothing, Factor(ME, StatType::DEFENSE), 0.7f},
      {"_HealthReductionModifier_0.5", Nothing, LifeFactor, 0.5f},
      {"_HealthReductionModifier_0.7", Nothing, LifeFactor, 0.7f},
      {"_LifeIncreaseModifier_x2", Nothing, LifeFactor, 2},
      {"_MovementReductionModifier_0.5", Nothing, Factor(ME, StatType::MOVEMENT_POINTS), 0.5f},
      {"_EnemyBleed", Nothing, OfHundred(MyBlowLeavesACondition), 50, 12},
      {"_EnemyBlind", Nothing, OfHundred(MyBlowLeavesACondition), 50, 12},
      {"_EnemyCripplex0.5", Nothing, OfHundred(MyBlowLeavesACondition), 50, 12},
      {"_EnemyCripplex1", Nothing, OfHundred(MyBlowLeavesACondition), 100},
      {"_EnemyPosion", Nothing, OfHundred(MyBlowLeavesACondition), 50, 12},
      {"_EnemyStun", Nothing, OfHundred(MyBlowLeavesACondition), 25, 10},
      {"_EnemyPosionAndReflect", [](SkillTest& t) { t.Who(ME).OnAttack.Raise(Blow(t, ENEMY, ME)); },
       [](SkillTest& t) { return float(t.Who(ENEMY).IsConditionActive(DamageTypes::POISON)); }, 1},
      {"_EnemyDamageAuraPassiveSkill", Nothing, Factor(ALLY, StatType::DAMAGE), 1.25f},
      {"_EnemyDefensiveAuraPassiveSkill", Nothing, Factor(ALLY, StatType::DEFENSE), 1.25f},
      {"_EnemyIncreaseArmorWhenAllyDiesPassiveSkill", Dies(ALLY), Factor(ME, StatType::ARMOR), 1.3f},
      {"_EnemyIncreaseAttackWhenAllyDiesPassiveSkill", Dies(ALLY), Factor(ME, StatType::ATTACK), 1.3f},
      {"_EnemyIncreaseDamageWhenAllyDiesPassiveSkill", Dies(ALLY), Factor(ME, StatType::DAMAGE), 1.3f},
      {"_EnemyIncreaseDefenseWhenEnemyDiesPassiveSkill", Dies(FAR), Factor(ME, StatType::DEFENSE), 1.3f},
      {"_PlayerCantLoose", Nothing,
       [](SkillTest& t) { return t.Who(ME).OnPreAttack.Raise(Blow(t, ME, ALLY, 100000))->damage; }, 0},
      {"_ReflectDamagePassiveSkill", Nothing, OfHundred(ComesBack), 100},
      {"_ResistanceToAllPassiveSkill(50,75,100)", Nothing, OfHundred(Blinds), 50, 10},
      {"_ResistanceToAllPassiveSkill(100,100,100)", Nothing, OfHundred(Blinds), 0},
  };
  // A new skill file without a row fails here. The stem loses only the last extension, so names
  // with a dot such as "_ArmorReductionModifier_0.5" still match. The path is relative: started
  // from another directory, the iterator throws.
  for (auto& file : std::filesystem::directory_iterator("assets/Skills/Passive"))
    EXPECT_TRUE(std::ranges::any_of(cases, [&](auto& c) { return file.path().stem() == c.skill; })) << file.path();
  for (const PassiveCase& c : cases) {
    SCOPED_TRACE(c.skill);
    SkillTest arena;
    // Opened before anybody is added, so that errors while skills are set up are caught too.
    Log::Capture log;
    // The last argument marks the skill as a passive one.
    arena.Add(ME, c.type, {0, 0}, true, c.skill, true);
    arena.Add(ALLY, FighterTypes::SPEAR, {-1, 0}, true);
    arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {1, 0}, false);
    arena.Add(FAR, FighterTypes::DUAL_WEAPON, {-2, 4}, false);
    arena.Start();
    // Leaves room to heal as well as to lose, and puts the owner into the state that skills for
    // the wounded wait for. Rows that need another value set it themselves.
    arena.Who(ME).MyLifeModule->SetLifeProgress(0.5f);
    c.happens(arena);
    // Gives effects that don't come at once a few frames before the outcome is read.
    arena.Run(0.2f);
    EXPECT_NEAR(c.seen(arena), c.expected, c.tolerance);
    // A row can show the right number and still fail, if anything was logged as an error on the
    // way.
    for (auto& line : log.Lines())
      if (line.level == LogLevel::Error) ADD_FAILURE() << line.text;
  }
}

// By itself each sixth blow is dodged; one that he had parried anyway must not turn against him.
TEST(PassivesTest, ADodgeWithoutRoomLandsTheBlow) {
  struct Case {
    bool lies;  // so that he can't step aside
    AttackTypes type;
    float lost;
  };
  for (const Case& c :
       {Case{false, AttackTypes::NORMAL, 0}, Case{true, AttackTypes::NORMAL, 5}, Case{true, AttackTypes::COUNTER, 0}}) {
    SCOPED_TRACE(testing::Message() << EnumName(c.type) << (c.lies ? " on the ground" : ""));
    SkillTest arena;
    arena.Add(ME, FighterTypes::DUAL_WEAPON, {0, 0}, true, "Corvessa AutoDodgeAttackPassiveSkill", true);
    arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {1, 0}, false);
    arena.Start();
    // These five only advance the skill's count, so that the blow in the sequence below is the
    // sixth.
    for (int i = 0; i < 5; ++i) arena.Who(ENEMY).OnAttack.Raise(Blow(arena, ENEMY, ME));
    if (c.lies) arena.Who(ME).ChangeStatusToGround();
    // A parried blow that is turned back has the owner as its attacker, though the sequence still
    // runs from the enemy against him.
    bool isMine = c.type == AttackTypes::COUNTER;
    AttackResultPtr sixth = Blow(arena, isMine ? ME : ENEMY, isMine ? ENEMY : ME);
    sixth->attackType = c.type;
    float before = arena.Who(ME).MyLifeModule->GetCurrentLife();
    std::make_shared<AttackSequence>(arena.Who(ENEMY), std::vector{sixth}, arena.Who(ME))->Start();
    arena.Run(3);
    // The type says dodge in all three cases, even where the blow lands. Whether he was hit shows
    // only in his life: 0 with room to step aside, 5 when lying down, and 0 again when the blow
    // was his own.
    EXPECT_EQ(sixth->attackType, AttackTypes::DODGE);
    EXPECT_NEAR(before - arena.Who(ME).MyLifeModule->GetCurrentLife(), c.lost, 0.01f);
  }
}

// All blows of a turn, in those that do full damage.
float BlowsInATurn(int level) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::DUAL_WEAPON, {0, 0}, true, "ExtraAttackPassiveSkill", true, level);
  arena.Add(ENEMY, FighterTypes::SPEAR, {1, 0}, false);
  arena.Start();
  float sum = 0;
  for (int i = 1; i <= int(arena.Who(ME).GetStatValue(StatType::ATTACK_POINTS)); ++i) {
    // With a damage of 1 the sum counts full blows. Three that did 1, 1 and 0.5 would make 2.5.
    AttackResultPtr blow = Blow(arena, ME, ENEMY, 1);
    // The count starts at 1, and by it the skill can tell an additional blow from the usual ones.
    blow->succesiveAttacksCounter = i;
    sum += arena.Who(ME).OnPreAttack.Raise(blow)->damage;
  }
  return sum;
}

// Who fights with two blades strikes twice without it.
TEST(PassivesTest, OneMoreBlowBringsMoreAtEachLevel) {
  // Two blows without the skill are the mark that the lowest level has to beat; each further level
  // must beat the one before.
  float before = 2;
  for (int level = 0; level < 4; ++level) {
    SCOPED_TRACE(level);
    float now = BlowsInATurn(level);
    EXPECT_GT(now, before);
    before = now;
  }
}

TEST(PassivesTest, WhoeverHasFallenBringsNoTacticPointsInLaterRounds) {
  auto gainWhere = [](const char* falls) {
    SkillTest arena;
    arena.match->mode = MatchMode::ROUNDS;
    arena.match->maxRounds = 2;
    arena.match->AddNewRoundSnapshot({}, false);
    arena.Add(ME, FighterTypes::SPEAR, {0, 0}, true, "TacticPointsPassiveSkill", true);
    arena.Add(ALLY, FighterTypes::SPEAR, {-1, 0}, true);
    arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {3, 0}, false);
    arena.Start();
    // The player's fighter falls first, so he is already dead when the death of the only enemy
    // decides the round.
    for (const char* who : {falls, ENEMY}) arena.Who(who).MyLifeModule->SetLife(0);
    int before = arena.combat->skillPointsManagerPlayer->SkillPoints;
    arena.Run(6);
    // The second round has to be waiting to begin, or the points would be compared at different
    // moments.
    EXPECT_TRUE(arena.combat->IsIn(arena.combat->idleState));
    return arena.combat->skillPointsManagerPlayer->SkillPoints - before;
  };
  // Whatever else a round brings is the same in both runs and cancels out. What remains are the 3
  // points of the owner, who is alive in one run and dead in the other.
  EXPECT_EQ(gainWhere(ALLY) - gainWhere(ME), 3);
}

TEST(PassivesTest, WhoeverFallsByHisOwnBlowHasWonIfItKillsTheLastEnemy) {
  for (bool kills : {true, false}) {
    SkillTest arena;
    arena.Add(ME, FighterTypes::SPEAR, {0, 0}, true);
    arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {1, 0}, false, "_ReflectDamagePassiveSkill", true);
    arena.Start();
    arena.Who(ME).MyLifeModule->SetLife(1);
    if (kills) arena.Who(ENEMY).MyLifeModule->SetLife(1);
    // Of the 10, half comes back, which is more than the 1 life the attacker has left. Both die if
    // the enemy was down to 1 too, and that counts as won; otherwise the player's only fighter is
    // gone and the fight is lost.
    arena.Who(ENEMY).ApplyDamage({.attacker = &arena.Who(ME), .damage = 10});
    EXPECT_TRUE(arena.Who(ME).IsDead());
    arena.Run(3);
    EXPECT_TRUE(arena.combat->IsIn(arena.combat->showingResultsState));
    EXPECT_EQ(arena.combat->showingResultsState.HasWon(), kills);
  }
}

TEST(PassivesTest, WhatComesBackComesBackAgainUntilNothingIsLeft) {
  for (bool isWeak : {false, true}) {
    SkillTest arena;
    arena.Add(ME, FighterTypes::SPEAR, {0, 0}, true, "_ReflectDamagePassiveSkill", true);
    arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {1, 0}, false, "_ReflectDamagePassiveSkill", true);
    arena.Start();
    LifeModule &mine = *arena.Who(ME).MyLifeModule, &theirs = *arena.Who(ENEMY).MyLifeModule;
    // With 10 left he dies of the first 64, yet the blow still has to come back. What returns to
    // him afterwards must not kill him a second time, so OnKill may be raised only once.
    if (isWeak) theirs.SetLife(10);
    float me = mine.GetCurrentLife(), enemy = theirs.GetCurrentLife();
    int deaths = 0;
    theirs.OnKill.Add(&mine, [&](Object*) { ++deaths; });
    arena.Who(ENEMY).ApplyDamage({.attacker = &arena.Who(ME), .damage = 64});
    EXPECT_GT(me - mine.GetCurrentLife(), 32) << "half of it, and of what came back of that";
    EXPECT_EQ(deaths, int(isWeak));
    // He loses the 64, then 16 as half of the 32 that he sent back, then 4 and so on, each return
    // being half of the one before.
    if (!isWeak) EXPECT_GT(enemy - theirs.GetCurrentLife(), 64 + 16);
  }
}

TEST(PassivesTest, AnImmunityOutlivesWhateverElseProtects) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::SWORD_SHIELD, {0, 0}, true, "ResistanceToStunPassiveSkill", true);
  arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {4, 0}, false);
  arena.Start();
  SkillsManager& skills = *arena.combat->Arena.SkillsManager;
  AbstractFighter& me = arena.Who(ME);
  // A multiplier of 0 means that the condition can't take hold, and 1 that nothing protects
  // against it.
  auto chance = [&](DamageTypes type) { return me.MyStats->GetDamageReduction(type)->GetTotalChanceMultiplier(); };
  skills.ApplyPassiveSkill(*Assets::Load<PassiveSkillSO>("Skills/Passive/ResistanceToAllPassiveSkill"), me, nullptr,
                           true, false);
  EXPECT_EQ(chance(DamageTypes::STUN), 0);
  float lowered = chance(DamageTypes::CRIPPLE);
  EXPECT_LT(lowered, 1);
  skills.ApplyActiveSkill(SkillTest::Skill("CantBePushedSkill"), me, &me, {}, false, true);
  EXPECT_EQ(chance(DamageTypes::CRIPPLE), 0);
  // Counting down by 9 is meant to outlast the active skill, so that its protection ends here. The
  // cast to a reference throws if an action in the list can't be counted down.
  for (ActionController* firm : skills.GetAllDebuffableActionSkills(me))
    dynamic_cast<IDebuffable&>(*firm).ReductionCounter(9);
  // The protections overlap and end separately. A 0 can't be divided back out of a product, so the
  // end of one protection has to leave the other sources intact: stun stays at 0 and cripple
  // returns to its lowered value, not to 1.
  EXPECT_EQ(chance(DamageTypes::STUN), 0);
  EXPECT_FLOAT_EQ(chance(DamageTypes::CRIPPLE), lowered);
}
}  // namespace
