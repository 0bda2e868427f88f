/*
 * Checks the ways between scenes: which requests are refused, what a pause does to a change that
 * is running, and how the player gets back. Requests go through SceneOperations, which answers at
 * once whether it accepts them, while the arrival is seen later in the state of GameFSM. The map
 * tests run on a copy of the assets with extra scenes, because the asset root is shared by the
 * whole process and has to be put back afterwards.
 */
#include <filesystem>
#include <fstream>

#include "data/matches/MatchSnapshot.h"
#include "data/pvp_events/MatchResultSummary.h"
#include "engine/files/assets.h"
#include "flow/SceneOperations.h"
#include "rules/matches/definitions/SerializableChainedMatch.h"
#include "support/running_game.h"
#include "support/test_event.h"

namespace {
class SceneOperationsTest : public RunningGame {};

// Nothing is covered, nothing is left, and nobody is told of a change.
TEST_F(SceneOperationsTest, WhereThereIsNothingToGoToThePlayerStays) {
  ASSERT_TRUE(ComesToCity());
  int left = 0;
  // Counts departures over the whole test. One refused request that still announced a change would
  // make the last check fail.
  SceneSignals::SceneExit.Add(&scope, [&] { ++left; });
  auto nowhere = std::make_shared<MatchSnapshot>();
  nowhere->scene = "Battle_Arena_Nowhere";
  auto event = std::make_shared<SerializableChainedMatch>();
  // One stage without an arena: index 0 exists but leads nowhere, and index 7 lies outside the
  // list.
  event->stages.resize(1);
  const std::pair<const char*, std::function<bool()>> WAYS[] = {
      {"a match without an arena", [&] { return SceneOperations::GoToCombatScene(nowhere); }},
      {"a match without a name", [&] { return SceneOperations::GoToCombatScene(std::make_shared<MatchSnapshot>()); }},
      {"a stage without an arena", [&] { return SceneOperations::GoToSinglePlayerEventCombat(event, 0); }},
      {"no such stage", [&] { return SceneOperations::GoToSinglePlayerEventCombat(event, 7); }},
      {"revenge in an event that is gone", [] { return SceneOperations::GoToRevengeCombat(MatchResultSummary()); }},
  };
  for (auto& [what, go] : WAYS) {
    EXPECT_FALSE(go()) << what;
    // A change that was started in spite of the refusal would show by now, as IsInCity would no
    // longer hold.
    Pass(0.1);
    EXPECT_TRUE(IsInCity()) << what;
  }
  EXPECT_EQ(left, 0);
}

TEST_F(SceneOperationsTest, WhoeverIsAwayWhileAnOpponentIsLookedForFindsTheCity) {
  ASSERT_TRUE(ComesToCity());
  TestEvent event;
  auto go = [&] { return SceneOperations::GoToMultiplayerCombat(event, MatchDifficulties::HARD, "rival"); };
  GameState looking;
  GameFSM::Instance->fsm->AddFSMState(looking);
  // A plain state takes the place of the real one, so no opponent is looked for, and the
  // parameters handed over can be read from it afterwards.
  GameFSM::Instance->multiplayerCombatHandshakeState = looking;
  for (double seconds : {0.2, 3.0}) {  // on the way, and there
    ASSERT_TRUE(go());
    Pass(seconds);
    game->Sleep(60);
    EXPECT_TRUE(ReachesCity()) << seconds;
  }
  // The wish must arrive unchanged, and the event as the very same object, which is why its
  // address is compared.
  auto [given, wish] = looking.parameters.Get<MultiplayerCombatHandshakeState::Entry>();
  EXPECT_EQ(wish.enemyUserId, "rival");
  EXPECT_EQ(given, &event);
  // The state machine was given looking, and event was handed over by address. Both are local and
  // end before the fixture does, so the game has to go first.
  game.reset();
}

// With a world map and a place for developers, which are empty scenes here.
class MapsTest : public RunningGame {
 protected:
  MapsTest() : before_(Assets::Root()) {
    namespace fs = std::filesystem;
    std::string root = folder + "-assets";
    // A run that was broken off may have left its copy behind.
    fs::remove_all(root);
    fs::copy(before_, root, fs::copy_options::recursive);
    // An empty object is enough for a scene to load, and the tests need no more than to arrive
    // there.
    for (const char* scene : {"WorldMap", "ClanWarsMap", "DeveloperScene"})
      std::ofstream(root + "/scenes/" + scene + ".xml") << "<Object/>";
    Assets::SetRoot(root);
  }
  ~MapsTest() override {
    // The game goes while its assets still exist. Left to the base class, it would end only after
    // the folder had been removed.
    game.reset();
    Assets::SetRoot(before_);
    std::filesystem::remove_all(folder + "-assets");
  }
  // Being in the state is not enough: a change may still be running, and new requests are refused
  // until it is over.
  bool Arrives(const FSM::FSMState& state) {
    return PassUntil([&] { return IsIn(state) && !SceneOperations::IsTransitionAcitve(); });
  }

