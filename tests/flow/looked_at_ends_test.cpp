#include "core/texts/VeltrinLocalization.h"
#include "rules/season/SeasonPassManager.h"
#include "rules/shop/ShopOffersManager.h"
#include "support/grown_game.h"
#include "windows/season/SeasonPassGetPassWindow.h"
#include "windows/shop/GameOfferWindow.h"

namespace {
// Whatever ends while the player looks at it.
class LookedAtEndsTest : public GrownGame {
 protected:
  void PassTheEnd(DateTime end) {
    DeviceClock::Advance(end - CurrentGame::ServerTime());
    Pass(2);
  }
};

TEST_F(LookedAtEndsTest, TheClockOfTheLastMomentNeverShowsNothing) {
  ASSERT_TRUE(ComesToCityGrown());
  EXPECT_EQ(CurrentGame::TimeUntil(CurrentGame::ServerTime() + TimeSpan::Seconds(0.3)), "1s");
}

TEST_F(LookedAtEndsTest, ThePassOfAnEndedSeasonPromisesNoWeaponThatNobodyReachesAnyMore) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::CloseAll();
  ASSERT_TRUE(PassUntil([] { return SeasonPassManager::IsInitialized(); }));
  SeasonPassManager::Instance->CompleteStage(0);
  QevWindow::Of<SeasonPassGetPassWindow>().Open();
  Pass(1);
  ASSERT_TRUE(ScreenReader::Find("weaponName"));
  PassTheEnd(SeasonPassManager::GetEndDateUtc());
  EXPECT_TRUE(ScreenReader::Find("m_inAppButton")) << "the stage that was reached has its second reward still";
  EXPECT_FALSE(ScreenReader::Find("weaponName"));
}

TEST_F(LookedAtEndsTest, AnOfferThatEndsSaysSo) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::CloseAll();
  ASSERT_TRUE(PassUntil([] { return ShopOffersManager::GetBestOffer() != nullptr; }));
  QevWindow::Of<GameOfferWindow>().Open();
  Pass(1);
  ASSERT_TRUE(ScreenReader::Find("buy"));
  PassTheEnd(ShopOffersManager::GetBestOffer()->expireDate);
  EXPECT_FALSE(ScreenReader::Find("buy"));
  EXPECT_TRUE(ScreenReader::Find(VeltrinLocalization::Get("NO_LONGER_AVAILABLE"))) << ScreenReader::Describe();
}
}  // namespace
