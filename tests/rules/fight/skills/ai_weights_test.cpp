/*
 * Checks the weights by which the computer chooses skills, and the traps and priority enemies that
 * bear on that choice. Stand sets up a fight of two against two, Weight asks a skill's first
 * action for its worth without using it, and LayTrap puts an owned trap into a cell. Most tests
 * ask, change one thing on the field and ask again, so that the difference shows what the weight
 * depends on.
 */
#include "rules/fight/TrapController.h"
#include "rules/fight/skills/skill_fixture.h"
#include "rules/fight/skills/who.h"

// What the computer thinks a skill is worth: below 0 never, above 0 the more the better.
namespace {
class SkillWeightsTest : public SkillTest {
 protected:
  // With somebody under attack the question is put as a reaction to an enemy about to strike,
  // otherwise as the regular check by timer. The skill is looked up by name, so the fighter
  // needn't have been given it.
  int Weight(const char* skill, const char* target, AbstractFighter* attacked = nullptr) {
    ActiveSkillSO& used = Skill(skill);
    AbstractFighter& aimed = Who(target);
    auto trigger = attacked ? SkillAIEvaluationTrigger::OnEnemyPreAttack : SkillAIEvaluationTrigger::Timer;
    return used.GetAcion(0)->LoadAction()->EvaluateWeightForAI(
        {Who(ME), &aimed, attacked, used, trigger, aimed.object->Position()});
  }
  SkillTrapController& LayTrap(HexCoord cell, const char* by) {
    auto* trap = SkillTrapController::InstanceTrap(*Assets::Template<SkillTrapController>("Traps/Jaws"), Who(by), 0.4f,
                                                   nullptr, cell, quat(1, 0, 0, 0));
    // The trap gets a few frames to settle in its cell before anything is asked of it.
    Run(0.1f);
    return *trap;
  }
  // The other enemy stands 4 cells from the origin, out of the way until a test moves him. All
  // fighters are added before Start.
  void Stand(const char* skill, FighterTypes type, HexCoord enemy) {
    Add(ME, type, {0, 0}, true, skill);
    Add(ALLY, FighterTypes::SPEAR, {-2, 0}, true);
    Add(ENEMY, FighterTypes::DUAL_WEAPON, enemy, false);
    Add("far", FighterTypes::DUAL_WEAPON, {-2, 4}, false);
    Start();
  }
};

TEST_F(SkillWeightsTest, StandingFirmIsWorthItBesideATrap) {
  Stand("CantBePushedSkill", FighterTypes::SWORD_SHIELD, {4, 0});
  EXPECT_LT(Weight("CantBePushedSkill", ME), 0);
  world.Instantiate(*Assets::Template("Traps/Blades"), QevGrid::GetPosition({1, 0}), quat(1, 0, 0, 0));
  Run(0.1f);
  EXPECT_GT(Weight("CantBePushedSkill", ME), 0);
}

TEST_F(SkillWeightsTest, ARamIsWorthMostWhereTheTargetLandsInATrapOfOnesOwn) {
  Stand("ChargeSkill", FighterTypes::SWORD_SHIELD, {1, 0});
  EXPECT_EQ(Weight("ChargeSkill", ENEMY), 0);
  // A trap laid by the ally right behind the enemy adds nothing. It stays there while one of the
  // user's own, a cell further on, raises the weight to 2.
  LayTrap({2, 0}, ALLY);
  EXPECT_EQ(Weight("ChargeSkill", ENEMY), 0);
  LayTrap({3, 0}, ME);
  EXPECT_EQ(Weight("ChargeSkill", ENEMY), 2);
}

TEST_F(SkillWeightsTest, ALeapAtOneEnemyIsWorthLessThanAmongTwo) {
  Stand("JumpAreaDamageSkill", FighterTypes::TWO_HANDED, {3, 0});
  EXPECT_EQ(Weight("JumpAreaDamageSkill", ENEMY), 0);
  // This cell adjoins the enemy's at (3, 0), so a leap at one has the other beside it.
  Who("far").object->SetPosition(QevGrid::GetPosition({3, -1}));
  EXPECT_EQ(Weight("JumpAreaDamageSkill", ENEMY), 2);  // that is all of them
}

TEST_F(SkillWeightsTest, AStrikeAroundOneselfIsWorthItWithTwoBeside) {
  Stand("AreaAttackSkill", FighterTypes::TWO_HANDED, {4, 0});
  const std::array around = {"AreaAttackSkill", "KnockDownSkill", "ShockwaveSkill"};
  for (const char* skill : around) EXPECT_EQ(Weight(skill, ME), 0) << skill;
  Who(ENEMY).object->SetPosition(QevGrid::GetPosition({1, 0}));
  Who("far").object->SetPosition(QevGrid::GetPosition({-1, 0}));
  for (const char* skill : around) EXPECT_EQ(Weight(skill, ME), 2) << skill;
}

TEST_F(SkillWeightsTest, AHookIsWorthItWhereItDrawsSomebodyIntoATrap) {
  Add(ME, FighterTypes::TWO_HANDED, {0, 0}, true, "HookSkill");
  Add(ENEMY, FighterTypes::SWORD_SHIELD, {3, 0}, false);
  Start();
  EXPECT_LT(Weight("HookSkill", ENEMY), 0);
  // The trap lies between the two, in the cell next to the user, on the way along which the enemy
  // would be drawn.
  LayTrap({1, 0}, ME);
  EXPECT_EQ(Weight("HookSkill", ENEMY), 2);
}

TEST_F(SkillWeightsTest, AHookHelpsAFriendInDangerWhileItsUserIsSound) {
  Stand("HookSkill", FighterTypes::SWORD_SHIELD, {3, 0});
  Who(ALLY).MyLifeModule->SetLifeProgress(0.3f);
  // The enemy is about to strike the ally, who is down to 0.3 of his life. The same rescue falls
  // below 0 once the user himself has only 0.4 left.
  EXPECT_EQ(Weight("HookSkill", ENEMY, &Who(ALLY)), 1);
  Who(ME).MyLifeModule->SetLifeProgress(0.4f);
  EXPECT_LT(Weight("HookSkill", ENEMY, &Who(ALLY)), 0);
}

TEST_F(SkillWeightsTest, ALaidTrapSpringsOnce) {
  Stand("TrapSkill", FighterTypes::SPEAR, {4, 0});
  SkillTrapController& trap = LayTrap({2, 0}, ME);
  // The trap is sprung by a direct call, without anybody walking in, and returns whom it caught.
  EXPECT_EQ(trap.GladiatorEnteredTrap(&Who(ENEMY)), &Who(ENEMY));
  EXPECT_LT(Life(Who(ENEMY)), 1);
  Who("far").object->SetPosition(QevGrid::GetPosition({2, 0}));  // while the jaws still close
  Run(0.5f);
  EXPECT_EQ(Life(Who("far")), 1);
}

TEST_F(SkillWeightsTest, ATrapInterruptsWhomItLeavesAlive) {
  Stand("TrapSkill", FighterTypes::SPEAR, {4, 0});
  AbstractFighter& caught = Who(ENEMY);
  int interrupted = 0;
  CombatFeedback::ShowInterrumptedLabel.Add(combat, [&](Object&) { ++interrupted; });
  // The first trap barely scratches and interrupts; the second kills. The count therefore has to
  // stay at 1 after both.
  for (auto [cell, damage] : {std::pair(HexCoord(2, 0), 0.01f), {HexCoord(3, 0), 100.0f}}) {
    SkillTrapController& trap = LayTrap(cell, ME);
    trap.m_interruptEnemyStep = true;
    trap.damageModifier = damage;
    trap.GladiatorEnteredTrap(&caught);
    EXPECT_EQ(interrupted, 1) << damage;
  }
  EXPECT_TRUE(caught.IsDead());
}

TEST_F(SkillWeightsTest, ATrapThatIsGoneTakesNoOtherFromItsCell) {
  Stand("TrapSkill", FighterTypes::SPEAR, {4, 0});
  auto& spikes = *world.Instantiate(*Assets::Template("Traps/Spikes"), QevGrid::GetPosition({2, 0}), quat(1, 0, 0, 0))
                      .Get<TrapController>();
  Run(0.1f);
  spikes.Toggle(false);
  SkillTrapController& jaws = LayTrap({2, 0}, ME);
  // The spikes are off while the jaws are laid and come back on in the same cell. When the jaws
  // are spent, the cell must remain marked as a trap, or fighters would path straight through the
  // spikes.
  spikes.Toggle(true);
  jaws.GladiatorEnteredTrap(&Who(ENEMY));
  EXPECT_TRUE(combat->Arena.Grid->GetCell(HexCoord(2, 0))->IsATrap()) << "whoever can goes around the spikes";
}

TEST_F(SkillWeightsTest, WhoeverAFighterIsAfterGivesWayToTheOneBeforeWhenItFalls) {
  Stand("ChargeSkill", FighterTypes::SWORD_SHIELD, {3, 0});
  NewFighterAI& ai = *Who(ME).MyAI;
  ai.SetPriorityEnemy(Who(ENEMY), true);
  ai.SetPriorityEnemy(Who("far"), true);
  EXPECT_EQ(ai.GetPriorityEnemyIfSet(), &Who("far"));
  Who("far").ApplyDamage({.damage = 1e9f});
  // Whoever asks must be ready for one null answer after the enemy on top has fallen, even though
  // an earlier one is still waiting beneath.
  EXPECT_EQ(ai.GetPriorityEnemyIfSet(), nullptr) << "once";
  EXPECT_EQ(ai.GetPriorityEnemyIfSet(), &Who(ENEMY));
}

TEST_F(SkillWeightsTest, NeitherATauntNorAnOrderEndsWithTheOther) {
  Stand("ChargeSkill", FighterTypes::SWORD_SHIELD, {3, 0});
  NewFighterAI& ai = *Who(ME).MyAI;
  for (bool first : {true, false}) {
    // The same enemy is set twice, once by a skill and once by an order. Each claim has to be
    // removed with its own flag, in either order, before he stops being the priority.
    for (bool isSkill : {true, false}) ai.SetPriorityEnemy(Who(ENEMY), isSkill);
    ai.RemoveEnemyPriority(Who(ENEMY), first);
    EXPECT_EQ(ai.GetPriorityEnemyIfSet(), &Who(ENEMY)) << first;
    ai.RemoveEnemyPriority(Who(ENEMY), !first);
    EXPECT_EQ(ai.GetPriorityEnemyIfSet(), nullptr);
  }
}
}  // namespace
