/*
 * Plays the city's introduction with the HUD and the camera running and checks that, until it
 * calls back, the build button is gone and the headquarters can't be chosen by a tap, and that
 * both work again afterwards.
 */
#include "engine/input/input.h"
#include "engine/ui/reader.h"
#include "support/in_city.h"
#include "windows/city/CityHud.h"
#include "windows/city/CityIntro.h"

namespace {
TEST_F(InCity, WhileANewcomerIsShownRoundThereIsNothingToTouch) {
  CityHudFactory::Create();
  CityHud::Instance->Init(*CurrentGame::User());
  Object& camera = *CameraBehaviour::Instance->object;
  CameraBehaviour::Instance->GoTo({0, 0, 0}, 0.5f, false, 0);
  auto wait = [&](float seconds) {
    for (float t = 0; t < seconds; t += STAGE_STEP) world.Frame(STAGE_STEP);
  };
  // The camera must have come to rest before its position is taken as home, or the last comparison
  // would miss its 0.1.
  wait(3);
  const vec3 home = camera.Position();
  auto tapHeadquarters = [&] {
    vec2 there(CameraView::Main()->WorldToPixel({0, 1, 0}));
    Input::Get().Press(there);
    wait(0.1f);
    Input::Get().Release(there);
    wait(0.3f);
    return city->selection.Fsm->GetCurrentState() == &city->selection.selectBuildingState;
  };
  bool isOver = false;
  CityIntro::Play([&] { isOver = true; });
  wait(4);
  EXPECT_GT(glm::distance(camera.Position(), home), 10);
  EXPECT_FALSE(ScreenReader::Find("buildButton"));
  EXPECT_FALSE(tapHeadquarters());
  wait(8);
  EXPECT_TRUE(isOver);
  EXPECT_LT(glm::distance(camera.Position(), home), 0.1f);
  EXPECT_TRUE(ScreenReader::Find("buildButton"));
  EXPECT_TRUE(tapHeadquarters());
}
}  // namespace
