/*
 * Follows a change of scene from the request until the next one is possible, with small scenes and
 * covers written to a folder. LoadScene puts up a cover, and once that hides the screen the change
 * is announced, the scene replaced and the result told. The default cover then stays until
 * EndLoadingScreen is called, and CanLoad is false until it is gone. The diary notes the events in
 * order, and time passes by frames of the world. Further tests go through the game's own covers,
 * managers, scene list and blackboard.
 */
#include "core/Blackboard.h"
#include "core/scenes/PrefabForInstantiate.h"
#include "core/scenes/QevSceneLoader.h"
#include "core/scenes/SceneCover.h"
#include "core/scenes/ScenesInfo.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/files.h"
#include "engine/ui/canvas.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"

namespace {
using Diary = std::vector<std::string>;

class SceneLoaderTest : public testing::Test {
 protected:
  Log::Silence silence;
  SceneLoaderTest() {
    for (const char* folder : {"scenes", "transitions"}) Files::MakeFolder(folder_ + "/" + folder);
    Write("scenes/Empty", "<Object/>");
    Write("scenes/City", "<Object><Object name=\"mine\"/></Object>");
    Write("scenes/Map", "<Object/>");
    Write("scenes/Sky", "<Object/>");
    Write("transitions/DefaultTransition", "<Canvas class=\"FadeSceneTransition\" alpha=\"0\"/>");
    // exitOnLoaded lets this cover open by itself, without EndLoadingScreen. Bare has no
    // transition at all and is there to be refused.
    Write("transitions/Quick", "<Canvas class=\"FadeSceneTransition\" alpha=\"0\" exitOnLoaded=\"true\"/>");
    Write("transitions/Bare", "<Object/>");
    Assets::SetRoot(folder_);
    QevSceneLoader::OnPreSceneLoaded().Add(&scope, [this] { diary.push_back("pre"); });
    QevSceneLoader::OnSceneLoaded().Add(&scope, [this] { diary.push_back("loaded " + Scenes::Active()); });
    QevSceneLoader::OnSceneFailed().Add(&scope, [this](const std::string& name) { diary.push_back("failed " + name); });
  }
  ~SceneLoaderTest() override { Assets::SetRoot(before_); }
  void Write(const std::string& path, const std::string& text) { Files::Write(folder_ + "/" + path + ".xml", text); }
  // Rounds to whole frames, so 0.4 seconds are 24 frames of 1/60 and a sum of fractions cannot add
  // one more.
  void Pass(double seconds) {
    for (int i = 0; i < int(std::lround(seconds * 60)); ++i) world.Frame(1.0 / 60);
  }
  // Goes past the loader, so no cover is shown and the diary stays empty. The ASSERT leaves this
  // helper, not the test that calls it.
  void BeIn(const std::string& scene) {
    Scenes::Load(scene);
    Pass(0.05);
    ASSERT_EQ(Scenes::Active(), scene);
  }
  Diary Heard() { return std::exchange(diary, {}); }

