/*
 * Checks windows whose tabs choose what they show: a grid that is filled anew for its tab, and a
 * set of pages of which the chosen one is open. Catalogue and CountedPage record the calls they
 * get, so the tests can tell that choosing the current tab again loads and opens nothing. The
 * windows are built as a template first and then instantiated into a canvas.
 */
#include "engine/ui/canvas.h"
#include "engine/world/binding.h"
#include "engine/world/world.h"
#include "windows/common/QevGridWindow.h"

namespace {
struct Catalogue : QevGridWindow {
  std::vector<int> loaded;
  DESCRIBED_CLASS(Catalogue)

 protected:
  void LoadGrid(int category) override {
    loaded.push_back(category);
    // Category 2 gives three items, so the number of children tells which category was loaded and
    // that the former one was cleared.
    for (int i = 0; i <= category; ++i) World::Get().Create("item", gridTransform->object).Add<Rect>();
  }
};
DESCRIBE(Catalogue) { type.Base<QevGridWindow>(); }

TEST(TabWindowTest, AGridFollowsItsTabsAndIsEmptyWhenClosed) {
  World world;
  QevWindow::Reset();
  Canvas& canvas = Canvas::Make("Windows");
  auto make = [&]() -> Catalogue& {
    Object original("catalogue");
    original.Add<Rect>();
    original.MakeChild("gridTransform").Add<Rect>();
    Object& tabs = original.MakeChild("tabs");
    tabs.Add<Rect>();
    for (int i = 0; i < 3; ++i) tabs.MakeChild("tab").Add<Tab>();
    original.Add<Catalogue>();
    BindByName(*original.Get<Catalogue>());
    return *world.Instantiate(original, canvas.object).Get<Catalogue>();
  };
  Catalogue &window = make(), &other = make();
  auto items = [&] { return window.object->Find("gridTransform")->Children().size(); };

  window.Open(2);
  EXPECT_TRUE(window.GetButton(2)->chosen);
  EXPECT_EQ(items(), 3u);
  window.GetButton(1)->Press();
  window.GetButton(1)->Press();
  EXPECT_EQ(window.loaded, (std::vector<int>{2, 1})) << "the chosen tab is there already";
  EXPECT_EQ(items(), 2u);

  // Opening a second window hides the first; closing it brings the first back on tab 0, though tab
  // 1 was chosen before.
  other.Open();
  EXPECT_FALSE(window.IsSeen());
  other.Close(true);
  EXPECT_TRUE(window.IsSeen());
  EXPECT_TRUE(window.GetButton(0)->chosen) << "it begins anew";
  window.Close(true);
  EXPECT_EQ(items(), 0u);
  window.Open();
  EXPECT_TRUE(window.GetButton(0)->chosen);
}

struct CountedPage : QevContainedWindow {
  int opened = 0, closed = 0;
  DESCRIBED_CLASS(CountedPage)
  void Open() override { ++opened, QevContainedWindow::Open(); }
  void Close(bool withAnimation) override { ++closed, QevContainedWindow::Close(withAnimation); }
};
DESCRIBE(CountedPage) { type.Base<QevContainedWindow>(); }

TEST(TabWindowTest, EachTabOpensItsPageAndTheWindowClosesIt) {
  World world;
  QevWindow::Reset();
  Object original("pages");
  original.Add<Rect>();
  for (int i = 0; i < 2; ++i) original.MakeChild("tab").Add<Tab>();
  for (int i = 0; i < 2; ++i) original.MakeChild("page").Add<Rect>().object->Add<CountedPage>();
  original.Add<QevTabWindow>();
  auto& window = *world.Instantiate(original, Canvas::Make("Windows").object).Get<QevTabWindow>();
  // The cast is unchecked and relies on the pages above being CountedPage.
  auto page = [&](int i) -> CountedPage& { return *static_cast<CountedPage*>(window.GetWindow(i)); };
  EXPECT_FALSE(page(0).object->IsActiveSelf());
  window.Open();
  EXPECT_TRUE(page(0).object->IsActive());
  window.GetButton(1)->Press();
  EXPECT_EQ(page(0).closed, 1);
  EXPECT_FALSE(page(0).object->IsActive());
  EXPECT_TRUE(page(1).object->IsActive());
  // Called directly with the tab that is chosen already, so its page must not be opened again.
  window.ButtonClickedHandler(*window.GetButton(1)->object);
  EXPECT_EQ(page(1).opened, 1) << "it is there already";
  window.Close(false);
  EXPECT_FALSE(page(1).object->IsActiveSelf());
  // The window's own object is no tab, so the index is one past the tabs 0 and 1.
  EXPECT_EQ(window.GetButtonIndex(*window.object), 2) << "none of them";
}
}  // namespace
