/*
 * Runs campaign missions from start to end without a player and checks the course of the fights:
 * that they finish, repeat exactly with the same seed, and pass from round to round properly. The
 * tests reach into a running fight through the events of CombatManager and its Arena, to which
 * they subscribe before Run. Missions are picked by their index in CampaignMatch::All().
 */
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MissionFights.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchsFactory.h"

namespace {
// The fight writes into the diary through a pointer and is gone before the diary is returned. A
// World of its own keeps one run from touching the next, which matters when two diaries are
// compared.
std::vector<std::string> DiaryOf(const CampaignMatch& mission, uint32_t seed) {
  World world;
  std::vector<std::string> diary;
  EXPECT_TRUE(ArenaFight(ArenaFight::Prepare(mission, MatchDifficulties::NORMAL, seed), &diary).Run()) << mission.name;
  return diary;
}

TEST(MissionsTest, EveryMissionIsFoughtToItsEnd) {
  auto missions = CampaignMatch::All();
  ASSERT_GE(missions.size(), 10u);
  for (size_t i = 0; i < missions.size(); ++i) {
    CampaignMatch& mission = *missions[i];
    EXPECT_EQ(mission.totalMissionIndex, int(i)) << mission.name;
    World world;
    // Difficulty goes round with the index (mission 4 gets 1, mission 5 gets 2), so one pass
    // touches all three without fighting each mission three times.
    auto match = ArenaFight::Prepare(mission, MatchDifficulties(i % 3), uint32_t(i));
    ArenaFight fight(match);
    for (vec3 at : match->enemyInfo->rounds[0].positions) {
      QevGridCell* cell = fight.Combat().Arena.Grid->GetCell(at);
      EXPECT_TRUE(cell && cell->IsAccessible(nullptr)) << mission.name << " has an enemy in a wall";
    }
    EXPECT_TRUE(fight.Run()) << mission.name;
  }
}

TEST(MissionsTest, AFightComesOutAlikeEveryTimeAndOtherwiseWithAnotherSeed) {
  const CampaignMatch& mission = *CampaignMatch::All()[5];  // with traps
  auto diary = DiaryOf(mission, 7);
  // Two empty diaries would be equal as well; the length shows that there was something to
  // compare.
  ASSERT_GT(diary.size(), 300u);
  EXPECT_EQ(DiaryOf(mission, 7), diary);
  EXPECT_NE(DiaryOf(mission, 8), diary);
}

TEST(MissionsTest, NobodyEntersWhereASurvivorOfTheLastRoundStands) {
  World world;
  auto match = ArenaFight::Prepare(*CampaignMatch::All()[14], MatchDifficulties::NORMAL, 1);  // in rounds
  for (auto& [id, enemy] : match->enemyInfo->fighters) enemy->normalizedHealth = 0.1f;
  ArenaFight fight(match);
  CombatManager& combat = fight.Combat();
  // Forces the clash: the places of the coming round are moved onto the survivors before anybody
  // enters. The loop stops at the shorter list, as there may be fewer survivors than places.
  combat.OnNewRound.Add(&fight, [&](int round) {
    auto& places = match->enemyInfo->rounds[size_t(round)].positions;
    auto survivors = combat.GetFighters(true);
    ASSERT_FALSE(survivors.empty());
    for (size_t i = 0; i < places.size() && i < survivors.size(); ++i) places[i] = survivors[i]->object->Position();
  });
  std::set<HexCoord> cells;
  size_t fighters = 0;
  CombatManager::OnAllEnemiesInitialized.Add(&fight, [&](CombatManager&) {
    if (combat.Arena.RoundIndex != 1 || fighters > 0) return;
    for (AbstractFighter* f : combat.GetFighters()) cells.insert(f->GetPoint());
    fighters = combat.GetFighters().size();
  });
  fight.Run();
  // More fighters than newcomers means that at least one survivor was there; otherwise the next
  // check would prove nothing.
  EXPECT_GT(fighters, match->enemyInfo->rounds[1].positions.size());
  // A set drops duplicates, so two fighters in one cell would make it smaller than the number of
  // fighters.
  EXPECT_EQ(cells.size(), fighters);
}

TEST(MissionsTest, ALostRoundIsWonWhenItsLastEnemyBleedsToDeathAfterwards) {
  World world;
  ArenaFight fight(ArenaFight::Prepare(*CampaignMatch::All()[14], MatchDifficulties::NORMAL, 1));  // in rounds
  CombatManager& combat = fight.Combat();
  auto fall = [&](bool isPlayer) {
    // Just the first round is forced; from the second on the blows are left to the fighters.
    if (combat.Arena.RoundIndex > 0) return;
    for (AbstractFighter* f : combat.GetFighters(isPlayer, nullptr, true, false))
      f->ApplyDamage({.type = AttackTypes::CLIFF, .damage = f->MyLifeModule->GetMaxLife()});
  };
  combat.Arena.OnCombatStarted.Add(&fight, [&](Arena&) { fall(true); });
  // The player's side is down by now. The enemies fall a little later, so the round has to be
  // judged again after its last death was reported.
  combat.Arena.OnLastDeathState.Add(&fight, [&](bool, bool, bool) { combat.After(1, [&] { fall(false); }); });
  combat.ToggleAutoMode(true);
  EXPECT_TRUE(fight.Run());
  EXPECT_EQ(combat.Arena.RoundIndex, 1);
  EXPECT_FALSE(combat.IsAutoModeEnabled()) << "each round begins in the player's hands";
}

// Whoever gives orders and uses skills gets on, and never without a fight: on the first roads, in waves, on the last.
class MissionFightsTest : public testing::TestWithParam<int> {};
TEST_P(MissionFightsTest, AnOrdinaryPlayerWinsMostFightsButNotAll) {
  const CampaignMatch& mission = *CampaignMatch::All()[size_t(GetParam())];
  int won = MissionFights::CountWins(mission, MatchDifficulties::NORMAL, 100, 100);
  EXPECT_TRUE(won > 50 && won < 90) << mission.name << ": " << won;
}
// Indexes into CampaignMatch::All(), so at least 64 missions are needed, and a mission inserted
// further up changes which ones are played here.
INSTANTIATE_TEST_SUITE_P(Missions, MissionFightsTest, testing::Values(5, 7, 14, 23, 27, 39, 47, 63));

TEST(MatchsFactoryTest, NamesAreSeedsThatAreTheSameEverywhere) {
  // Fixed numbers pin the hash itself. std::hash would not do, as its values may differ between
  // standard libraries.
  EXPECT_EQ(MatchsFactory::GetStableHash("abc"), 1099313834);
  EXPECT_EQ(MatchsFactory::GetStableHash(""), 371857150);
}
}  // namespace
