/*
 * Moves the clock to the end of something the game offers and checks that the screen follows. A
 * test usually brings a grown game to its city, closes what is open there, opens one window, lets
 * the clock jump and looks its elements up again. What is checked before the jump gives the later
 * check its meaning, since an element missing all along would be missing at the end too.
 */
#include "core/texts/VeltrinLocalization.h"
#include "rules/events/LiveEventManager.h"
#include "rules/events/carnival/Carnival.h"
#include "rules/league/LeagueEvent.h"
#include "rules/looks/TintOffer.h"
#include "rules/season/SeasonPassManager.h"
#include "rules/shop/ShopOffersManager.h"
#include "support/grown_game.h"
#include "windows/events/carnival/SeasonEventMerchantWindow.h"
#include "windows/events/carnival/SeasonEventSpinWindow.h"
#include "windows/league/MultiplayerEventDetailWindow.h"
#include "windows/season/SeasonPassGetPassWindow.h"
#include "windows/shop/GameOfferWindow.h"
#include "windows/shop/ShopWindow.h"

namespace {
// Whatever ends while the player looks at it.
class LookedAtEndsTest : public GrownGame {
 protected:
  // The jump is what is left until the end by server time, so it lands on the end itself; the time
  // passed afterwards lets the open window notice it.
  void PassTheEnd(DateTime end) {
    DeviceClock::Advance(end - CurrentGame::ServerTime());
    Pass(2);
  }
};

TEST_F(LookedAtEndsTest, TheClockOfTheLastMomentNeverShowsNothing) {
  ASSERT_TRUE(ComesToCityGrown());
  // Rounds up: 0.3 seconds cut down to whole ones would be none.
  EXPECT_EQ(CurrentGame::TimeUntil(CurrentGame::ServerTime() + TimeSpan::Seconds(0.3)), "1s");
}

TEST_F(LookedAtEndsTest, ThePassOfAnEndedSeasonPromisesNoWeaponThatNobodyReachesAnyMore) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::CloseAll();
  ASSERT_TRUE(PassUntil([] { return SeasonPassManager::IsInitialized(); }));
  // With a stage reached, the ended pass still has something to offer, so only the weapon has to
  // go.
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

TEST_F(LookedAtEndsTest, TheLeaguesClockGoesOnAfterALookAtItsRanking) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::CloseAll();
  QevWindow::Of<MultiplayerEventDetailWindow>().Open(LeagueEvent::Get());
  Pass(1);
  Press("ranking");
  Press(Key::Back);
  Pass(1);
  // Read after the return from the ranking: a clock that stopped there would show the same words
  // twice.
  const std::string before = ScreenReader::Find("currentSeasonTimer")->words;
  Pass(1.5);
  EXPECT_NE(ScreenReader::Find("currentSeasonTimer")->words, before);
}

TEST_F(LookedAtEndsTest, NobodyBuysATintThatHasJustTakenThePlaceOfAnother) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::CloseAll();
  QevWindow::Of<OffersShopWindow>().QevTabWindow::Open(int(OffersShopWindow::Pages::Customization));
  Pass(2);
  auto rests = [&] { return VeltrinButton::IsResting(*ScreenReader::Find("buy")); };
  EXPECT_FALSE(rests());
  const std::string before = ScreenReader::Find("tintName")->words;
  // PassTheEnd would let more time go by, and the button's rest might be over; here the check
  // comes as soon as the name changes.
  DeviceClock::Advance(TintOffer::GetEnd() - CurrentGame::ServerTime());
  ASSERT_TRUE(PassUntil([&] { return ScreenReader::Find("tintName")->words != before; }));
  EXPECT_TRUE(rests());
}

// As a new opening would show it.
TEST_F(LookedAtEndsTest, WhatIsOverIsSeenWithoutAnotherLook) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::CloseAll();
  ASSERT_TRUE(PassUntil([] { return bool(Carnival::Get()); }));
  auto carnival = [] {
    DateTime now = CurrentGame::ServerTime();
    // Dates are set anew for each carnival case, because the case before has already passed its
    // end.
    LiveEventManager::Current()->SetDates(now, now, now + TimeSpan::Hours(1));
    return Carnival::Get().end;
  };
  struct {
    const char* seen;
    std::function<DateTime()> begin;  // until when it lasts
    std::function<void()> open;
  } const CASES[] = {
      {"startSpinButton", carnival, [] { QevWindow::Of<SeasonEventSpinWindow>().Open(); }},
      {"hardButton", carnival,
       [this] {
         QevWindow::Of<SeasonEventMerchantWindow>().Open();
         Pass(1);
         // The window is opened again after the end, when this button may be gone.
         if (ScreenReader::Find("buyButton")) Press("buyButton");
       }},
      {"tintName", [] { return TintOffer::LoadOrGenerateOffer(), TintOffer::GetEnd(); },
       [] { QevWindow::Of<OffersShopWindow>().QevTabWindow::Open(int(OffersShopWindow::Pages::Customization)); }},
      {"currentArenaTxt", [] { return LeagueEvent::Get().GetNextEndOfSeason(); },
       [] { QevWindow::Of<MultiplayerEventDetailWindow>().Open(LeagueEvent::Get()); }},
  };
  for (auto& [name, begin, open] : CASES) {
    auto read = [&] {
      Pass(1);
      auto seen = ScreenReader::Find(name);
      // An element that disappears reads as empty, which counts as a change too.
      return seen ? seen->words : "";
    };
    // The end is fixed before the window opens, so that the window shows the very thing whose end
    // is awaited.
    DateTime end = begin();
    open();
    const std::string before = read();
    PassTheEnd(end);
    const std::string after = read();
    EXPECT_NE(after, before) << name;
    QevWindow::CloseAll();
    open();
    EXPECT_EQ(read(), after) << name;
    QevWindow::CloseAll();
  }
}
}  // namespace
