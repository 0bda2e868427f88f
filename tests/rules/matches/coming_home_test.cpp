/*
 * Checks what a fight leaves behind for the player: chests, wounds, experience, missions marked as
 * played and gold spent. Some tests run a whole ArenaFight and compare its MatchResults with the
 * game data; others call the reward and result functions directly with made-up numbers. Player
 * fills the global CurrentGame for the tests that need a saved game, and is declared after the
 * World there.
 */
#include <gtest/gtest.h>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/DecidedMatches.h"
#include "rules/matches/MatchRewards.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/matches/factory/MatchsFactory.h"

namespace {
// "me", with a headquarters.
struct Player {
  // The game data and the user are globals, so a test can have just one Player at a time. The id
  // "me" is the one under which the results are asked for later.
  Player() {
    CurrentGame::gameData = std::make_shared<GameData>();
    CurrentGame::gameData->AddBuilding("1", std::make_shared<BuildingData>(0, 0, 0, 1, GameData::HEADQUARTER_NAME));
    CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
    CurrentGame::userSaveGame->user = std::make_shared<UserInfo>();
    CurrentGame::userSaveGame->user->userID = "me";
  }
  // Declared after the World, a Player is destroyed before it: the globals are emptied while the
  // World still stands, and the next test finds nothing of this one.
  ~Player() {
    CurrentGame::gameData = nullptr;
    CurrentGame::userSaveGame = nullptr;
  }
};

// The game may end while he still reads the results.
TEST(ComingHomeTest, TheChestOfAWonFightIsKeptBeforeAnybodyOpensIt) {
  World world;
  Player player;
  auto missions = CampaignMatch::All();
  auto withChest =
      std::ranges::find_if(missions, [](auto* m) { return m->HasRandomRewards(MatchDifficulties::NORMAL); });
  ASSERT_NE(withChest, missions.end());
  // The lost fight comes first because both share one list: 0 pending chests after it, then 1
  // after the victory. The other way round the chest of the victory would still lie there when 0
  // is expected.
  for (bool won : {false, true}) {
    MatchResult result;
    result.matchSnapshot = std::make_shared<MatchSnapshot>();
    MatchRewards::Give(result, **withChest, won);
    EXPECT_EQ(CurrentGame::gameData->pendingRewards.size(), size_t(won));
  }
}

// The player's own gladiators fight a mission; the saved game says afterwards what the results say.
TEST(ComingHomeTest, GladiatorsAreHurtAndWiserInTheSavedGame) {
  World world;
  Player player;
  GameData& game = *CurrentGame::gameData;
  const CampaignMatch& mission = *CampaignMatch::All()[1];
  // He belongs to the school but is not added to the match, so at the end he must have neither
  // experience nor wounds.
  auto resting =
      FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::SPEAR, 0, {.value = 90}, nullptr, false);
  game.AddFighter(resting);

  auto match = MatchsFactory::GenerateMatchSnapshot(mission, MatchDifficulties::NORMAL, true);
  std::vector<std::string> ids;
  for (float z : {0.0f, 6.69f}) {
    auto fighter = FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::SWORD_SHIELD, 0, {.value = 90},
                                                                         nullptr, false);
    fighter->training = 1;
    game.AddFighter(fighter);
    EXPECT_FALSE(fighter->HasTrainingLost());
    match->AddFighter(*fighter, {-11.587f, 0, z}, LookAlong({1, 0, 0}), 1, 0, true);
    // Kept to find both again by id, in the round's result as well as in the saved game.
    ids.push_back(fighter->id);
  }
  ArenaFight fight(match);
  ASSERT_TRUE(fight.Run());
  const MatchResult& result = *fight.Combat().MatchResults;
  EXPECT_EQ(result.IsWinner("me"), fight.HasWon());
  EXPECT_EQ(mission.IsAlreadyPlayed(MatchDifficulties::NORMAL), fight.HasWon());
  float lost = 0;
  for (const std::string& id : ids) {
    const FighterResult* change = result.GetRoundResult(0).GetFighterResult(id, 0, "me");
    ASSERT_TRUE(change);
    auto home = game.GetFighter(id);
    EXPECT_GT(change->xp, 0);
    // Equal without adding anything up, since the gladiators are expected to start at 0.
    EXPECT_EQ(home->GetExp(), change->xp);
    EXPECT_FLOAT_EQ(home->normalizedHealth, change->normalizedHealth);
    EXPECT_TRUE(home->HasTrainingLost()) << "a fight refreshes it: it fades from then on";
    lost += 1 - home->normalizedHealth;
  }
  // Without a wound the comparison of health above would prove little: 1 equals 1 even if nothing
  // had been carried over.
  EXPECT_GT(lost, 0) << "somebody was hit";
  EXPECT_EQ(resting->GetExp(), 0);
  EXPECT_EQ(resting->normalizedHealth, 1);
}

