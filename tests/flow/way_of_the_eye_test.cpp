/*
 * Drags and taps with a simulated finger to see where a tap ends and a pull begins, and whether
 * the camera stands where it should after going between city and map. Places are given in the Ui's
 * units and turned into pixels for the input.
 */
#include "rules/city/view/CameraBehaviour.h"
#include "rules/map/MapManager.h"
#include "support/running_game.h"
#include "windows/common/QevWindow.h"

namespace {
class WayOfTheEyeTest : public RunningGame {
 protected:
  static vec3 Eye() { return CameraBehaviour::Instance->object->Position(); }
  bool IsOnMap() {
    return PassUntil([] {
      MapManager* map = MapManager::Instance;
      // An eye read during a transition would be at some place on its way, and useless to compare
      // with.
      return map && map->IsIdle() && !SceneOperations::IsTransitionAcitve();
    });
  }
  void Drag(vec2 from, vec2 by) {
    constexpr int STEPS = 20;
    Input::Get().Press(Ui::Get().ToPixel(from));
    Pass(0.1);
    for (int i = 1; i <= STEPS; ++i) {
      // One twentieth of the way in each frame: a pull by -200 goes 10 units at a time.
      Input::Get().Move(Ui::Get().ToPixel(from + by * (float(i) / STEPS)));
      game->Frame();
    }
    Pass(0.2);  // at rest, so that nothing glides on
    Input::Get().Release(Ui::Get().ToPixel(from + by));
    Pass(0.5);
  }
};

TEST_F(WayOfTheEyeTest, WhoeverPullsTheLandAlongPressesNothingAndFindsTheMapSoAgain) {
  ASSERT_TRUE(ComesToCity());
  vec3 headquarters = Eye();
  Drag({700, 400}, {-200, -60});
  Press("missions");
  ASSERT_TRUE(IsOnMap());
  Press("goToLastMissionButton");  // a boss has drawn the eye to himself
  Pass(0.5);
  auto mission = ScreenReader::Find("Campaign_DEFAULT-0_0");
  ASSERT_TRUE(mission) << ScreenReader::Describe();
  Drag(mission->area.Middle(), {150, -80});
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0) << "the medal has moved along under the finger";
  // Noted after the pull, so that finding it again proves that the map remembers where it was
  // dragged.
  vec3 map = Eye();
  vec2 button = Ui::Get().ToPixel(ScreenReader::Find("cityBtn")->area.Middle());
  Input::Get().Press(button);
  Input::Get().Release(button);  // in the same picture, as on a slow machine
  ASSERT_TRUE(ReachesCity()) << "only the drag's own end is no tap";
  // The city was pulled away too, but it begins at the headquarters again, where the eye was
  // before the pull.
  EXPECT_LT(glm::distance(Eye(), headquarters), 0.1f);
  Press("missions");
  ASSERT_TRUE(IsOnMap());
  EXPECT_LT(glm::distance(Eye(), map), 0.1f);
  QevWindow::CloseAll();
}

// "Daily" stands high, where the land behind it is far away.
TEST_F(WayOfTheEyeTest, AFingerThatTremblesPressesAllTheSame) {
  ASSERT_TRUE(ComesToCity());
  auto daily = ScreenReader::Find("Daily");
  ASSERT_TRUE(daily) << ScreenReader::Describe();
  Drag(daily->area.Middle(), {0, 20});
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0) << "that was a pull";
  // Half of the pull above still counts as a tap: the limit lies between 10 and 20 units.
  Drag(daily->area.Middle(), {0, 10});
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 1);
  QevWindow::CloseAll();
}
}  // namespace
