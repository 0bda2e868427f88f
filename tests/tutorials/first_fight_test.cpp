/*
 * Plays the scripted opening fight on a simulated game and checks what the player sees, suffers
 * and is taught. The tests start the game, let time pass until a lesson asks for a press, and then
 * obey it, hinder it or do nothing. The healing lesson comes before the one about orders, and the
 * tests rely on that sequence. Conditions handed to PassUntil often press and let time pass
 * themselves, so they drive the game as well as watch it.
 */
#include "rules/achievements/AchievementsManager.h"
#include "rules/fight/SoftOrderSystem.h"
#include "rules/fight/TurnsManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "support/taught_game.h"
#include "tutorials/FirstCombatIntro.h"
#include "windows/common/tooltips/QevTooltipButton.h"
#include "windows/fight/playing/FightHud.h"
#include "windows/fight/playing/SkillCombatInfo.h"

namespace {
// The scripted fight of somebody who has just opened the game for the first time.
class FirstFightTest : public TaughtGame {
 protected:
  // Set in the constructor so that it already holds when a test body calls Start().
  FirstFightTest() { isExperienced = false; }
  // The hook is static and would outlive the fixture, so it is emptied for whichever test runs
  // next.
  ~FirstFightTest() override { FighterSurroundings::isFeatureActive = nullptr; }

  static CombatManager::Fighters Side(bool isPlayer) { return CombatManager::Instance->GetFighters(isPlayer); }
  // A set makes the check independent of the order in which the enemies are listed; two of them in
  // one cell would count once.
  static std::set<HexCoord> PlacesOfEnemies() {
    std::set<HexCoord> places;
    for (AbstractFighter* enemy : Side(false)) places.insert(enemy->GetPoint());
    return places;
  }
  bool PressesUntil(const char* lesson) {
    return PassUntil([&] {
      // With nothing asked for, it only looks whether the lesson is over and presses nothing, so
      // stray presses can't help the lesson along.
      if (!IsAsked()) return Tutorial::isTutorialDone(lesson);
      Pass(0.5);
      PressWhatIsAskedFor();
      Pass(0.5);
      return Tutorial::isTutorialDone(lesson);
    });
  }
  // Though something else keeps the player whenever a lesson is due.
  void IsTaughtThough(const std::function<void()>& happens) {
    Start();
    for (const char* lesson : {"AddHealthTutorial", "FirstCombatTapOrderTutorial"}) {
      // Waits for the lesson to be running, not for its request, so that the disturbance strikes
      // before the player is asked.
      ASSERT_TRUE(PassUntil([lesson] {
        return FirstCombatIntro::Instance && FirstCombatIntro::Instance->IsTeaching(lesson);
      })) << lesson;
      // A failed ASSERT inside the callback leaves only the callback; this wrapper makes it end
      // the helper too.
      ASSERT_NO_FATAL_FAILURE(happens()) << lesson;
      ASSERT_TRUE(PassUntil(IsAsked)) << lesson;
      ASSERT_TRUE(PressesUntil(lesson));
    }
  }
};

TEST_F(FirstFightTest, TheSpearFallsAndTheOthersComeBesideThePlayerBeforeHeIsAskedForOrders) {
  Start();
  ASSERT_TRUE(PassUntil(IsAsked));
  ASSERT_EQ(Side(false).size(), 3u);
  EXPECT_FALSE(ScreenReader::Find("autoButton"));
  // A share of the full life, not points: 0.6 stands for sixty per cent.
  const float wounded = Side(true)[0]->MyLifeModule->GetPercentage();
  EXPECT_LT(wounded, 0.6f);  // there is something to heal
  ASSERT_TRUE(PressesUntil("AddHealthTutorial"));
  EXPECT_TRUE(PassUntil([wounded] { return Side(true)[0]->MyLifeModule->GetPercentage() > wounded; }));
  ASSERT_TRUE(PassUntil(IsAsked));
  // Three enemies stood there at the first request, and two cells are left: one enemy has fallen
  // and the others have moved up.
  EXPECT_EQ(PlacesOfEnemies(), (std::set<HexCoord>{{1, 1}, {0, 2}}));
  // The module itself is kept, so the check after the fight needs no second look through the list
  // of fighters; it is tested for being alive before it is read.
  Ref<LifeModule> his = Side(true)[0]->MyLifeModule;
  float life = his->GetCurrentLife();
  ASSERT_TRUE(PressesUntil("FirstCombatTapOrderTutorial"));
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("touchToContinue").has_value(); }));
  EXPECT_TRUE(ScreenReader::Find("victory"));
  ASSERT_TRUE(his);
  EXPECT_EQ(his->GetCurrentLife(), life) << "somebody has hit him";
  Press("introEndsLogo");
  EXPECT_TRUE(ReachesCity());
  EXPECT_EQ(CurrentGame::gameData->achievementsData.achievements["KILL_SPEAR"].currentValue, 0) << "nobody's own deed";
  Pass(0.1);
  EXPECT_FALSE(AchievementsManager::GetToggleAchievementsSystem()) << "the next lesson has him by the hand";
  SceneSignals::SceneExit.Raise();  // which ends it for now
  Pass(0.1);
  EXPECT_TRUE(AchievementsManager::GetToggleAchievementsSystem());
}

