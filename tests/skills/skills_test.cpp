/*
 * Checks active skills by a table: each row gives the user's fighter type, where the enemy stands,
 * the target and what should have changed four seconds later. SkillTest sets up the match:
 * fighters are added first, Start brings the fight to its running state, and after that they can
 * be looked up with Who and skills applied with Use. Each row gets an arena of its own and
 * compares life and cells before and after, with a further check where these don't tell enough.
 */
#include "combat/fight_fixture.h"
#include "engine/base/log.h"
#include "skills/ActionController.h"
#include "skills/NewFighterAI.h"
#include "skills/SkillsAIDirector.h"

namespace {
// One gladiator with one skill, an ally behind it and enemies before it; nobody moves by himself.
class SkillTest : public FightTest {
 public:
  AbstractFighter* Add(const char* id, FighterTypes type, HexCoord cell, bool isPlayer, const char* skill = nullptr,
                       bool passive = false, int level = 0) {
    auto data = gladiators.GenerateAIFighterData(type, 0, {.value = 300}, nullptr, !isPlayer);
    data->id = id;
    // The generated fighter may bring skills of its own; without clearing them an effect could
    // come from one that is not being tested.
    data->activeSkills.clear();
    data->passiveSkills.clear();
    if (skill) data->AddNewSkill(skill, passive, level);
    match->AddFighter(*data, QevGrid::GetPosition(cell), LookAlong(isPlayer ? vec3(1, 0, 0) : vec3(-1, 0, 0)), 1, 0,
                      isPlayer);
    // The fighter itself is not there before Start, so nothing can be returned here; use Who with
    // the same id afterwards.
    return nullptr;
  }
  // The order matters: the match needs its fighters before it is initialized, and the fight must
  // have come to rest in its idle state before it can be started. A failed assertion leaves this
  // method only, not the test that called it.
  void Start() {
    combat->autoMode = AUTO_MODE::MANUAL;
    combat->Initialize(match);
    Run(1);
    ASSERT_TRUE(combat->IsIn(combat->idleState));
    combat->skillsAIDirector->skillsAIDifficultyForEnemy = 0;
    combat->StartCombat();
    Run(3);
  }
  // Plays frames of a sixtieth of a second until the stage's own clock has moved on far enough,
  // however many frames that takes.
  void Run(float seconds) {
    for (double end = world.stage.time + seconds; world.stage.time < end;) world.Frame(1.0 / 60);
  }
  // The id must belong to a fighter added before Start; the result is not checked.
  AbstractFighter& Who(const char* id) { return *combat->GetFighter(id, true); }
  // Applies the skill from "me" to the target and to the place where it stands now, and tells
  // whether it was accepted. The effects come with the frames played afterwards.
  bool Use(const char* skill, const char* target) {
    return combat->SkillsManager->ApplyActiveSkill(*Assets::Load<ActiveSkillSO>("Skills/Active/" + std::string(skill)),
                                                   Who("me"), &Who(target), Who(target).object->Position(), false,
                                                   false);
  }
  static float Life(AbstractFighter& f) { return f.MyLifeModule->GetPercentage(); }
};

struct SkillCase {
  const char* skill;
  FighterTypes type;
  HexCoord enemy;  // the user stands at 0, 0 and looks along q
  const char* target;
  float hurts;         // whether the enemy loses life
  // Distance between the cells before and after; the direction is not checked.
  int enemyMoves = 0;  // cells
  int iMove = 0;
  std::function<bool(SkillTest&)> also = nullptr;
};

// What each active skill does when it is used once, at its first level.
TEST(SkillsTableTest, EveryActiveSkillDoesWhatItSays) {
  // The factor on damage has to be above 1.25, so a small bonus from elsewhere would not pass for
  // the skill.
  auto moreDamage = [](SkillTest& t) { return t.Who("me").MyStats->GetStat(StatType::DAMAGE)->Multiplier() > 1.25f; };
  const SkillCase cases[] = {
      {"ChargeSkill", FighterTypes::SWORD_SHIELD, {1, 0}, "enemy", true, 2},
      {"BleedAttackSkill", FighterTypes::DUAL_WEAPON, {1, 0}, "enemy", true},
      {"DashStunSkill", FighterTypes::DUAL_WEAPON, {3, 0}, "enemy", true, 0, 2},
      {"JumpAttackSkill", FighterTypes::TWO_HANDED, {3, 0}, "enemy", true, 0, 2},
      {"StunJumpSkill_Intro",
       FighterTypes::TWO_HANDED,
       {4, 0},
       "enemy",
       true,
       0,
       3,
       [](SkillTest& t) { return t.Who("enemy").IsConditionActive(DamageTypes::STUN); }},
      {"SpearThrowCrippleSkill", FighterTypes::SPEAR, {4, 0}, "enemy", true},
      {"ShockwaveSkill", FighterTypes::TWO_HANDED, {1, 0}, "me", true, 1},
      {"AddHealthSkill",
       FighterTypes::SPEAR,
       {4, 0},
       "ally",
       false,
       0,
       0,
       [](SkillTest& t) { return std::abs(SkillTest::Life(t.Who("ally")) - 0.65f) < 0.01f; }},
      {"DamageIncreaseSkill", FighterTypes::DUAL_WEAPON, {4, 0}, "me", false, 0, 0, moreDamage},
      {"TauntSkill",
       FighterTypes::SWORD_SHIELD,
       {4, 0},
       "me",
       false,
       0,
       0,
       [](SkillTest& t) { return t.Who("enemy").MyAI->GetPriorityEnemyIfSet() == &t.Who("me"); }},
      {"ExtraAttackSkill",
       FighterTypes::DUAL_WEAPON,
       {4, 0},
       "me",
       false,
       0,
       0,
       [](SkillTest& t) {
         AbstractFighter& me = t.Who("me");
         // Either the points left for this turn or the stat behind them may show the extra attack.
         return me.GetConsumableStatPoints(StatType::ATTACK_POINTS) > 1 || me.GetStatValue(StatType::ATTACK_POINTS) > 1;
       }},
      {"BlockNextAttackSkill",
       FighterTypes::SWORD_SHIELD,
       {1, 0},
       "me",
       false,
       0,
       0,
       [](SkillTest& t) {
         auto blow = std::make_shared<AttackResult>();
         blow->attackType = AttackTypes::NORMAL;
         blow->damage = 50;
         blow->attacker = t.Who("enemy");
         blow->target = t.Who("me");
         t.Who("enemy").OnAttack.Raise(blow);
         // A block turns the blow round: no damage is left of the 50, and the one who was struck
         // now stands as the attacker.
         return blow->attackType == AttackTypes::BLOCK && blow->damage == 0 && blow->attacker == &t.Who("me");
       }},
      {"RestSkill",
       FighterTypes::SWORD_SHIELD,
       {4, 0},
       "me",
       false,
       0,
       0,
       [](SkillTest& t) {  // it waits for its user's next step
         // Ends the steps of the others until it is the user's turn; with four fighters in the
         // arena, four tries go once round.
         for (int i = 0; i < 4 && t.combat->TurnsManager->StepTarget != &t.Who("me"); ++i) {
           t.combat->TurnsManager->StepTarget->EndStep();
           t.Run(1);
         }
         t.Run(2);
         // The loop below sets 50 points before the skill is used, so at least 4 must have been
         // gained.
         return t.combat->skillPointsManagerPlayer->SkillPoints >= 50 + 4;
       }},
  };
  for (const SkillCase& c : cases) {
    SCOPED_TRACE(c.skill);
    // A test class without a body can't be created, so this one gets an empty body. That allows a
    // new arena for each row inside a single test.
    struct Arena : SkillTest {
      void TestBody() override {}
    } arena;
    Log::Capture log;
    arena.Add("me", c.type, {0, 0}, true, c.skill);
    arena.Add("ally", FighterTypes::SPEAR, {-1, 0}, true);
    arena.Add("enemy", FighterTypes::DUAL_WEAPON, c.enemy, false);
    arena.Add("far", FighterTypes::DUAL_WEAPON, {-2, 3}, false);
    arena.Start();
    AbstractFighter &me = arena.Who("me"), &enemy = arena.Who("enemy");
    // A known amount, set before the skill is used, so that what is gained can be counted from it.
    arena.combat->skillPointsManagerPlayer->SkillPoints = 50;
    // The ally is wounded so that healing can show: 0.5 has to become 0.65.
    arena.Who("ally").MyLifeModule->SetLifeProgress(0.5f);
    // Noted after the start, as fighters may have been placed or moved until then, and before the
    // skill, which may move both.
    HexCoord from = me.GetPoint(), stood = enemy.GetPoint();
    EXPECT_TRUE(arena.Use(c.skill, c.target));
    // Time enough for jumps, throws and pushes to end; the check below that the user is no longer
    // busy with a skill relies on it.
    arena.Run(4);
    EXPECT_EQ(SkillTest::Life(enemy) < 1, bool(c.hurts));
    EXPECT_EQ(HexCoord::Distance(stood, enemy.GetPoint()), c.enemyMoves);
    EXPECT_EQ(HexCoord::Distance(from, me.GetPoint()), c.iMove);
    if (c.also) EXPECT_TRUE(c.also(arena));
    EXPECT_FALSE(me.IsExecutingASkill());
    for (auto& line : log.Lines())
      if (line.level == LogLevel::Error) ADD_FAILURE() << line.text;
  }
}
}  // namespace
