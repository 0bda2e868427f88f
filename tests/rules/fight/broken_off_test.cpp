/*
 * Breaks off blows, runs, pushes, falls and orders at a chosen moment and checks that the fight
 * goes on: who stands where, whose step it is and which clip plays. The tests set states, triggers
 * and controllers directly, so that the moment does not hang on dice or input. Run lets the arena
 * live for some seconds; where the moment itself can shift, a bounded loop of short runs waits for
 * it and a check follows that it came. BrokenOffTest begins in ENEMY's step, while the plain tests
 * build an arena of their own when they need other weapons, skills or cells.
 */
#include "rules/fight/AttackRules.h"
#include "rules/fight/AttackSequence.h"
#include "rules/fight/skills/HitActionController.h"
#include "rules/fight/skills/SkillStrike.h"
#include "rules/fight/skills/skill_fixture.h"
#include "rules/fight/skills/who.h"

namespace {
// Of one who can't parry it.
void BeginFinishingBlow(SkillTest& arena, AbstractFighter& striker, const char* victim) {
  // A staged death needs a blow that kills, hence the hundredth of his life, and no parry, hence
  // the stun. The striker must stand next to the victim already. The loop allows 1.2 seconds; if
  // it fails, the helper returns but the calling test goes on.
  arena.combat->Arena.EveryDeathIsMemorable = true;
  arena.Who(victim).MyLifeModule->SetLifeProgress(0.01f);
  arena.Suffer(victim, "StunDamageCondition");
  striker.Fsm->ChangeState(&striker.fightingState, {.enemies = {&arena.Who(victim)}});
  for (int i = 0; i < 60 && !AttackRules::IsInStagedDeath(striker); ++i) arena.Run(0.02f);
  ASSERT_TRUE(AttackRules::IsInStagedDeath(striker));
}

// What is broken off in the middle holds nobody up and leaves nothing behind.
class BrokenOffTest : public SkillTest {
 protected:
  // ENEMY is given the step, so that ME starts the tests at rest, outside his own turn. Whoever
  // had the first step, the arena runs for a second and has settled.
  void SetUp() override {
    Add(ME, FighterTypes::DUAL_WEAPON, {-2, 0}, true, "SprintSkill");
    Add(ENEMY, FighterTypes::SPEAR, {1, 0}, false);
    Start();
    if (Who(ME).IsMyTurn()) Who(ME).EndStep();
    Run(1);
    ASSERT_TRUE(Who(ENEMY).IsMyTurn());
  }
};

TEST_F(BrokenOffTest, WhoeverTurnsAgainInTheMiddleOfATurnComesToRest) {
  AbstractFighter& me = Who(ME);
  vec3 here = me.object->Position(), ahead = me.object->Forward();
  me.FighterMovementRotation->LookAtPoint(here - ahead, false);
  Run(0.1f);
  // The new goal lies where he looks at this moment, so the turn has nothing left to do and must
  // still report its end.
  me.FighterMovementRotation->LookAtPoint(here + me.object->Forward(), false);
  Run(2);
  EXPECT_TRUE(me.IsIdle());
}

TEST_F(BrokenOffTest, APushGoesOnWhileAThirdOneUsesASkill) {
  auto hit = std::make_shared<AttackResult>();
  hit->attacker = Who(ME);
  hit->target = Who(ENEMY);
  // The state is entered directly with the cell to reach. Someone else's skill may stop what
  // others are doing, but he must stay in the push and arrive.
  Who(ENEMY).Fsm->ChangeState(&Who(ENEMY).pushedState, {.attackResult = hit, .targetCell = HexCoord(1, 2)});
  Run(0.1f);
  ASSERT_TRUE(UseOnFloor("SprintSkill", {-2, 2}));
  EXPECT_TRUE(Who(ENEMY).IsIn(Who(ENEMY).pushedState));
  Run(2);
  EXPECT_EQ(Who(ENEMY).GetPoint(), HexCoord(1, 2));
}

TEST_F(BrokenOffTest, APushIsOverAlsoWhenTheVictimGoesOnWithHisStepAtOnce) {
  AbstractFighter& pushed = Who(ENEMY);
  // It is the pushed one's own step. With fresh points he has something left to do and goes on as
  // soon as he can, which must not swallow the report that the push is over.
  for (StatType points : {StatType::MOVEMENT_POINTS, StatType::ATTACK_POINTS}) pushed.ResetConsumableStatPoints(points);
  auto hit = std::make_shared<AttackResult>();
  hit->attacker = Who(ME);
  hit->target = pushed;
  hit->pushedCells = 1;
  bool ended = false;
  ASSERT_TRUE(PushAway(pushed, hit, [&] { ended = true; }));
  // The report comes with the end of the flight and not from within the call.
  EXPECT_FALSE(ended);
  Run(1);
  EXPECT_TRUE(ended);
}

TEST(BrokenOffThrowTest, WhoeverIsHitWhileHeThrowsSomebodyRestsOnACellOfHisOwn) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::DUAL_WEAPON, {-1, 0}, true, "DashShoveWithPutBackSkill");
  arena.Add(ENEMY, FighterTypes::SPEAR, {1, 0}, false);
  arena.Start();
  AbstractFighter &me = arena.Who(ME), &thrown = arena.Who(ENEMY);
  ASSERT_TRUE(arena.Use("DashShoveWithPutBackSkill", ENEMY));
  // Waits up to two seconds for the moment in which both share a cell. The thrower is hit just
  // then, so his own cell is taken.
  for (int i = 0; i < 200 && me.GetPoint() != thrown.GetPoint(); ++i) arena.Run(0.01f);
  ASSERT_EQ(me.GetPoint(), thrown.GetPoint()) << "he flies over him";
  auto blow = std::make_shared<AttackResult>();
  blow->attacker = me;
  blow->target = thrown;
  blow->pushedCells = 1;
  // A push is refused here, and he goes to idle without having been moved; he then has to find
  // another cell than the one the thrown one holds.
  EXPECT_FALSE(PushAway(me, blow, nullptr)) << "a third one's blow lands now";
  me.ChangeStateToIdle();
  arena.Run(1);
  EXPECT_NE(me.GetPoint(), thrown.GetPoint());
}

