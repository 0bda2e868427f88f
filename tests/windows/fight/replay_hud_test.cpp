/*
 * Fights and surrenders a match, then loads its scene again and watches the stored result through
 * the HUD's replay states, from idle to running. Recording has to be switched on before the fight,
 * and the scene has to be loaded before InitializeForReplay gets the result.
 */
#include "data/player/MultiplayerRecords.h"
#include "engine/world/scenes.h"
#include "rules/clans/Clan.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MatchBook.h"
#include "support/in_arena.h"
#include "windows/fight/MatchStates.h"
#include "windows/fight/NewCombatHud.h"

namespace {
TEST_F(InArena, AStoredMatchIsWatchedWithItsOwnControls) {
  Combat().Get<MatchBook>()->recordsAlways = true;
  Place("Nero", {-2, 0});
  GoToFight();
  Pass(4);
  Combat().Surrender();
  Pass(6);
  auto result = Combat().MatchResults;
  ASSERT_TRUE(result && result->HasReplay());
  // The clan is written into the stored snapshot before the replay opens, so the HUD can only have
  // it from there.
  MatchPlayerInfo& enemy = *result->matchSnapshot->enemyInfo;
  enemy.clanName = "Legio Ultima";
  enemy.clanXP = 4000;

  Scenes::Load(result->matchSnapshot->scene);
  Pass(0.2f);
  Combat().InitializeForReplay(result);
  Pass(3);
  NewCombatHud& hud = *NewCombatHud::Instance;
  ASSERT_TRUE(hud.IsIn<HudStates::ReplayIdleState>());
  EXPECT_EQ(Do("see \"Back\""), "");
  // CalculateLevel is one below the number on the screen, hence the added 1.
  EXPECT_EQ(Do("see " + std::to_string(Clan::CalculateLevel(enemy.clanXP) + 1)), "") << "his clan's level";
  EXPECT_EQ(Do("press startReplay"), "");
  Pass(3);
  EXPECT_TRUE(hud.IsIn<HudStates::ReplayState>());
  EXPECT_TRUE(Combat().IsInCombat());

  // A fight that was left is planted here to show that leaving a replay doesn't wipe it. It is
  // cleared by hand afterwards so that later tests don't find it.
  MultiplayerRecords::SetFightersForOnGoingMatch({{"Nero", 0.5f}}, 0, "");
  Combat().Exit(EXIT_REASON::REPLAY_EXIT);
  EXPECT_TRUE(MultiplayerRecords::ThereIsAnOnGoingMatch()) << "whoever watches escapes a fight that was left";
  MultiplayerRecords::ClearFightersForOnGoingMatch();
}
}  // namespace
