/*
 * Plays whole sessions of the game, from its start to the city, into fights and back, and disturbs
 * them with pauses, restarts, kills and lost connections. A test brings a game up with Start or
 * ComesToCity, lets time go by with Pass or PassUntil, and acts through SceneOperations, Cheats or
 * pressed buttons. What came of it is read from shared state such as CurrentGame::gameData,
 * GameFSM::Instance and the list of what the device was asked. A new start may replace the objects
 * behind that state, so several tests fetch them again instead of holding on to them.
 */
#include "core/CrashControl.h"
#include "core/scenes/QevSceneLoader.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/Cheats.h"
#include "engine/base/random.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/world/scenes.h"
#include "flow/SceneOperations.h"
#include "online/QevOnlineManager.h"
#include "rules/map/MapManager.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "support/running_game.h"
#include "windows/common/options/QevOptionWindow.h"
#include "windows/fight/playing/SkillCombatInfo.h"

namespace {
class MainRoadTest : public RunningGame {
 protected:
  // Of the device, and with what.
  std::string LastAsked(const std::string& what) {
    // Stays if the device was not asked for this at all, so a missing request can't be mistaken
    // for one with an empty argument.
    std::string with = "nothing";
    // Goes on after a match, so the latest request wins: KeepAwake asked with "True" and then with
    // "False" gives "False".
    for (auto& asked : game->Outside().device.AllAsked())
      if (asked.what == what) with = asked.with;
    return with;
  }
};

TEST_F(MainRoadTest, ANewPlayerComesToTheCityWithAGladiatorAndFindsItAgain) {
  ASSERT_TRUE(ComesToCity());
  ASSERT_EQ(CurrentGame::gameData->fighters.size(), 1u);
  // A copy of the id, since the fighter it comes from belongs to the first start. The same id
  // after the second one shows that the saved gladiator was loaded and no new one was made.
  std::string id = CurrentGame::gameData->fighters[0]->id;
  EXPECT_EQ(CurrentGame::gameData->resources["GOLD"], 500);
  Pass(0.1);
  ASSERT_TRUE(ComesToCity());
  ASSERT_EQ(CurrentGame::gameData->fighters.size(), 1u);
  EXPECT_EQ(CurrentGame::gameData->fighters[0]->id, id);
}

TEST_F(MainRoadTest, WhatAKilledSaveHasLeftIsClearedUpThoughNobodyNamesTheFolder) {
  folder.clear();
  // Written before Start, so the check at the end can only succeed if the start itself has removed
  // it.
  std::string rest = Files::DataFolder() + "/GD.bytes.5000000-1.part";
  ASSERT_TRUE(Files::Write(rest, "{"));
  Start();
  EXPECT_FALSE(Files::Exists(rest));
}

// The background interrupts whatever happens just then; the game finds its way from everywhere.
TEST_F(MainRoadTest, APauseAtAnyMomentOfTheStartDelaysItOnly) {
  // Moments are counted in frames of a sixtieth of a second: 0, 7, 14 and so on up to 98, which is
  // about 1.6 seconds into the start. Each round begins with a start of its own.
  for (int moment = 0; moment < 100; moment += 7) {
    Start();
    Pass(moment / 60.0);
    game->Sleep(3600);
    ASSERT_TRUE(ReachesCity()) << "paused after " << moment << " frames";
  }
}

TEST_F(MainRoadTest, ARestartMakesANewRootAndComesBackToTheCity) {
  ASSERT_TRUE(ComesToCity());
  // The Ref turns false once its object is gone, which is how the test sees that the old root was
  // destroyed. A plain pointer could not tell.
  Ref<GameFSM> before = GameFSM::Instance;
  int heard = 0;
  // Added before the restart and looked at after the city is reached again, so a listener that
  // outlived the old root would show up in the count.
  SceneSignals::SceneInitialized.Add(&scope, [&](const UserInfo&) { ++heard; });
  GameFSM::Instance->startUp.RestartGame("City");  // wherever it is to begin
  EXPECT_TRUE(PassUntil([&] { return !before; }));
  EXPECT_TRUE(ReachesCity());
  EXPECT_EQ(heard, 0) << "whoever listened before the restart is gone";
}

// The manager is tested for null first, as there may be none outside a fight. An initialized arena
// is not enough, because the transition that leads to it can still be running.
bool IsArenaReady() {
  CombatManager* combat = CombatManager::Instance;
  return combat && combat->Arena.Initialized && !SceneOperations::IsTransitionAcitve();
}

TEST_F(MainRoadTest, AFightIsEnteredAndLeftAndSurvivesTheBackground) {
  ASSERT_TRUE(ComesToCity());
  auto match = MatchsFactory::GenerateMatchSnapshot(*CampaignMatch::All().front(), MatchDifficulties::NORMAL, true);
  // The pauses fall at different points on the way into the same fight, from 0.1 seconds after it
  // was asked for to 4 seconds. The snapshot of the match is used again in each round.
  for (double pausedAfter : {0.1, 0.7, 1.0, 1.5, 4.0}) {
    // Left open on purpose: the picture rate checked in the arena shows that the change of scene
    // has taken the window away.
    QevWindow::Of<QevOptionWindow>().Open();  // nobody closes it
    SceneOperations::GoToCombatScene(match);
    EXPECT_TRUE(IsIn(GameFSM::Instance->loadingState));
    // This must have no effect. The change to the fight was asked for first, and the checks below
    // still expect the arena and combatState.
    SceneOperations::GoToCityScene();  // while a change runs
    Pass(pausedAfter);
    game->Sleep(60);
    ASSERT_TRUE(PassUntil(IsArenaReady)) << "paused after " << pausedAfter << " s";
    ASSERT_TRUE(PassUntil([] { return IsIn(GameFSM::Instance->combatState); }))
        << "paused after " << pausedAfter << " s";
    EXPECT_EQ(Scenes::Active(), match->scene);
    EXPECT_EQ(LastAsked("KeepAwake"), "True");
    EXPECT_EQ(World::Get().pictureRate, 60) << "the window is gone";
    CombatManager::Instance->Exit(EXIT_REASON::SURRENDER_BEFORE_BATTLE);
    ASSERT_TRUE(ReachesCity());
    EXPECT_EQ(LastAsked("KeepAwake"), "False");
  }
}

// Whoever closes the game in the middle of a fight has lost it; whose game breaks down or begins anew has not. With the
// last death it is decided, whatever comes then.
TEST_F(MainRoadTest, AFightThatWasLeftIsPaidForAtTheNextStart) {
  // The ends fall into three groups. Closed, KilledInTheBackground and Killed leave an undecided
  // fight and are punished; BrokenDown and Anew cost nothing; the last two come after the fight
  // was decided, so its result counts.
  enum class End { Closed, KilledInTheBackground, Killed, BrokenDown, Anew, KilledAfterTheWin, KilledAfterTheDefeat };
  // The win has to come last. The saved game goes on from round to round, and after a win the
  // campaign match counts as played, which the rounds before it must still find to be false.
  for (End end : {End::Closed, End::KilledInTheBackground, End::Killed, End::BrokenDown, End::Anew,
                  End::KilledAfterTheDefeat, End::KilledAfterTheWin}) {
    SCOPED_TRACE(int(end));
    ASSERT_TRUE(ComesToCity());
    // A function and not a reference, because each round replaces the game data and the fighter
    // must be looked up in the current one.
    auto fighter = [] { return CurrentGame::gameData->fighters[0]; };
    // An earlier round may have left him hurt, and the check for less than half of his health
    // would then succeed without a new punishment.
    fighter()->normalizedHealth = 1;
    int gold = CurrentGame::gameData->resources["GOLD"];
    auto match = MatchsFactory::GenerateMatchSnapshot(*CampaignMatch::All().front(), MatchDifficulties::NORMAL, true);
    // A price makes the outcome visible in the gold. If 500 were held, a lost or abandoned fight
    // must leave less than 500 and a win more, while after a breakdown or a restart it must be 500
    // again.
    match->costs = {{ResourceTypes::GOLD, 1}};
    SceneOperations::GoToCombatScene(match);
    ASSERT_TRUE(PassUntil(IsArenaReady));
    Pass(3);
    CombatManager& combat = *CombatManager::Instance;
    combat.AddPlayerFighterManually(*fighter(), QevGrid::GetPosition({-3, 0}), quat(1, 0, 0, 0), true, nullptr, false);
    // Waits until the fighter is listed and the manager agrees to begin, as placing him need not
    // be finished when the call returns.
    ASSERT_TRUE(PassUntil([&] { return !combat.GetFighters(true).empty() && combat.CanStartCombat(); }));
    combat.StartCombat();
    Pass(1);
    bool isWon = end == End::KilledAfterTheWin, isLost = end == End::KilledAfterTheDefeat;
    // Read before the cheat decides the fight, so that what the win or the defeat brings counts as
    // a gain.
    int experience = fighter()->totalExperience;
    if (isWon || isLost) EXPECT_EQ(Cheats::Do(isWon ? "Win" : "Lose"), "");
    Pass(1);
    game->Pause(true);
    game->Pause(false);
    if (end == End::Anew)
      GameFSM::Instance->startUp.RestartGame();
    else
      game.reset();
    // Written after the game object has gone, so the next start finds this value and not what the
    // shutdown left: 1 for a death in the background, 0 for the other ends. Closed keeps what the
    // shutdown wrote. For Anew the game still runs.
    if (end != End::Closed) CrashControl::SetPayerPref(end == End::KilledInTheBackground ? 1 : 0);
    if (end == End::BrokenDown) CrashControl::MarkBreakdown();
    // What the device remembers before the next start deals with the match. It is put back further
    // down to play a second death.
    std::string path = Files::DataFolder() + "/preferences.json", before = Files::Read(path).value_or("");
    ASSERT_TRUE(end == End::Anew ? ReachesCity() : ComesToCity());
    Pass(1);
    bool isPunished = end != End::BrokenDown && end != End::Anew && !isWon && !isLost;
    // A punished fighter and one who lost in earnest both fall below half of their health, but as
    // the next check shows, only a fight that was decided brings experience.
    EXPECT_EQ(fighter()->normalizedHealth < 0.5f, isPunished || isLost);
    EXPECT_EQ(fighter()->totalExperience > experience, isWon || isLost);
    EXPECT_EQ(bool(ScreenReader::Find("Without you it was lost")), isPunished) << ScreenReader::Describe();
    EXPECT_EQ(bool(ScreenReader::Find("You had won it already")), isWon) << ScreenReader::Describe();
    EXPECT_EQ(CampaignMatch::All().front()->IsAlreadyPlayed(MatchDifficulties::NORMAL), isWon);
    EXPECT_EQ(CurrentGame::gameData->resources["GOLD"] > gold, isWon);
    EXPECT_EQ(CurrentGame::gameData->resources["GOLD"] < gold, isPunished || isLost) << "or its price comes back";
    EXPECT_FALSE(MultiplayerRecords::ThereIsAnOnGoingMatch());
    game.reset();
    // The game must be gone before the old file is put back, and Reload makes Preferences take it
    // from the disk. The saved game has then already settled the match while the device still
    // names it, and it must not be settled twice.
    ASSERT_TRUE(Files::Write(path, before));  // killed again, before the device had forgotten the match
    Preferences::Reload();
    ASSERT_TRUE(ComesToCity());
    Pass(1);
    EXPECT_FALSE(ScreenReader::Find("You left a fight")) << "a second time";
    EXPECT_FALSE(MultiplayerRecords::ThereIsAnOnGoingMatch());
  }
}

TEST_F(MainRoadTest, WhoeverLooksAtSomethingElseWhileTheGameBeginsAnewIsSavedAndOnlineAfterwards) {
  for (bool isSceneGone : {false, true})
    for (int frames = 0; frames < 60; frames = frames * 2 + 1) {
      SCOPED_TRACE(std::to_string(frames) + (isSceneGone ? " after the old scene has gone" : " after the beginning"));
      ASSERT_TRUE(ComesToCity());
      GameFSM::Instance->startUp.RestartGame();
      // A restart passes through the scene "Empty"; once that is active, the old scene is no
      // longer the current one.
      if (isSceneGone) ASSERT_TRUE(PassUntil([] { return Scenes::Active() == "Empty"; }));
      Pass(frames / 60.0);
      game->Sleep(60);
      ASSERT_TRUE(ReachesCity());
      EXPECT_TRUE(SaveGameManager::Instance->IsActive());
      EXPECT_TRUE(PassUntil(QevOnlineManager::IsOnline));
    }
}

// An impatient player on a busy phone.
TEST_F(MainRoadTest, WhateverComesInBetweenTheGameIsNeverStuck) {
  for (uint32_t seed = 1; seed <= 8; ++seed) {
    // The seed fixes the whole course of events, so a failure can be repeated from the story that
    // is printed with it.
    Random random(seed);
    Start();
    Pass(0.1);
    std::string story = "seed " + std::to_string(seed) + ":";
    for (int step = 0; step < 12; ++step) {
      Pass(random.Range(0.0f, 1.5f));
      // In the middle of a restart there may be no root or no game data. Then the range shrinks to
      // 0 and 1, sleep and network, because the other steps need a running game.
      bool isUp = GameFSM::Instance && GameFSM::Instance->fsm && CurrentGame::gameData;
      // The step is added to the story before it is carried out. The comma gives the switch its
      // value, which is what and not the story.
      switch (int what = random.Range(0, isUp ? 5 : 2); story += " " + std::to_string(what), what) {
        case 0:
          game->Sleep(random.Range(1, 7200));
          break;
        case 1:
          game->Outside().network.SetUp(random.Range(0, 2));
          break;
        case 2:
          GameFSM::Instance->startUp.RestartGame();
          break;
        case 3:
          SceneOperations::GoToCombatScene(
              MatchsFactory::GenerateMatchSnapshot(*CampaignMatch::All().front(), MatchDifficulties::NORMAL, true));
          break;
        case 4:
          SceneOperations::GoToCityScene();
          break;
      }
    }
    // The last request that took effect may have led to either place, so both are accepted; from
    // an arena the way home is a surrender.
    ASSERT_TRUE(PassUntil([] { return IsInCity() || IsArenaReady(); })) << story;
    if (IsArenaReady()) CombatManager::Instance->Exit(EXIT_REASON::SURRENDER_BEFORE_BATTLE);
    ASSERT_TRUE(ReachesCity()) << story;
  }
}

// Such as one whose file is broken.
TEST_F(MainRoadTest, ASceneThatCantBeLoadedLeadsBackToTheCity) {
  ASSERT_TRUE(ComesToCity());
  ASSERT_TRUE(QevSceneLoader::LoadScene("Battle_Arena_Nowhere"));
  GameFSM& fsm = *GameFSM::Instance;
  // The state is changed by hand, because SceneOperations refuses a match whose arena does not
  // exist before it loads anything.
  fsm.fsm->ChangeState(&fsm.loadingState, {.nextState = &fsm.combatState});
  Pass(0.1);
  EXPECT_TRUE(ReachesCity());
}

TEST_F(MainRoadTest, TheBackKeyAsksOnceBeforeTheCityIsLeft) {
  ASSERT_TRUE(ComesToCity());
  auto press = [&] {
    Press(Key::Back);
    return ScreenReader::Find("Leave the city?").has_value();
  };
  // The first press opens the question, the second closes it and the third opens it again.
  EXPECT_TRUE(press());
  EXPECT_FALSE(press()) << "the same press does not ask again";
  EXPECT_TRUE(press());
}

TEST_F(MainRoadTest, TheBackKeyAsksToGiveUpTheFightThoughASkillIsAimed) {
  ASSERT_TRUE(ComesToCity());
  ASSERT_EQ(Cheats::Do("Gladiator", {"12"}), "");
  auto match = MatchsFactory::GenerateMatchSnapshot(*CampaignMatch::All().front(), MatchDifficulties::NORMAL, true);
  SceneOperations::GoToCombatScene(match);
  ASSERT_TRUE(PassUntil(IsArenaReady));
  Pass(3);
  ASSERT_EQ(Cheats::Do("Send the best"), "");
  Pass(1);
  Press("toCombatButton");
  ASSERT_TRUE(PassUntil([] { return CombatManager::Instance->IsInCombat(); }));
  ASSERT_EQ(Cheats::Do("Skill points", {"20"}), "");
  SkillCombatInfo* skill = nullptr;
  Pass(1);
  // Takes the last button that has a skill and can be used now; the points given before are there
  // so that one can be afforded.
  for (auto* button : World::Get().FindAll<SkillCombatInfo>())
    if (button->Skill && button->IsAvailable()) skill = button;
  ASSERT_TRUE(skill) << ScreenReader::Describe();
  skill->SetAsSelected();
  Press(Key::Back);
  EXPECT_TRUE(ScreenReader::Find("Sure?")) << ScreenReader::Describe();
}

TEST_F(MainRoadTest, WhoLacksTheGoldForAMissionPaysWithHardCoins) {
  ASSERT_TRUE(ComesToCity());
  auto& held = CurrentGame::gameData->resources;
  // Too little for the mission. The gold must end at 0, so the 3 pieces are spent first and hard
  // coins cover what is missing.
  QevResourcesManager::Instance->SetResource(ResourceTypes::GOLD, 3);
  int coins = held["HARD_COIN"];
  Pass(1);
  Press("missions");
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->IsIdle(); }));
  // Each button appears through the one before, so the order matters, and the second of waiting
  // lets its window come up.
  for (const char* button : {"goToLastMissionButton", "Campaign_DEFAULT-0_0", "costButton", "hardButton"}) {
    Pass(1);
    Press(button);
  }
  ASSERT_TRUE(PassUntil(IsArenaReady));
  EXPECT_EQ(held["GOLD"], 0);
  EXPECT_LT(held["HARD_COIN"], coins);
}
}  // namespace
