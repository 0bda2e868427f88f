#include "data/player/GameData.h"
#include "devtools/Cheats.h"
#include "support/running_game.h"
#include "tutorials/Tutorial.h"
#include "tutorials/TutorialHelper.h"
#include "windows/common/QevWindow.h"

namespace {
// Every lesson that a player can meet at home, by pressing what the arrow points at.
class AllLessonsTest : public RunningGame {
 protected:
  void ForgetLessons() {
    for (auto* lesson : TutorialConsumableStage::All()) CurrentGame::gameData->tutorialStages[lesson->name] = {};
    GameFSM::Instance->enableTutorial = true;
    SceneOperations::GoToCityScene();
    Pass(1);
    ASSERT_TRUE(ReachesCity());
  }
  void PressWhatIsAskedFor() {
    auto at = TutorialHelper::Instance().WhereToPress();
    if (!at) return;
    Input::Get().Press(Ui::Get().ToPixel(*at));
    Pass(0.1);
    Input::Get().Release(Ui::Get().ToPixel(*at));
  }
  // Until the trainer has been silent for a while. The last window of a lesson is closed by the player.
  void FollowAll() {
    constexpr int LONGEST = 600, SILENCE = 16;  // in halves of a second
    for (int i = 0, silent = 0; i < LONGEST && silent < SILENCE; ++i) {
      Pass(0.5);
      bool teaches = Tutorial::Instance->IsSomeTutorialActive();
      silent = teaches ? 0 : silent + 1;
      if (teaches)
        PressWhatIsAskedFor();
      else
        QevWindow::CloseAll();
    }
  }
};

TEST_F(AllLessonsTest, AGrownPlayerCanFollowEachOfThemToItsEnd) {
  ASSERT_TRUE(ComesToCity());
  std::vector<std::string> seen;
  for (int level : {3, 8}) {
    ASSERT_EQ((Cheats::Do("City", {std::to_string(level)})), "");
    Pass(1);
    ASSERT_TRUE(ReachesCity());
    ASSERT_EQ((Cheats::Do("Give", {"TOKEN_CHALLENGE_WOOD", "5"})), "");
    ASSERT_EQ((Cheats::Do("Give", {"ASTORAN_HERO_TOKEN", "5"})), "");
    CurrentGame::gameData->fighters[0]->normalizedHealth = 0.5f;
    ForgetLessons();
    Tutorial::Instance->OnTutorialComplete.Add(&scope, [&](const std::string& name) { seen.push_back(name); });
    FollowAll();
    EXPECT_TRUE(Tutorial::Instance->Freed().empty()) << (*Tutorial::Instance->Freed().begin())->name;
    EXPECT_FALSE(Tutorial::Instance->IsSomeTutorialActive()) << Tutorial::Instance->ActiveStage()->name;
  }
  for (const char* name :
       {"HealGladiatorTutorial", "TrainingTutorial", "MerchantTutorial", "ForgeTutorial", "SculptorTutorial",
        "SeasonPassTutorial", "ClanTutorial", "HeroesTutorialHeroToken", "MultiplayerCity1Tutorial"})
    EXPECT_TRUE(std::count(seen.begin(), seen.end(), name)) << name;
}
}  // namespace
