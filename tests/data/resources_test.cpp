/*
 * Checks how the resources manager pays, earns and limits amounts, and how it prices them in hard
 * coins. Initialize ties the manager to the game's own table, so payments show up in the saved
 * record at once. The fixture listens to two events, one for missing resources and one for hard
 * coins that move. The last test takes the price curve by itself.
 */
#include "data/player/GameData.h"
#include "data/player/NewPlayer.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "engine/world/world.h"

namespace {
using R = ResourceTypes;
using Cost = ResourcesManager::Entries;

class ResourcesTest : public testing::Test {
 protected:
  ResourcesTest() {
    game->resources["GOLD"] = 100;
    game->resources["WOOD"] = 200;
    game->resources["HARD_COIN"] = 50;
    manager.Initialize(game);
    manager.NoResourcesEvent.Add(&scope, [&](R type, int missing) { missed.push_back({type, missing}); });
    manager.OnHardCoinsMoved.Add(&scope, [&](int coins, bool earned) { piggyBank += earned ? coins : 0; });
  }
  // Replaces the whole capacity table with a single entry, so the other resources have none.
  void SetCapacity(R type, int capacity) {
    manager.OverwriteCapacities(
        std::make_shared<ResourcesManager::Amounts>(ResourcesManager::Amounts{{EnumName(type), capacity}}));
  }
  World world;
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  QevResourcesManager& manager = world.Create("Resources").Add<QevResourcesManager>();
  Scope scope;
  Cost missed;
  int piggyBank = 0;
};

TEST_F(ResourcesTest, EachEntryOfACostIsPaidOrRefusedByItself) {
  // The sign of a cost is ignored. Gold pays 60 of 100 and leaves 40; wood would end at 200 - 500
  // = -300, so it is left alone and reported as missing.
  EXPECT_EQ(manager.TrySubstract(Cost{{R::GOLD, -60}, {R::WOOD, 500}}), (Cost{{R::GOLD, 40}, {R::WOOD, -300}}));
  EXPECT_EQ(game->resources["GOLD"], 40) << "the saved record is the table that is worked on";
  EXPECT_EQ(game->resources["WOOD"], 200);
  EXPECT_EQ(missed, (Cost{{R::WOOD, -300}}));
  // The refused wood isn't part of the last payment.
  EXPECT_EQ(manager.GetLastPayment(), (Cost{{R::GOLD, 60}}));
}

TEST_F(ResourcesTest, EarningsStopAtTheCapacity) {
  struct Case {
    int held, capacity, add;
    bool safe;
    int added, then;
  };
  // Safe adding stops at the capacity: 80 of 100 takes 20 of the 50. When 150 is already held, the
  // result is the negative room, -50, and nothing is lost. Capacity 0 means no limit, and the last
  // case stops at the largest int instead of overflowing.
  for (Case c : {Case{80, 100, 50, true, 20, 100},
                 {100, 100, 50, true, 0, 100},
                 {150, 100, 10, true, -50, 150},
                 {150, 100, 10, false, 10, 160},
                 {80, 0, 50, true, 50, 130},
                 {INT32_MAX - 5, 0, 50, false, 5, INT32_MAX}}) {
    SetCapacity(R::GOLD, c.capacity);
    manager.SetResource(R::GOLD, c.held);
    EXPECT_EQ(manager.TryAdd(R::GOLD, c.add, nullptr, false, c.safe), c.added) << c.held;
    EXPECT_EQ(manager.GetResource(R::GOLD), c.then) << c.held;
  }
}

TEST_F(ResourcesTest, ThePiggyBankCountsOnlyWhatWasEarned) {
  SetCapacity(R::HARD_COIN, 60);
  // The cap of 60 leaves room for 10 above the 50 held, and the event carries those 10. The second
  // call passes true for the fourth argument and isn't counted as earned.
  manager.TryAdd(R::HARD_COIN, 30, nullptr, false, true);
  manager.TryAdd(R::HARD_COIN, 30, nullptr, true, false);
  EXPECT_EQ(piggyBank, 10);
}

TEST_F(ResourcesTest, StorageRaisesCapacitiesByTheDifference) {
  SetCapacity(R::GOLD, 1500);
  // The new storage comes first and the old one second: 1500 + (1500 - 1000) = 2000. Wood has no
  // capacity set and stays unlimited instead of falling by 700.
  manager.ModifyMaxCapacities({{R::GOLD, 1500}, {R::WOOD, 0}}, {{R::GOLD, 1000}, {R::WOOD, 700}});
  EXPECT_EQ(manager.GetMaxCapacity(R::GOLD), 2000);
  EXPECT_EQ(manager.GetMaxCapacity(R::WOOD), INT32_MAX);
}

TEST_F(ResourcesTest, LettingGoOfARecordLeavesItWhole) {
  manager.ResetAll();
  EXPECT_EQ(game->resources["GOLD"], 100);
  EXPECT_EQ(manager.GetResource(R::GOLD), 0);
}

TEST_F(ResourcesTest, EveryResourceIsConfigured) {
  Log::Capture log;
  // Goes through the enum's own names, so a newly added resource fails here until it has an option
  // and an icon.
  for (auto& [name, value] : TypeOf<R>().names) {
    R type = R(value);
    ASSERT_TRUE(manager.GetResourceOption(type)) << name;
    ASSERT_TRUE(manager.GetResourceIcon(type)) << name;
    if (manager.GetResourceOption(type)->isConvertible) {
      EXPECT_GT(manager.ConvertToHardCoin(type, 100), 0) << name;
    }
  }
  EXPECT_GT(manager.ConvertToHardCoin(3600.0f), 0);
  EXPECT_GT(manager.ConvertToHardCoinForChests(3600), 0);
  // Signs don't matter here either, and the zero entry adds nothing to the price.
  EXPECT_EQ(manager.ConvertToHardCoin(Cost{{R::GOLD, -300}, {R::WOOD, 0}, {R::IRON, 20}}),
            manager.ConvertToHardCoin(R::GOLD, 300) + manager.ConvertToHardCoin(R::IRON, -20));
  EXPECT_GT(MakeNewGame()->resources["GOLD"], 0);
  EXPECT_TRUE(MakeNewGame()->IsNew());
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST(ResourcesHCStepEquation, InterpolatesBetweenStepsAndGoesOnBeyondTheLast) {
  ResourcesHCStepEquation price{{{60, 1}, {3600, 20}}};
  // At 1830 seconds, halfway between the steps, the price is 1 + 0.5 x 19 = 10.5, cut to 10. Past
  // the last step it grows in proportion: 20 x 5400 / 3600 = 30.
  for (auto [seconds, coins] : {std::pair{0, 0}, {30, 1}, {60, 1}, {1830, 10}, {3599, 19}, {3600, 20}, {5400, 30}})
    EXPECT_EQ(price.GetValue(float(seconds)), coins) << seconds;
  EXPECT_EQ((ResourcesHCStepEquation{{{1, 1}}}.GetValue(37.9f)), 37);
  // Without steps there is nothing to interpolate, and the price is 9999.
  EXPECT_EQ(ResourcesHCStepEquation{}.GetValue(1), 9999);
}
}  // namespace
