// What happens in the first fight, move by move.
#include "tutorials/FirstCombatIntro.h"

DESCRIBE(FirstCombatIntroWithOrderSystem) { type.Base<FirstCombatIntro>(); }
DESCRIBE(FirstCombatIntroNoOrders) { type.Base<FirstCombatIntro>(); }

namespace {
constexpr HexCoord BESIDE_PLAYER{1, 1}, ABOVE_PLAYER{0, 2};
}

// The order carries the lessons: the first blow comes before the one on healing, so that there is
// a wound to heal, and the spear falls before the other two close in.
Routine FirstCombatIntroWithOrderSystem::Script() {
  co_await FirstBlow();
  co_await Teach("AddHealthTutorial");
  co_await KillSpear();
  co_await MoveEnemyTowardsPlayer(GUARDIAN, BESIDE_PLAYER);
  co_await MoveEnemyTowardsPlayer(BRUTE, ABOVE_PLAYER);
  co_await PlayerTapTutorial();
}

Routine FirstCombatIntroWithOrderSystem::PlayerTapTutorial() {
  // Comes before the lesson, because OnFrame halts the fight after a fall only if orders are taken
  // while a lesson runs.
  TakeOrders();
  co_await Teach("FirstCombatTapOrderTutorial");
}

// TakeOrders is never called here, so the fight goes on by itself as soon as the last lesson is
// over.
Routine FirstCombatIntroNoOrders::Script() {
  co_await FirstBlow();
  co_await Teach("AddHealthTutorial");
  co_await SpearAttackAfterAddHealthTutorial();
  co_await KillSpear();
  co_await MoveEnemyTowardsPlayer(GUARDIAN, BESIDE_PLAYER);
  co_await MoveEnemyTowardsPlayer(BRUTE, ABOVE_PLAYER);
  co_await Teach("StunJumpTutorial");
}

Routine FirstCombatIntroNoOrders::SpearAttackAfterAddHealthTutorial() {
  // FirstBlow has left the spear missing, so this attack doesn't undo the healing.
  co_await TakeStep(FindEnemy(SPEAR), StatType::MOVEMENT_POINTS);
}