// Whoever comes as strong as advised, or a bit stronger, learns from every mission, the newcomer from his first one,
// too; with twice the enemies' power there is nothing left to learn.
TEST(ComingHomeTest, OnlyWhatIsTooEasyTeachesNothing) {
  auto xp = [](const CampaignMatch& mission, int enemies, float team) {
    return MatchResults::GetXpMultiplierBasedOnDifficulty(enemies, int(team), &mission);
  };
  for (const CampaignMatch* mission : CampaignMatch::All())
    for (size_t i = 0; i < mission->powers.size(); ++i) {
      int enemies = mission->powers[i];
      EXPECT_GE(xp(*mission, enemies, 1.1f * float(mission->recommendedPower[i])), 0.2f) << mission->name << " " << i;
      // For example a team of 840 against 400. Missions whose enemies have 300 or less are left
      // out of this check.
      if (enemies > 300) EXPECT_EQ(xp(*mission, enemies, 2.1f * float(enemies)), 0) << mission->name << " " << i;
    }
}

TEST(ComingHomeTest, ADefeatTeachesLessAndNobodyLearnsFarAheadOfHisLevel) {
  World world;
  const CampaignMatch& mission = *CampaignMatch::All()[1];
  MatchSnapshot match;
  match.totalPower = 300;
  // Each call makes a new fighter, so nothing he learns carries over to the next call. The
  // strengths stay alike at 300; what varies is the experience gathered before and how the fight
  // ended.
  auto learns = [&](int gathered, bool won, bool surrender) {
    FighterData fighter;
    fighter.totalExperience = gathered;
    return MatchResults::GenerateFighterMatchResult(300, 300, 0.5f, fighter, match, &mission, won, surrender).xp;
  };
  EXPECT_GT(learns(1, true, false), learns(1, false, false));
  EXPECT_GT(learns(1, false, false), 0);
  EXPECT_EQ(learns(1, false, true), 0) << "he gave up";
  EXPECT_EQ(learns(100000, true, false), 0) << "until he has risen";
}

// The saved game names only the last result that was written down: two at once could lose the first.
TEST(ComingHomeTest, OfTwoFightsThatWereDecidedEachIsWrittenDownInItsTurn) {
  World world;
  Player player;
  const auto missions = CampaignMatch::All();
  auto areWon = [&] {
    return std::pair(missions[1]->IsAlreadyPlayed(MatchDifficulties::NORMAL),
                     missions[2]->IsAlreadyPlayed(MatchDifficulties::NORMAL));
  };
  // Both results are made by hand, with the player's side as the winner, and both are queued
  // before anything is written.
  for (int i : {1, 2}) {
    auto result = std::make_shared<MatchResult>();
    result->matchSnapshot = MatchsFactory::GenerateMatchSnapshot(*missions[size_t(i)], MatchDifficulties::NORMAL, true);
    result->winner = MatchResult::UserInfo(*result->matchSnapshot->playerInfo);
    result->loser = MatchResult::UserInfo(*result->matchSnapshot->enemyInfo);
    DecidedMatches::Keep(result);
  }
  EXPECT_TRUE(DecidedMatches::WriteDown());
  // One call writes one result, the oldest first: mission 1 counts as played while mission 2 still
  // waits.
  EXPECT_EQ(areWon(), std::pair(true, false));
  EXPECT_TRUE(DecidedMatches::WriteDown());
  EXPECT_EQ(areWon(), std::pair(true, true));
  EXPECT_FALSE(DecidedMatches::AreAny());
}

// What was paid when it was chosen costs no more; all else takes its price once, when the fight begins.
TEST(ComingHomeTest, AFightTakesItsPriceOnce) {
  const struct {
    bool isPaid;
    int left;
  } CASES[] = {{true, 100}, {false, 70}};
  for (auto& c : CASES) {
    // A new World gives each case its own purse of 100, so the price taken in one can't show in
    // the other.
    World world;
    auto& resources = world.Create("Resources").Add<QevResourcesManager>();
    resources.Initialize(std::make_shared<GameData>());
    resources.SetResource(ResourceTypes::GOLD, 100);
    auto match = ArenaFight::Prepare(*CampaignMatch::All()[0], MatchDifficulties::NORMAL, 1);
    match->isPaid = c.isPaid;
    match->costs = {{ResourceTypes::GOLD, 30}};
    // Outside the block, so that it outlives the fight, which is gone before its film begins.
    std::shared_ptr<MatchResult> record;
    {
      ArenaFight fight(match);
      ASSERT_TRUE(fight.Run());
      record = fight.Combat().MatchResults;
    }
    EXPECT_EQ(resources.GetResource(ResourceTypes::GOLD), c.left);
    ArenaFight again(record);
    again.Run();
    EXPECT_EQ(resources.GetResource(ResourceTypes::GOLD), c.left) << "looking on is free";
  }
}
}  // namespace