TEST_F(BrokenOffTest, ARunGoesOnWhenAnotherOneBreaksIntoItsStep) {
  ASSERT_TRUE(UseOnFloor("SprintSkill", {-4, 0}));  // he turns round first
  // The interruption comes before a single frame has run, so the run has not yet left its first
  // turn.
  Who(ME).InterruptStep(&Who(ENEMY), "another skill");
  Run(1.5f);
  EXPECT_EQ(Who(ME).GetPoint(), HexCoord(-4, 0));
}

TEST_F(BrokenOffTest, ARunThatLeadsNowhereIsRefusedAndCutsNoClipShort) {
  AbstractFighter& me = Who(ME);
  // Plays just the clip of the rest, without its effect, so that there is something to cut short.
  // The sprint below leads to his own cell and must be refused before it touches the animator.
  ActionController::CreateNewActionController(Skill("RestSkill").GetAcion(0), 0, me, &me, vec3(0))
      ->PlayActionAnim(false);
  EXPECT_FALSE(UseOnFloor("SprintSkill", {-2, 0}));
  Run(0.2f);
  EXPECT_EQ(me.MyAnimator->Current().tag, "SkillsState");
}

TEST_F(BrokenOffTest, WhoeverIsThrownDownWhileHeBeginsASkillEndsHisStep) {
  ASSERT_TRUE(UseOnFloor("SprintSkill", {-2, 2}));
  ASSERT_TRUE(Who(ME).IsMyTurn());
  // Both want the animator in the same moment. Whichever clip wins, the step must end and pass to
  // ENEMY within the four seconds.
  Who(ME).ChangeStatusToGround();  // the skill's clip takes the place of the fall
  Run(4);
  EXPECT_TRUE(Who(ENEMY).IsMyTurn());
}

TEST_F(BrokenOffTest, ARunThatTheEndOfARoundBreaksOffKeepsNoCell) {
  ASSERT_TRUE(UseOnFloor("SprintSkill", {-2, 2}));
  Run(0.1f);
  // The run had reserved its goal. A reservation left behind would block that cell in the next
  // round, so the whole grid is searched.
  Who(ME).ResetForNextRound();
  for (QevGridCell* cell : combat->Arena.Grid->Cells()) EXPECT_FALSE(cell->WhoHasReserved());
}

TEST_F(BrokenOffTest, AFinishingBlowThatTheEndOfARoundBreaksOffIsOver) {
  AbstractFighter& me = Who(ME);
  // Next to ENEMY at (1, 0), within reach of a blow.
  me.object->SetPosition(QevGrid::GetPosition({0, 0}));
  BeginFinishingBlow(*this, me, ENEMY);
  me.ResetForNextRound();
  EXPECT_FALSE(AttackRules::IsInStagedDeath(me));
}

TEST(FinishingBlowTest, NeitherAFlyingHookNorATrapBreaksItOff) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::DUAL_WEAPON, {-2, 0}, true, "HookSkill");
  arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {1, 0}, false);
  arena.Add(ALLY, FighterTypes::SPEAR, {2, 0}, true);
  arena.Start();
  AbstractFighter& striker = arena.Who(ENEMY);
  ASSERT_TRUE(arena.Use("HookSkill", ENEMY));
  // The hook is on its way when its target begins to finish ALLY. The hook must neither pull him
  // from his cell nor keep ALLY alive, and the trap that strikes him afterwards must not either.
  arena.Run(0.5f);
  BeginFinishingBlow(arena, striker, ALLY);
  striker.SetDodgeTrap(true);
  striker.ApplyTrapDamage(1, nullptr, false, AttackTypes::TRAP, CellTypes::TRAP_CANT_STAY);
  arena.Run(2);
  EXPECT_TRUE(arena.Who(ALLY).IsDead());
  EXPECT_EQ(striker.GetPoint(), HexCoord(1, 0));
}

TEST_F(BrokenOffTest, ABlowThatNeverFellPullsNobodyOutOfHisNextRun) {
  AbstractFighter& me = Who(ME);
  ActionController::CreateNewActionController(me.fightingState.defaultHitAction, 0, me, &Who(ENEMY), vec3(0))
      ->StartExecutingAction(nullptr);
  // Without its callbacks the blow cannot land and leaves its traces on the fighter. The flag of a
  // running attack, set next, must not let those traces drag him towards ENEMY.
  me.AnimationNotifier->RemoveAllCallbacks();
  me.ToggleSnapToDesiredPosition(false);
  me.runAttackFlag = true;
  Run(1);
  EXPECT_EQ(me.GetPoint(), HexCoord(-2, 0));
}

