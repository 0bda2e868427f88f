/*
 * Drives a HeroRentController by setting DeviceClock and running one world frame, then checks
 * which hero is on loan and what the controller announces. Its two events feed the counter and
 * list in the fixture. The global game data is created for each test and let go in the destructor.
 */
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/HeroRentController.h"
#include "engine/world/world.h"

namespace {
class HeroRentTest : public testing::Test {
 protected:
  HeroRentTest() {
    DeviceClock::Set(start);
    CurrentGame::gameData = std::make_shared<GameData>();
    rent.OnDemoHeroChange.Add(&scope, [this] { ++changes; });
    rent.OnNotificationWanted.Add(&scope, [this](DateTime date, const std::string& hero) {
      told.emplace_back(int((date - start).TotalHours()), hero);
    });
  }
  ~HeroRentTest() override { CurrentGame::gameData = nullptr; }
  // The clock moves before the frame, so the controller sees the new hour when that frame updates
  // it.
  void GoTo(double hours) {
    DeviceClock::Set(start + TimeSpan::Hours(hours));
    world.Frame(1 / 60.0);
  }
  DateTime start{2026, 5, 1, 8, 0, 0, DateKind::Utc};
  World world;
  HeroRentController& rent = world.Create("Rent").Add<HeroRentController>();
  Scope scope;
  int changes = 0;
  std::vector<std::pair<int, std::string>> told;
};

TEST_F(HeroRentTest, HeroesFollowOneAnotherAndThenTheOfferEnds) {
  rent.Initialized(false);
  GoTo(1);
  EXPECT_FALSE(rent.HasAHeroToTest()) << "it never began";
  DeviceClock::Set(start);
  rent.Initialized(true);
  // A hero lasts 24 hours, so hour 95.9 belongs to index 3. With the end at 96, 0.1 hours or 6
  // minutes are left.
  for (auto [hours, hero] : {std::pair{0.0, 0}, {23.9, 0}, {24.0, 1}, {95.9, 3}}) {
    GoTo(hours);
    EXPECT_EQ(rent.CurrentHeroIndex(), hero) << hours;
  }
  EXPECT_NEAR(rent.GetTimeRemainingInCurrentHero().TotalMinutes(), 6, 0.1);
  GoTo(96);
  EXPECT_FALSE(rent.HasAHeroToTest());
  EXPECT_TRUE(rent.HeroRentFinish());
  EXPECT_EQ(changes, 4);
}

TEST_F(HeroRentTest, ItGoesOnAfterTheSwitchIsOffAndTellsOfTheNextHeroes) {
  CurrentGame::gameData->heroRentStartDate = start;
  rent.Initialized(false);
  // Hour 30 falls to hero 1, so the heroes still to announce start at 2 x 24 = 48 and 3 x 24 = 72.
  GoTo(30);
  world.Pause(true);
  ASSERT_EQ(told.size(), 2u);
  EXPECT_EQ(told[0], std::pair(48, rent.HeroesToRent[2]));
  EXPECT_EQ(told[1], std::pair(72, rent.HeroesToRent[3]));
}
}  // namespace
