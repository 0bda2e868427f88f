/*
 * Builds small trees of boxes on one canvas, lays them out and compares the places with numbers
 * worked out by hand. Make hangs a Rect under a parent, the test sets its fields, LayOut or a
 * world frame works out the places, and Place, OnCanvas or HitsAt reads them back. The screen and
 * the language belong to the whole process, so the fixture's destructor puts the language back for
 * the next test.
 */
#include "engine/ui/ui.h"
#include "engine/ui/words.h"
#include "engine/world/world.h"

namespace {
class LayoutTest : public testing::Test {
 protected:
  ~LayoutTest() override { Language::Set("EN", false); }
  // A size left at zero means that the box takes its size from its content or its parent. The
  // world owns the new object, so the reference holds until that object is destroyed.
  Rect& Make(Rect& parent, vec2 size = {}, std::string name = "r") {
    Rect& r = world.Create(std::move(name), parent.object).Add<Rect>();
    r.size = size;
    return r;
  }
  // Members are built in the order they are declared. Canvas::Make is not handed a world, so keep
  // the world above it.
  World world;
  Canvas& canvas = Canvas::Make("canvas");
};

TEST_F(LayoutTest, TheCanvasAlwaysHolds1280By720) {
  struct {
    int width, height;
    vec2 size;
    Area safe;
  } shapes[] = {{1280, 720, {1280, 720}, {24, 14, 1232, 690}},
                {1024, 768, {1280, 960}, {24, 14, 1232, 930}},
                {2520, 1080, {1680, 720}, {60, 14, 1596, 690}}};  // with a camera in its left edge
  // The scale is the smaller of width / 1280 and height / 720. For 2520 by 1080 that is 1.5, which
  // gives 1680 by 720; the camera's 90 pixels become 60 and replace the usual margin of 24,
  // leaving 1680 - 60 - 24 = 1596.
  for (auto& s : shapes) {
    Ui::Get().SetScreen(s.width, s.height, {s.width == 2520 ? 90.0f : 0, 0, 0, 0});
    canvas.LayOut();
    EXPECT_EQ(canvas.Size(), s.size);
    EXPECT_EQ(Ui::Get().Screen().safe, s.safe);
  }
}

// Offsets count from the anchored edge: "bottom end" gives 1280 - 24 - 100 = 1156 and 960 - 16 -
// 50 = 894. Along a stretched side the size is added to the parent's, so -48 leaves 1232.
TEST_F(LayoutTest, AnchorsHoldAPlaceInEveryShape) {
  struct {
    const char* anchor;
    vec2 at, size;
    Area place;
  } rows[] = {{"top start", {24, 14}, {100, 50}, {24, 14, 100, 50}},
              {"bottom end", {-24, -16}, {100, 50}, {1156, 894, 100, 50}},
              {"middle", {0, 0}, {100, 50}, {590, 455, 100, 50}},
              {"top wide", {0, 10}, {-48, 50}, {24, 10, 1232, 50}},
              {"fill", {0, 0}, {0, 0}, {0, 0, 1280, 960}},
              {"0 0 0.5 1 0 0", {0, 0}, {0, 0}, {0, 0, 640, 960}}};
  Ui::Get().SetScreen(1024, 768);
  for (auto& row : rows) {
    Rect& r = Make(canvas, row.size);
    ASSERT_TRUE(ValueFromText(r.anchor, row.anchor)) << row.anchor;
    r.at = row.at;
    canvas.LayOut();
    EXPECT_EQ(r.Place(), row.place) << row.anchor;
  }
  Anchors a;
  EXPECT_FALSE(ValueFromText(a, "top left"));
}

// Of 400, the padding takes 40 and the two gaps 20; a and c take 150, so b grows to 190. Without
// b, the 160 that remain end at 380, hence 220.
TEST_F(LayoutTest, ARowSharesItsRoomAndShrinksWhatCanShrink) {
  Rect& row = Make(canvas, {400, 100});
  row.arrange = Arrange::Row;
  row.gap = 10;
  row.padding = {20, 0, 20, 0};
  Rect &a = Make(row, {100, 0}), &b = Make(row, {0, 40}), &c = Make(row, {50, 20});
  b.grow = 1;
  c.side = Across::End;
  canvas.LayOut();
  EXPECT_EQ(a.Place(), (Area{20, 0, 100, 100}));
  EXPECT_EQ(b.Place(), (Area{130, 30, 190, 40}));
  EXPECT_EQ(c.Place(), (Area{330, 80, 50, 20}));
  b.object->SetActive(false);
  row.spread = Spread::End;
  canvas.LayOut();
  EXPECT_EQ(a.Place().x, 220);
  c.object->Destroy();
  canvas.LayOut();
  EXPECT_EQ(a.Place().x, 280) << "what is destroyed leaves the layout at once";
}

// Width is 8 + 30 + 40 + 8 = 86, height 8 + 20 + 4 + 5 + 8 = 45. Wanted answers before any layout
// has run. With a least width of 200 the row is stretched to 200 - 16 = 184.
TEST_F(LayoutTest, WhatHasNoSizeFitsItsContent) {
  Rect& column = Make(canvas);
  column.arrange = Arrange::Column;
  column.padding = {8, 8, 8, 8};
  column.gap = 4;
  Rect& row = Make(column);
  row.arrange = Arrange::Row;
  Make(row, {30, 10});
  Rect& last = Make(row, {40, 20});
  Make(column, {50, 5});
  EXPECT_EQ(column.Wanted(), vec2(86, 45));
  canvas.LayOut();
  EXPECT_EQ(column.Size(), vec2(86, 45));
  last.size = {60, 30};
  canvas.LayOut();
  EXPECT_EQ(column.Size(), vec2(106, 55));
  column.least = {200, 0};
  canvas.LayOut();
  EXPECT_EQ(row.Size(), vec2(184, 30));
}

// Three cells and two gaps need 312 of the 330, so the seventh box opens the third line at 2 * 92
// = 184. In 200 not even two fit, as they need 204, and it lands at 6 * 92 = 552.
TEST_F(LayoutTest, AGridFlowsByItsWidth) {
  Rect& grid = Make(canvas, {330, 0});
  grid.arrange = Arrange::Grid;
  grid.cell = {96, 80};
  grid.gap = 12;
  Rect* last = nullptr;
  for (int i = 0; i < 7; ++i) last = &Make(grid);
  canvas.LayOut();
  EXPECT_EQ(last->Place(), (Area{0, 184, 96, 80}));
  EXPECT_EQ(grid.Size(), vec2(330, 264));
  grid.size.x = 200;
  canvas.LayOut();
  EXPECT_EQ(last->Place(), (Area{0, 552, 96, 80}));
}

// The row now starts 100 from the right, so it ends at 1180 and its first box lies at 1130. The
// map's own place is mirrored too, but what lies in it is not: 930 + 20 = 950.
TEST_F(LayoutTest, RightToLeftMirrorsEveryBoxButThoseWithFixedSides) {
  Rect& row = Make(canvas, {400, 100});
  row.at = {100, 0};
  row.arrange = Arrange::Row;
  Rect &first = Make(row, {50, 100}), &map = Make(row, {200, 100});
  map.fixedSides = true;
  Rect& pin = Make(map, {10, 10});
  pin.at = {20, 5};
  Language::Set("AR", true);
  canvas.LayOut();
  EXPECT_EQ(first.OnCanvas(), (Area{1130, 0, 50, 100}));
  EXPECT_EQ(map.OnCanvas(), (Area{930, 0, 200, 100}));
  EXPECT_EQ(pin.OnCanvas(), (Area{950, 5, 10, 10}));
}

// Scaling works about the middle: a becomes 50 by 200 at 25, -50, and the move adds 10. The box
// inside it follows, while b stays where the row put it.
TEST_F(LayoutTest, PosesMoveWhatIsSeenButNotItsNeighbours) {
  Rect& row = Make(canvas, {200, 100});
  row.arrange = Arrange::Row;
  Rect &a = Make(row, {100, 100}), &b = Make(row, {100, 100});
  a.object->SetLocalScale({0.5f, 2, 1});
  a.object->SetLocalPosition({10, 0, 0});
  Rect& inner = Make(a, {20, 20});
  canvas.LayOut();
  EXPECT_EQ(a.OnCanvas(), (Area{35, -50, 50, 200}));
  EXPECT_EQ(b.OnCanvas(), (Area{100, 0, 100, 100}));
  EXPECT_EQ(inner.OnCanvas(), (Area{35, -50, 10, 40}));
  // Poses count without a new LayOut. The corner of b lies 50 above the row's middle at 100, 50; a
  // quarter turn brings it 50 to the right of it.
  row.object->SetLocalEuler({0, 0, 90});
  vec2 corner = b.ToCanvas({0, 0}), back = b.FromCanvas(corner);
  EXPECT_NEAR(corner.x, 150, 0.01) << "clockwise";
  EXPECT_NEAR(corner.y, 50, 0.01);
  EXPECT_NEAR(glm::length(back), 0, 0.01);
}

struct Resized : Component {
  int times = 0;
  Ref<Rect> follower;
  DESCRIBED_CLASS(Resized)
  void OnResize() override {
    ++times;
    if (follower) follower->size = Get<Rect>()->Size();
  }
};
DESCRIBE(Resized) { type.Base<Component>(); }

// The first layout calls the hook once, a.LayOut a second time, and b must have its new size when
// that call returns.
TEST_F(LayoutTest, ResizeHooksRunInsideTheCallAndMayResizeOthers) {
  Rect &a = Make(canvas, {10, 10}), &b = Make(canvas, {10, 10});
  auto& hook = a.object->Add<Resized>();
  hook.follower = b;
  canvas.LayOut();
  a.size = {50, 60};
  a.LayOut();
  EXPECT_EQ(hook.times, 2);
  EXPECT_EQ(b.Size(), vec2(50, 60));
  a.at = {5, 5};
  world.Frame(1.0 / 60);
  EXPECT_EQ(hook.times, 2) << "moving is not resizing";
  EXPECT_EQ(a.Place().x, 5);
}

// Hits are listed from front to back: higher canvas order first, then later siblings before
// earlier ones.
TEST_F(LayoutTest, WhatLiesWhereFollowsOrderClipsAndGroups) {
  Canvas& above = Canvas::Make("above", 1);
  Rect &low = Make(canvas, {100, 100}), &high = Make(above, {100, 100}), &list = Make(above, {50, 50});
  Rect& hidden = Make(list, {100, 100});
  for (Rect* r : {&low, &high, &hidden}) r->touch = Touch::Solid;
  list.clips = true;
  using Rects = std::vector<Rect*>;
  EXPECT_EQ(Ui::Get().HitsAt({20, 20}), (Rects{&hidden, &high, &low}));
  EXPECT_EQ(Ui::Get().HitsAt({70, 70}), (Rects{&high, &low})) << "clipped away";
  // No alpha takes a box out of the hits, and Touch::None on the list takes out its content as
  // well.
  high.alpha = 0;
  list.touch = Touch::None;
  EXPECT_EQ(Ui::Get().HitsAt({20, 20}), (Rects{&low}));
  above.order = -1;
  high.alpha = 1;
  EXPECT_EQ(Ui::Get().HitsAt({70, 70}), (Rects{&low, &high}));
  canvas.SetEnabled(false);
  EXPECT_EQ(Ui::Get().HitsAt({70, 70}), (Rects{&high}));
}
}  // namespace