TEST_F(BrokenOffTest, AClipThatSomebodyWaitsForIsNotCutShort) {
  AbstractFighter& me = Who(ME);
  bool blocked = false, struck = false;
  me.MyAnimator->SetTrigger("block");
  // Somebody now waits for the block clip. The effect that starts 0.05 seconds later brings a clip
  // of its own, which has to give way until the block has been reported.
  me.AnimationNotifier->RegistreBlockCallback(me, [&] { blocked = true; });
  auto effect = [&] {
    auto action = Skill("BlockNextAttackSkill").GetAcion(0);
    ActionController::CreateNewActionController(action, 0, me, &me, vec3(0))->StartExecutingAction(nullptr);
  };
  Run(0.05f);
  effect();
  Run(1);
  EXPECT_TRUE(blocked);
  effect();  // its clip comes in the next frame
  // Begun in the same frame as the effect: the blow is awaited and the effect's clip is not, so
  // the blow must be seen.
  ActionController::CreateNewActionController(me.fightingState.defaultHitAction, 0, me, &Who(ENEMY), vec3(0))
      ->StartExecutingAction([&] { struck = true; });
  Run(1);
  EXPECT_TRUE(struck);
}

TEST_F(BrokenOffTest, ASkillThatBeginsInTheMomentOfABlockIsNotCutShort) {
  AbstractFighter& me = Who(ME);
  for (const char* parry : {"block", "openToCounter"}) {
    // The trigger is set first and the skill's clip is asked for before the animator has run, so
    // both requests meet in one frame. The skill must win.
    me.MyAnimator->SetTrigger(parry);
    ActionController::CreateNewActionController(Skill("RestSkill").GetAcion(0), 0, me, &me, vec3(0))
        ->PlayActionAnim(false);
    Run(0.2f);
    EXPECT_EQ(me.MyAnimator->Current().tag, "SkillsState") << parry;
    // Lets the clip run out, so that the second parry starts from rest.
    Run(2);
  }
}

TEST_F(BrokenOffTest, WhoeverWaitsForAFallHearsOfIt) {
  AbstractFighter& fallen = Who(ENEMY);
  bool hasFallen = false;
  // Used twice, so it clears the flag first; a report from the first fall would hide a missing
  // second one.
  auto fall = [&] {
    hasFallen = false;
    fallen.ChangeStatusToGround();
    fallen.AnimationNotifier->RegistreHitGroundCallback(fallen, [&] { hasFallen = true; });
  };
  fall();
  fallen.ApplyDamage({.damage = 1});
  Run(1);
  EXPECT_TRUE(hasFallen) << "a blow made him stand up at once";
  Run(2);
  Suffer(ENEMY, "StunDamageCondition");
  Run(1);
  // The blow ends the stun, and the fall follows in the same frame. Getting up from the stun must
  // not replace the fall whose end is awaited.
  fallen.ApplyDamage({.damage = 1});
  fall();
  Run(1);
  EXPECT_TRUE(hasFallen) << "the blow has woken him from a stun";
}

TEST_F(BrokenOffTest, WhoeverIsThrownDownAsHeBeginsASkillFallsAndHoldsNobodyUp) {
  AbstractFighter& enemy = Who(ENEMY);
  // The trigger of a skill is already set when the fall comes. He must end up lying, and the step
  // that was his must have passed on.
  enemy.MyAnimator->SetTrigger("doSkill");
  enemy.ChangeStatusToGround();
  Run(1.5f);
  EXPECT_EQ(enemy.MyAnimator->Current().name, "IdleGround");
  EXPECT_FALSE(enemy.IsMyTurn());
}

TEST_F(BrokenOffTest, WhoeverWasPushedWhereHeLayHoldsNobodyUpWhenHisStepIsTaken) {
  AbstractFighter& me = Who(ME);
  // Lays him down through the animator alone, so the grounded state knows nothing of it. With his
  // next turn skipped, his step must still come to an end.
  me.MyAnimator->SetInteger(me.animationSelectionIdleParamater, int(AbstractFighter::IDLE_ANIMATIONS::Ground));
  me.MyAnimator->Play("IdleGround");
  me.SkipNextTurn();
  Who(ENEMY).EndStep();
  Run(2);
  EXPECT_FALSE(me.IsIn(me.endStepState));
}

TEST_F(BrokenOffTest, ABlowThatBeginsInARestIsStruckBeforeTheRestEndsTheStep) {
  AbstractFighter &me = Who(ME), &enemy = Who(ENEMY);
  Suffer(ME, "StunDamageCondition");  // so that he parries nothing
  // Puts ME beside ENEMY, so that the later blow needs no walk.
  me.ToggleSnapToDesiredPosition(true, QevGrid::GetPosition({0, 0}));
  Run(1);
  ActionController::CreateNewActionController(Skill("RestSkill").GetAcion(0), 0, enemy, &enemy, vec3(0))
      ->StartExecutingAction(nullptr);
  // Late enough that the rest is about to end the step. The blow begun now must land first, so
  // ME's life, where 1 is full, has to drop.
  Run(1.4f);
  enemy.Fsm->ChangeState(&enemy.fightingState, {.enemies = {&me}});
  Run(1);
  EXPECT_LT(Life(me), 1);
}

