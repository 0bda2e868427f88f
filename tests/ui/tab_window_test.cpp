/*
 * Tries a grid window with tabs on a small class of its own, whose LoadGrid notes the category and
 * fills the grid. The number of items then tells which tab is shown, and the list of loads tells
 * how often the grid was filled. A second window from the same layout is laid over the first.
 */
#include "engine/ui/canvas.h"
#include "engine/world/binding.h"
#include "engine/world/world.h"
#include "ui/QevTabWindow.h"

namespace {
struct Catalogue : QevGridWindow {
  std::vector<int> loaded;
  DESCRIBED_CLASS(Catalogue)

 protected:
  void LoadGrid(int category) override {
    loaded.push_back(category);
    // Counts up to and including the category, so tab 2 brings three items and tab 0 still brings
    // one.
    for (int i = 0; i <= category; ++i) World::Get().Create("item", gridTransform->object).Add<Rect>();
  }
};
DESCRIBE(Catalogue) { type.Base<QevGridWindow>(); }

TEST(TabWindowTest, AGridFollowsItsTabsAndIsEmptyWhenClosed) {
  World world;
  QevWindow::Reset();
  Canvas& canvas = Canvas::Make("Windows");
  // The template needs its children and its Catalogue before BindByName joins them by name. It
  // lives only inside this function; the window returned is the copy in the world.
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

  other.Open();
  EXPECT_FALSE(window.IsOpened());
  other.Close(true);
  EXPECT_TRUE(window.IsOpened());
  EXPECT_TRUE(window.GetButton(1)->chosen) << "where the player left it";
  // Being covered by another window kept tab 1, but a real closing empties the grid, and the next
  // plain Open begins at tab 0.
  window.Close(true);
  EXPECT_EQ(items(), 0u);
  window.Open();
  EXPECT_TRUE(window.GetButton(0)->chosen);
}
}  // namespace
