/*
 * Runs whole fights through the fixture and checks how they end, where finishing blows land, and
 * whether the diary stays the same when speed and frame length change. Observers are attached
 * before Fight() and collect values while it steps the world; the checks come afterwards. The last
 * test needs no fight, only an initialized one, to look up a hero's localized name.
 */
#include "core/texts/LocalizationManager.h"
#include "engine/base/log.h"
#include "rules/fight/fight_fixture.h"

namespace {
TEST_F(FightTest, TwoTeamsFightToTheEndWithoutAnError) {
  PlaceTeams();
  Log::Capture log;
  EXPECT_TRUE(Fight());
  for (auto& line : log.Lines())
    if (line.level == LogLevel::Error) ADD_FAILURE() << line.text;
  EXPECT_GT(combat->Arena.TurnsManager->TurnCounter, 1);
  bool iLost = combat->combatState.RemainingPlayerFighters == 0;
  EXPECT_EQ(combat->showingResultsState.GameOver, iLost);
}

// Finishing blows are played from one place, so the winner may not leave it, even out of a run.
TEST_F(FightTest, FinishingBlowsAreStruckWhereTheyBegin) {
  Ref<AbstractFighter> winner, loser;
  int staged = 0;
  float apart = 0;
  combat->Arena.OnMemorableDeath.Add(combat, [&](AbstractFighter& who, AbstractFighter& whom) {
    winner = who, loser = whom;
    ++staged;
  });
  world.onLayout.Add(combat, [&] {
    // Measured only while the loser still lives and the winner's current animation is Execute; the
    // largest distance seen is kept.
    bool strikes = winner && loser && !loser->IsDead() && winner->MyAnimator->Current().name == "Execute";
    if (strikes) apart = std::max(apart, glm::distance(winner->object->Position(), loser->object->Position()));
  });
  // Replaces the fixture's 4711, and must be set before Fight() passes the match on.
  match->randomSeed = 2;  // some of them come out of a run
  PlaceTeams();
  Fight();
  // Without a staged death, apart would stay 0 and the distance check would pass on nothing.
  EXPECT_GT(staged, 0);
  EXPECT_LT(apart, 0.1f);
}

// One run of a fight, in a world of its own.
std::vector<std::string> DiaryOf(float speed, double pictureSeconds) {
  // TestBody is pure virtual in testing::Test, so an empty override is needed to create the
  // fixture by hand. Its destructor clears the listeners before the next run.
  struct Run : FightTest {
    void TestBody() override {}
  } run;
  run.PlaceTeams();
  run.world.stageSpeed = speed;
  run.pictureSeconds = pictureSeconds;
  run.speed = speed;
  run.Fight();
  return run.diary;
}

TEST(FightRepeatTest, TheSameFightComesOutAlikeAtAnySpeedAndRateOfPictures) {
  auto diary = DiaryOf(1, 1.0 / 60);
  // Stops here if the diary is short, since two empty diaries would also compare equal.
  ASSERT_GT(diary.size(), 500u);
  EXPECT_EQ(DiaryOf(2, 1.0 / 60), diary);
  EXPECT_EQ(DiaryOf(1, 1.0 / 144), diary);
  // Frames of 0.11 seconds are about nine pictures a second, far coarser than the 60 of the
  // reference run.
  EXPECT_EQ(DiaryOf(2, 0.11), diary);
}

TEST_F(FightTest, HeroesAreCalledByTheirNames) {
  LocalizationManager::getInstance().LoadLanguageV2("english");
  Place(FighterTypes::DUAL_WEAPON, {0, 0}, true);
  combat->Initialize(match);
  for (int i = 0; i < 30; ++i) world.Frame(1.0 / 60);
  AbstractFighter& hero = *combat->GetFighter("mine0", true);
  // Edits a copy and swaps it in, so the data object the hero held before keeps its type and name.
  auto data = std::make_shared<FighterData>(*hero.Data);
  data->type = FighterTypes::HERO;
  data->name = "CORVESSA_NAME";
  hero.Data = data;
  EXPECT_EQ(hero.GetFighterName(), "Corvessa");
}
}  // namespace