TEST_F(BrokenOffTest, WhoeverIsPushedWhileHeBlocksHoldsNobodyUp) {
  AbstractFighter &me = Who(ME), &enemy = Who(ENEMY);
  me.ToggleSnapToDesiredPosition(true, QevGrid::GetPosition({0, 0}));
  Run(1);
  // Turns ENEMY's blow into a block by swapping the roles: ME now acts and ENEMY receives. The
  // rules then wait for ME's block clip whatever the dice said.
  enemy.OnPreAttack.Add(&me, [&](AttackResultPtr blow) {
    blow->attackType = AttackTypes::BLOCK;
    blow->attacker = me;
    blow->target = enemy;
    return blow;
  });
  enemy.Fsm->ChangeState(&enemy.fightingState, {.enemies = {&me}});
  // Waits until somebody waits for ME's clip. The push that follows takes this clip away, so the
  // signal does not come from it, and ENEMY must leave his fighting state all the same.
  for (int i = 0; i < 60 && !me.AnimationNotifier->IsAwaited(); ++i) Run(0.02f);
  auto push = std::make_shared<AttackResult>();
  push->attacker = enemy;
  push->target = me;
  me.ChangeStateToPush(push, HexCoord(-3, 0), 0, false);
  me.ApplyDamage({.damage = 1, .hitAnimation = AbstractFighter::HIT_ANIMATIONS::Pushed});
  Run(1);
  EXPECT_EQ(me.GetPoint(), HexCoord(-3, 0));
  EXPECT_FALSE(enemy.IsIn(enemy.fightingState));
}

TEST_F(BrokenOffTest, WhoeverFallsToTheFirstOfTwoCountersDodgesNoSecond) {
  AbstractFighter &me = Who(ME), &enemy = Who(ENEMY);
  std::vector<AttackResultPtr> counters;
  for (AttackTypes type : {AttackTypes::NORMAL, AttackTypes::DODGE}) {
    AttackResult& counter = *counters.emplace_back(std::make_shared<AttackResult>());
    counter.attackType = type;
    counter.attacker = me;
    counter.target = enemy;
    counter.damage = 1e6f;
    // The comparison gives 1 for the plain counter and 0 for the dodge. The first one kills and
    // pushes, so the second answers a dead man and must leave no dodge behind.
    counter.pushedCells = type == AttackTypes::NORMAL;
  }
  std::make_shared<AttackSequence>(enemy, counters, me)->Start();
  for (int i = 0; i < 100 && !enemy.IsDead(); ++i) Run(0.02f);
  EXPECT_TRUE(enemy.IsDead());
  EXPECT_TRUE(World::Get().FindAll<DodgeActionController>().empty());
}

TEST(FinishingBlowTest, WhoeverFallsToOneOfTwoLiesThereThoughTheOtherParriesHim) {
  // Once the first and once the second counter is the deadly one, while the other does no damage.
  // The result must not depend on the order.
  for (const char* finisher : {ENEMY, ALLY}) {
    SkillTest arena;
    arena.Add(ME, FighterTypes::TWO_HANDED, {0, 0}, true);
    arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {1, 0}, false);
    arena.Add(ALLY, FighterTypes::SPEAR, {0, 1}, false);
    arena.Start();
    arena.combat->Arena.EveryDeathIsMemorable = true;
    AbstractFighter& me = arena.Who(ME);
    std::vector<AttackResultPtr> counters;
    for (const char* defender : {ENEMY, ALLY}) {
      AttackResult& counter = *counters.emplace_back(std::make_shared<AttackResult>());
      counter.attackType = AttackTypes::COUNTER;
      counter.attacker = arena.Who(defender);
      counter.target = me;
      counter.damage = defender == finisher ? 1e6f : 0;
    }
    std::make_shared<AttackSequence>(me, counters, arena.Who(ENEMY))->Start();
    for (int i = 0; i < 200 && !me.IsDead(); ++i) arena.Run(0.02f);
    ASSERT_TRUE(me.IsDead());
    // Another second after the death, so that a parry which comes late would show by replacing the
    // clip.
    arena.Run(1);
    EXPECT_EQ(me.MyAnimator->Current().name, "MemorableDeath") << finisher;
  }
}

TEST(AnswerTest, WhoeverFallsBeforeTheBlowLandsStrikesNobodyBack) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::TWO_HANDED, {0, 0}, true);
  arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {1, 0}, false);
  // Leaves a fighter on ENEMY's side when he falls.
  arena.Add("far", FighterTypes::SPEAR, {4, 0}, false);
  arena.Start();
  AbstractFighter &me = arena.Who(ME), &enemy = arena.Who(ENEMY);
  auto counter = std::make_shared<AttackResult>();
  counter->attackType = AttackTypes::COUNTER;
  counter->attacker = enemy;
  counter->target = me;
  counter->damage = 1;
  std::make_shared<AttackSequence>(me, std::vector{counter}, enemy)->Start();
  arena.Run(0.1f);
  // Damage of his full life fells ENEMY while his counter is still on its way. ME must keep a full
  // life, and the dead one must stay in a clip of dying instead of rising to strike.
  enemy.ApplyDamage({.type = AttackTypes::WALL, .damage = enemy.MyLifeModule->GetMaxLife()});
  arena.Run(3);
  EXPECT_EQ(arena.Life(me), 1);
  EXPECT_TRUE(enemy.MyAnimator->Current().name.starts_with("Die")) << "he stood up for it";
}

