/*
 * Opens the game's windows one after another in a grown game and checks how they close, how they
 * lie over each other and what their lists remember. The fixture finds the windows by scanning the
 * layouts, so a new window joins the tests without being named here. Every test first comes to the
 * city and closes whatever is open, because the back key and the count of opened windows concern
 * the whole stack. The loops close everything again after each window, so that one failure doesn't
 * spoil the next round.
 */
#include <filesystem>
#include <set>

#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "support/grown_game.h"
#include "windows/common/options/QevOptionWindow.h"
#include "windows/gladiators/roster/QevUserFightersWindow.h"
#include "windows/league/MultiplayerEventsWindow.h"
#include "windows/rivals/PlayerOptionsTooltip.h"
#include "windows/rivals/QevRankingWindow.h"
#include "windows/season/SeasonPassWindow.h"

namespace {
class WindowsInGameTest : public GrownGame {
 protected:
  // Every window of the game, as its own class is; each has its layout.
  static std::vector<QevWindow*> All() {
    std::vector<QevWindow*> all;
    // The order of a directory is unspecified, so no test may count on which window comes first.
    for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(Assets::Root()) / "layouts")) {
      Object* layout =
          file.path().extension() == ".xml" ? Assets::Template("layouts/" + file.path().stem().string()) : nullptr;
      QevWindow* original = layout ? layout->Get<QevWindow>() : nullptr;
      // The root of a layout can be a window of a class with another name. Only the file named
      // like the class counts, so no class is listed twice.
      if (original && file.path().stem() == original->GetType().name)
        all.push_back(&QevWindow::Of(original->GetType()));
    }
    return all;
  }
};

// Those without a cross wait for something else than the player, for his answer, or show him what is his.
bool HasNoCross(const std::string& name) {
  // The back key test compares both ways: a window with a cross that stands here fails, and so
  // does one without a cross that is missing.
  static const std::set<std::string> ALL{"AndroidPermissionWindow",
                                         "BanWindow",
                                         "BlockPlayWindow",
                                         "CityLevelUpWindow",
                                         "CombatChestRewardsWindow",
                                         "CwRewardsPopup",
                                         "DivisionChangeWindow",
                                         "EndGameWindow",
                                         "FacebookReminderWindow",
                                         "FighterWindow",
                                         "ForceUpdateWindow",
                                         "GladiatorPresentationWindow",
                                         "InputMessageWindow",
                                         "LastsNewsWindow",
                                         "LikeFacebookWindow",
                                         "MerchantRewardsWindow",
                                         "MultiChestsRewardsWindow",
                                         "OnGoingMatchWarningWindow",
                                         "PendingGiftRewardsWindow",
                                         "PendingRewardsWindow",
                                         "RateWindow",
                                         "SaveGameConflictWindow",
                                         "SaveGameSocialConflictWindow",
                                         "SendUsFeedbackWindow",
                                         "StorePaymentWindow",
                                         "SyncWindow",
                                         "UpdateNewsWindow",
                                         "WorldMapRewardsWindow",
                                         "WriteTextWindow"};
  return ALL.contains(name);
}

TEST_F(WindowsInGameTest, TheBackKeyClosesWhatHasACross) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::CloseAll();
  for (QevWindow* window : All()) {
    const std::string& name = window->GetType().name;
    // Naming the base class passes over an override of Open, so a window appears without the data
    // that its own Open may ask for.
    window->QevWindow::Open();
    Pass(0.4);
    Press(Key::Back);
    Pass(0.6);
    EXPECT_EQ(window->IsSeen(), HasNoCross(name)) << name;
    window->QevWindow::Close(false);
    QevWindow::CloseAll();
  }
}

TEST_F(WindowsInGameTest, TheBackKeyClosesAWindowWithItsLittleMenu) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::CloseAll();
  auto& window = QevWindow::Of<QevOptionWindow>();
  window.Open();
  Pass(0.4);
  // The menu lies over the window, and a single back key has to take both away.
  PlayerOptionsTooltip::Open("somebody", *window.Get<Rect>(), "Ranking");
  Pass(0.4);
  ASSERT_TRUE(QevTooltip::Opened());
  Press(Key::Back);
  Pass(0.6);
  EXPECT_FALSE(window.IsSeen());
  EXPECT_FALSE(QevTooltip::Opened());
}

TEST_F(WindowsInGameTest, WhateverIsClosedBelowAnotherIsGone) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::CloseAll();
  auto& above = QevWindow::Of<QevOptionWindow>();
  auto windows = All();
  // If the scan found nothing, the loop below would pass without checking a single window.
  EXPECT_GT(windows.size(), 60u);
  for (QevWindow* window : windows) {
    if (window == &above) continue;
    const std::string& name = window->GetType().name;
    window->QevWindow::Open();  // what it shows doesn't matter
    above.Open();
    // It is closed while another lies on top. Closing the upper one must then neither show it
    // again nor leave it in the count.
    window->Close(true);
    EXPECT_FALSE(window->IsOpened()) << name;
    above.Close(true);
    EXPECT_FALSE(window->IsSeen()) << name << " has come back";
    EXPECT_EQ(QevWindow::GetOpenedWindows(), 0) << name;
    QevWindow::CloseAll();
  }
}

TEST_F(WindowsInGameTest, TablesStandWhereTheyWereAfterAnotherWindowAndGladiatorsBeginAnew) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::CloseAll();
  auto& above = QevWindow::Of<QevOptionWindow>();
  // The number is where the list must stand after another window was above: 100 where it keeps its
  // place, 0 for the fighters, whose list begins anew.
  for (auto [window, offset] : {std::pair<QevWindow*, float>(&QevWindow::Of<QevRankingWindow>(), 100.0f),
                                {&QevWindow::Of<MultiplayerEventsWindow>(), 100.0f},
                                {&QevWindow::Of<SeasonPassWindow>(), 100.0f},
                                {&QevWindow::Of<QevUserFightersWindow>(), 0.0f}}) {
    window->Open();
    auto* list = window->object->GetInChildren<ScrollView>(true);
    // A list that cannot be scrolled as far as 100 would prove nothing, so its content is waited
    // for.
    ASSERT_TRUE(PassUntil([&] { return list->object->IsActive() && list->Longest() > 100; }));
    Pass(0.5);
    const float begins = list->Offset();
    list->SetOffset(100);
    Pass(0.5);
    above.Open();
    Pass(0.5);
    above.Close(true);
    Pass(0.5);
    EXPECT_TRUE(window->IsSeen());
    EXPECT_NEAR(list->Offset(), offset, 1) << window->GetType().name;
    // Scrolled once more, so that the window has something to forget when it is closed and opened
    // again.
    list->SetOffset(100);
    window->Close(true);
    window->Open();
    Pass(0.5);
    EXPECT_NEAR(list->Offset(), begins, 1) << window->GetType().name;
    QevWindow::CloseAll();
  }
}
}  // namespace
