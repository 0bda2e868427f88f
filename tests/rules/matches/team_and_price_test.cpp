/*
 * Follows a player with new gladiators through what surrounds a fight: who may come, what entry
 * costs, and whether power, fame, experience and initiative told beforehand agree with the fight
 * itself. The fixture fills the global CurrentGame; Hire adds to the school and Place puts
 * fighters into a match. Many tests listen to OnPreparingCombat, which comes before each start of
 * a round, also when a lost one is fought again, and compare what was told there with the result
 * after Run.
 */
#include <gtest/gtest.h>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/files/json.h"
#include "engine/world/world.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "rules/map/MapSettings.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/EntryCost.h"
#include "rules/matches/PlayersReserve.h"
#include "rules/matches/ShownPower.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/definitions/ChallengeMatch.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/matches/factory/MatchsFactory.h"

namespace {
using Classes = std::vector<FighterTypes>;

// A player with so many new gladiators.
class NewPlayersMatches : public testing::Test {
 protected:
  // The members are made before this body runs, so world_ already stands when the globals are
  // filled.
  NewPlayersMatches() {
    CurrentGame::gameData = std::make_shared<GameData>();
    CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
    CurrentGame::userSaveGame->user = std::make_shared<UserInfo>();
    CurrentGame::userSaveGame->user->userID = "me";
  }
  // The globals go first here and world_ afterwards, since members are destroyed after the body.
  ~NewPlayersMatches() override {
    CurrentGame::gameData = nullptr;
    CurrentGame::userSaveGame = nullptr;
  }
  // The caller and the school are meant to share one object: tests change health or power through
  // the returned pointer and expect the game to take notice.
  std::shared_ptr<FighterData> Hire(FighterTypes type) {
    auto hired = ArenaFight::MakeGladiator(type, 0, 0);
    CurrentGame::gameData->AddFighter(hired);
    return hired;
  }
  // Puts the team in a row along z, 6.69 apart: 0, 6.69, 13.38.
  static void Place(MatchSnapshot& match, const std::vector<std::shared_ptr<FighterData>>& team) {
    for (size_t i = 0; i < team.size(); ++i)
      match.AddFighter(*team[i], {-11.587f, 0, 6.69f * float(i)}, LookAlong({1, 0, 0}), 1, 0, true);
  }
  World world_;
};

const CampaignMatch& MissionInRounds() {
  for (CampaignMatch* mission : CampaignMatch::All())
    if (mission->mode == MatchMode::ROUNDS) return *mission;
  // A reference has to refer to something, so without such a mission there is nothing to return.
  throw std::logic_error("no mission has rounds");
}

// The first challenge is made while there is one gladiator, and he who has two is sent there.
TEST_F(NewPlayersMatches, WhoeverHasTwoGladiatorsWinsTheFirstChallenge) {
  // Hired once and used in all fights, while his partner is made anew each time and never joins
  // the school.
  auto first = Hire(FighterTypes::SWORD_SHIELD);
  int fights = 0, won = 0;
  const auto& onFirstRoad = MapSettings::Get().possibleMatchesCollection[0].randomMatches;
  for (int attempt = 0; attempt < 10; ++attempt)
    for (auto& challenge : onFirstRoad) {
      auto match = MatchsFactory::GenerateMatchSnapshot(*challenge, MatchDifficulties::NORMAL, true);
      match->scene = "Battle_Arena_1";
      // The count of fights goes through the types 0 to 3, so the first gladiator is tried with
      // different partners.
      auto second = ArenaFight::MakeGladiator(FighterTypes(fights % 4), 0, 0);
      Place(*match, {first, second});
      World arena;
      ArenaFight fight(match);
      ++fights;
      won += fight.Run() && fight.HasWon();
      // Undoes wounds and experience; otherwise later fights would be fought by a weaker or a
      // wiser gladiator than a new player has.
      first->normalizedHealth = 1;
      first->totalExperience = 0;
    }
  // Nine in ten, in whole numbers: of 20 fights at least 18 must be won.
  EXPECT_GE(won * 10, fights * 9) << won << " of " << fights;
}

// In rounds a lost round is fought again; it has been paid for.
TEST_F(NewPlayersMatches, ALostRoundIsFoughtAgainForNothing) {
  auto& resources = world_.Create("Resources").Add<QevResourcesManager>();
  resources.Initialize(CurrentGame::gameData);
  resources.SetResource(ResourceTypes::GOLD, 100);
  auto match = MatchsFactory::GenerateMatchSnapshot(MissionInRounds(), MatchDifficulties::NORMAL, true);
  match->costs = {{ResourceTypes::GOLD, 30}};
  auto first = Hire(FighterTypes::SPEAR), second = Hire(FighterTypes::SPEAR);
  Place(*match, {first});
  ArenaFight fight(match);
  // He stands ready outside the arena and comes when the first has lost the round.
  fight.reserve = {second};
  int begun = 0;
  CombatManager::OnCombatStarted.Add(&fight, [&](CombatManager&) { ++begun; });
  ASSERT_TRUE(fight.Run());
  EXPECT_FALSE(fight.HasWon());
  // One start for each gladiator. Both lose, but the price is taken once: 100 - 30 = 70, not 40.
  EXPECT_EQ(begun, 2);
  EXPECT_EQ(resources.GetResource(ResourceTypes::GOLD), 70);
}

// Whoever's game ends while he places his team has lost nothing, whatever was saved meanwhile.
TEST_F(NewPlayersMatches, APriceComesBackUnlessTheFightHasBegun) {
  auto& resources = world_.Create("Resources").Add<QevResourcesManager>();
  for (bool begins : {false, true}) {
    // Sets the purse before Initialize, so that both passes start from 100 whatever the one before
    // has left.
    CurrentGame::gameData->resources["GOLD"] = 100;
    resources.Initialize(CurrentGame::gameData);
    MatchSnapshot match;
    match.costs = {{ResourceTypes::GOLD, 30}};
    ASSERT_TRUE(EntryCost::PayAhead(match));
    // From here on the price counts as spent, and the way back below must be closed.
    if (begins) EntryCost::OnFirstRound(match);
    // Writing to JSON and reading into new game data stands for ending the game and starting it
    // again: what is known about the price has to be in the save.
    auto saved = std::make_shared<GameData>();
    ASSERT_TRUE(FromJson(ToJson(*CurrentGame::gameData), *saved));
    CurrentGame::gameData = saved;
    resources.Initialize(saved);
    EXPECT_EQ(resources.GetResource(ResourceTypes::GOLD), 70);
    // Two starts in a row, because the price may come back once: 100, not 130.
    for (int start = 0; start < 2; ++start) EntryCost::GiveBackUnfought();
    EXPECT_EQ(resources.GetResource(ResourceTypes::GOLD), begins ? 70 : 100);
    if (begins) continue;
    ASSERT_TRUE(EntryCost::PayAhead(match));
    EntryCost::GiveBack(match);
    EXPECT_EQ(resources.GetResource(ResourceTypes::GOLD), 100) << "whoever leaves has it at once";
  }
}

// It ends when nobody is left who could come, whoever that is by then.
TEST_F(NewPlayersMatches, AMatchInRoundsEndsWithTheLastWhoCouldCome) {
  auto match = MatchsFactory::GenerateMatchSnapshot(MissionInRounds(), MatchDifficulties::NORMAL, true);
  auto fallen = Hire(FighterTypes::SPEAR), other = Hire(FighterTypes::DUAL_WEAPON);
  Place(*match, {fallen});
  ArenaFight fight(match);
  CombatManager& combat = fight.Combat();
  // Sets up the fighters without running the fight, so the state can be changed by hand between
  // the questions.
  combat.Initialize(match);
  EXPECT_TRUE(PlayersReserve::IsAnybodyLeft(combat));
  combat.deadAttackerFighters[fallen->id] = 0;
  EXPECT_TRUE(PlayersReserve::IsAnybodyLeft(combat)) << "the other one waits";
  other->normalizedHealth = 0;
  EXPECT_FALSE(PlayersReserve::IsAnybodyLeft(combat));
  // The school is asked anew each time: a gladiator hired after the match was set up counts too.
  Hire(FighterTypes::TWO_HANDED);
  EXPECT_TRUE(PlayersReserve::IsAnybodyLeft(combat)) << "who has come since";
}

// Wounds and traps go on for a moment: nobody would be left for the next round, which could only be given up.
TEST_F(NewPlayersMatches, WhoeverFallsAfterTheLastEnemyDoesNotComeAgainEither) {
  auto match = MatchsFactory::GenerateMatchSnapshot(MissionInRounds(), MatchDifficulties::NORMAL, true);
  auto last = Hire(FighterTypes::SPEAR);
  Place(*match, {last});
  ArenaFight fight(match);
  CombatManager& combat = fight.Combat();
  combat.Initialize(match);
  ASSERT_TRUE(PlayersReserve::IsAnybodyLeft(combat));
  AbstractFighter* fighter = combat.GetFighter(last->id, false);
  ASSERT_TRUE(fighter);
  // Kills him through his life module, without an entry in deadAttackerFighters from here. He must
  // count as fallen all the same.
  fighter->MyLifeModule->DoDamage(fighter->MyLifeModule->GetMaxLife());
  EXPECT_FALSE(PlayersReserve::IsAnybodyLeft(combat));
}

TEST_F(NewPlayersMatches, TheFameThatIsAnnouncedIsTaken) {
  for (FighterTypes type : {FighterTypes::SWORD_SHIELD, FighterTypes::SPEAR}) {
    World arena;
    auto match = MatchsFactory::GenerateMatchSnapshot(*CampaignMatch::All()[3], MatchDifficulties::NORMAL, true);
    Place(*match, {Hire(type)});
    ArenaFight fight(match);
    int gain = 0, loss = 0;
    // Both outcomes are asked for before the first blow, as nobody knows yet which one will be
    // needed.
    fight.Combat().OnPreparingCombat.Add(&fight, [&](CombatManager& combat) {
      gain = MatchResults::GetFameAtStake(combat, true);
      loss = MatchResults::GetFameAtStake(combat, false);
    });
    ASSERT_TRUE(fight.Run());
    const MatchResult& result = *fight.Combat().MatchResults;
    EXPECT_EQ(fight.HasWon() ? result.totalWinnerFame : result.totalLoserFame, fight.HasWon() ? gain : loss);
  }
}

// Whoever fell when the round was lost still counts for what it teaches.
TEST_F(NewPlayersMatches, ARoundThatIsFoughtAgainTeachesWhatIsTold) {
  auto match = MatchsFactory::GenerateMatchSnapshot(MissionInRounds(), MatchDifficulties::NORMAL, true);
  // This test makes no purse, so the entry is marked as paid.
  match->isPaid = true;
  auto first = Hire(FighterTypes::SPEAR), second = Hire(FighterTypes::SPEAR);
  // With a hundredth of his health he falls soon, which loses the first attempt and brings in the
  // one from the reserve.
  first->normalizedHealth = 0.01f;
  Place(*match, {first});
  ArenaFight fight(match);
  fight.reserve = {second};
  std::vector<int> told;
  fight.Combat().OnPreparingCombat.Add(&fight, [&](CombatManager& combat) {
    // Written down at each preparation: told[0] is for the first attempt, told[1] for the second.
    told.push_back(MatchResults::GetXpAtStake(combat));
    if (told.size() == 1) {
      FighterData& only = *combat.GetFighters(true).front()->Data;
      // So much experience is beyond what his level allows, hence 0. It is put back at once, or
      // the fight itself would reckon with it.
      int learnt = std::exchange(only.totalExperience, 1'000'000);
      EXPECT_EQ(MatchResults::GetXpAtStake(combat), 0) << "nothing until he has risen";
      only.totalExperience = learnt;
    }
    // The second attempt has to be won, so the enemies enter it with a hundredth of their life.
    if (told.size() == 2)
      for (AbstractFighter* enemy : combat.GetFighters(false)) enemy->MyLifeModule->SetLifeProgress(0.01f);
  });
  ASSERT_TRUE(fight.Run());
  const MatchResult::RoundResult& round = fight.Combat().MatchResults->GetRoundResult(0);
  ASSERT_TRUE(round.IAmTheWinner("me"));
  // The fallen still counts beside the newcomer, so less is left for one than at the first
  // attempt.
  EXPECT_LT(told[1], told[0]);
  EXPECT_EQ(round.GetFighterResult(second->id, 0, "me")->xp, told[1]);
}

// Enemies who still stand when the round is fought again are told to be as strong as before.
TEST_F(NewPlayersMatches, NobodyInheritsThePowerOfTheFallen) {
  auto match = MatchsFactory::GenerateMatchSnapshot(MissionInRounds(), MatchDifficulties::NORMAL, true);
  auto first = Hire(FighterTypes::SPEAR), second = Hire(FighterTypes::SPEAR);
  Place(*match, {first});
  ArenaFight fight(match);
  fight.reserve = {second};
  std::vector<int> told;
  // Takes the last enemy of the list, since the first one is killed below.
  fight.Combat().OnPreparingCombat.Add(
      &fight, [&](CombatManager& combat) { told.push_back(ShownPower::Of(*combat.GetFighters(false).back())); });
  CombatManager::OnCombatStarted.Add(&fight, [&](CombatManager& combat) {
    // The second preparation has already been told by the second start, so the killing happens
    // just once.
    if (told.size() > 1) return;
    // One enemy has to remain for the round to be fought again and for his power to be compared.
    ASSERT_GT(combat.GetFighters(false).size(), 1u);
    // Killing the player's single fighter loses the round; killing one enemy leaves a power that
    // the others might inherit.
    for (bool mine : {false, true}) {
      LifeModule& life = *combat.GetFighters(mine).front()->MyLifeModule;
      life.DoDamage(life.GetMaxLife());
    }
  });
  ASSERT_TRUE(fight.Run());
  ASSERT_GT(told.size(), 1u);
  EXPECT_NEAR(told[1], told[0], 1);
}

TEST_F(NewPlayersMatches, TheInitiativeThatAGladiatorsStatsTellOrdersTheFight) {
  auto match = MatchsFactory::GenerateMatchSnapshot(*CampaignMatch::All()[3], MatchDifficulties::NORMAL, true);
  std::vector<std::shared_ptr<FighterData>> team = {Hire(FighterTypes::SPEAR), Hire(FighterTypes::DUAL_WEAPON),
                                                    Hire(FighterTypes::TWO_HANDED)};
  std::map<std::string, float> told;
  for (auto& gladiator : team) {
    auto stats = GladiatorStats::Of(*gladiator);
    // Has to come before the value is read, because the stats are asked for it outside a fight.
    stats->SetInitiative();
    told[gladiator->id] = stats->GetStat(StatType::INITIATIVE)->GetTotalValue();
  }
  Place(*match, team);
  World arena;
  ArenaFight fight(match);
  std::map<std::string, float> acting;
  fight.Combat().OnPreparingCombat.Add(&fight, [&](CombatManager& combat) {
    for (AbstractFighter* fighter : combat.GetFighters(true))
      acting[fighter->GetFighterId()] = fighter->GetInitiative();
  });
  ASSERT_TRUE(fight.Run());
  // Compared by id and exactly: the same three gladiators with the same numbers.
  EXPECT_EQ(acting, told);
}

TEST_F(NewPlayersMatches, YourPowerIsThatOfAsManyAsMayFight) {
  std::vector<std::shared_ptr<FighterData>> school = {Hire(FighterTypes::SPEAR), Hire(FighterTypes::SPEAR),
                                                      Hire(FighterTypes::DUAL_WEAPON)};
  // Powers of 100, 101 and 102 let every sum below show who was chosen.
  for (int i = 0; i < 3; ++i) school[size_t(i)]->power = 100 + i;
  auto powerFor = [](std::vector<FighterClassRestrictionsSV> limits) {
    ChallengeMatch match;
    match.fighterClassRestrictions = std::move(limits);
    return PlayersReserve::FindFitTeam(match).power;
  };
  auto limit = FighterClassRestrictionsSV::CreateRestriction;
  EXPECT_EQ(powerFor({}), 303);
  // With a limit the strongest are taken: 102 + 101. One spear at most gives the same sum, the
  // better spear with 101 and the other class with 102.
  EXPECT_EQ(powerFor({limit(FighterTypes::ALL, 2)}), 203);
  EXPECT_EQ(powerFor({limit(FighterTypes::SPEAR, 1)}), 203);
  for (auto& one : school) one->normalizedHealth = 0.9925f;
  // The exact sum is about 301.9. Rounded one by one the three would be 100, 101 and 102 again,
  // 303 together.
  EXPECT_EQ(powerFor({}), 302) << "rounded once, as in the arena";
  for (auto& one : school) one->normalizedHealth = 1;
  school[2]->normalizedHealth = 0.64f;
  // Four fifths of 102 are 81.6, and 100 + 101 + 81.6 = 282.6 becomes 283.
  EXPECT_EQ(powerFor({}), 283) << "wounds leave four fifths of his";
  school[2]->normalizedHealth = 0.2f;
  // At a fifth of his health he is left out altogether and doesn't count with a reduced power: 100
  // + 101.
  EXPECT_EQ(powerFor({}), 201);
  auto training = std::make_shared<Veltrin::TaskManaging::Task>();
  training->targetId = school[1]->id;
  CurrentGame::gameData->taskSaveGame.activeTasks["training"] = training;
  // The second gladiator is busy with the task and the third is too badly hurt, which leaves the
  // first.
  EXPECT_EQ(powerFor({}), 100);
  int others = FighterLevels::GetNumberOfAvailableFighters();
  // The task stays in the list of active ones; its status alone makes him free again.
  training->status = Veltrin::TaskManaging::Status::WAITING_MANUAL_COMPLETE;
  EXPECT_EQ(powerFor({}), 201) << "he is ready";
  EXPECT_EQ(FighterLevels::GetNumberOfAvailableFighters(), others + 1) << "also for the league and for wars";
}
}  // namespace