TEST(NewOrderTest, ABlowThatAnOrderCallsOffDoesNotLandForTheNextOne) {
  int blows = 0;
  // Tries later and later moments, each in an arena of its own. As long as the order comes before
  // the blow, the called off blow must not land in the next strike's first 0.2 seconds. The first
  // run in which it falls in time ends the search, so just one blow is counted.
  for (int frames = 10; frames < 60 && blows == 0; ++frames) {  // until it has fallen before the order comes
    SkillTest arena;
    arena.Add(ME, FighterTypes::TWO_HANDED, {0, 0}, true);
    arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {1, 0}, false);
    arena.Start();
    arena.Suffer(ENEMY, "StunDamageCondition");  // so that he parries nothing
    AbstractFighter& me = arena.Who(ME);
    me.OnAttack.Add(arena.combat, [&](AttackResultPtr blow) {
      ++blows;
      return blow;
    });
    auto strike = [&] { me.Fsm->ChangeState(&me.fightingState, {.enemies = {&arena.Who(ENEMY)}}); };
    strike();
    while (!me.MyAnimator->Current().name.starts_with("Attack")) arena.Run(0.01f);
    arena.Run(float(frames) / 60);
    if (blows > 0) break;
    me.InterruptStep(&me, "Order while attacking");
    me.ChangeStateToIdle();
    strike();
    arena.Run(0.2f);
    ASSERT_EQ(blows, 0) << frames;
  }
  EXPECT_EQ(blows, 1);
}

TEST(NewOrderTest, ABlowThatOrdersCallOffBringsNoFurtherOne) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::DUAL_WEAPON, {0, 0}, true);
  arena.Add(ENEMY, FighterTypes::TWO_HANDED, {1, 0}, false);
  arena.Start();
  AbstractFighter& me = arena.Who(ME);
  // Points are compared below, so it has to be ME's own step; others end theirs until it is.
  while (!me.IsMyTurn()) {
    arena.combat->Arena.TurnsManager->StepTarget->EndStep();
    arena.Run(1);
  }
  me.OnSuccesesCalculated.Add(arena.combat, [](int, AbstractFighter&) { return 5; });  // which give one more blow
  int before = me.GetConsumableStatPoints(StatType::ATTACK_POINTS), blows = 0;
  me.OnAttack.Add(arena.combat, [&](AttackResultPtr blow) {
    ++blows;
    return blow;
  });
  auto strike = [&] { me.Fsm->ChangeState(&me.fightingState, {.enemies = {&arena.Who(ENEMY)}}); };
  // Three strikes are called off as soon as their coroutine runs. None may cost a point, and none
  // may leave a coroutine behind that strikes along with the fourth.
  for (int i = 0; i < 3; ++i) {
    strike();
    while (!me.fightingState.AttacksCoroutineRunning()) arena.Run(0.01f);
    me.InterruptStep(&me, "Order while attacking");
    me.ChangeStateToIdle();
  }
  EXPECT_EQ(me.GetConsumableStatPoints(StatType::ATTACK_POINTS), before);
  strike();
  for (int i = 0; i < 200 && blows == 0; ++i) arena.Run(0.01f);
  EXPECT_EQ(blows, 1);
  EXPECT_EQ(me.GetConsumableStatPoints(StatType::ATTACK_POINTS), before) << "one spent, and one won";
}

TEST(NewOrderTest, NoOrderEscapesTheAnswerToABlow) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::TWO_HANDED, {0, 0}, true);
  arena.Add(ENEMY, FighterTypes::SWORD_SHIELD, {1, 0}, false);
  arena.Start();
  AbstractFighter &me = arena.Who(ME), &enemy = arena.Who(ENEMY);
  while (!me.IsMyTurn()) {
    arena.combat->Arena.TurnsManager->StepTarget->EndStep();
    arena.Run(1);
  }
  // Minus three successes fix the outcome as a counter, so that the dice cannot spare him.
  me.OnSuccesesCalculated.Add(arena.combat, [](int, AbstractFighter&) { return -3; });  // a counter
  me.Fsm->ChangeState(&me.fightingState, {.enemies = {&enemy}});
  for (int i = 0; i < 300 && !me.fightingState.HasStruck(); ++i) arena.Run(0.01f);
  ASSERT_TRUE(me.fightingState.HasStruck());
  // The blow has fallen and its answer is due. An order given now must not carry him off before
  // it, so his life has to drop.
  arena.combat->Arena.SoftOrderSystem->RegisterOrder(OrderTargetType::Enemy, me, enemy.GetPoint(), 0, false);
  arena.Run(3);
  EXPECT_LT(SkillTest::Life(me), 1);
}

TEST(NewOrderTest, ATapIsForWhoeverStillStands) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::TWO_HANDED, {0, 0}, true);
  arena.Add(ALLY, FighterTypes::SPEAR, {-1, 0}, true);
  arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {3, 0}, false);
  arena.Start();
  AbstractFighter& me = arena.Who(ME);
  SoftOrderSystem& orders = *arena.combat->Arena.SoftOrderSystem;
  me.ApplyDamage({.damage = 1e6f});
  // Puts the dead one back as the holder of the step, as in the moment between a death and the end
  // of a step. The tap must then go to ALLY and not to him.
  arena.combat->Arena.TurnsManager->StepTarget = &me;  // his step is not over yet
  orders.RegisterTapOrder(OrderTargetType::Enemy, arena.Who(ENEMY).GetPoint());
  EXPECT_FALSE(orders.GetOrder(me));
  EXPECT_TRUE(orders.GetOrder(arena.Who(ALLY)));
}

