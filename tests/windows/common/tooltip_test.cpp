/*
 * Checks where a tooltip is placed, when it opens and what makes it go. The first test calls Place
 * with plain numbers; the others run a world frame by frame, at 60 frames a second, and feed it
 * presses, wheel turns and new screen sizes. QevTooltip::Opened() gives the one tooltip that is
 * open, or null, and most checks rest on it.
 */
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/tooltips/QevTooltipButton.h"

namespace {
// The position names the side of the box that faces the target, so UpperCenter puts the box below
// it. With a gap of 12, the middle target gives x = 600 + 40 - 100 = 540 and y = 300 + 60 + 12 =
// 372. For the low one the box would end at 812, beyond 720, so it goes above: 640 - 100 - 12 =
// 528. In the last case x would be 10 + 40 - 100 = -50 and is held at 0.
TEST(TooltipPlaceTest, ABoxLiesBesideItsTargetAndOnTheScreen) {
  using enum TOOLTIP_POSITION;
  const Area screen{0, 0, 1280, 720}, middle{600, 300, 80, 60}, low{600, 640, 80, 60}, left{10, 300, 80, 60};
  const vec2 box{200, 100};
  struct Case {
    Area target;
    TOOLTIP_POSITION position;
    vec2 at;
  } cases[] = {
      {middle, UpperCenter, {540, 372}}, {middle, BottomCenter, {540, 188}}, {middle, MiddleRight, {388, 280}},
      {middle, UpperLeft, {692, 372}},   {low, UpperCenter, {540, 528}},  // no room below
      {left, MiddleRight, {102, 280}},                                    // nor on the left
      {left, BottomCenter, {0, 188}},
  };
  for (auto& c : cases) {
    Area place = QevTooltip::Place(c.target, box, vec2(0), c.position, screen);
    EXPECT_EQ(vec2(place.x, place.y), c.at) << int(c.position);
  }
}

TEST(TooltipTest, ItStaysBesideItsTargetWhenTheWindowChangesItsSize) {
  World world;
  Button& button = world.Create("button", Canvas::Make("hud").object).Add<Button>();
  // Anchored in the middle, the button moves with each new screen size, and the box has to follow
  // it.
  button.anchor = {vec2(0.5f), vec2(0.5f), vec2(0.5f)};
  auto& about = button.object->Add<GeneralTitleAndDescriptionTooltipButton>();
  about.titleKey = "_GOLD";
  about.ShowToolTip();
  for (glm::ivec2 screen : {glm::ivec2(1280, 720), {1680, 720}, {1024, 768}}) {
    Ui::Get().SetScreen(screen.x, screen.y);
    for (int i = 0; i < 30; ++i) world.Frame(1 / 60.0);
    ASSERT_NE(QevTooltip::Opened(), nullptr);
    const Area box = QevTooltip::Opened()->Get<Rect>()->OnCanvas(), target = button.OnCanvas();
    EXPECT_NEAR(box.Middle().x, target.Middle().x, 1);
    // The box stands above the button: its lower edge is near the button's upper one.
    EXPECT_NEAR(box.Bottom(), target.y, 20);
  }
}

TEST(TooltipTest, ItOpensWhenHeldAndGoesWithTheNextTouch) {
  World world;
  Canvas& canvas = Canvas::Make("hud");
  Object& o = world.Create("button", canvas.object);
  Button& button = o.Add<Button>();
  button.at = {500, 300};
  button.size = {200, 64};
  o.Add<VeltrinButton>();
  auto& about = o.Add<GeneralTitleAndDescriptionTooltipButton>();
  about.titleKey = "_GOLD";
  auto wait = [&](int frames) {
    for (int i = 0; i < frames; ++i) world.Frame(1 / 60.0);
  };
  int presses = 0;
  Scope owner;
  o.Get<VeltrinButton>()->OnClickEvent.Add(&owner, [&](Object&) { ++presses; });
  wait(2);
  // Three frames, 0.05 seconds, are a short press, and twenty, a third of a second, are a long
  // one. The time that opens the tooltip has to lie between them.
  vec2 there = Ui::Get().ToPixel({600, 330});
  Input::Get().Press(there);
  wait(3);
  Input::Get().Release(there);
  wait(30);
  EXPECT_EQ(QevTooltip::Opened(), nullptr) << "a short press is a press";
  EXPECT_EQ(presses, 1);
  Input::Get().Press(there);
  wait(20);
  ASSERT_NE(QevTooltip::Opened(), nullptr);
  Input::Get().Release(there);
  wait(20);
  ASSERT_NE(QevTooltip::Opened(), nullptr) << "it stays to be read";
  Input::Get().Press({5, 5});
  wait(20);
  EXPECT_EQ(QevTooltip::Opened(), nullptr);
  Input::Get().Release({5, 5});
  // Without a listener the button has nothing to do when pressed. The same short press is then
  // tried twice, and only secondsToEnable = 0 makes it open the tooltip.
  o.Get<VeltrinButton>()->OnClickEvent.RemoveAll(&owner);
  Input::Get().Press(there);
  wait(3);
  Input::Get().Release(there);
  wait(3);
  EXPECT_EQ(QevTooltip::Opened(), nullptr) << "nor does it tell anything where it does nothing else";
  about.secondsToEnable = 0;
  Input::Get().Press(there);
  wait(3);
  Input::Get().Release(there);
  wait(3);
  EXPECT_NE(QevTooltip::Opened(), nullptr) << "unless it is to tell at once";
}

TEST(TooltipTest, OneThatNobodyCanOpenIsToldButNotOverAFighter) {
  World world;
  // The log gathers lines over the whole test, so the fighter's control, which must add none,
  // comes first.
  Log::Capture log;
  world.Create("name").Add<FighterTooltipButton>();
  world.Frame(1 / 60.0);
  EXPECT_TRUE(log.Lines().empty());
  world.Create("label").Add<GeneralTitleAndDescriptionTooltipButton>();
  world.Frame(1 / 60.0);
  EXPECT_TRUE(log.Has("[ERROR] Tooltips need a button component: label"));
}

TEST(TooltipTest, ItGoesWhenTheWheelMovesItsControlAway) {
  World world;
  auto& list = world.Create("list", Canvas::Make("hud").object).Add<ScrollView>();
  list.size = {300, 400};
  Object& rows = world.Create("rows", list.object);
  rows.Add<Rect>().size = {300, 2000};
  Object& row = world.Create("row", &rows);
  row.Add<Button>();
  row.Add<VeltrinButton>();
  auto& about = row.Add<GeneralTitleAndDescriptionTooltipButton>();
  about.titleKey = "_GOLD";
  Input::Get().Move({150, 300});
  world.Frame(1 / 60.0);
  // The frame before the turn shows that the tooltip does not go by itself. The second round
  // starts from a list that has been turned once already.
  for (int times : {1, 2}) {
    about.ShowToolTip();
    world.Frame(1 / 60.0);
    ASSERT_NE(QevTooltip::Opened(), nullptr) << times;
    Input::Get().Turn(-1);
    world.Frame(1 / 60.0);
    EXPECT_EQ(QevTooltip::Opened(), nullptr) << times;
  }
}
}  // namespace
