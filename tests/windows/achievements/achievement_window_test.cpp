/*
 * Checks in which order the achievement window shows its rows, and that the news of a feat lies
 * above an open window. Progress is given through AchievementsManager, and the titles are then
 * read from the rows as they stand. The tests of the order need no more than a GameData and its
 * resources, while the last one runs the whole game in the city.
 */
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "rules/achievements/AchievementsManager.h"
#include "support/at_windows.h"
#include "support/running_game.h"
#include "windows/achievements/QevAchievementWindow.h"
#include "windows/city/QevBuildingsWindow.h"

namespace {
class AchievementWindowTest : public AtWindows {
 protected:
  AchievementWindowTest() {
    CurrentGame::gameData = game;
    resources.Initialize(game);
    AchievementsManager::ToggleAchievementsSystem(true);  // a lesson may have ended with its scene
  }
  // The pointer is shared by the program, and the next test must not find this game in it.
  ~AchievementWindowTest() override { CurrentGame::gameData = nullptr; }
  // Reads the rows in the order of their objects, not by their place on the screen. With fewer
  // rows the list is shorter; the First without a count needs at least one.
  static std::vector<std::string> First(size_t count) {
    std::vector<std::string> titles;
    for (auto* row : QevWindow::Of<QevAchievementWindow>().object->GetAllInChildren<QevAchievementInfo>())
      if (titles.size() < count) titles.push_back(row->object->Find("title")->Get<Text>()->text.Get());
    return titles;
  }
  static std::string First() { return First(1).at(0); }
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  QevResourcesManager& resources = world.Create("Resources").Add<QevResourcesManager>();
};

TEST_F(AchievementWindowTest, WhatWasClaimedStaysBeforeThePlayersEyesUntilTheNextOpening) {
  const std::string forge = AchievementsManager::Get("FORGE_ACHIEVEMENT")->GetTitle();
  const std::string healed = AchievementsManager::Get("INFIRMARY_ACHIEVEMENT")->GetTitle();
  AchievementsManager::IncreaseValue("FORGE_ACHIEVEMENT", 4);       // its first level; a fifth of the way to the next
  AchievementsManager::IncreaseValue("INFIRMARY_ACHIEVEMENT", 45);  // nearly its first
  auto& window = QevWindow::Of<QevAchievementWindow>();
  window.Open();
  Wait(1);
  EXPECT_EQ(First(), forge) << "its reward waits";
  Press("btnReclaim");
  // Nothing waits any more, so by progress alone the other achievement would now lead. That the
  // claimed one is still first shows that claiming doesn't sort the rows again.
  ASSERT_EQ(AchievementsManager::ChekforPendingToClaimAchievements(), 0);
  EXPECT_EQ(First(), forge);
  window.Close(false);
  window.Open();
  Wait(1);
  EXPECT_EQ(First(), healed) << "the nearest one";
}

TEST_F(AchievementWindowTest, TheNearestChangesPlacesWithWhatStoodBeforeIt) {
  // With 12 killed, the spear is nearest; the other two stand level at 3. The expected order is
  // this list with its first and last exchanged. Merely moving the spear to the front would leave
  // the sword second and the dual third.
  for (auto [id, killed] :
       {std::pair("KILL_SWORD_AND_SHIELD", 3), std::pair("KILL_DUAL", 3), std::pair("KILL_SPEAR", 12)})
    AchievementsManager::IncreaseValue(id, float(killed));
  QevWindow::Of<QevAchievementWindow>().Open();
  std::vector<std::string> nearestFirst;
  for (const char* id : {"KILL_SPEAR", "KILL_DUAL", "KILL_SWORD_AND_SHIELD"})
    nearestFirst.push_back(AchievementsManager::Get(id)->GetTitle());
  EXPECT_EQ(First(3), nearestFirst);
}

TEST_F(RunningGame, WhatIsAchievedInAWindowIsToldOverIt) {
  ASSERT_TRUE(ComesToCity());
  QevWindow::Of<QevBuildingsWindow>().Open();
  Pass(1);
  AchievementsManager::IncreaseValue("FORGE_ACHIEVEMENT", 4);
  Pass(0.5);
  // What is described earlier lies higher. If the feat isn't shown at all, find gives npos, the
  // greatest number, and the comparison fails as well.
  const std::string fromTheTopDown = ScreenReader::Describe();
  EXPECT_LT(fromTheTopDown.find("Master smith"), fromTheTopDown.find("Marketplace")) << fromTheTopDown;
}
}  // namespace