TEST(FinishingBlowTest, WhoeverIsSavedWhileItLandsIsNotStruckAgain) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::TWO_HANDED, {0, 0}, true);
  arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {1, 0}, false);
  arena.Start();
  arena.combat->Arena.EveryDeathIsMemorable = true;
  AbstractFighter& me = arena.Who(ME);
  auto counter = std::make_shared<AttackResult>();
  counter->attackType = AttackTypes::COUNTER;
  counter->attacker = arena.Who(ENEMY);
  counter->target = me;
  // With half his life left, a blow of 0.6 of the whole would kill: 50 - 60 is below zero of a
  // hundred. This makes the counter a finishing blow.
  counter->damage = me.MyLifeModule->GetMaxLife() * 0.6f;
  me.MyLifeModule->SetLifeProgress(0.5f);
  int blows = 0;
  // Gives him his whole life back as the blow arrives, as a rescue would. The death already staged
  // must be called off, and no second blow may follow to complete it.
  me.OnAttackReceived.Add(arena.combat, [&](AbstractFighter*, AttackTypes, float) {
    ++blows;
    me.MyLifeModule->Reset();
  });
  std::make_shared<AttackSequence>(me, std::vector{counter}, arena.Who(ENEMY))->Start();
  arena.Run(4);
  EXPECT_EQ(blows, 1);
  EXPECT_FALSE(AttackRules::IsInStagedDeath(me));
}

TEST_F(BrokenOffTest, WhoeverGetsUpUsesHisSkillOnceHeStands) {
  AbstractFighter& me = Who(ME);
  // Asks about the same skill and cell both times, so that his getting up is the single difference
  // between the two answers.
  auto whyNot = [&] {
    return combat->Arena.SkillsManager->CanApplySkill(Skill("SprintSkill"), QevGrid::GetPosition({-2, 2}), &me, nullptr,
                                                      false);
  };
  me.groundedState.StandUpAndGoToIdle(nullptr);
  EXPECT_EQ(whyNot(), "CANT_EXECUTE_SKILL");
  Run(2);
  EXPECT_EQ(whyNot(), "");
}

TEST_F(BrokenOffTest, WhoeverLiesAndDiesAsAnAllysStepBeginsStaysDown) {
  AbstractFighter& me = Who(ME);
  TurnsManager::OnTurnStepStarts.Add(combat, [&](ITurnTarget*) { me.ApplyDamage({.damage = 1e6f}); });
  me.ChangeStatusToGround();
  Run(1);
  // Raised by hand, so that the blow of the handler strikes him while he lies. Getting up for the
  // step must not win over dying: the clip has to be the one of a death on the ground.
  TurnsManager::OnTurnStepStarts.Raise(&me);
  Run(2);
  EXPECT_EQ(me.MyAnimator->Current().name, "DieGround");
}

TEST_F(BrokenOffTest, WhoeverLooksAfterOneWhoFliesPastStandsUpright) {
  AbstractFighter& me = Who(ME);
  // The point lies higher than he does. The turn may use its direction on the floor alone, or he
  // would lean back.
  me.FighterMovementRotation->LookAtPoint(me.object->Position() + vec3(-2, 3, 0), false);
  Run(2);
  EXPECT_GT(me.object->Up().y, 0.999f);
}

TEST_F(BrokenOffTest, WhoeverHasRunInVainAnswersABlowFromWhereHeStands) {
  AbstractFighter& enemy = Who(ENEMY);
  // Stands for a run that did not reach anybody. The end of his step has to clear the flag;
  // otherwise the answer given on the spot would play Attack3.
  enemy.runAttackFlag = true;
  enemy.EndStep();
  Run(1);
  ActionController::CreateNewActionController(enemy.fightingState.defaultHitAction, 0, enemy, &Who(ME), vec3(0))
      ->StartExecutingAction(nullptr);
  Run(0.2f);
  EXPECT_TRUE(enemy.MyAnimator->Current().name.starts_with("Attack")) << enemy.MyAnimator->Current().name;
  EXPECT_NE(enemy.MyAnimator->Current().name, "Attack3");
}

TEST_F(BrokenOffTest, WhoeverIsStoppedBetweenTwoCellsComesToTheMiddleOfHis) {
  AbstractFighter& enemy = Who(ENEMY);
  vec3 middle = QevGrid::GetPosition(enemy.GetPoint());
  for (bool runs : {true, false}) {                   // else an order has called him back
    enemy.ToggleSnapToDesiredPosition(true, middle);  // as every walk ends
    // Stands him 1.2 beside the middle of his cell, as if stopped on the way. Going back to idle
    // in one case and the attack's own failure to go on in the other must both bring him back.
    enemy.object->SetPosition(middle + vec3(1.2f, 0, 0));
    enemy.runAttackFlag = runs;
    enemy.Fsm->ChangeState(&enemy.fightingState, {.enemies = {&Who(ME)}});
    ASSERT_TRUE(enemy.IsIn(enemy.fightingState));
    if (runs) enemy.ChangeStateToIdle();
    Run(2);
    EXPECT_LT(glm::distance(enemy.object->Position(), middle), 0.1f) << runs;
  }
}

TEST_F(BrokenOffTest, WhoeverBeginsHisStepBetweenTwoCellsComesToTheMiddleOfHis) {
  AbstractFighter& me = Who(ME);
  vec3 middle = QevGrid::GetPosition(me.GetPoint());
  me.object->SetPosition(middle + vec3(0.7f, 0, 0));  // his own skill has ended his flight
  // The start of a step has to mend the place too, since nothing else is moving him now.
  me.DoStartStepActions(false);
  Run(2);
  EXPECT_LT(glm::distance(me.object->Position(), middle), 0.1f);
}

