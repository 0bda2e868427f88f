/*
 * Lets fingers press, slide and let go in the running city, in pixels as a real screen would
 * report them. Where finds the middle of something named on the screen, Slide moves a finger, and
 * Pass between the steps gives the game time to answer. Pressing and releasing stay with the test,
 * because their order between two fingers is what matters.
 */
#include "engine/input/input.h"
#include "rules/city/CityManager.h"
#include "rules/city/view/CameraBehaviour.h"
#include "support/running_game.h"

namespace {
class HandsTest : public RunningGame {
 protected:
  // Ten moves in a fifth of a second, so that the game sees a path and not a leap. It starts after
  // the first point, where the finger already lies, and ends exactly on the last.
  void Slide(int finger, vec2 from, vec2 to) {
    constexpr int STEPS = 10;
    for (int i = 1; i <= STEPS; ++i) {
      Input::Get().Move(glm::mix(from, to, float(i) / STEPS), finger);
      Pass(0.02);
    }
  }
  // What is named must be on the screen, which is why the tests wait for the Headquarters first.
  vec2 Where(const std::string& name) { return Ui::Get().ToPixel(ScreenReader::Find(name)->area.Middle()); }
};

// The camera, which follows what is carried to the edge, ran on to the end of the city, and obeyed nobody.
TEST_F(HandsTest, WhatOneFingerCarriesIsLetGoThoughAnotherLiesOnAButton) {
  ASSERT_TRUE(ComesToCity());
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("Headquarters").has_value(); }));
  Press("Headquarters");
  Pass(1);
  // Measured before anything is carried: once the camera moves, the same names lie elsewhere.
  const vec2 house = Where("Headquarters"), edge(1150, house.y), tile = Where("xBtn");
  Input::Get().Press(house, 0);
  Pass(0.1);
  Slide(0, house, edge);
  // The second finger comes down while the first still carries the house, and stays down when the
  // first lets go. That release must count for the house although a finger is left.
  Input::Get().Press(tile, 1);
  Slide(1, tile, tile + vec2(-100, 100));
  Input::Get().Release(edge, 0);
  Pass(0.2);
  Input::Get().Release(tile + vec2(-100, 100), 1);
  Pass(1);
  // Taken a second after both fingers are gone, to leave the camera time to settle. It may then
  // drift by less than 0.1 in three seconds.
  const vec3 place = CameraBehaviour::Instance->GetFloorCenteredPosition();
  Pass(3);
  EXPECT_LT(glm::distance(CameraBehaviour::Instance->GetFloorCenteredPosition(), place), 0.1f) << "nobody touches it";
}

// It vanished in the house, which took every further press: only "Cancel" was left.
TEST_F(HandsTest, ANewBuildingThatWasLetGoInAnotherIsTakenUpAgain) {
  ASSERT_TRUE(ComesToCity());
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("Headquarters").has_value(); }));
  CityManager& city = *CityManager::Instance;
  city.construction.PlaceTempBuilding(*CityConstruction::FindTemplate("Sawmill"));
  Pass(1);
  Building& mill = *city.selection.movingState.SelectedBuilding;
  const Building& house = *city.entities.FindBuilding(UniqueBuildingTypes::HQ);
  auto drag = [&](vec2 from, vec2 to) {
    Input::Get().Press(from);
    Pass(0.1);
    Slide(0, from, to);
    Input::Get().Release(to);
    Pass(1);
  };
  // Both points are taken while mill and house still stand apart. The second drag begins at the
  // point where the first ended, inside the house, so its press has to reach the mill and not the
  // house beneath.
  const vec2 start = Where("Sawmill"), inside = Where("Headquarters");
  drag(start, inside);
  ASSERT_LT(glm::distance(mill.object->Position(), house.object->Position()), 4);
  drag(inside, start);
  EXPECT_GT(glm::distance(mill.object->Position(), house.object->Position()), 4);
}
}  // namespace