 private:
  std::string before_;
};

TEST_F(MapsTest, WhoeverAimsAtOkWhileTheCameraStillFliesThereDoesNotCancelHisBuilding) {
  ASSERT_TRUE(ComesToCity());
  Pass(1);
  Press("buildButton");
  Pass(1);
  Press("Build 48");
  // The place is taken down while the camera moves. The tap comes 0.2 seconds later at the same
  // pixel, where the button may no longer be, and must not count as a tap beside it that cancels.
  const vec2 seen = Ui::Get().ToPixel(ScreenReader::Find("okButton")->area.Middle());
  Pass(0.2);
  Input::Get().Press(seen);
  Pass(0.05);
  Input::Get().Release(seen);
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("okButton"));
}

TEST_F(MapsTest, TheBackKeyAsksToLeaveThoughABuildingWaitsForItsPlace) {
  ASSERT_TRUE(ComesToCity());
  Pass(1);
  Press("buildButton");
  Pass(1);
  Press("Build 48");
  Pass(1);
  ASSERT_TRUE(ScreenReader::Find("okButton"));
  Press(Key::Back);
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("Leave the city?"));
  // The second press closes the question, and the building that was being placed must still be
  // there with its button.
  Press(Key::Back);
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("okButton")) << "it goes on waiting";
}

TEST_F(MapsTest, EveryMapIsReachedAndLeadsBack) {
  ASSERT_TRUE(ComesToCity());
  GameFSM& fsm = *GameFSM::Instance;
  EXPECT_TRUE(SceneOperations::GoToMapScene());
  EXPECT_FALSE(SceneOperations::GoToClanWarsScene()) << "while a change runs";
  ASSERT_TRUE(Arrives(fsm.mapState));
  // The scene is expected to be the map again after the absence, not the city.
  game->Sleep(60);
  ASSERT_TRUE(Arrives(fsm.mapState)) << "after the background";
  EXPECT_TRUE(SceneOperations::GoToClanWarsScene());
  ASSERT_TRUE(Arrives(fsm.clanWarsState));
  // Leads from the clan wars back to the map, where the visit began; the same holds for the
  // developers' scene below.
  SceneOperations::ReturnToPreviousScene();
  ASSERT_TRUE(Arrives(fsm.mapState));
  EXPECT_TRUE(SceneOperations::GoToDeveloperScene());
  ASSERT_TRUE(Arrives(fsm.developerSceneState));
  SceneOperations::ReturnToPreviousScene();
  ASSERT_TRUE(Arrives(fsm.mapState));
  Pass(7);  // whoever watches over the scenes finds nothing wrong
  ASSERT_TRUE(IsIn(fsm.mapState));
  Press(Key::Back);
  EXPECT_TRUE(ReachesCity());
}
}  // namespace