TEST(ConditionPoseTest, AStunThatBeginsInASkillIsSeenAfterIt) {
  // Lives outside the loop, because the damage carries a pointer to it.
  DamageConditionEntry stun;
  stun.damageCondition = AssetRef<DamageCondition>("Damage Conditions/StunDamageCondition");
  stun.time = 9;
  for (bool isFromAfar : {false, true}) {  // then nobody flinches in the middle of a skill
    SkillTest arena;
    arena.Add(ME, FighterTypes::SPEAR, {0, 0}, true, "RestSkill");
    arena.Add(ENEMY, FighterTypes::SPEAR, {4, 0}, false);
    arena.Start();
    AbstractFighter& me = arena.Who(ME);
    ASSERT_TRUE(arena.Use("RestSkill", ME));
    arena.Run(0.3f);
    ASSERT_TRUE(me.IsExecutingASkill());
    me.ApplyDamage({.type = AttackTypes::SKILL, .damage = 1, .playHitAnimation = !isFromAfar, .condition = &stun});
    // The stun counts at once, though the rest still plays. Its pose must come when the skill is
    // over, also when no hit clip was played that could have led to it.
    ASSERT_TRUE(me.SkipMyTurn());
    arena.Run(3);
    EXPECT_EQ(me.MyAnimator->Current().name, "IdleStunned") << isFromAfar;
  }
}

TEST_F(BrokenOffTest, WhoeverIsCalledToFightWhileHeRisesStandsAfterIt) {
  AbstractFighter& me = Who(ME);
  me.ChangeStatusToGround();
  Run(1.5f);
  ASSERT_EQ(me.MyAnimator->Current().name, "IdleGround");
  me.ResetForNextRound();
  // Far enough into the rise to break it: going to idle now must not leave him on the ground or
  // between two clips.
  Run(0.3f);
  me.ChangeStateToIdle();
  Run(2);
  EXPECT_EQ(me.MyAnimator->Current().name, "IdleNormal");
}

TEST_F(BrokenOffTest, WhoeverGetsUpAsARoundIsWonStandsInTheNext) {
  AbstractFighter& me = Who(ME);
  me.ChangeStatusToGround();
  Run(1.5f);
  me.groundedState.StandUpAndGoToIdle(nullptr);
  // The pose of the winner replaces the clip of getting up, whose end would have led to idle. He
  // must reach the idle state without it.
  me.MyAnimator->SetTrigger("win");
  Run(2);
  EXPECT_TRUE(me.IsIn(me.idleState));
}

TEST_F(BrokenOffTest, WhoeverFleesFromWhereHeLiesStandsAfterIt) {
  AbstractFighter& me = Who(ME);
  me.ChangeStatusToGround();
  Run(1.5f);
  ASSERT_EQ(me.MyAnimator->Current().name, "IdleGround");
  auto blow = std::make_shared<AttackResult>();
  blow->fleePoints = 1;
  me.SetAutoMode(AUTO_MODE::FULL_AUTO);
  // The flight starts from the lying pose. He has to leave his cell and end in the standing idle,
  // not slide along or lie down again.
  me.ChangeStateToFlee(blow);
  Run(3);
  EXPECT_NE(me.GetPoint(), HexCoord(-2, 0));
  EXPECT_EQ(me.MyAnimator->Current().name, "IdleNormal");
}

TEST_F(BrokenOffTest, WhoeverDodgesStaysUprightWhereverHisEnemyIs) {
  AbstractFighter &me = Who(ME), &enemy = Who(ENEMY);
  me.SetSelectedEnemy(&enemy);
  // Switched off before he is lifted, so that the snap does not draw him back to his cell. He then
  // floats six above the floor, and a dodger who looks at him must keep his gaze level.
  enemy.ToggleSnapToDesiredPosition(false);
  enemy.object->SetPosition(enemy.object->Position() + vec3(0, 6, 0));
  ActionController::CreateNewActionController(me.fightingState.dodgeAction, 0, me, &me, QevGrid::GetPosition({-3, 0}))
      ->StartExecutingAction(nullptr);
  Run(1);
  EXPECT_EQ(me.GetPoint(), HexCoord(-3, 0));
  EXPECT_NEAR(me.object->Forward().y, 0, 0.01f);
}

TEST(DodgeTest, WhoeverStepsAsideLeavesTheCellToAnEnemyWhoRunsThere) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::DUAL_WEAPON, {0, 0}, true, "DashPushSkill");
  arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {3, 0}, false);
  arena.Start();
  AbstractFighter& enemy = arena.Who(ENEMY);
  // ENEMY leaves (3, 0) for (2, 0), the very cell that the dash needs in order to reach him.
  ActionController::CreateNewActionController(enemy.fightingState.dodgeAction, 0, enemy, &enemy,
                                              QevGrid::GetPosition({2, 0}))
      ->StartExecutingAction(nullptr);
  arena.Run(0.1f);
  ASSERT_TRUE(arena.Use("DashPushSkill", ENEMY)) << "a dodge refuses no skill";
  // Stops at the moment of the push, before it moves him on. The runner must hold (2, 0) by then
  // and the dodger be back on (3, 0), so that they do not share a cell.
  for (int i = 0; i < 60 && !enemy.IsIn(enemy.pushedState); ++i) arena.Run(1 / 60.0f);
  EXPECT_EQ(arena.Who(ME).GetPoint(), HexCoord(2, 0));
  EXPECT_EQ(enemy.GetPoint(), HexCoord(3, 0));
}

TEST(DashTest, WhoeverComesToRestAfterADashStandsUprightWhereverHisEnemyIs) {
  SkillTest arena;
  arena.Add(ME, FighterTypes::DUAL_WEAPON, {0, 0}, true, "DashStunSkill");
  arena.Add(ENEMY, FighterTypes::DUAL_WEAPON, {2, 0}, false);
  arena.Start();
  AbstractFighter& enemy = arena.Who(ENEMY);
  ASSERT_TRUE(arena.Use("DashStunSkill", ENEMY));
  enemy.ToggleSnapToDesiredPosition(false);
  // Lifted after the dash has begun, so that its end turns towards a point high above him.
  enemy.object->SetPosition(enemy.object->Position() + vec3(0, 6, 0));
  arena.Run(2);
  EXPECT_NEAR(arena.Who(ME).object->Up().y, 1, 0.01f);
}

