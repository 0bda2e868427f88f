/*
 * Plays skills in small arenas and compares what happens with what is expected and with what the
 * skill's own text promises. The first part is driven by tables: PlayCases sends a row to PlayCase
 * at level 0 and again at level 3, and numbers found in the English text are held against life,
 * cells, stats and turns. The second part has single tests for what a row can't tell: runs that
 * are broken off, pushes into walls, rounds, stuns, banners. Arenas are local SkillTest objects,
 * filled before Start and moved on with Run.
 */
#include <regex>

#include "core/texts/LocalizationManager.h"
#include "engine/render/figure_view.h"
#include "engine/render/model_view.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/TargetBanner.h"
#include "rules/fight/ThrowableHammer.h"
#include "rules/fight/skills/DashAction.h"
#include "rules/fight/skills/StatsBoostAction.h"
#include "rules/fight/skills/skill_fixture.h"
#include "rules/fight/skills/who.h"
#include "rules/matches/ReplayManager.h"

namespace {
// One row of a table: the setting, and what must come of it at level 0. The two moves are
// distances between the cell before and the cell after, so they say nothing of the direction. The
// callback before runs when the fight has started and life is set, but ahead of the measurements;
// also is asked after the skill has had its time.
struct SkillCase {
  const char* skill;
  FighterTypes type;
  HexCoord enemy;  // the user stands at 0, 0 and looks along q
  const char* target;
  bool hurts;          // whether the enemy loses life
  int enemyMoves = 0;  // cells
  int iMove = 0;
  std::function<bool(SkillTest&)> also = nullptr;
  std::function<void(SkillTest&)> before = nullptr;
  HexCoord floor{};  // of skills aimed there
};

constexpr auto SHIELD = FighterTypes::SWORD_SHIELD, DUAL = FighterTypes::DUAL_WEAPON, SPEAR = FighterTypes::SPEAR,
               GREAT = FighterTypes::TWO_HANDED;
// A null target makes PlayCase aim at the row's floor cell instead of at a fighter.
constexpr const char* FLOOR = nullptr;

// What the shown text says must be what happened; without that number in the text there is nothing to compare.
struct Told {
  std::string text;
  // The pattern's first group has to be the number. A text without the phrase gives false and
  // fails nothing; a wrong number fails the test but still gives true, since the text does tell
  // it. With "Deals 120% damage", 119.4 measured and a tolerance of 1, it passes.
  bool Is(const char* words, float happened, float tolerance = 0.011f) const {
    std::smatch found;
    if (!std::regex_search(text, found, std::regex(words))) return false;
    EXPECT_NEAR(std::stof(found[1]), happened, tolerance) << text;
    return true;
  }
};

// What happens once a skill is used: all of it at its first level, what its text tells at its last one, too.
void PlayCase(const SkillCase& c, int level) {
  SCOPED_TRACE(c.skill + std::string(" at level ") + std::to_string(level));
  SkillTest arena;
  Log::Capture log;
  arena.Add(ME, c.type, {0, 0}, true, c.skill, false, level);
  arena.Add(ALLY, SPEAR, {-1, 1}, true);
  arena.Add(ENEMY, DUAL, c.enemy, false);
  // Stands 3 cells from the user, for skills that should reach a second enemy or must stop short
  // of him.
  arena.Add("far", DUAL, {-2, 3}, false);
  arena.Start();
  AbstractFighter &me = arena.Who(ME), &enemy = arena.Who(ENEMY);
  arena.combat->skillPointsManagerPlayer->SkillPoints = 50;
  // Half a life leaves room to heal: 15% restored must end at 0.65.
  me.MyLifeModule->SetLifeProgress(0.5f);
  arena.Who(ALLY).MyLifeModule->SetLifeProgress(0.5f);
  if (c.before) c.before(arena);
  // Noted before the use, because a skill may change the stats that a blow is reckoned from, and
  // after c.before, which may change them too. The told percentage is the life lost against this
  // blow: 30 lost where the blow is 25 makes 120%.
  float blow = enemy.CalculateDamage(me, AttackTypes::SKILL, false, 1), whole = enemy.MyLifeModule->GetCurrentLife();
  // For this step or for the next ones.
  auto steps = [&] {
    return me.GetStatValue(StatType::MOVEMENT_POINTS) + float(me.GetConsumableStatPoints(StatType::MOVEMENT_POINTS));
  };
  float stepsBefore = steps();
  HexCoord from = me.GetPoint(), stood = enemy.GetPoint();
  ActiveSkillSO& skill = SkillTest::Skill(c.skill);
  // A reference, so it shows the spending by itself; what should be left is reckoned before the
  // use.
  int& points = arena.combat->skillPointsManagerPlayer->SkillPoints;
  int left = points - arena.combat->Arena.SkillsManager->GetSkillFinalCost(me, skill);
  EXPECT_TRUE(c.target ? arena.Use(c.skill, c.target) : arena.UseOnFloor(c.skill, c.floor));
  EXPECT_EQ(points, left);
  arena.Run(4);

  Told told{skill.GetLocalizedDescriptionWithValues(level)};
  bool tellsDamage = told.Is("Deals ([0-9]+)% damage", 100 * (whole - enemy.MyLifeModule->GetCurrentLife()) / blow, 1);
  // A row that hurts needs a text that tells damage, and a row that doesn't hurt may not have one.
  // The _Intro variant is exempt.
  if (!skill.ID().ends_with("_Intro")) EXPECT_EQ(tellsDamage, c.hurts) << told.text;
  told.Is("(?:Cells: |shove them )([0-9]+)", float(HexCoord::Distance(stood, enemy.GetPoint())));
  // The lookahead passes over healing by turns, such as "4% of full health on each turn", which is
  // not given at once. Measured on the ally, who began at half.
  told.Is("estores? ([0-9]+)% of full health(?! on each)", 100 * (SkillTest::Life(arena.Who(ALLY)) - 0.5f), 1);
  told.Is("Steps: .([0-9]+)", steps() - stepsBefore);
  // The change in percent without its sign: multipliers of 0.6 and 1.4 both give 40.
  auto grown = [&](StatType stat) { return 100 * std::abs(me.MyStats->GetStat(stat)->Multiplier() - 1); };
  told.Is("Damage dealt: .([0-9]+)%\\.", grown(StatType::DAMAGE), 1);
  // The minus sign of the texts takes several bytes in UTF-8 and the regex goes byte by byte, so a
  // single dot would not span it as it does a plus.
  told.Is("Defence: [^0-9]+([0-9]+)%", grown(StatType::DEFENSE), 1);
  // Finds the number in "Turns: 2", in "for 3 turns" and after "chance, ".
  constexpr const char* TURNS = "(?:[Tt]urns: |[Ff]or |chance, )([0-9]+)";
  // The cast gives null when the skill has left no running boost on the user; then there are no
  // turns to compare.
  if (auto* boost =
          dynamic_cast<StatsBoostAction*>(arena.combat->Arena.SkillsManager->GetActiveSkillIfExist(me, &me, skill)))
    told.Is(TURNS, boost->GetTurns());
  for (ConditionController* condition : enemy.Conditions.GetAllDamageConditionControllers())
    told.Is(TURNS, condition->GetTurns());
  // The numbers in the rows, such as a life of 0.65 after healing, are those of level 0, so a
  // higher level is done once its text has been compared.
  if (level > 0) return;

  EXPECT_EQ(SkillTest::Life(enemy) < 1, c.hurts);
  EXPECT_EQ(HexCoord::Distance(stood, enemy.GetPoint()), c.enemyMoves);
  EXPECT_EQ(HexCoord::Distance(from, me.GetPoint()), c.iMove);
  if (c.also) EXPECT_TRUE(c.also(arena));
  // A skill that has ended must have let go of both its user and its target. This comes after
  // also, which may itself have let more time pass.
  EXPECT_FALSE(me.IsExecutingASkill());
  EXPECT_FALSE(enemy.TargetOfSkillLock);
  for (auto& line : log.Lines())
    if (line.level == LogLevel::Error) ADD_FAILURE() << line.text;
}
void PlayCases(std::initializer_list<SkillCase> cases) {
  // The patterns in PlayCase are English.
  LocalizationManager::getInstance().LoadLanguageV2("english");
  for (const SkillCase& c : cases)
    for (int level : {0, 3}) PlayCase(c, level);
}

// The blow of a neighbour that is just falling.
AttackResultPtr Blow(SkillTest& t) {
  // Raises the enemy's OnAttack by hand instead of playing an attack. The result that comes back
  // shows what the listeners made of it: it goes in as a NORMAL blow with 50 damage, and a guard
  // turns it into something else.
  auto blow = std::make_shared<AttackResult>();
  blow->attackType = AttackTypes::NORMAL;
  blow->damage = 50;
  blow->successes = 1;
  blow->attacker = t.Who(ENEMY);
  blow->target = t.Who(ME);
  return t.Who(ENEMY).OnAttack.Raise(blow);
}
// Makes a check for a row. The arguments are copied into the lambda, which is called long after
// this function has returned.
auto Has(const char* who, DamageTypes condition, bool expected = true) {
  return [=](SkillTest& t) { return t.Who(who).IsConditionActive(condition) == expected; };
}
// For the before of a row: the short run lets the fall begin before the skill is used.
auto Falls(const char* who) {
  return [=](SkillTest& t) {
    t.Who(who).ChangeStatusToGround();
    t.Run(0.3f);
  };
}
auto LifeIs(const char* who, float share) {
  // Life is a share of the whole here, so 0.65 stands for 65% and the tolerance is about one
  // percent.
  return [=](SkillTest& t) { return std::abs(SkillTest::Life(t.Who(who)) - share) < 0.011f; };
}

// A skill has two rows where distance matters: the hammer is thrown at 4 cells and at 1. The "far"
// enemy serves both ways: the chakram must hurt him as well, while the storm reaches the enemy at
// 2 cells and must leave him whole at 3.
TEST(SkillsTableTest, BlowsThrowsAndStrikesAround) {
  PlayCases({
      {"BleedAttackSkill", DUAL, {1, 0}, ENEMY, true},
      {"ArmorBreakSkill", GREAT, {1, 0}, ENEMY, true},
      {"CrippleSkill", SPEAR, {1, 0}, ENEMY, true},
      {"SpearThrowCrippleSkill", SPEAR, {4, 0}, ENEMY, true},
      {"SpearThrowBleedSkill", SPEAR, {4, 0}, ENEMY, true},
      {"SpearThrowPoisonSkill", SPEAR, {4, 0}, ENEMY, true},
      {"SpearThrowStunSkill", SPEAR, {4, 0}, ENEMY, true},
      {"SpearThrowSkipTurnSkill", SPEAR, {4, 0}, ENEMY, true},
      {"ConfusionSkill", DUAL, {3, 0}, ENEMY, true},
      {"Brondur HammerThrowSkill", GREAT, {4, 0}, ENEMY, true},
      {"Brondur HammerThrowSkill", GREAT, {1, 0}, ENEMY, true},
      {"Corvessa ChakramSkill",
       DUAL,
       {4, 0},
       ENEMY,
       true,
       0,
       0,
       [](SkillTest& t) { return SkillTest::Life(t.Who("far")) < 1; }},
      {"Brondur StormSkill", GREAT, {2, 0}, ME, true, 0, 0, LifeIs("far", 1)},
      {"SandAttackSkill", DUAL, {1, 0}, ENEMY, true},
      {"SandAttackSkill", DUAL, {2, 1}, ENEMY, true},
      {"AreaAttackSkill", GREAT, {1, 0}, ME, true},
      {"KnockDownSkill", GREAT, {1, 0}, ME, true, 0, 0, [](SkillTest& t) { return t.Who(ENEMY).IsGrounded(); }},
      {"ShockwaveSkill", GREAT, {1, 0}, ME, true, 1},
  });
}

// The moves follow from the cells: a dash at an enemy 3 cells away takes the user 2, to the cell
// before him, and a hook that draws an enemy from 3 cells moves him 2. In
// DashShoveWithPutBackSkill both move 3, as the enemy lands where the user began. Rows aimed at
// the floor fill also and before with nullptr to get to the last field.
TEST(SkillsTableTest, RunsLeapsAndPulls) {
  auto looksAtEnemy = [](SkillTest& t) {
    Object &me = *t.Who(ME).object, &enemy = *t.Who(ENEMY).object;
    // Compares the way he looks with the line to the enemy, wherever the two have ended up.
    return AngleBetween(me.Forward(), enemy.Position() - me.Position()) < 30;
  };
  PlayCases({
      {"ChargeSkill", SHIELD, {1, 0}, ENEMY, true, 2},
      {"DashStunSkill", DUAL, {3, 0}, ENEMY, true, 0, 2},
      {"DashPushSkill", SHIELD, {2, 0}, ENEMY, true, 1, 1},
      {"SprintSkill", DUAL, {4, -2}, FLOOR, false, 0, 3, nullptr, nullptr, {3, 0}},
      {"ShoveRunSkill", SHIELD, {1, 0}, FLOOR, true, 1, 3, nullptr, nullptr, {3, 0}},
      {"CycloneRunSkill", DUAL, {2, 0}, FLOOR, true, 0, 3, nullptr, nullptr, {3, 0}},
      {"DashShoveWithPutBackSkill", GREAT, {3, 0}, ENEMY, true, 3, 3},
      {"JumpAttackSkill", GREAT, {3, 0}, ENEMY, true, 0, 2},
      {"StunJumpSkill", SHIELD, {3, 0}, ENEMY, true, 0, 2},
      {"StunJumpSkill_Intro", GREAT, {4, 0}, ENEMY, true, 0, 3, Has(ENEMY, DamageTypes::STUN)},
      {"JumpAreaDamageSkill", GREAT, {3, 0}, ENEMY, true, 0, 2},
      {"JumpShockwaveSkill", GREAT, {3, 0}, ENEMY, true, 1, 2},
      {"JumpPushSkill", DUAL, {1, 0}, ENEMY, true, 2, 1, looksAtEnemy},
      {"TeleportSkill", DUAL, {2, 0}, FLOOR, false, 0, 4, nullptr, nullptr, {4, 0}},
      {"HookSkill", SHIELD, {3, 0}, ENEMY, false, 2},
      {"HookWithHitSkill", SHIELD, {3, 0}, ENEMY, true, 2},
      {"HookWithHitSkill", SHIELD, {3, 0}, ENEMY, true, 2, 0, nullptr, Falls(ENEMY)},
  });
}

TEST(SkillsTableTest, WhatHelpsOnesOwnSide) {
  auto moreDamage = [](SkillTest& t) { return t.Who(ME).MyStats->GetStat(StatType::DAMAGE)->Multiplier() > 1.25f; };
  auto allForMe = [](SkillTest& t) { return t.Who(ENEMY).MyAI->GetPriorityEnemyIfSet() == &t.Who(ME); };
  // The AI may have no enemy it must attack first, so the pointer is tested before the flag is
  // read.
  auto banner = [](SkillTest& t) {
    AbstractFighter* first = t.Who(ENEMY).MyAI->GetPriorityEnemyIfSet();
    return first && first->m_isBanner;
  };
  // Two things must have changed in the blow: its type, to the given one, and its damage, from 50
  // to 0.
  auto answered = [](AttackTypes type) {
    return [type](SkillTest& t) {
      auto blow = Blow(t);
      return blow->attackType == type && blow->damage == 0;
    };
  };
  // Life starts at half for user and ally, so 0.65 means 15% restored and 0.58 means 8%. A row's
  // before may set another starting point.
  PlayCases({
      {"AddHealthSkill", SPEAR, {4, 0}, ALLY, false, 0, 0, LifeIs(ALLY, 0.65f)},
      {"AddHealthAreaSkill",
       SPEAR,
       {4, 0},
       ME,
       false,
       0,
       0,
       [](SkillTest& t) { return LifeIs(ALLY, 0.58f)(t) && LifeIs(ME, 0.58f)(t); }},
      {"HealOverTimeSkill",
       SPEAR,
       {4, 0},
       ME,
       false,
       0,
       0,
       [](SkillTest& t) {
         // This healing comes turn by turn, so what is checked is that exactly one such action is
         // running.
         return t.combat->Arena.SkillsManager->GetAllActiveSkills(t.Who(ME), t.Skill("HealOverTimeSkill")).size() == 1;
       }},
      {"RemoveConditionsSkill",
       SPEAR,
       {4, 0},
       ALLY,
       false,
       0,
       0,
       Has(ALLY, DamageTypes::BLIND),
       [](SkillTest& t) { t.Suffer(ALLY, "BlindnessDamageCondition"); }},
      {"RemoveConditionsSkill",
       SPEAR,
       {4, 0},
       ALLY,
       false,
       0,
       0,
       LifeIs(ALLY, 0.03f),
       [](SkillTest& t) {
         // Life is set after the poison has begun, so whatever its beginning does is not counted.
         // The ally must still have these 3% when the skill is done.
         t.Suffer(ALLY, "PoisonDamageCondition");
         t.Who(ALLY).MyLifeModule->SetLifeProgress(0.03f);
       }},
      {"ShortenConditionsSkill",
       SPEAR,
       {4, 0},
       ME,
       false,
       0,
       0,
       Has(ALLY, DamageTypes::BLIND),
       [](SkillTest& t) { t.Suffer(ALLY, "BlindnessDamageCondition"); }},
      {"DamageIncreaseSkill", DUAL, {4, 0}, ME, false, 0, 0, moreDamage},
      {"BerserkerSkill", DUAL, {4, 0}, ME, false, 0, 0, moreDamage},
      {"TauntSkill", SHIELD, {4, 0}, ME, false, 0, 0, allForMe},
      {"Astoran TauntRevengeSkill", SHIELD, {4, 0}, ME, false, 0, 0, allForMe},
      {"Astoran TauntGuardSkill", SHIELD, {4, 0}, ME, false, 0, 0, allForMe},
      {"TargetSkill", SHIELD, {4, 0}, FLOOR, false, 0, 0, banner, nullptr, {1, 1}},
      {"TargetSkill ALl", SHIELD, {4, 0}, FLOOR, false, 0, 0, banner, nullptr, {1, 1}},
      {"TrapSkill",
       SPEAR,
       {4, 0},
       FLOOR,
       false,
       0,
       0,
       [](SkillTest& t) { return t.combat->Arena.Grid->GetCell(HexCoord(2, 0))->IsAHidingTrap(); },
       nullptr,
       {2, 0}},
      {"ExtraAttackSkill",
       DUAL,
       {4, 0},
       ME,
       false,
       0,
       0,
       [](SkillTest& t) {
         // The added attack may show in the consumable points or in the stat; either above 1 will
         // do.
         AbstractFighter& me = t.Who(ME);
         return me.GetConsumableStatPoints(StatType::ATTACK_POINTS) > 1 || me.GetStatValue(StatType::ATTACK_POINTS) > 1;
       }},
      {"MovementIncreaseSkill",
       DUAL,
       {4, 0},
       ME,
       false,
       0,
       0,
       Has(ME, DamageTypes::CRIPPLE, false),
       [](SkillTest& t) { t.Suffer(ME, "CrippleDamageCondition"); }},
      {"CantBePushedSkill",
       SHIELD,
       {4, 0},
       ME,
       false,
       0,
       0,
       [](SkillTest& t) { return t.Who(ME).GetStatValue(StatType::PUSH_MULTIPLIER) == 0; }},
      {"DodgeTrapSkill", DUAL, {4, 0}, ME, false, 0, 0, [](SkillTest& t) { return t.Who(ME).DodgeTrap(); }},
      {"BlockNextAttackSkill", SHIELD, {1, 0}, ME, false, 0, 0, answered(AttackTypes::BLOCK)},
      {"DodgeNextAttackSkill", DUAL, {1, 0}, ME, false, 0, 0, answered(AttackTypes::DODGE)},
      {"DamageReductionSkill",
       SHIELD,
       {1, 0},
       ME,
       false,
       0,
       0,
       [](SkillTest& t) {
         // Of 10 damage 7 must come through, a reduction of 30%. It is measured as a difference,
         // because the user isn't at full life.
         AbstractFighter& me = t.Who(ME);
         float before = me.MyLifeModule->GetCurrentLife();
         me.ApplyDamage({.attacker = &t.Who(ENEMY), .damage = 10});
         return std::abs(before - me.MyLifeModule->GetCurrentLife() - 7) < 0.01f;
       }},
      {"Corvessa WarCrySkill",
       DUAL,
       {4, 0},
       ENEMY,
       false,
       0,
       0,
       [](SkillTest& t) { return t.Who(ENEMY).MyStats->GetStat(StatType::DAMAGE)->Multiplier() == 1; },
       [](SkillTest& t) {  // at its first level it takes one of two turns; the second time ends it
         auto& fury = t.Skill("DamageIncreaseSkill");
         // Goes through the manager, since Use speaks for ME and here the enemy has to be the one
         // who boosts himself.
         t.combat->Arena.SkillsManager->ApplyActiveSkill(fury, t.Who(ENEMY), &t.Who(ENEMY), {}, false, true);
         t.Run(3);
         // At level 0 this use and the one in PlayCase make the two that end the fury; above it
         // PlayCase's own is enough. The points spent here are gone before PlayCase reckons what
         // should be left.
         if (t.Who(ME).Data->GetSkillLevel("Corvessa WarCrySkill", false, false) > 0) return;
         EXPECT_TRUE(t.Use("Corvessa WarCrySkill", ENEMY));
         t.Run(3);
       }},
      {"RestSkill",
       SHIELD,
       {4, 0},
       ME,
       false,
       0,
       0,
       [](SkillTest& t) {  // it waits for its user's next step
         // Four fighters are in the arena, so ending four steps goes once round and is enough to
         // reach the user's.
         for (int i = 0; i < 4 && t.combat->Arena.TurnsManager->StepTarget != &t.Who(ME); ++i) {
           t.combat->Arena.TurnsManager->StepTarget->EndStep();
           t.Run(1);
         }
         t.Run(2);
         // PlayCase set the stock to 50; at least 4 more must have come in.
         return t.combat->skillPointsManagerPlayer->SkillPoints >= 50 + 4;
       }},
  });
}

// The skill is asked for during somebody else's step and waits for its user's own. A second
// request is refused while the first one waits, the step is passed on when it comes, and then the
// skill may be used again.
TEST(SkillsTest, ATurnIsGivenUpForPointsOnlyOnce) {
  SkillTest arena;
  arena.Add(ME, SHIELD, {0, 0}, true, "RestSkill");
  arena.Add(ALLY, SPEAR, {-1, 1}, true);
  arena.Add(ENEMY, DUAL, {4, 0}, false);
  arena.Start();
  AbstractFighter& me = arena.Who(ME);
  TurnsManager& turns = *arena.combat->Arena.TurnsManager;
  auto endStep = [&] {
    turns.StepTarget->EndStep();
    arena.Run(1);
  };
  while (turns.StepTarget != &me) endStep();
  // Ends his own step, so that the skill is used while another's is running.
  endStep();
  int before = arena.combat->skillPointsManagerPlayer->SkillPoints;
  EXPECT_TRUE(arena.Use("RestSkill", ME));
  endStep();
  EXPECT_FALSE(arena.Use("RestSkill", ME));
  while (turns.StepTarget != &me) endStep();
  // His step has come; the waiting skill gets time to pay out and hand it on.
  arena.Run(2);
  EXPECT_EQ(arena.combat->skillPointsManagerPlayer->SkillPoints, before + 4);
  EXPECT_NE(turns.StepTarget, &me);
  EXPECT_TRUE(arena.Use("RestSkill", ME));
}

// Here the skill is used in the user's own step, and the friend's boost starts before that step
// has been given up. It must still be given up.
TEST(SkillsTest, ATurnIsGivenUpAlsoWhenAFriendUsesASkillMeanwhile) {
  SkillTest arena;
  arena.Add(ME, SHIELD, {0, 0}, true, "RestSkill");
  arena.Add(ALLY, SPEAR, {-1, 1}, true, "DamageIncreaseSkill");
  arena.Add(ENEMY, DUAL, {4, 0}, false);
  arena.Start();
  TurnsManager& turns = *arena.combat->Arena.TurnsManager;
  while (turns.StepTarget != &arena.Who(ME)) {
    turns.StepTarget->EndStep();
    arena.Run(1);
  }
  ASSERT_TRUE(arena.Use("RestSkill", ME));
  arena.Run(1);
  AbstractFighter& ally = arena.Who(ALLY);
  ASSERT_TRUE(arena.combat->Arena.SkillsManager->ApplyActiveSkill(SkillTest::Skill("DamageIncreaseSkill"), ally, &ally,
                                                                  ally.object->Position(), false, false));
  arena.Run(5);
  EXPECT_NE(turns.StepTarget, &arena.Who(ME));
}

TEST(SkillsTest, AThrownWeaponKeepsItsColours) {
  SkillTest arena;
  Log::Capture log;
  arena.Add(ME, GREAT, {0, 0}, true, "Brondur HammerThrowSkill");
  arena.Add(ENEMY, DUAL, {4, 0}, false);
  arena.Start();
  arena.combat->skillPointsManagerPlayer->SkillPoints = 50;
  // A model and its colours in one string. The thrown hammer has to take both from the hand: the
  // model by its bare name, the colours as a swap.
  arena.Who(ME).object->GetInChildren<FigureView>()->right = "items/maul steel:gold";
  ASSERT_TRUE(arena.Use("Brondur HammerThrowSkill", ENEMY));
  Ref<ThrowableHammer> thrown;
  // The hammer comes into being at some moment of the throw, so it is looked for every 0.05 s, for
  // 2 s at most.
  for (int i = 0; i < 40 && !thrown; ++i) {
    arena.Run(0.05f);
    thrown = arena.world.Find<ThrowableHammer>();
  }
  ASSERT_TRUE(thrown);
  auto* view = thrown->object->GetInChildren<ModelView>();
  EXPECT_EQ(view->model, "items/maul");
  EXPECT_NE(view->swaps.find("steel:gold"), std::string::npos);
}

TEST(SkillsTest, ACaughtHammerTurnsInTheHandUntilItLiesAsItIsHeld) {
  SkillTest arena;
  arena.Add(ME, GREAT, {0, 0}, true, "Brondur HammerThrowSkill");
  arena.Add(ENEMY, DUAL, {4, 0}, false);
  arena.Start();
  arena.combat->skillPointsManagerPlayer->SkillPoints = 50;
  ASSERT_TRUE(arena.Use("Brondur HammerThrowSkill", ENEMY));
  auto& figure = *arena.Who(ME).object->GetInChildren<FigureView>();
  float first = 0, last = 0;  // degrees from how the hand holds it
  for (int i = 0; i < 400; ++i) {
    // One frame at a time, because the turn in the hand is short and its first angle must not be
    // missed.
    arena.Run(1.0f / 60);
    auto* hammer = arena.world.Find<ThrowableHammer>();
    if (!hammer || !hammer->object->IsActive()) continue;
    mat4 hand = figure.BoneToWorld("R_Hand");
    // Column 3 of the matrix is the hand's place and column 1 its y axis. Frames in which the
    // hammer is away from the hand, in flight, are passed over.
    if (glm::distance(hammer->object->Position(), vec3(hand[3])) > 0.01f) continue;
    last = AngleBetween(hammer->object->Rotation() * vec3(0, 1, 0), vec3(hand[1]));
    if (first == 0) first = last;
  }
  // A hammer that snapped straight at once would fail here, and one that stayed crooked would fail
  // below. If it was never seen in the hand, first is still 0 and this fails too.
  EXPECT_GT(first, 10);
  EXPECT_LT(last, 1);
}

TEST(SkillsTest, ARecordNamesTheOneAimedAtAndNotTheOneInTheWay) {
  SkillTest arena;
  arena.Add(ME, DUAL, {-2, 0}, true, "DashStunSkill");
  arena.Add(ENEMY, SPEAR, {1, 0}, false);
  arena.Add("far", SPEAR, {3, 0}, false);
  arena.Start();
  auto& records = arena.combat->object->Add<ReplayManager>();
  records.StartRecording(*arena.combat);
  // Aimed at "far", 5 cells away, with ENEMY on the line between them. The record is read without
  // letting time pass, so it has to be written at the use and not at the hit.
  ASSERT_TRUE(arena.Use("DashStunSkill", "far"));
  auto deeds = records.RecordSoFar()->replayActionsDictionary;
  ASSERT_EQ(deeds.size(), 1u);
  EXPECT_EQ(deeds.begin()->second[0].parameters.at("targetID"), "far");
}

TEST(SkillsTest, ATurnOfAConditionOrABoostIsAStepOfEachWhoLives) {
  SkillTest arena;
  arena.Add(ME, DUAL, {0, 0}, true, "DodgeTrapSkill");
  arena.Add(ALLY, DUAL, {-1, 0}, true);
  arena.Add(ENEMY, DUAL, {2, 0}, false);
  arena.Add("far", DUAL, {3, 0}, false);
  arena.Start();
  // Leaves two of four alive, so one turn is two steps.
  for (const char* id : {ALLY, "far"}) arena.Who(id).MyLifeModule->SetLifeProgress(0);
  arena.Suffer(ENEMY, "CrippleDamageCondition");
  auto active = arena.Who(ENEMY).Conditions.GetAllDamageConditionControllers();
  ASSERT_EQ(active.size(), 1u);
  EXPECT_EQ(active[0]->GetSteps(), 2 * active[0]->GetTurns());
  ASSERT_TRUE(arena.Use("DodgeTrapSkill", ME));
  auto* boost = World::Get().Find<StatsBoostAction>();
  ASSERT_TRUE(boost);
  EXPECT_EQ(boost->GetSteps(), 2 * boost->GetTurns());
  // The banner is made by hand, as nobody here has the skill for it. It is a fighter too, but has
  // no step in the round, so what happens to it may not shorten the counts above.
  auto& banner = *World::Get().Instantiate(*Assets::Template("Weapons/Banner")).Get<TargetBanner>();
  banner.Initialize(0, true);
  banner.Fighter().ApplyDamage({.damage = 10});
  EXPECT_EQ(active[0]->GetSteps(), 2 * active[0]->GetTurns()) << "it had no steps";
  EXPECT_EQ(boost->GetSteps(), 2 * boost->GetTurns());
}

// A blow lands after the counter to it has killed.
TEST(SkillsTest, WhatABlowBringsRaisesNoDeadAndSaysWhyItBringsNothing) {
  SkillTest arena;
  arena.Add(ME, DUAL, {0, 0}, true);
  arena.Add(ALLY, DUAL, {-2, 0}, true);
  arena.Add(ENEMY, DUAL, {4, 0}, false);
  arena.Start();
  std::string reason;
  // Keeps the last reason shown, to be compared after the refusal.
  CombatFeedback::ShowError.Add(arena.combat, [&](const std::string& key) { reason = key; });
  auto heal = [&] {
    return arena.combat->Arena.SkillsManager->ApplyActiveSkill(SkillTest::Skill("HealOverTimeSkill"), arena.Who(ME),
                                                               &arena.Who(ME), vec3(0), false, true);
  };
  // The same fighter in three states: at full life the healing is refused with a reason, at half
  // it is taken, and with no life left it is refused.
  arena.Who(ME).MyLifeModule->SetLifeProgress(1);
  EXPECT_FALSE(heal());
  EXPECT_EQ(reason, "MAX_HEALTH_ERROR");
  arena.Who(ME).MyLifeModule->SetLifeProgress(0.5f);
  EXPECT_TRUE(heal());
  arena.Who(ME).MyLifeModule->SetLifeProgress(0);
  EXPECT_FALSE(heal());
}

TEST(SkillsTest, WhatIsLeftOfABoostOrAConditionLastsAsLongInTheNextRound) {
  SkillTest arena;
  // The mode, the number of rounds and a snapshot for each side have to be in the match before
  // Start.
  arena.match->mode = MatchMode::ROUNDS;
  arena.match->maxRounds = 2;
  for (bool isPlayer : {true, false}) arena.match->AddNewRoundSnapshot({}, isPlayer);
  arena.Add(ME, DUAL, {0, 0}, true, "DodgeTrapSkill");
  for (int round : {0, 1})
    for (int i : {0, 1}) {
      auto enemy = arena.gladiators.bots.GenerateAIFighterData(DUAL, 0, {.value = 300}, nullptr, true);
      // Ids must differ between rounds, too: round 1 has the enemies that end in "10" and "11".
      enemy->id = ENEMY + std::to_string(round) + std::to_string(i);
      arena.match->AddFighter(*enemy, QevGrid::GetPosition({3, i}), LookAlong(vec3(-1, 0, 0)), 1, round, false);
    }
  arena.Start();
  ASSERT_TRUE(arena.Use("DodgeTrapSkill", ME));
  arena.Suffer(ME, "CrippleDamageCondition");
  auto* boost = World::Get().Find<StatsBoostAction>();
  auto* condition = arena.Who(ME).Conditions.GetAllDamageConditionControllers().at(0);
  // With no enemy of this round left alive the round ends, and the run below takes the combat to
  // the pause between rounds.
  for (AbstractFighter* enemy : arena.combat->GetFighters(false)) enemy->MyLifeModule->SetLife(0);
  arena.Run(6);
  // Read between the rounds, as turns, since a number of steps means something else once the count
  // of fighters changes.
  float boosted = boost->GetTurns(), crippled = condition->GetTurns();
  arena.combat->StartCombat();
  arena.Run(1);
  ASSERT_EQ(arena.combat->Arena.RoundIndex, 1);
  // One player and two new enemies make 3 steps a turn, less the one counted off since the round
  // began: 2 turns left would be 3 * 2 - 1 = 5.
  EXPECT_EQ(boost->GetSteps(), 3 * boosted - 1);
  EXPECT_EQ(condition->GetSteps(), 3 * crippled - 1);
}

TEST(SkillsTest, ABannerGoesWithWhoeverIsTakenBackBetweenRounds) {
  SkillTest arena;
  arena.Add(ME, SHIELD, {0, 0}, true, "TargetSkill");
  arena.Add(ALLY, SPEAR, {1, 1}, true);
  arena.Add(ENEMY, SPEAR, {4, 0}, false);
  arena.Start();
  // The ally only lends the banner his position; the banner belongs to ME, who used the skill.
  ASSERT_TRUE(arena.Use("TargetSkill", ALLY));
  arena.Run(1);
  // The event is raised by hand. Taking back the ally must leave the banner, taking back its owner
  // must remove it.
  arena.combat->Arena.OnFighterRemoved.Raise(arena.Who(ALLY), true);
  EXPECT_EQ(TargetBanner::GetBanners(true).size(), 1u);
  arena.combat->Arena.OnFighterRemoved.Raise(arena.Who(ME), true);
  arena.Run(0.1f);
  EXPECT_TRUE(TargetBanner::GetBanners(true).empty());
}

// The last in the order is stunned for one turn. While the third plays, the second, who has had
// his step, dies, and the round gets shorter by one. The stun must still cover the fourth's step,
// so the first is next.
TEST(SkillsTest, WhoeverIsStunnedForATurnMissesHisStepAlsoWhenOneFallsWhoHasPlayed) {
  SkillTest arena;
  arena.Add(ME, DUAL, {-2, 0}, true);
  arena.Add(ALLY, DUAL, {-3, 0}, true);
  arena.Add(ENEMY, DUAL, {2, 0}, false);
  arena.Add("far", DUAL, {3, 0}, false);
  arena.Start();
  TurnsManager& turns = *arena.combat->Arena.TurnsManager;
  auto order = turns.GetListOfTurnTargets();
  ASSERT_EQ(turns.StepTarget, order[0]);
  DamageConditionEntry stun;
  stun.damageCondition = AssetRef<DamageCondition>("Damage Conditions/StunDamageCondition");
  stun.time = 1;
  ConditionController::NewCondition(nullptr, *static_cast<AbstractFighter*>(order[3]), stun);
  for (int i = 0; i < 3; ++i) {
    ASSERT_EQ(turns.StepTarget, order[i]);
    if (i == 2) static_cast<AbstractFighter*>(order[1])->MyLifeModule->SetLife(0);
    order[i]->EndStep();
    arena.Run(1);
  }
  EXPECT_EQ(turns.StepTarget, order[0]);
}

TEST(SkillsTest, ADashThatIsRefusedChangesNoChance) {
  SkillTest arena;
  arena.Add(ME, DUAL, {-2, 0}, true, "DashShoveWithPutBackSkill");
  arena.Add(ENEMY, SPEAR, {-1, 0}, false);
  arena.Start();
  // The same seed after the refusal shows that it drew no chance. A replay doesn't know of the
  // attempt, so a draw here would set its later chances apart from the fight's.
  auto before = CombatRandom::GetSeed(DashAction::SEED_ID);
  EXPECT_FALSE(arena.Use("DashShoveWithPutBackSkill", ENEMY)) << "too near";
  EXPECT_EQ(CombatRandom::GetSeed(DashAction::SEED_ID), before) << "a film knows nothing of it";
}

TEST(SkillsTest, AShieldBearerRunsDownWhoeverStandsBeforeHisPlaceWithinThreeCells) {
  struct Case {
    FighterTypes type;
    HexCoord place;
    bool runsHimDown;
  };
  // He starts at -1, 0 with the enemy right before him, so 2, 0 is 3 cells away and 3, 0 is 4. The
  // last case has the short way but the wrong weapon.
  for (auto [type, place, runsHimDown] :
       {Case{SHIELD, {2, 0}, true}, {SHIELD, {3, 0}, false}, {SPEAR, {2, 0}, false}}) {
    SkillTest arena;
    arena.Add(ME, type, {-1, 0}, true);
    arena.Add(ENEMY, SPEAR, {0, 0}, false);
    arena.Start();
    arena.Who(ME).ChangeStatusToMoving(place, false);
    arena.Run(0.9f);
    EXPECT_EQ(arena.Who(ENEMY).IsGrounded(), runsHimDown) << int(type) << " to " << place.ToString();
  }
}

TEST(SkillsTest, NobodyTakesThePlaceOfWhoeverRunsThroughAnEnemy) {
  SkillTest arena;
  arena.Add(ENEMY, SHIELD, {-1, 0}, false);
  arena.Add(ALLY, SPEAR, {0, 0}, true);
  // Both places are 3 cells from here, a way that SprintSkill can go, so a refusal below comes
  // from the place and not from the distance.
  arena.Add(ME, DUAL, {2, -3}, true, "SprintSkill");
  arena.Start();
  arena.Who(ENEMY).ChangeStatusToMoving({2, 0}, false);
  arena.Run(0.5f);
  const HexCoord places[] = {{2, 0}, {-1, 0}};  // he goes back to the second when he is stopped over the enemy
  for (HexCoord place : places) EXPECT_FALSE(arena.UseOnFloor("SprintSkill", place)) << place.ToString();
  arena.Run(3);
  // Once the run is over, neither its start nor its end may stay reserved.
  for (HexCoord place : places) EXPECT_FALSE(arena.combat->Arena.Grid->GetCell(place)->WhoHasReserved());
}

TEST(SkillsTest, WhoeverIsCalledAwayBeforeHeRunsThroughAnEnemyStaysBeforeHim) {
  SkillTest arena;
  arena.Add(ME, SHIELD, {-1, 0}, true);
  arena.Add(ENEMY, SPEAR, {0, 0}, false);
  arena.Start();
  AbstractFighter& me = arena.Who(ME);
  me.ChangeStatusToMoving({2, 0}, false);
  // So short that he hasn't passed the enemy yet; called away now, he must still count as standing
  // where he began.
  arena.Run(0.1f);
  me.ChangeStateToIdle();
  EXPECT_EQ(me.GetPoint(), HexCoord(-1, 0)) << "he was behind him in an instant";
}

TEST(SkillsTest, WhoeverIsCalledAwayOnceHeHasRunThroughAnEnemyStaysBehindHim) {
  SkillTest arena;
  arena.Add(ME, SHIELD, {-1, 0}, true);
  arena.Add(ENEMY, SPEAR, {0, 0}, false);
  arena.Start();
  AbstractFighter& me = arena.Who(ME);
  me.ChangeStatusToMoving({2, 0}, false);
  // Waits, for a second at most, until his cell is the one behind the enemy. The figure is still
  // on its way then, which the next line makes sure of.
  for (int i = 0; i < 60 && me.GetPoint() != HexCoord(2, 0); ++i) arena.Run(1 / 60.0f);
  ASSERT_TRUE(me.IsIn(me.movingState));
  me.ChangeStateToIdle();
  arena.Run(0.5f);
  EXPECT_EQ(me.GetPoint(), HexCoord(2, 0)) << "he glided back to where somebody else may stand";
}

TEST(SkillsTest, WhoeverIsStruckAsHeRunsThroughAnEnemyLetsNobodyWait) {
  SkillTest arena;
  arena.Add(ME, SHIELD, {-1, 0}, true);
  arena.Add(ENEMY, SHIELD, {0, 0}, false);
  arena.Start();
  AbstractFighter &me = arena.Who(ME), &enemy = arena.Who(ENEMY);
  ASSERT_TRUE(me.IsMyTurn());
  me.ChangeStatusToMoving({2, 0}, false);
  // Goes on to the part of the run in which he can't be interrupted; a blow that lands just then
  // is the case in question.
  for (int i = 0; i < 60 && me.CanBeInterrupted(); ++i) arena.Run(1 / 60.0f);
  me.ApplyDamage({.attacker = &enemy, .type = AttackTypes::SKILL, .damage = 1, .playHitAnimation = false});
  arena.Run(1);
  // It is his turn, so a run that never ended would hold up the others.
  EXPECT_FALSE(me.IsIn(me.movingState));
}

TEST(SkillsTest, NobodyTakesThePlaceWhereSomebodyFallsWhoseThrowerWasStruck) {
  SkillTest arena;
  arena.Add(ME, GREAT, {-1, 0}, true, "DashShoveWithPutBackSkill");
  arena.Add(ENEMY, SPEAR, {2, 0}, false);
  arena.Start();
  ASSERT_TRUE(arena.Use("DashShoveWithPutBackSkill", ENEMY));
  AbstractFighter& thrown = arena.Who(ENEMY);
  // Waits until the enemy is well off the ground, 5 s at most, so that the thrower is struck in
  // the middle of the throw.
  for (int i = 0; i < 300 && thrown.object->Position().y < 0.3f; ++i) arena.Run(1 / 60.0f);
  ASSERT_GT(thrown.object->Position().y, 0);
  arena.Who(ME).ApplyDamage({.attacker = &thrown, .type = AttackTypes::SKILL, .damage = 1, .playHitAnimation = false});
  const QevGridCell& place = *arena.combat->Arena.Grid->GetCell({-1, 0});
  // The enemy comes down on the cell the thrower started from. Until he is there it must be closed
  // to others in each frame, although the thrower's skill has been disturbed.
  for (; thrown.GetPoint() != place.hexCoord; arena.Run(1 / 60.0f)) ASSERT_FALSE(place.IsAccessible(nullptr));
  arena.Run(1);
  EXPECT_FALSE(place.WhoHasReserved());
}

TEST(SkillsTest, NobodyIsPushedOntoAFriendByABlowThatDecidesTheRound) {
  SkillTest arena;
  arena.Add(ME, GREAT, {0, 0}, true, "ChargeSkill");
  arena.Add(ENEMY, DUAL, {1, 0}, false);
  arena.Add("friend", DUAL, {3, 0}, false);
  arena.Start();
  AbstractFighter &me = arena.Who(ME), &pushed = arena.Who(ENEMY);
  // Kills the attacker as his blow arrives, which decides the round while the push is still to
  // come.
  pushed.OnAttackReceived.Add(&pushed, [&](AbstractFighter*, AttackTypes, float) {
    me.ApplyDamage({.attacker = &pushed, .damage = me.MyLifeModule->GetMaxLife()});
  });
  ASSERT_TRUE(arena.Use("ChargeSkill", ENEMY));
  arena.Run(2);
  ASSERT_TRUE(arena.combat->IsIn(arena.combat->lastDeathState));
  // ChargeSkill pushes 2 cells, which would be the friend's 3, 0, so he has to stop one short of
  // it.
  EXPECT_EQ(pushed.GetPoint(), HexCoord(2, 0)) << "the next round begins where they stand";
}

TEST(SkillsTest, WhoeverIsPushedIntoAWallComesOutOfItWhateverHeTriesMeanwhile) {
  SkillTest arena;
  arena.Add(ME, GREAT, {0, 0}, true);
  arena.Add(ENEMY, DUAL, {1, 0}, false, "TauntSkill");
  arena.Start();
  AbstractFighter& pushed = arena.Who(ENEMY);
  QevGrid& grid = *arena.combat->Arena.Grid;
  auto hit = std::make_shared<AttackResult>();
  hit->attacker = arena.Who(ME);
  hit->target = pushed;
  for (HexCoord cell : {HexCoord(2, 0), HexCoord(2, 1)})  // he would be sent on from one into the other
    grid.GetCell(cell)->ConfigureCellAsType(CellTypes::WALL, nullptr);
  grid.GetCell({2, 0})->Reserve(arena.Who(ME));  // who is just flying over it
  // Puts him into the pushed state directly, with a wall as the target, so no skill has a say in
  // where he goes.
  pushed.Fsm->ChangeState(&pushed.pushedState, {.attackResult = hit, .pushAngle = 120, .targetCell = HexCoord(2, 0)});
  SkillsManager& skills = *arena.combat->Arena.SkillsManager;
  ActiveSkillSO& taunt = SkillTest::Skill("TauntSkill");
  for (int i = 0; i < 60; ++i) {
    vec3 here = pushed.object->Position();
    // An empty answer means there is no objection. The taunt is tried every 0.05 s for 3 s, to
    // find a moment at which it could break off his way out of the wall.
    if (skills.CanApplySkill(taunt, here, &pushed, &pushed, false).empty() && !pushed.IsExecutingASkill())
      skills.ApplyActiveSkill(taunt, pushed, &pushed, here, true, false);
    arena.Run(0.05f);
  }
  EXPECT_LT(arena.Life(pushed), 1) << "it hurts";
  // Which cell he ends on is left open; it has to be one where a fighter can stay.
  EXPECT_TRUE(grid.GetCell(pushed.GetPoint())->CanStay) << pushed.GetPoint().ToString();
}

TEST(SkillsTest, DeepWaterKillsWhoeverTakesLessDamageToo) {
  SkillTest arena;
  arena.Add(ME, GREAT, {0, 0}, true, "ChargeSkill");
  arena.Add(ENEMY, DUAL, {1, 0}, false);
  arena.Start();
  AbstractFighter& pushed = arena.Who(ENEMY);
  arena.combat->Arena.Grid->GetCell({2, 0})->ConfigureCellAsType(CellTypes::CLIFF, nullptr);
  // Makes him take less damage; death in the CLIFF cell may not depend on that.
  pushed.ModifyDamageMultiplier(0.2f);
  ASSERT_TRUE(arena.Use("ChargeSkill", ENEMY));
  arena.Run(2);
  EXPECT_TRUE(pushed.IsDead());
}

TEST(SkillsTest, SpikesHurtWhoeverIsPushedAcrossThemHoweverFast) {
  // Pushed from -1, 0 to 1, 0 or to 3, 0, he crosses the spikes at 0, 0 both times and has the
  // same 0.8 s to arrive, so the longer push may pass the cell in fewer frames.
  for (int cells : {2, 4}) {
    SkillTest arena;
    // Traps are set in the match, so this has to come before Start.
    arena.match->trapsConfis.push_back({.trap = "Spikes", .timeOn = 500});
    arena.Add(ME, GREAT, {-2, 0}, true);
    arena.Add(ENEMY, DUAL, {-1, 0}, false);
    arena.Start();
    ASSERT_TRUE(arena.combat->Arena.Grid->GetCell(HexCoord())->IsATrap());
    AbstractFighter& pushed = arena.Who(ENEMY);
    int bites = 0;
    pushed.OnAttackReceived.Add(&pushed,
                                [&](AbstractFighter*, AttackTypes type, float) { bites += type == AttackTypes::TRAP; });
    auto hit = std::make_shared<AttackResult>();
    hit->attacker = arena.Who(ME);
    hit->target = pushed;
    HexCoord end(cells - 1, 0);
    pushed.Fsm->ChangeState(&pushed.pushedState, {.attackResult = hit, .targetCell = end});
    arena.Run(0.8f);
    EXPECT_EQ(pushed.GetPoint(), end);
    // Exactly one: the spikes may neither be jumped over between two frames nor bite again in the
    // next.
    EXPECT_EQ(bites, 1) << cells;
  }
}

TEST(SkillsTest, OneTauntGoesOnWhenAnotherEnds) {
  SkillTest arena;
  arena.Add(ME, SHIELD, {0, 0}, true);
  arena.Add(ENEMY, DUAL, {4, 0}, false);
  arena.Start();
  SkillsManager& skills = *arena.combat->Arena.SkillsManager;
  AbstractFighter& me = arena.Who(ME);
  // Both skills make ME the enemy to attack first. In the second pass the first taunt has already
  // ended, so the check there shows that the other holds by itself; after both the priority must
  // be gone.
  const char* taunts[] = {"Astoran TauntRevengeSkill", "Astoran TauntGuardSkill"};
  for (const char* taunt : taunts) skills.ApplyActiveSkill(SkillTest::Skill(taunt), me, &me, {}, false, true);
  for (const char* taunt : taunts) {
    EXPECT_EQ(arena.Who(ENEMY).MyAI->GetPriorityEnemyIfSet(), &me) << taunt;
    for (ActionController* running : skills.GetAllActiveSkills(me, SkillTest::Skill(taunt))) running->EndAction();
    arena.Run(0.1f);
  }
  EXPECT_EQ(arena.Who(ENEMY).MyAI->GetPriorityEnemyIfSet(), nullptr);
}
}  // namespace
