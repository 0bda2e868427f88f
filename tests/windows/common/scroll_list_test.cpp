/*
 * Checks lists that keep few row objects for many entries, a row of items that comes to rest at
 * one of them, and an animator that sleeps between clips. Make builds a template with one row,
 * instantiates it into a view 400 high and lets it settle; ExpectWhole then compares the places of
 * the visible rows. TallRow counts how often a row is given an entry, which shows that rows are
 * reused. Its statics last from test to test, so a test that turns varies on turns it off again.
 */
#include <gtest/gtest.h>

#include "engine/files/assets.h"
#include "engine/files/files.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "windows/common/UIAnimatorManager.h"
#include "windows/common/lists/ItemEventCollector.h"
#include "windows/common/lists/UIScrollRect.h"
#include "windows/common/lists/UIScrollRectSnap.h"

namespace {
class TallRow : public UIScrollerItem {
 public:
  DESCRIBED_CLASS(TallRow)
  static inline int bindings = 0;
  static inline bool varies = false;
  void OnIndexChanged(int index) override {
    ++bindings;
    // The height depends on the index alone: with varies on, entries 0, 3 and 6 are 90 high and 1
    // and 2 are 40, so a reused row must change its size.
    Get<Rect>()->size = {0, varies && index % 3 == 0 ? 90.0f : 40.0f};
    UIScrollerItem::OnIndexChanged(index);
  }
};
DESCRIBE(TallRow) { type.Base<UIScrollerItem>(); }

class ScrollListTest : public testing::Test {
 protected:
  World world;
  Canvas& canvas = Canvas::Make("hud");
  UIScrollRect* list = nullptr;