TEST_F(BrokenOffTest, WhoeverFallsAsHeBeginsASkillStaysDown) {
  AbstractFighter& me = Who(ME);
  // The trigger is set, but the death comes before the animator has run. The skill must not raise
  // him again.
  me.MyAnimator->SetTrigger("doSkill");
  me.ApplyDamage({.damage = 1e6f});
  Run(1);
  EXPECT_EQ(me.MyAnimator->Current().name, "DieFront");
}

TEST_F(BrokenOffTest, WhoeverFallsAsHisStepBeginsDoesNotRestInIt) {
  AbstractFighter& me = Who(ME);
  TurnsManager::OnTurnStepStarts.Add(&me, [&me](ITurnTarget* who) {
    // The signal is shared by all fighters, so the handler waits for ME's own step.
    if (who == &me) me.ApplyDamage({.damage = 1e6f});
  });
  // The rest is begun before his step comes, so it is still pending when he dies at the start of
  // it. It must not play over the death.
  ActionController::CreateNewActionController(Skill("RestSkill").GetAcion(0), 0, me, &me, vec3(0))
      ->StartExecutingAction(nullptr);
  Who(ENEMY).EndStep();
  Run(1.5f);
  ASSERT_TRUE(me.IsDead());
  EXPECT_EQ(me.MyAnimator->Current().name, "DieFront");
}

TEST_F(BrokenOffTest, BlindnessThatEndsInABlowIsNotSeenAfterIt) {
  AbstractFighter& me = Who(ME);
  Suffer(ME, "BlindnessDamageCondition");
  me.ApplyDamage({.type = AttackTypes::TRAP, .damage = 1});
  Run(0.2f);
  ASSERT_EQ(me.MyAnimator->Current().name, "HitFront");
  // Ends the blindness while the hit clip runs. What was due after the clip has to be decided
  // anew, or the blind pose would follow.
  me.Conditions.GetActiveConditionController(DamageTypes::BLIND)->RemoveCondition();
  Run(2);
  EXPECT_EQ(me.MyAnimator->Current().name, "IdleNormal");
}

TEST_F(BrokenOffTest, WhoeverGivesUpStrikesNobodyBackAfterTheFight) {
  AbstractFighter &me = Who(ME), &enemy = Who(ENEMY);
  auto counter = std::make_shared<AttackResult>();
  counter->attackType = AttackTypes::COUNTER;
  counter->attacker = me;
  counter->target = enemy;
  Log::Capture log;
  std::make_shared<AttackSequence>(enemy, std::vector{counter}, me)->Start();
  auto answers = [&] {
    return std::ranges::any_of(World::Get().FindAll<HitActionController>(),
                               [&](auto* h) { return h->Executer == &me; });
  };
  // Waits until ME's counter really exists; a surrender before that would break off nothing. In
  // the four seconds after it the answer must end without an error.
  for (int i = 0; i < 100 && !answers(); ++i) Run(0.02f);
  ASSERT_TRUE(answers());
  combat->Surrender();
  Run(4);
  for (auto& line : log.Lines()) EXPECT_NE(line.level, LogLevel::Error) << line.text;
}

TEST_F(BrokenOffTest, NobodyWalksThroughOneWhoWasPushedOntoHisWay) {
  AbstractFighter& me = Who(ME);
  // Points enough for the whole way, so that the pushed one is what stops him and not a lack of
  // points.
  me.ModifyConsumableStatPoints(StatType::MOVEMENT_POINTS, 9);
  me.Fsm->ChangeState(&me.movingState, {.selectedPoint = HexCoord(-2, -3)});
  Run(0.2f);
  // ENEMY lands on the second of three cells. ME must stop on the first, (-2, -1), the last one
  // free before him.
  Who(ENEMY).ToggleSnapToDesiredPosition(true, QevGrid::GetPosition({-2, -2}));
  Run(4);
  EXPECT_EQ(me.GetPoint(), HexCoord(-2, -1));
}

TEST_F(BrokenOffTest, AWalkAcrossTheWholeArenaIsNotBrokenOff) {
  AbstractFighter& me = Who(ME);
  // From one side of the arena to the other, twelve cells in the first coordinate. Thirty points
  // and twelve seconds leave room to spare, so a walk that stops early was broken off by a limit
  // of its own.
  me.object->SetPosition(QevGrid::GetPosition({-6, 2}));
  me.ModifyConsumableStatPoints(StatType::MOVEMENT_POINTS, 30);
  me.Fsm->ChangeState(&me.movingState, {.selectedPoint = HexCoord(6, -3)});
  Run(12);
  EXPECT_EQ(me.GetPoint(), HexCoord(6, -3));
}

TEST_F(BrokenOffTest, OrdersEndWhenThePlayerGivesUp) {
  SoftOrderSystem& orders = *combat->Arena.SoftOrderSystem;
  orders.ChangeMode(OrderSystemMode::DragAndTap);
  // The order has to be accepted, or the empty list after the surrender would prove nothing.
  ASSERT_TRUE(orders.RegisterOrder(OrderTargetType::Enemy, Who(ME), Who(ENEMY).GetPoint(), 0, false));
  combat->Surrender();
  EXPECT_TRUE(orders.GetAllOrders().empty());
}
}  // namespace
