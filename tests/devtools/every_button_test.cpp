/*
 * Walks the developers' panels as a tree of pages and checks that the game can be played on
 * afterwards. PressAll lists the buttons of a page; for each new one it comes home with ComeBack,
 * repeats the way with Go and descends if another page has opened. Remembering what was pressed
 * keeps the walk finite where pages lead to each other. The staff's pages have a test of their
 * own, since they need a sign-in and time for the server's answers.
 */
#include <set>

#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "devtools/Cheats.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/DeveloperWindow.h"
#include "devtools/staff/MaintenanceV2.h"
#include "devtools/staff/PlayedElsewhere.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/world/scenes.h"
#include "support/grown_game.h"

namespace {
// Presses everything in the developers' panels, page by page, as a curious person would, and goes on playing after it.
class EveryButtonTest : public GrownGame {
 protected:
  using Way = std::vector<std::pair<std::string, std::string>>;  // the row and the button of each page
  // The longest way that is pressed. With 3, a way of one or two buttons is followed into the page
  // it opens, while a page behind the third is opened but not pressed.
  size_t deepest_ = 3;

  static DeveloperWindow& Window() { return QevWindow::Of<DeveloperWindow>(); }
  void ComeBack() {
    auto isReady = [] {
      return GameFSM::Instance && !SceneOperations::IsTransitionAcitve() && !CurrentGame::isStartingUp &&
             !GameFSM::Instance->startUp.InitBoostrapRunning() && CurrentGame::gameData;
    };
    ASSERT_TRUE(PassUntil(isReady)) << Scenes::Active();
    // The hook also runs when the city was not left, because a button may have changed the sign-in
    // or the player without a change of scene.
    if (IsInCity()) return comesBack_();
    QevWindow::CloseAll();
    if (Scenes::Active() != "City" || CurrentGame::isSpectator) SceneOperations::GoToCityScene();
    QevWindow::CloseAll();
    ASSERT_TRUE(PassUntil([] { return Scenes::Active() == "City" && !SceneOperations::IsTransitionAcitve(); }))
        << Scenes::Active();
    comesBack_();
  }
  // The result points into rows, so the caller must keep them for as long as it uses the button.
  static const Panel::Button* Find(const std::vector<Panel::Row>& rows, const std::string& row,
                                   const std::string& label) {
    for (const Panel::Row& each : rows)
      for (const Panel::Button& button : each.buttons)
        if (each.label == row && button.label == label) return &button;
    return nullptr;
  }
  double beforeAnswers_ = 0;  // seconds until a page is there that the server must be asked for
  std::function<void()> comesBack_ = [] {};
  // False when the way is no longer there.
  bool Go(const std::string& panel, const Way& way) {
    if (Cheats::Do("Menu", {panel}) != "") return false;
    for (auto& [row, label] : way) {
      // Asked for anew at every step, since the press before may have opened another page or
      // changed its rows.
      auto rows = Window().Current()->RowsOrWhyNot();
      const Panel::Button* button = Find(rows, row, label);
      if (!button) return false;
      auto press = button->press;
      Window().Do(row, press);
      Pass(beforeAnswers_);
    }
    return true;
  }
  void PressAll(const std::string& panel, const Way& way) {
    ComeBack();
    // A failed ASSERT in ComeBack() leaves only that method, so each caller has to look for it and
    // stop.
    if (HasFatalFailure()) return;
    if (!Go(panel, way)) return;
    std::vector<Panel::Row> rows = Window().Current()->RowsOrWhyNot();
    std::string title = Window().Current()->title;
    for (const Panel::Row& row : rows)
      for (const Panel::Button& button : row.buttons) {
        // The row is not part of the key: a button that stands in many rows of a page, such as one
        // per fighter, is pressed for the first row only.
        if (!pressed_.insert(title + "/" + button.label + "/" + button.name).second) continue;
        if (row.label == "Saves and settings of this device") continue;  // ends the game
        if (leavesOut_.contains(button.label)) continue;
        SCOPED_TRACE(panel + ": " + title + ": " + row.label + ", " + button.label);
        Way next = way;
        next.emplace_back(row.label, button.label);
        // The press before may have left the city or closed the panel, so each button starts from
        // home and takes the whole way again.
        ComeBack();
        if (HasFatalFailure()) return;
        if (!Go(panel, next)) continue;
        ++count_;
        Pass(0.3);
        // Pages are told apart by their titles. The same title means that the button did its work
        // where it stands.
        bool isDeeper = Panel::AreOpen() && Window().Current() && Window().Current()->title != title;
        if (isDeeper && next.size() < deepest_) PressAll(panel, next);
        if (HasFatalFailure()) return;
      }
  }
  std::set<std::string> pressed_, leavesOut_;
  int count_ = 0;
};

TEST_F(EveryButtonTest, AndTheGameGoesOn) {
  ASSERT_TRUE(ComesToCityGrown());
  std::string id = CurrentGame::UserId();
  for (const Panel& panel : Panel::All()) {
    if (panel.title == "Staff" || panel.title == "Menu") continue;
    PressAll(panel.title, {});
    ASSERT_FALSE(HasFatalFailure()) << panel.title;
  }
  // Both are global and would otherwise stay as some button left them.
  DeveloperMenu::VideoMode = false;
  DeveloperMode::HomeScene().clear();
  // A lower bound, so that panels which no longer open cannot pass for panels without trouble.
  EXPECT_GT(count_, 150);
  ASSERT_TRUE(ComesToCity()) << "the next start";
  EXPECT_EQ(CurrentGame::UserId(), id);
}

// The player who is found first is the one at home.
TEST_F(EveryButtonTest, OfTheStaffAndNobodyIsLockedOut) {
  ASSERT_TRUE(ComesToCityGrown());
  std::string id = CurrentGame::UserId();
  StaffDesk::Get().SetPreviewMode(false);
  StaffDesk::Get().Employ("a long key");
  ASSERT_TRUE(PassUntil([] { return StaffDesk::Get().IsSignedIn(); }));
  MaintenanceV2::SetLastUser(id);
  deepest_ = 6;
  beforeAnswers_ = 0.2;
  comesBack_ = [&] {
    if (PlayedElsewhere::IsElsewhere()) {
      PlayedElsewhere::ComeHome();
      Pass(1);
      // Comes back here through the hook once more, now at home, before the sign-in is looked at.
      ComeBack();
    }
    if (StaffDesk::Get().IsSignedIn()) return;
    StaffDesk::Get().SetPreviewMode(false);
    StaffDesk::Get().SignIn("a long key");
    EXPECT_TRUE(PassUntil([] { return StaffDesk::Get().IsSignedIn(); }));
  };
  leavesOut_ = {"Sign out", "Preview",       "Read only",             // the others would say no
                "Play",     "Play his city", "Block player", "Ban"};  // he would wait for the staff
  // An empty way starts at the panel's first page.
  PressAll("Staff", {});
  EXPECT_GT(count_, 100);
  ASSERT_TRUE(ComesToCity()) << "the next start";
  EXPECT_EQ(CurrentGame::UserId(), id);
}
}  // namespace
