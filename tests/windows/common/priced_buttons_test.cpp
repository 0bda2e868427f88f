/*
 * Plays a grown game and taps everything that has a price, to see that it is paid once, brings
 * something and is saved. Visit opens a place and picks one price after another, TapTwice presses
 * it, and Frames compares the player's goods before and after each frame and counts the payments.
 */
#include "data/player/DeveloperMode.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/GameFile.h"
#include "engine/ui/button.h"
#include "rules/city/CityManager.h"
#include "support/grown_game.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/QevBuyHardWindow.h"
#include "windows/common/prices/QevBuySellWindow.h"

namespace {
// A player in a hurry, who taps each price twice.
class PricedButtonsTest : public GrownGame {
 protected:
  using Amounts = std::map<std::string, int>;
  // A copy, so that it still tells the old amounts after a frame has changed the game.
  static Amounts Held(const GameData& game) { return {game.resources.begin(), game.resources.end()}; }
  // Takes the game by value, as it empties the resources and must not touch the player's own. The
  // text that is left changes with whatever else was gained.
  static std::string AllBut(GameData game) {
    game.resources.clear();
    return QevSerializator<GameData>::Serialize(game);
  }
  // A save that is missing or can't be read gives an empty map, which differs from what a player
  // with resources holds.
  static Amounts OnDisk() {
    auto halves = GameFile::Split(Files::Read(GameFile::Path()).value_or(""));
    auto saved = halves ? QevSerializator<GameData>::Deserialize(halves->game) : nullptr;
    return saved ? Held(*saved) : Amounts();
  }

  // Whatever is paid brings something in the very same frame, and both are on the disk right after it.
  void Frames(int count) {
    for (int i = 0; i < count; ++i) {
      GameData& player = *CurrentGame::gameData;
      Amounts before = Held(player);
      std::string rest = AllBut(player);
      game->Frame();
      bool hasPaid = false, hasGained = false;
      for (auto& [name, amount] : Held(player)) {
        // A name that was not there before counts as 0, so a new resource is a gain and no
        // payment.
        hasPaid |= amount < before[name];
        hasGained |= amount > before[name];
      }
      if (!hasPaid) continue;
      ++payments_;
      // The gain may be another resource or a change in the rest of the game, such as a fighter or
      // a building.
      EXPECT_TRUE(hasGained || AllBut(player) != rest) << "paid for nothing";
      // One frame is granted for saving. What it changes itself is not compared, only what is on
      // the disk after it.
      game->Frame();
      EXPECT_EQ(OnDisk(), Held(player)) << "killed now, it would be forgotten";
    }
  }
  // The finger stays down for five frames and up for five, twice, and twenty more let late effects
  // show. Since it goes through Frames, a payment is noticed in whichever frame it falls.
  void TapTwice(const Area& where) {
    vec2 pixel = Ui::Get().ToPixel(where.Middle());
    for (int tap = 0; tap < 2; ++tap) {
      Input::Get().Press(pixel);
      Frames(5);
      Input::Get().Release(pixel);
      Frames(5);
    }
    Frames(20);
  }
  static std::vector<Seen> Prices() {
    std::vector<Seen> all = ScreenReader::Read();
    // Leaves what a player could really pay now: buttons with a price that are enabled and not
    // covered.
    std::erase_if(all, [](const Seen& seen) {
      auto* face = seen.object && seen.object->Get<VeltrinButton>() ? seen.object->Get<Button>() : nullptr;
      return !face || face->prices.empty() || seen.covered || !seen.enabled;
    });
    return all;
  }
  // Each price in turn, as long as there is another one.
  void Visit(const std::string& place, const std::function<void()>& open) {
    // A purchase may change the place, so it is opened anew for each price and the list is read
    // again. The index moves on until the list has no such entry.
    for (size_t next = 0;; ++next) {
      QevWindow::CloseAll();
      // Refilled each time, so that no price fails for want of money. XP is left alone.
      for (auto& [name, amount] : CurrentGame::gameData->resources)
        if (name != "XP") amount = 5000;
      open();
      Pass(2);
      std::vector<Seen> prices = Prices();
      if (next >= prices.size()) return;
      SCOPED_TRACE(place + ": " + prices[next].name + " " + prices[next].words);
      payments_ = 0;
      TapTwice(prices[next].area);
      // Some prices ask again before they take anything. Then the payment comes from the second
      // window's button, which is tapped twice as well.
      for (QevWindow* question : {static_cast<QevWindow*>(&QevBuySellWindow::Instance()),
                                  static_cast<QevWindow*>(&QevBuyHardWindow::Instance())})
        if (question->IsSeen()) {
          Pass(1.2);
          TapTwice(
              ScreenReader::Find(question == &QevBuySellWindow::Instance() ? "resourcesButton" : "hardButton")->area);
        }
      // Zero would mean that the price did nothing, and two that the second tap paid again.
      EXPECT_EQ(payments_, 1);
      ++seen_;
    }
  }
  int payments_ = 0, seen_ = 0;
};

TEST_F(PricedButtonsTest, TakeTheirPriceOnceAndTogetherWithWhatItIsFor) {
  ASSERT_TRUE(ComesToCityGrown());
  auto cheat = [](const char* name, const char* what) {
    EXPECT_EQ(DeveloperMode::DoCheat()(name, {what}), "") << what;
  };
  // Hurt fighters give the infirmary something to heal, and so something to sell.
  for (auto& fighter : CurrentGame::gameData->fighters) fighter->normalizedHealth = 0.3f;
  // The infirmary twice: whoever has begun to heal there can be healed at once.
  for (const char* window :
       {"GladiatorsHiringWindow", "HeroesResidenceWindow", "QevTrainingWindow", "QevInfirmaryWindow",
        "QevInfirmaryWindow", "SeasonPassWindow", "SeasonEventSpinWindow", "SeasonEventMerchantWindow"})
    Visit(window, [&] { cheat("Window", window); });
  for (const char* building : {"Forge", "Caravan", "Merchant"})
    Visit(building, [&] {
      cheat("Choose building", building);
      Pass(1);
      // Not each building has to offer an upgrade now. Without the button, the prices on the
      // screen are tried as they are.
      auto upgrade = ScreenReader::Find("upgradeButton");
      if (upgrade && !upgrade->covered) Press("upgradeButton");
    });
  // Without this the test would also pass if no prices were found at all.
  EXPECT_GT(seen_, 15);
}
}  // namespace
