/*
 * Watches what the display over the city shows, mostly by looking for texts on the screen. HudTest
 * builds it without a city, from a GameData, a resource manager and a UserInfo, and Enter raises
 * the signal that brings the player into it. The tests with InCity use real buildings, where
 * bubbles, builders or prices depend on them. Changes need a moment to arrive, so a short wait
 * mostly stands between a change and the look at it.
 */
#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/HeroRentController.h"
#include "data/player/UserInfo.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/figures.h"
#include "engine/render/camera.h"
#include "engine/ui/display.h"
#include "engine/ui/reader.h"
#include "rules/city/buildings/ProductionBuilding.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/rewards/RewardsRegistry.h"
#include "support/at_windows.h"
#include "support/in_city.h"
#include "windows/achievements/QevAchievementUnlocked.h"
#include "windows/city/CityHud.h"
#include "windows/city/CityLevelUpWindow.h"
#include "windows/city/HarvestIcon.h"
#include "windows/city/PlaceBuildingsButtons.h"
#include "windows/city/QevBuildingsWindow.h"
#include "windows/city/SpectatorHud.h"
#include "windows/city/alchemist/AlchemistWindow.h"
#include "windows/common/floats/QevProgressBar.h"
#include "windows/common/prices/ResourceFollower.h"

namespace {
using R = ResourceTypes;

class HudTest : public AtWindows {
 protected:
  // The game and its resources are ready before the display is created. Gold and wood are known to
  // the player from the start; iron isn't, and a test below counts on that.
  HudTest() {
    CurrentGame::gameData = game;
    manager.Initialize(game);
    for (const char* known : {"GOLD", "WOOD"}) game->UnlockResource(known);
    manager.SetResource(R::GOLD, 1000);
    user.customUsername = "Marcellia";
    user.fame = 1842;
    world.Create("eye").Add<CameraView>();
    CityHudFactory::Create();
    Wait(0.1f);
  }
  ~HudTest() override { CurrentGame::gameData = nullptr; }
  // May be raised again: a changed UserInfo is shown after the next signal.
  void Enter() {
    SceneSignals::SceneInitialized.Raise(user);
    Wait(0.1f);
  }
  bool Sees(const char* text) { return ScreenReader::Find(text).has_value(); }

  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  QevResourcesManager& manager = world.Create("Resources").Add<QevResourcesManager>();
  UserInfo user;
};

TEST_F(HudTest, ItShowsThePlayerOnceTheSceneIsReady) {
  EXPECT_FALSE(Sees("Marcellia"));
  Enter();
  EXPECT_TRUE(Sees("Marcellia"));
  EXPECT_TRUE(Sees("1,842"));
  EXPECT_TRUE(Sees("1,000"));
  EXPECT_FALSE(CityHud::Instance->object->Find("prestigeParent")->IsActive()) << "nothing to be proud of yet";
  user.prestige = 3;
  Enter();
  EXPECT_TRUE(CityHud::Instance->object->Find("prestigeParent")->IsActive());
}

// Nothing but its chest leads on from there.
TEST_F(HudTest, ANewLevelShowsItsChestAlsoAfterAnotherWindowLayOverIt) {
  Enter();
  auto& celebration = QevWindow::Of<CityLevelUpWindow>();
  auto& other = QevWindow::Of<AlchemistWindow>();
  celebration.Open(3);
  Wait(1);
  // The qualified call opens it as a plain window and passes over an Open that AlchemistWindow may
  // have of its own. It comes one second into the celebration and covers it for four.
  other.QevWindow::Open();
  Wait(4);
  other.Close(true);
  Wait(0.5f);
  EXPECT_TRUE(Sees("areaToClickAndOpenChest")) << ScreenReader::Describe();
}

TEST_F(HudTest, TheMedalOfANewLevelStaysInItsCornerWhenTheWindowChangesItsSize) {
  Enter();
  auto& celebration = QevWindow::Of<CityLevelUpWindow>();
  celebration.Open(3);
  Wait(4);
  // A wider screen, a narrower one and the usual one again. Medal and anchor are both measured
  // anew after each change, and may lie less than one unit apart.
  for (glm::ivec2 screen : {glm::ivec2(1680, 720), {1024, 768}, {1280, 720}}) {
    Ui::Get().SetScreen(screen.x, screen.y);
    Wait(0.1f);
    vec2 medal = celebration.object->Find("medal")->Get<Rect>()->OnCanvas().Middle();
    EXPECT_LT(glm::distance(medal, celebration.object->Find("medalAnchor")->Get<Rect>()->OnCanvas().Middle()), 1);
  }
}

TEST_F(HudTest, AFeatLeavesTheHeadlineOfANewLevelFree) {
  Enter();
  const Rect& news = *World::Get().FindAll<QevAchievementUnlocked>().front()->Get<Rect>();
  auto& celebration = QevWindow::Of<CityLevelUpWindow>();
  // A copy, to compare with at the end, while news goes on showing the present place. The y axis
  // runs downwards, so the news must end above the upper edge of the title.
  const Area usual = news.OnCanvas();
  celebration.Open(3);
  Wait(1);
  EXPECT_LE(news.OnCanvas().Bottom(), celebration.object->Find("title")->Get<Rect>()->OnCanvas().y);
  celebration.Close(false);
  Wait(0.1f);
  EXPECT_EQ(news.OnCanvas(), usual);
}

TEST_F(HudTest, FiguresFollowTheLanguage) {
  Enter();
  // The style is changed before the language, because the new language is what makes the counters
  // write their figures again; the amount itself stays at 1000. The English style is kept, to be
  // put back in the same order.
  FigureStyle english = std::exchange(FigureStyle::current, {.group = "."});
  Language::Set("DE", false);
  Wait(0.1f);
  EXPECT_TRUE(Sees("1.000")) << ScreenReader::Describe();
  FigureStyle::current = english;
  Language::Set("EN", false);
  Wait(0.1f);
  EXPECT_TRUE(Sees("1,000"));
}

TEST_F(HudTest, CountersFollowWhatThePlayerHoldsAndGainsRiseFromTheirSource) {
  Enter();
  EXPECT_FALSE(Sees("40"));
  Object& mine = world.Create("mine");
  mine.SetPosition({0, 0, 20});
  // Iron was not unlocked, so the gain itself has to bring its counter. The mine is the source
  // from which "+40" rises; two seconds later that has gone.
  manager.TryAdd(R::IRON, 40, &mine, false, false);
  Wait(0.2f);
  EXPECT_TRUE(Sees("40")) << "a resource that the player had never met";
  EXPECT_TRUE(Sees("+40")) << ScreenReader::Describe();
  Wait(2);
  EXPECT_FALSE(Sees("+40"));
}

TEST_F(HudTest, TheHeroAtThePlayersSideCountsHisTimeThoughTheHudWasHidden) {
  const DateTime start{2026, 5, 1, 8, 0, 0, DateKind::Utc};
  DeviceClock::Set(start);
  HeroRentController& rent = world.Create("Rent").Add<HeroRentController>();
  // The display is made a second time, now that there is a HeroRentController to be found.
  CityHudFactory::Create();
  Enter();
  EXPECT_FALSE(ScreenReader::Find("heroRent"));
  rent.Initialized(true);
  Wait(0.1f);
  EXPECT_TRUE(ScreenReader::Find("heroRent"));
  // Hidden and shown again before the clock moves: a count that stopped with the hidden display
  // would miss the half day. The wait is a little over a second, to reach a display that changes
  // once a second.
  CityHud::Instance->object->SetActive(false);
  Wait(0.1f);
  CityHud::Instance->object->SetActive(true);
  DeviceClock::Set(start.AddDays(0.5));
  Wait(1.1f);
  EXPECT_TRUE(Sees("12h")) << ScreenReader::Describe();
}

TEST_F(HudTest, AWindowCountsOnlyWhatItSpends) {
  manager.SetResource(R::WOOD, 77);
  manager.SetResource(R::DECORATION_TOKEN, 5);
  Enter();
  EXPECT_FALSE(Sees("x5"));
  // Tokens have no counter in the usual row, though the player holds five. The list replaces that
  // row, so wood disappears although it hasn't changed, and RestoreResources must bring back the
  // one and hide the other.
  CityHud::Instance->EnableSpecificResources({R::GOLD, R::DECORATION_TOKEN});
  Wait(0.1f);
  EXPECT_TRUE(Sees("1,000"));
  EXPECT_TRUE(Sees("x5"));
  EXPECT_FALSE(Sees("77"));
  manager.SetResource(R::DECORATION_TOKEN, 4);
  Wait(0.1f);
  EXPECT_TRUE(Sees("x4"));
  CityHud::Instance->RestoreResources();
  Wait(0.1f);
  EXPECT_TRUE(Sees("77"));
  EXPECT_FALSE(Sees("x4"));
}

TEST_F(HudTest, WaitingRewardsAreCountedWithRoomForThemOrWithout) {
  // The store is full, with 1000 gold of 1000, so the 160 of the reward find no room.
  manager.OverwriteCapacities(std::make_shared<ResourcesManager::Amounts>(ResourcesManager::Amounts{{"GOLD", 1000}}));
  Enter();
  FixedRewardArray gold;
  ASSERT_TRUE(ValueFromText(gold, std::string("Gold Reward 160")));
  RewardsRegistry rewards;
  rewards.RegisterFixedRewardsHelper(gold.array);
  rewards.StoreInPendingRewards(true);
  Wait(0.1f);
  Object& button = *CityHud::Instance->object->Find("pendingRewards");
  EXPECT_TRUE(button.IsActive()) << "one may look at them";
  // Counts rewards and not their gold: one reward of 160 gives "1".
  EXPECT_EQ(button.GetInChildren<Badge>()->text, "1");
}

TEST_F(HudTest, TheRingFillsOnceForEveryLevelThatAGainCrosses) {
  const auto& curve = *ExperienceModuleGeneric::City();
  // A fifth of the way from level 1 to level 2, where the ring shows 2. The gain below ends seven
  // tenths of the way from 3 to 4, so the ring has to pass 2 and 3 before it stops in 4.
  user.xp = int(curve.GetLevelTotalExp(1) + 0.2f * curve.GetNeededExpToLevelUp(2));
  Enter();
  RadialXpBar& bar = *CityHud::Instance->XpBar();
  int first = bar.ShownLevel();
  EXPECT_EQ(first, 2);
  bar.ManualUpdate(int(curve.GetLevelTotalExp(3) + 0.7f * curve.GetNeededExpToLevelUp(4)), false);
  // A round lasts 0.52 seconds, a little more than half a second for each filling. The looks fall
  // at about 0.25, 0.77 and 1.29 seconds, in the middle of a level and not at its change.
  for (int level : {first, first + 1, first + 2}) {
    Wait(0.25f);
    EXPECT_EQ(bar.ShownLevel(), level);
    Wait(0.27f);
  }
  // The experience was cut to a whole number, so the ring may miss 0.7 by a little.
  EXPECT_NEAR(bar.object->Get<PearlRing>()->value, 0.7f, 0.02f);
}

TEST_F(InCity, EachBubbleOfAQuickRowIsHarvested) {
  QevWindow::Reset();
  Rich();
  RaiseHeadquarters(3);
  Canvas& canvas = Canvas::Make("Bubbles");
  std::vector<std::pair<ProductionBuilding*, Object*>> rows;
  for (float x : {-5.0f, 5.0f}) {
    auto* mill = dynamic_cast<ProductionBuilding*>(Build("Sawmill", {x, 0, 8}));
    ASSERT_TRUE(mill);
    rows.push_back({mill, &world.Instantiate(*Assets::Template("layouts/HarvestIcon"), canvas.object)});
  }
  Give(R::WOOD, 0);
  // Eight hours, to let both mills store something. From here on no time passes, only frames, so
  // nothing new can grow in the mills before the last check.
  Pass(8 * 3600);
  for (auto& [mill, bubble] : rows) bubble->Get<HarvestIcon>()->Setup(mill);
  Pass(0);
  for (auto& [mill, bubble] : rows) {
    EXPECT_GT(mill->GetStoredResources(), 0);
    auto at = ScreenReader::Where(*bubble);
    ASSERT_TRUE(at);
    // Press and release lie in different frames, as with a real finger, and the second bubble
    // follows at once while the first harvest may still be under way.
    Input::Get().Press(Ui::Get().ToPixel(at->Middle()));
    Pass(0);
    Input::Get().Release(Ui::Get().ToPixel(at->Middle()));
    Pass(0);
  }
  for (int i = 0; i < 20; ++i) Pass(0);
  for (auto& [mill, bubble] : rows) EXPECT_EQ(mill->GetStoredResources(), 0);
}

TEST_F(InCity, AGuestSeesHowFarTheBuildersAreAndTheNameOfHisHostStaysFree) {
  QevWindow::Reset();
  Rich();
  Building* mill = Place("Sawmill");
  // Set before the display is created, so that it is built for a guest.
  CurrentGame::isSpectator = true;
  CurrentGame::hostGame = game;
  CityHudFactory::Create();
  CityHud::Instance->Init(*CurrentGame::User());
  Pass(0);
  // The mill was placed but is not finished, and its progress has to be seen by a guest too.
  EXPECT_TRUE(QevProgressBar::EntityHasAProgressBar(*mill));
  // The place of the host's name must count as taken, so that nothing else is put there.
  EXPECT_FALSE(CityHud::Instance->IsFreeBelowCounters(
      SpectatorHud::Instance->object->Find("userName")->Get<Rect>()->OnCanvas()));
  // Both are shared by the program; left as they are, they would make a guest of the player in the
  // next test.
  CurrentGame::isSpectator = false;
  CurrentGame::hostGame = nullptr;
}

TEST_F(InCity, APriceIsRedOnlyAsLongAsThePlayerLacksIt) {
  QevWindow::Reset();
  CityObstacle& tree = world.Create("Tree").Add<CityObstacle>();
  tree.cost = {R::GOLD, 150};
  auto& removal =
      *world.Instantiate(*Assets::Template("layouts/ObstacleSelectedButtons"), Canvas::Make("Over the city").object)
           .Get<ObstacleSelectedButtons>();
  removal.Open(tree.object);
  // Both stay open through the two rounds, so their price tags have to follow the amounts and
  // can't rely on being opened anew.
  QevWindow& catalogue = QevWindow::Of<QevBuildingsWindow>();
  catalogue.Open();
  for (int held : {0, 1'000'000}) {
    // Gold and wood change together, so the first price in either window may be in the one or the
    // other. With nothing held it is lacking, with a million it isn't; the obstacle costs 150
    // gold.
    for (R type : {R::GOLD, R::WOOD}) Give(type, held);
    for (const Object* place : {removal.object, catalogue.object})
      EXPECT_EQ(place->GetInChildren<PriceTag>()->Get<Button>()->prices.at(0).lacking, held == 0);
  }
}
}  // namespace
