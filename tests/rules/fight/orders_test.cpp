/*
 * Measures over many simulated fights whether a fighter sent to an enemy strikes him when the
 * rules foretold it. StepsOfFights notes the forecast as a step begins, gives the order, watches
 * the blows and drops steps that can't be judged. Two tests then count over the collected steps,
 * and a third checks the reach of a crippled fighter in a fixed setting.
 */
#include "rules/fight/skills/skill_fixture.h"

namespace {
// A step of somebody who is sent to an enemy as it begins.
struct SentStep {
  Ref<AbstractFighter> enemy;
  bool isInRange = false, isWithinReach = false, isStruck = false;
};

// In fights without skills everybody is sent to another enemy in each of his steps.
std::vector<SentStep> StepsOfFights(uint32_t count) {
  std::vector<SentStep> steps;
  for (uint32_t seed = 1; seed <= count; ++seed) {
    SkillTest arena;
    constexpr FighterTypes CLASSES[] = {FighterTypes::SWORD_SHIELD, FighterTypes::SPEAR, FighterTypes::DUAL_WEAPON,
                                        FighterTypes::TWO_HANDED};
    for (int i = 0; i < 4; ++i) {
      // The sides mirror each other through the origin: (-2, -3) faces (2, 3), and (-3, -1) faces
      // (3, 1).
      arena.Add(("mine" + std::to_string(i)).c_str(), CLASSES[i], {-2 - i % 2, i * 2 - 3}, true);
      arena.Add(("theirs" + std::to_string(i)).c_str(), CLASSES[i], {2 + i % 2, 3 - i * 2}, false);
    }
    arena.match->randomSeed = int(seed);
    Arena& fight = arena.combat->Arena;
    Scope step;
    // Both handlers work on steps.back(), which holds as long as one step ends before the next
    // begins. They are added under the address of step, by which RemoveAll finds them again.
    TurnsManager::OnTurnStepStarts.Add(&step, [&](ITurnTarget* who) {
      auto* me = dynamic_cast<AbstractFighter*>(who);
      auto enemies = fight.GetFighters(false);
      if (!me || !me->IsPlayer() || me->SkipMyTurn() || enemies.empty()) return;
      // The count of steps so far picks the enemy, so the orders go round among those present.
      AbstractFighter& enemy = *enemies[steps.size() % enemies.size()];
      auto stat = [&](StatType s) { return int(me->GetStatValue(s)); };
      // Range and reach are taken before the order is registered, from where both stand as the
      // step begins.
      steps.push_back({enemy, HexCoord::Distance(me->GetPoint(), enemy.GetPoint()) <= stat(StatType::ATTACK_RANGE),
                       me->Get<FighterOrder>()->CanReachEnemy(enemy, stat(StatType::NEAR_ENEMY_MOVEMENT_COST),
                                                              stat(StatType::MOVEMENT_POINTS))});
      fight.SoftOrderSystem->RegisterOrder(OrderTargetType::Enemy, *me, enemy.GetPoint(), fight.TurnsManager->StepCount,
                                           false);
      me->OnPreAttack.Add(&step, [&](AttackResultPtr blow) {  // which may be answered before it lands
        // A blow that is answered may name the enemy as its attacker, so either role counts. Once
        // set, the flag stays set through later blows.
        steps.back().isStruck |= blow->target == steps.back().enemy || blow->attacker == steps.back().enemy;
        return blow;
      });
    });
    TurnsManager::OnTurnStepEnds.Add(&step, [&](ITurnTarget* who) {
      auto* me = dynamic_cast<AbstractFighter*>(who);
      if (!me || !me->IsPlayer() || steps.empty()) return;
      me->OnPreAttack.RemoveAll(&step);
      bool hasFallen = me->IsDead() || !steps.back().enemy || steps.back().enemy->IsDead();
      // If he or the enemy falls first, the missing blow says nothing about the forecast.
      if (hasFallen && !steps.back().isStruck) steps.pop_back();  // before it came to a blow
    });
    EXPECT_TRUE(arena.Fight());
  }
  return steps;
}

TEST(SoftOrdersTest, WhoeverIsShownWithinReachIsStruckInThatStepAndNobodyElseIs) {
  int kept = 0, broken = 0, unforeseen = 0, out = 0;
  for (auto& step : StepsOfFights(30)) {
    if (step.isWithinReach)
      ++(step.isStruck ? kept : broken);
    else
      ++(step.isStruck ? unforeseen : out);
  }
  // Fewer than one broken forecast in a hundred kept ones is allowed, and below one in twenty the
  // other way. Multiplying avoids a division by zero, and as 0 < 0 is false, a run without any
  // steps fails.
  EXPECT_LT(broken * 100, kept) << broken << " of " << kept;
  EXPECT_LT(unforeseen * 20, out) << unforeseen << " of " << out;
}

TEST(SoftOrdersTest, ACrippleReachesHalfAsFar) {
  SkillTest arena;
  arena.Add("me", FighterTypes::SWORD_SHIELD, {-2, 0}, true);
  arena.Add("near", FighterTypes::SWORD_SHIELD, {1, 0}, false);
  arena.Add("far", FighterTypes::SWORD_SHIELD, {2, 0}, false);
  arena.Start();
  auto reaches = [&](const char* enemy) {
    return arena.Who("me").Get<FighterOrder>()->CanReachEnemy(arena.Who(enemy), 1, 4);
  };
  // The enemies stand 3 and 4 cells away, so a cell beside them is 2 and 3 steps off. The 4 points
  // passed in cover both; halved to 2 they cover only the first.
  EXPECT_TRUE(reaches("near") && reaches("far"));
  arena.Suffer("me", "CrippleDamageCondition");
  EXPECT_TRUE(reaches("near"));
  EXPECT_FALSE(reaches("far"));
}

TEST(SoftOrdersTest, WhoeverCanStrikeTheEnemyHeIsSentToFromWhereHeStandsDoesSo) {
  int count = 0;
  for (auto& step : StepsOfFights(30)) {
    if (!step.isInRange) continue;
    ++count;
    EXPECT_TRUE(step.isStruck) << count;
  }
  // Guards against passing on a handful of steps, or on none.
  EXPECT_GT(count, 50);
}
}  // namespace