  void Make(int count, bool looped = false) {
    Object tree("list");
    UIScrollRect& made = tree.Add<UIScrollRect>();
    made.size = {300, 400};
    made.m_isLooped = looped;
    Object& row = tree.MakeChild("row");
    row.Add<Rect>().size = {0, 40};
    row.Add<TallRow>();
    list = world.Instantiate(tree, canvas.object).Get<UIScrollRect>();
    list->SetItemCount(count);
    Wait(3);
  }
  void Wait(int frames) {
    for (int i = 0; i < frames; ++i) {
      world.Frame(1 / 60.0);
      Ui::Get().LayOut();
    }
  }
  // Every row where it should be: in order, without holes or overlaps, from the first to the last that is in view.
  void ExpectWhole() {
    // Pairs of top and bottom edge, sorted from the top. The first may start above the padding and
    // the last may end below the view, but neighbours must lie m_spacing apart.
    std::vector<std::pair<float, float>> rows;
    for (Rect* child : list->Children())
      if (child->object->IsActive()) rows.emplace_back(child->Place().y, child->Place().y + child->Place().h);
    std::sort(rows.begin(), rows.end());
    ASSERT_FALSE(rows.empty());
    EXPECT_LE(rows.front().first, list->m_padding + 0.1f);
    EXPECT_GE(rows.back().second, 400 - list->m_padding - 0.1f);
    for (size_t i = 1; i < rows.size(); ++i) EXPECT_NEAR(rows[i].first - rows[i - 1].second, list->m_spacing, 0.1f);
  }
};

TEST_F(ScrollListTest, AControlOpensAndChoosesTheEntryThatItStandsOn) {
  auto& control = world.Create("entry").Add<Rect>().object->Add<ItemEventCollector>();
  control.ToggleExpanded();  // there is nothing yet
  EXPECT_FALSE(control.IsSelected());
  auto& entry = control.object->Add<UIScrollerItem>();
  entry.SetIndex(7);
  control.ToggleExpanded();
  control.ToggleSelected();
  EXPECT_EQ(control.Index(), 7);
  EXPECT_TRUE(control.IsSelected() && entry.IsSelected() && entry.IsExpanded());
}

TEST_F(ScrollListTest, WhatComesBackIntoSightIsToldOfItThoughNothingHasMoved) {
  auto& view = world.Create("view", canvas.object).Add<ScrollView>();
  view.size = {300, 400};
  Object& item = world.Create("item", view.object);
  item.Add<Rect>().size = {40, 40};
  int times = 0;
  item.Add<ScrollAutoHideElement>().OnShown.Add(&canvas, [&](bool isSeen) { times += isSeen; });
  Wait(3);
  EXPECT_EQ(times, 1);
  // Switching off and on without a frame in between moves nothing, yet counts as a new showing.
  view.object->SetActive(false);
  view.object->SetActive(true);
  Wait(3);
  EXPECT_EQ(times, 2) << "it may hold something else by now";
}

TEST_F(ScrollListTest, TenThousandRowsCostAsMuchAsAFew) {
  TallRow::varies = false;
  Make(10000);
  TallRow::bindings = 0;
  list->SetSpeed(4000);
  for (int i = 0; i < 60; ++i) {
    Wait(1);
    ExpectWhole();
  }
  EXPECT_GT(list->Offset(), 500) << "it glides on";
  EXPECT_LT(TallRow::bindings, 100) << "only rows that come into view are filled";
  list->Snap(9999);
  Wait(3);
  EXPECT_EQ(list->MaxIndexDrawn(), 9999);
  EXPECT_NEAR(list->Share(), 1, 1e-4f);
  // Ten rows of 40 fill the 400; four more objects are the allowance, even for 10000 entries.
  EXPECT_LE(list->ItemObjCount(), 14);
}

TEST_F(ScrollListTest, RowsOfDifferentHeightsLieWholeInBothDirections) {
  TallRow::varies = true;
  Make(200);
  // Jumps forward and back over rows of mixed heights, so places can't be worked out from one
  // fixed height.
  for (float focus : {0.0f, 120.0f, 40.0f, 199.0f, 3.0f}) {
    list->AutoScroll(focus);
    Wait(80);
    ExpectWhole();
    EXPECT_NE(list->FindItem(int(focus)), nullptr) << focus;
  }
  TallRow::varies = false;
}

TEST_F(ScrollListTest, ALoopedListGoesOnPastItsEnds) {
  Make(12, true);
  // Twelve rows are a little higher than the view; these offsets lie before the first and many
  // rounds past the last.
  list->SetOffset(-1000);
  Wait(2);
  ExpectWhole();
  list->SetOffset(100000);
  Wait(2);
  ExpectWhole();
}

TEST_F(ScrollListTest, OneRowIsChosenAndOneIsOpen) {
  Make(100);
  list->FindItem(2)->ToggleSelected();
  EXPECT_EQ(list->SelectedIndex(), 2);
  list->FindItem(4)->ToggleSelected();
  EXPECT_FALSE(list->FindItem(2)->IsSelected());
  // By entry 60 the row object of entry 4 has been put to other use; the choice must belong to the
  // entry, not to the object.
  list->Snap(60);
  list->Snap(4);
  Wait(2);
  EXPECT_TRUE(list->FindItem(4)->IsSelected()) << "also after its row showed something else";

  list->Snap(0);
  Wait(2);
  list->FindItem(7)->ToggleExpanded();
  Wait(40);
  EXPECT_NEAR(list->FindItem(7)->Get<Rect>()->Size().y, 140, 0.5f);
  EXPECT_LE(list->FindItem(7)->Get<Rect>()->Place().Bottom(), 400.5f) << "kept in view while it opens";
  ExpectWhole();
  list->FindItem(6)->ToggleExpanded();
  EXPECT_FALSE(list->FindItem(7)->IsExpanded());
}

TEST_F(ScrollListTest, ARowThatWasOpenIsAsLargeAsItsNextEntryAsks) {
  TallRow::varies = true;
  Make(3);
  UIScrollerItem& row = *list->FindItem(0);
  row.ToggleExpanded();
  Wait(40);
  // Entry 0 is 90 high and was opened; entry 1 is 40 and closed. The object must drop both, and
  // then open to 40 + 100 = 140.
  row.SetIndex(1);
  Wait(2);
  EXPECT_NEAR(row.Get<Rect>()->Size().y, 40, 0.5f);
  row.ToggleExpanded();
  Wait(40);
  EXPECT_NEAR(row.Get<Rect>()->Size().y, 140, 0.5f);
  TallRow::varies = false;
}

TEST_F(ScrollListTest, AShortListStaysWhereItIs) {
  Make(3);
  list->m_shortAlignment = ShortAlignment::Middle;
  list->SetSpeed(500);
  Wait(60);
  // Three rows and 20 more make 140, which leaves 130 above them; without the 20 it would be 140,
  // still within the 11.
  EXPECT_NEAR(list->FindItem(0)->Get<Rect>()->Place().y, (400 - 140) / 2, 11);
  list->SetItemCount(0);
  Wait(2);
  EXPECT_EQ(list->MinIndexDrawn(), -1);
}
TEST_F(ScrollListTest, ARowToChooseFromComesToRestAtAnItem) {
  Object& o = world.Create("row", canvas.object);
  auto& view = o.Add<ScrollView>();
  view.sideways = true;
  view.size = {300, 100};
  Object& content = world.Create("content", &o);
  content.Add<Rect>().arrange = Arrange::Row;
  for (int i = 0; i < 8; ++i) {
    Object& item = world.Create("item", &content);
    item.Add<Rect>().size = {100, 100};
    item.Add<ScrollAutoHideElement>();
  }
  auto& snap = o.Add<ScrollWithSnap>();
  std::vector<int> told;
  snap.OnScrollIndexChange.Add(&canvas, [&](int index) { told.push_back(index); });
  Wait(30);
  view.SetSpeed(600);
  Wait(1);
  auto drag = [&](float by, int steps) {
    vec2 finger(250, 50);
    Input::Get().Press(finger);
    for (int i = 0; i < steps; ++i) {
      Wait(1);
      Input::Get().Move(finger += vec2(by, 0));
    }
    Wait(1);
    Input::Get().Release(finger);
  };
  drag(-17, 10);
  Wait(90);
  // The view is 300 wide and the items 100: at offset 0 the middle, 150, falls on item 1, at
  // offset 100 on item 2. A whole number means that an item rests in the middle.
  float item = (view.Offset() + 150) / 100 - 0.5f;
  EXPECT_NEAR(item, std::round(item), 0.02f);
  ASSERT_FALSE(told.empty());
  EXPECT_EQ(told.back(), int(std::round(item)));
  EXPECT_LT(content.Children()[0]->Get<Rect>()->alpha, 0.6f);

  for (float turns : {-0.2f, 0.2f}) {
    Input::Get().Turn(turns);
    Wait(90);
    item += turns < 0 ? 1 : -1;
    EXPECT_NEAR((view.Offset() + 150) / 100 - 0.5f, std::round(item), 0.02f) << "the wheel goes on to the next one";
  }

  snap.avoidPreviousItem = true;
  // 13 is far less than half an item, so the nearest item would be the old one if
  // avoidPreviousItem were off.
  drag(-13, 1);
  Wait(90);
  EXPECT_NEAR((view.Offset() + 150) / 100 - 0.5f, std::round(item) + 1, 0.02f) << "a short drag goes on, too";
}

TEST(UIAnimatorManagerTest, AnAnimatorSleepsOnceItsClipHasEndedAndWakesForTheNext) {
  std::string folder = testing::TempDir() + "ui_animator";
  Files::Write(folder + "/clips/rise.xml", R"(<clip length="1"/>)");
  Files::Write(folder + "/controllers/row.xml", R"(<controller><triggers names="open"/>
      <state name="Closed" clip="clips/rise"/><state name="Open" clip="clips/rise"/>
      <transition from="*" to="Open" when="open" repeats="yes"/></controller>)");
  Assets::SetRoot(folder);
  World world;
  Object& row = world.Create("row");
  auto& animator = row.Add<Animator>();
  auto& manager = row.Add<UIAnimatorManager>();
  int ended = 0;
  auto pass = [&](float seconds) {
    for (int i = 0; i < int(seconds * 60); ++i) world.Frame(1 / 60.0);
  };
  // With no controller the callback comes at once, so nobody waits for a clip that can't play.
  manager.SetTrigger("open", [&] { ++ended; });
  EXPECT_EQ(ended, 1) << "there is nothing to play yet";

  animator.SetController("controllers/row");
  manager.SetTrigger("open", [&] { ++ended; });
  // The clip lasts one second: after 0.9 it still runs, and after another second it has ended and
  // the animator is off.
  pass(0.9f);
  EXPECT_EQ(ended, 1);
  pass(1);
  EXPECT_EQ(ended, 2);
  EXPECT_FALSE(animator.IsEnabled());

  manager.FastForward("open");
  EXPECT_TRUE(animator.IsEnabled());
  // Less than the clip's second is enough after FastForward, and the speed has to be back at 1 for
  // the next clip.
  pass(0.7f);
  EXPECT_FALSE(animator.IsEnabled());
  EXPECT_EQ(animator.speed, 1);
  Assets::SetRoot("assets");
}
}  // namespace