  std::string before_ = Assets::Root(), folder_ = Files::DataFolder() + "/scenes-test";
  World world;
  Scope scope;
  Diary diary;
};

TEST_F(SceneLoaderTest, TheScreenIsCoveredWhileOneSceneTakesTheOthersPlace) {
  BeIn("Map");
  Ref<Object> hud = world.Create("hud");
  Object& music = world.Create("music");
  music.staysAcrossScenes = true;
  EXPECT_TRUE(QevSceneLoader::LoadScene("City"));
  EXPECT_FALSE(QevSceneLoader::CanLoad());
  Pass(0.4);
  EXPECT_EQ(Scenes::Active(), "Map") << "nothing changes before the screen is covered";
  EXPECT_TRUE(hud);
  Pass(0.3);
  EXPECT_EQ(Heard(), (Diary{"pre", "loaded City"}));
  EXPECT_FALSE(hud);
  EXPECT_TRUE(world.FindByName("mine"));
  auto* cover = world.Find<SceneTransition>();
  ASSERT_TRUE(cover);
  EXPECT_EQ(cover->Get<Rect>()->alpha, 1) << "the cover waits for the scene";
  cover->EndLoadingScreen();
  Pass(0.6);
  EXPECT_TRUE(QevSceneLoader::CanLoad());
  EXPECT_FALSE(world.Find<SceneTransition>());
  EXPECT_EQ(world.Roots().size(), 2u) << "the scene and the music";
  // The load fell between 0.4 and 0.7 seconds of the 1.3 that have passed, so at most 0.9 can lie
  // behind it.
  EXPECT_LT(QevSceneLoader::TimeSinceLastSceneLoad(), 0.9f);
}

TEST_F(SceneLoaderTest, ACoverThatStaysTellsAfterAMomentWhatIsUnderWay) {
  Write("transitions/Slow",
        "<Canvas class=\"FadeSceneTransition\" alpha=\"0\"><Rect name=\"underWay\" alpha=\"0\"/></Canvas>");
  QevSceneLoader::LoadScene("City", false, "Slow");
  auto shown = [this] { return world.FindByName("underWay")->Get<Rect>()->alpha; };
  Pass(0.8);
  EXPECT_EQ(shown(), 0) << "most changes are quicker than anybody reads";
  Pass(2);
  EXPECT_GT(shown(), 0.5f);
}

TEST_F(SceneLoaderTest, ASceneThatIsReadyBeforeItIsAnnouncedOpensTheCoverToo) {
  // EndLoadingScreen comes here before the scene is loaded. The transition has to remember it, or
  // the cover would wait for a second call that does not come.
  QevSceneLoader::OnPreSceneLoaded().Add(&scope, [this] { world.Find<SceneTransition>()->EndLoadingScreen(); });
  QevSceneLoader::LoadScene("City");
  Pass(1.3);
  EXPECT_TRUE(QevSceneLoader::CanLoad());
}

TEST_F(SceneLoaderTest, ARefusedRequestDisturbsNothingButTweens) {
  QevSceneLoader::LoadScene("City", false, "Quick");
  Pass(0.2);
  Object& thing = world.Create("thing");
  Tweens::Move(thing, {1, 0, 0}, 1);
  Log::Capture log;
  // Refused because City is still on its way, yet the tweens are stopped all the same. An additive
  // scene is let in meanwhile, without an entry of its own in the diary.
  EXPECT_FALSE(QevSceneLoader::LoadScene("Map"));
  EXPECT_TRUE(log.Has("Trying to load scene non additively"));
  EXPECT_FALSE(Tweens::IsTweening(thing));
  EXPECT_TRUE(QevSceneLoader::LoadScene("Sky", true)) << "joins the change";
  Pass(1.3);
  EXPECT_EQ(Heard(), (Diary{"pre", "loaded City"}));
  EXPECT_TRUE(world.FindByName("Sky"));
  EXPECT_TRUE(QevSceneLoader::CanLoad());
}

TEST_F(SceneLoaderTest, ACoverThatIsThereAlreadyServesAtOnce) {
  BeIn("Empty");
  Canvas& splash = Canvas::Make("Splash");
  Component& cover = splash.object->AddComponent(
      std::unique_ptr<Component>(static_cast<Component*>(Type::Find("SplashToGameTransition")->create().release())));
  QevSceneLoader::LoadScene("City");
  // The splash hides the screen already, so the announcement comes within LoadScene itself instead
  // of after a fade.
  EXPECT_EQ(Heard(), Diary{"pre"});
  Pass(0.1);
  EXPECT_EQ(Heard(), Diary{"loaded City"});
  static_cast<SceneTransition&>(cover).EndLoadingScreen();
  Pass(0.6);
  EXPECT_TRUE(QevSceneLoader::CanLoad());
}

TEST_F(SceneLoaderTest, WhatCannotBeLoadedIsSaidAndLeavesTheWayFree) {
  // A cover that is missing or has no transition is refused before anything begins. A missing
  // scene comes out only behind the cover, which then opens without EndLoadingScreen.
  EXPECT_FALSE(QevSceneLoader::LoadScene("City", false, "Missing"));
  EXPECT_FALSE(QevSceneLoader::LoadScene("City", false, "Bare"));
  EXPECT_TRUE(QevSceneLoader::CanLoad());
  EXPECT_TRUE(QevSceneLoader::LoadScene("Atlantis"));
  Pass(2);
  EXPECT_EQ(Heard(), (Diary{"pre", "failed Atlantis"}));
  EXPECT_TRUE(QevSceneLoader::CanLoad());
}

TEST_F(SceneLoaderTest, AForcedChangeTakesTheRunningOnesPlace) {
  QevSceneLoader::LoadScene("City");
  Pass(0.2);
  QevSceneLoader::ForceCanLoad();
  EXPECT_TRUE(QevSceneLoader::LoadScene("Map"));
  Pass(1);
  // One "pre", not two: it is sent when the screen is covered, and City was given up after 0.2
  // seconds, before that.
  EXPECT_EQ(Heard(), (Diary{"pre", "loaded Map"}));
  world.Find<SceneTransition>()->EndLoadingScreen();
  Pass(0.6);
  EXPECT_TRUE(QevSceneLoader::CanLoad());
}

// Those of the game.
TEST(TransitionsTest, EveryOneClosesAndOpens) {
  std::vector<std::string> all = Assets::List("transitions", "xml");
  EXPECT_GE(all.size(), 4u);
  for (const std::string& path : all) {
    World world;
    Object& made = world.Instantiate(*Assets::Template(path));
    auto* transition = made.Get<SceneTransition>();
    ASSERT_TRUE(transition) << path;
    int covered = 0, gone = 0;
    transition->Enter([&] { ++covered; }, {});
    for (int i = 0; i < 120; ++i) world.Frame(1.0 / 60);
    EXPECT_EQ(covered, 1) << path;
    // Exit comes before EndLoadingScreen here, and a repeated EndLoadingScreen must not call back
    // a second time.
    transition->Exit([&] { ++gone; });
    transition->EndLoadingScreen();
    transition->EndLoadingScreen();
    for (int i = 0; i < 120; ++i) world.Frame(1.0 / 60);
    EXPECT_EQ(gone, 1) << path;
  }
}

TEST(ManagersTest, AreMadeOnceInTheirOrderAndOutliveScenes) {
  World world;
  Object& root = world.Create("GameFSM");
  root.staysAcrossScenes = true;
  PrefabForInstantiate::InstantiatePrefabs(root);
  size_t roots = world.Roots().size(), below = root.Children().size();
  EXPECT_TRUE(world.FindByName("TimeManager"));
  EXPECT_TRUE(world.FindByName("ResourcesManager"));
  world.Clear();
  EXPECT_EQ(world.Roots().size(), roots);
  // A second run must find what the first one made, both at the roots and below root, and add
  // nothing.
  PrefabForInstantiate::InstantiatePrefabs(root);
  EXPECT_EQ(world.Roots().size(), roots);
  EXPECT_EQ(root.Children().size(), below);
}

TEST(ScenesInfoTest, KnowsTheArenas) {
  EXPECT_TRUE(ScenesInfo::GetSceneInfo("Battle_Arena_1"));
  Log::Capture log;
  EXPECT_FALSE(ScenesInfo::GetSceneInfo("battle_arena_1"));
  EXPECT_TRUE(log.Has("[ERROR] Scene battle_arena_1 not found in scene list"));
}

TEST(BlackboardTest, KeepsPlacesAcrossScenes) {
  World world;
  Blackboard::Instance()->mapCamPos = {1, 2, 3};
  world.Clear();
  EXPECT_EQ(Blackboard::Instance()->mapCamPos, vec3(1, 2, 3));
  // 6 holds the bits 4 and 2, and 3 the bits 2 and 1, so it is bit 4 that decides.
  EXPECT_TRUE(Blackboard::HasConumableTypeInFlagedEnum(ConsumableType::XP, ConsumableType(6)));
  EXPECT_FALSE(Blackboard::HasConumableTypeInFlagedEnum(ConsumableType::XP, ConsumableType(3)));
}
}  // namespace