// Its presses are long enough to open explanations, too.
TEST_F(FirstFightTest, ASlowFingerHealsAndFindsNoExplanationOverTheNextWords) {
  Start();
  ASSERT_TRUE(PassUntil(IsAsked));
  const float wounded = Side(true)[0]->MyLifeModule->GetPercentage();
  Pass(0.5);
  PressWhatIsAskedFor(0.7);
  ASSERT_TRUE(World::Get().Find<SkillCombatInfo>());
  Pass(0.7);
  // The long press must still have chosen the skill, not merely explained it.
  EXPECT_TRUE(World::Get().Find<SkillCombatInfo>()->IsSelected());
  ASSERT_TRUE(PassUntil(IsAsked));
  EXPECT_FALSE(QevTooltip::Opened());
  PressWhatIsAskedFor(0.7);
  Pass(1);
  EXPECT_GT(Side(true)[0]->MyLifeModule->GetPercentage(), wounded);
}

// It has the word before any lesson.
TEST_F(FirstFightTest, WhoeverReadsAnExplanationWhenALessonIsDueIsTaughtAllTheSame) {
  IsTaughtThough([] { ASSERT_TRUE(World::Get().Find<SkillCombatInfo>()->Get<SkillTooltipButton>()->ShowToolTip()); });
}

// While he is signed in again no lesson begins, and none may be given up.
TEST_F(FirstFightTest, WhoeverIsCalledAwayIsTaughtAllTheSameHoweverLongTheServerTakes) {
  IsTaughtThough([this] {
    // Set before the pause, so that the return already meets the slow server.
    game->Outside().backend.delay = 5;
    game->Pause(true);
    game->Pause(false);
  });
}

TEST_F(FirstFightTest, ALessonWaitsForWhoeverHasToMakeRoomOnHisDeviceFirst) {
  constexpr double MAKES_ROOM = 30;  // seconds
  Start();
  ASSERT_TRUE(PassUntil(IsAsked));
  // The full disk is noticed on coming back, hence the pause and return after this change and
  // again after the one that frees the disk.
  Files::SimulateFullDisk(true);
  game->Pause(true);
  game->Pause(false);
  Pass(MAKES_ROOM);
  EXPECT_FALSE(IsAsked());
  Files::SimulateFullDisk(false);
  game->Pause(true);
  game->Pause(false);
  EXPECT_TRUE(PassUntil(IsAsked));
  EXPECT_TRUE(PressesUntil("AddHealthTutorial"));
}

TEST_F(FirstFightTest, WhoeverAimsASkillBetweenTheLessonsCanGiveHisOrdersAllTheSame) {
  Start();
  ASSERT_TRUE(PressesUntil("AddHealthTutorial"));
  EXPECT_TRUE(PassUntil([&] {
    auto* heal = World::Get().Find<SkillCombatInfo>();
    // Chooses the skill only while nothing is asked, which is the gap between the lessons; the
    // press that follows then meets a skill already being aimed.
    if (!IsAsked() && heal && heal->IsAvailable() && !heal->IsSelected()) heal->SetAsSelected();
    Pass(0.5);
    PressWhatIsAskedFor();
    // Either outcome ends the wait, so the check below has to tell learning from giving up.
    return Tutorial::isTutorialDone("FirstCombatTapOrderTutorial") || !Tutorial::Instance->Freed().empty();
  }));
  EXPECT_TRUE(Tutorial::Instance->Freed().empty()) << "it gave up";
}

TEST_F(FirstFightTest, WhoeverHasSentHisGladiatorToBothAlreadyIsNotAskedForThatAgain) {
  Start();
  ASSERT_TRUE(PressesUntil("AddHealthTutorial"));
  ASSERT_TRUE(PassUntil([&] {
    PressWhatIsAskedFor();
    // Stops after the first order; the loop below then gives orders against the remaining enemies
    // directly, before the lesson can ask for the second.
    return FirstCombatIntro::Instance->Orders() == 1;
  }));
  Pass(1);
  for (AbstractFighter* enemy : Side(false))
    CombatManager::Instance->Arena.SoftOrderSystem->RegisterTapOrder(OrderTargetType::Enemy, enemy->GetPoint());
  EXPECT_TRUE(PassUntil([] { return ScreenReader::Find("touchToContinue").has_value(); })) << ScreenReader::Describe();
}

TEST_F(FirstFightTest, WhoeverPressesInVainIsLetGo) {
  Start();
  ASSERT_TRUE(PassUntil(IsAsked));
  EXPECT_TRUE(PassUntil([&] {
    Pass(0.5);
    PressWhatIsAskedFor();
    // Undoes the choice after the press, so the lesson makes no headway until it frees the player.
    World::Get().Find<FightHud>()->LetSkillGo();
    return !Tutorial::Instance->Freed().empty();
  }));
}

TEST_F(FirstFightTest, WhoDoesNothingAtAllIsNeverHitAgainAndWhoGivesUpReachesTheCity) {
  Start();
  ASSERT_TRUE(PassUntil(IsAsked));
  float life = Side(true)[0]->MyLifeModule->GetCurrentLife();
  Pass(30);
  EXPECT_EQ(Side(true)[0]->MyLifeModule->GetCurrentLife(), life);
  // Moves the clock by 7200 seconds' worth of steps without playing them; the Pass that follows
  // lets the game notice the leap.
  World::Get().stage.steps += uint64_t(2 * 60 * 60 / STAGE_STEP);  // two hours later
  Pass(1);
  EXPECT_TRUE(FirstCombatIntro::Instance->IsTeaching("AddHealthTutorial")) << "the fight goes on without him";
  CombatManager::Instance->Surrender();
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("touchToContinue").has_value(); }));
  EXPECT_FALSE(ScreenReader::Find("victory")) << "nobody has won";
  Press("introEndsLogo");
  EXPECT_TRUE(ReachesCity());
}
}  // namespace
