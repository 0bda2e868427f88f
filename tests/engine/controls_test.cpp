/*
 * Drives the controls of the user interface as a player would. The fixture builds widgets on a
 * canvas, feeds presses, moves, keys and the wheel into the shared Input, and steps the world
 * frame by frame; input takes effect only when a frame runs, so each gesture is followed by one.
 * The tests then look at what handlers heard and at the state of the widgets. The later ones go on
 * to objects in the scene and to the clocks that read the same input at different paces.
 */
#include "core/texts/LocalizationManager.h"
#include "engine/base/log.h"
#include "engine/input/keyboard.h"
#include "engine/render/camera.h"
#include "engine/render/collider.h"
#include "engine/ui/button.h"
#include "engine/ui/follow.h"
#include "engine/ui/reader.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/tab.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "engine/ui/ui.h"
#include "engine/world/binding.h"

namespace {
class ControlsTest : public testing::Test {
 protected:
  // Some tests replace the language and its source, which are static and outlive the fixture, so
  // the texts are loaded afresh after each test.
  ~ControlsTest() override { LocalizationManager::getInstance().Reload(); }
  // Puts a new object with a T under the object of parent. Of siblings in the same place, the one
  // made later lies on top, which several tests rely on.
  template <class T>
  T& Make(Rect& parent, vec2 at, vec2 size, std::string name = "it") {
    T& t = world.Create(std::move(name), parent.object).template Add<T>();
    t.at = at;
    t.size = size;
    return t;
  }
  void Frames(int n = 1) {
    for (int i = 0; i < n; ++i) world.Frame(1.0 / 60);
  }
  // Holds for two frames and lets go in a third, so the handlers have run when it returns and the
  // whole tap takes three frames.
  void Tap(vec2 at) {
    hand.Press(at);
    Frames(2);
    hand.Release(at);
    Frames();
  }
  // Moves in even steps and reaches the end before letting go, with a frame after each step. Fewer
  // frames mean a faster drag.
  void Drag(vec2 from, vec2 to, int frames = 10) {
    hand.Press(from);
    Frames();
    for (int i = 1; i <= frames; ++i) {
      hand.Move(glm::mix(from, to, float(i) / float(frames)));
      Frames();
    }
    hand.Release(to);
    Frames();
  }
  World world;
  Canvas& canvas = Canvas::Make("canvas");
  Input& hand = Input::Get();
};

TEST_F(ControlsTest, AButtonIsPressedByItsPlaceOnTheScreen) {
  // Covers 100 to 300 across and 100 to 168 down, so 150 hits it and 350 misses.
  Button& b = Make<Button>(canvas, {100, 100}, {200, 68});
  int presses = 0;
  b.onPress.Add(&b, [&](Pressable&) { ++presses; });
  Tap({150, 130});
  EXPECT_EQ(presses, 1);
  Tap({350, 130});
  EXPECT_EQ(presses, 1);

  // Twice the usual 1280 by 720, so the pixel (300, 260) is the unit (150, 130). Taken as units it
  // would lie below the button, which ends at 168.
  Ui::Get().SetScreen(2560, 1440);
  Tap({300, 260});
  EXPECT_EQ(presses, 2) << "pixels, not units";
  // Ui is shared, and the taps that follow count in the usual size again.
  Ui::Get().SetScreen(1280, 720);

  hand.Press({150, 130});
  Frames();
  EXPECT_TRUE(b.IsHeldDown());
  // 300 is below the lower edge at 168, so the finger is lifted outside the button.
  hand.Move({150, 300});
  hand.Release({150, 300});
  Frames();
  EXPECT_FALSE(b.IsHeldDown());
  EXPECT_EQ(presses, 2) << "let go elsewhere";

  // Set on the canvas, this has to reach the button inside it.
  canvas.interactable = false;
  Tap({150, 130});
  EXPECT_EQ(presses, 2);
  canvas.interactable = true;

  // Made last and therefore on top; a Solid area keeps the press for itself and becomes the
  // selection, even without a handler.
  Make<Rect>(canvas, {0, 0}, {400, 400}, "cover").touch = Touch::Solid;
  Tap({150, 130});
  EXPECT_EQ(presses, 2) << "covered";
  EXPECT_EQ(Pointers::Get().Selected()->name, "cover");
}

// A window's script: the pointers and goods are filled in by name, and heard notes the order in
// which its operations are called.
struct Shop : Component {
  Button* buy = nullptr;
  Text* title = nullptr;
  Ref<Object> shelf;
  RowList<Text> goods;
  std::string heard;
  DESCRIBED_CLASS(Shop)
  void Buy(const std::string& what) { heard += what; }
  void Leave() { heard += "left"; }
};
DESCRIBE(Shop) {
  type.Base<Component>();
  FIELDS(buy, title, shelf, goods);
  // Makes the method callable by name from the press text of a button.
  type.Operation("Buy", &Shop::Buy);
  type.Operation("Leave", &Shop::Leave);
}

TEST_F(ControlsTest, ADoublePressThatClosesAWindowDoesNotReachWhatLiesBelow) {
  Button& below = Make<Button>(canvas, {100, 100}, {200, 68});
  // In the same place as the other button but made later, so it gets the first tap.
  Button& close = Make<Button>(canvas, {100, 100}, {200, 68});
  int presses = 0;
  below.onPress.Add(&below, [&](Pressable&) { ++presses; });
  close.onPress.Add(&close, [&](Pressable&) { close.object->SetActive(false); });
  Tap({150, 130});
  Frames(6);
  // This press comes nine frames after the first, 0.15 seconds, and falls on a button that has
  // just been uncovered. It has to be swallowed; after 30 quiet frames the same tap counts.
  Tap({152, 131});
  EXPECT_EQ(presses, 0);
  Frames(30);
  Tap({150, 130});
  EXPECT_EQ(presses, 1);

  int closed = 0;
  // Two windows' crosses lie one upon the other: the first tap closes the upper, the quick second
  // is ignored, and the one after 15 more frames closes the lower.
  for (int i = 0; i < 2; ++i) {
    auto& cross = Make<CloseButton>(canvas, {400, 100}, {60, 60});
    // Gives the cross the same anchor as the plain buttons, so that its place is counted like
    // theirs.
    cross.anchor = below.anchor;
    cross.onPress.Add(&cross, [&](Pressable&) { cross.object->SetActive(false), ++closed; });
  }
  Tap({430, 130});
  Frames(6);
  Tap({430, 130});
  EXPECT_EQ(closed, 1);
  Frames(15);
  Tap({430, 130});
  EXPECT_EQ(closed, 2) << "he closes one window after the other";

  Button& sells = Make<Button>(canvas, {600, 100}, {200, 68});
  int sold = 0;
  // This button stays where it is after a press, so it has to declare itself new for a quick
  // second tap to be ignored.
  sells.onPress.Add(&sells, [&](Pressable&) { ++sold, Pointers::Get().TreatAsNew(*sells.object, true); });
  Tap({650, 130});
  Frames(6);
  Tap({650, 130});
  EXPECT_EQ(sold, 1);
  Frames(15);
  Tap({650, 130});
  EXPECT_EQ(sold, 2) << "he sells one thing after the other";
}

TEST_F(ControlsTest, AWindowFindsItsWidgetsByNameAndSaysWhatIsMissing) {
  Rect& window = Make<Rect>(canvas, {}, {600, 600}, "window");
  Shop& shop = window.object->Add<Shop>();
  Button& buy = Make<Button>(window, {}, {200, 68}, "buy");
  // Has the right name but carries no Text, so it is reported differently from goods, for which
  // there is no object at all.
  Make<Rect>(window, {}, {}, "title");
  Make<Rect>(window, {}, {}, "shelf");
  EXPECT_EQ(BindByName(shop),
            (std::vector<std::string>{"Shop.title: not a Text", "Shop.goods: nothing has this name"}));
  EXPECT_EQ(shop.buy, &buy);
  EXPECT_EQ(shop.shelf->name, "shelf");

  // Operations are separated by semicolons; the word after a name is its argument, so Buy hears
  // "apples" and Leave gets nothing.
  buy.press = "Buy apples; Leave";
  Event<Pressable&>& runTime = buy.onPress;
  runTime.Add(&shop, [&](Pressable&) { shop.heard += "!"; });
  Tap({10, 10});
  // What the press text names runs before the handlers added at run time.
  EXPECT_EQ(shop.heard, "applesleft!");
  // Clear drops the handlers added in code only. Those named in press stay, hence no "!" the
  // second time.
  runTime.Clear();
  EXPECT_TRUE(buy.HasBoundHandlers());
  Tap({10, 10});
  EXPECT_EQ(shop.heard, "applesleft!applesleft");
}

TEST_F(ControlsTest, RowsAreCopiedFromAHiddenTemplateAndKept) {
  Object original("window");
  auto child = [&](Object& parent, std::string name) -> Object& { return world.Create(std::move(name), &parent); };
  Object& list = child(original, "goods");
  list.Add<Rows>();
  child(list, "row").Add<Text>().text = "empty";
  original.Add<Shop>();
  // Bound before copying on purpose: goods now points to the original's list, and Instantiate has
  // to turn that into the copy's own.
  BindByName(*original.Get<Shop>());

  Object& copy = world.Instantiate(original, canvas.object);
  RowList<Text>& goods = copy.Get<Shop>()->goods;
  ASSERT_NE(static_cast<Rows*>(goods), static_cast<Rows*>(original.Get<Shop>()->goods))
      << "a copy's fields lead into the copy";
  std::vector<std::string> names{"axe", "bow", "cloak"};
  goods.Show(names, [](Text& row, const std::string& name) { row.text = name; });
  // Kept to show below that a row is reused and not made again.
  Text* second = &goods[1];
  EXPECT_EQ(goods.Count(), 3);
  EXPECT_EQ(second->text.Get(), "bow");
  EXPECT_FALSE(copy.Find("row", false)) << "the template stays hidden";
  // A shorter list hides the rows it does not need; Add then brings back the same object, so
  // pointers to rows stay good.
  goods.Resize(1);
  EXPECT_FALSE(second->object->IsActive());
  goods.Add();
  EXPECT_EQ(&goods[1], second);
}

TEST_F(ControlsTest, TextsByKeyFollowTheLanguageAtOnce) {
  // Asked by key whenever a text is needed. It knows a single key and has German words for it; any
  // other language gets the English ones.
  Language::SetSource([](std::string_view key) -> std::optional<std::string> {
    if (key != "upgrade") return std::nullopt;
    return Language::Code() == "DE" ? "Ausbauen auf [VALUE]" : "Upgrade to [VALUE]";
  });
  Text& t = Make<Text>(canvas, {}, {});
  t.text = Words::Key("upgrade", {"8"});
  canvas.LayOut();
  EXPECT_EQ(t.Says(), "Upgrade to 8");
  float width = t.Size().x;
  Language::Set("DE", false);
  canvas.LayOut();
  EXPECT_EQ(t.Says(), "Ausbauen auf 8");
  // The width must follow as well, not just the words.
  EXPECT_GT(t.Size().x, width);
  // In a language written from right to left, values are enclosed in the isolating marks U+2068
  // and U+2069, so that the text around them does not reorder them.
  Language::Set("AR", true);
  EXPECT_EQ(t.text.Get(), "Upgrade to \u20688\u2069") << "values keep their direction";
  std::string share = "up by +[VALUE]%, not [VALUE1]";
  // [VALUE1] is a different placeholder and stays as it is. The plus and percent signs move inside
  // the marks, since they would otherwise drift away from the 8.
  Language::FillIn(share, "[VALUE]", "8");
  EXPECT_EQ(share, "up by \u2068+8%\u2069, not [VALUE1]") << "and the signs beside them";
  // An Arabic value already runs in the direction of the text and gets no marks.
  Language::FillIn(share, "[VALUE1]", "صحة");
  EXPECT_EQ(share, "up by \u2068+8%\u2069, not صحة");

  Log::Capture log;
  // A key without words is shown as it stands, and the log names it.
  t.text = Words::Key("nonsense");
  EXPECT_EQ(t.Says(), "nonsense");
  EXPECT_TRUE(log.Has("nonsense"));
  // Only text read from data turns a leading @ into a key; a plain assignment, as for a player's
  // name, keeps it as a letter.
  ValueFromText(t.text, "@upgrade");
  EXPECT_TRUE(t.text.IsKey());
  t.text = "@someone";
  EXPECT_EQ(t.Says(), "@someone") << "what a player writes is never a key";
}

TEST_F(ControlsTest, TogglesAndSlidersTellOfChangesOnce) {
  Toggle& toggle = Make<Toggle>(canvas, {0, 0}, {104, 48});
  std::vector<float> heard;
  toggle.onChange.Add(&toggle, [&](bool on) { heard.push_back(on); });
  Tap({50, 5});
  // It is on already, so this tells nobody.
  toggle.Set(true);
  // While it waits, a tap must neither switch it nor be heard, which leaves the single 1.
  toggle.waiting = true;
  Tap({50, 5});
  EXPECT_EQ(heard, (std::vector<float>{1}));

  heard.clear();
  Slider& slider = Make<Slider>(canvas, {0, 200}, {418, 64});
  slider.highest = 4;
  // Five places from 0 to 4 leave only the whole numbers.
  slider.places = 5;
  slider.onChange.Add(&slider, [&](float v) {
    heard.push_back(v);
    // Setting the value just heard must not call the handler again, or this would never end.
    slider.Set(v);  // as callers do
  });
  // 209 is half of 418, so the middle place is chosen, 2.
  Tap({209, 232});
  EXPECT_EQ(heard, (std::vector<float>{2}));
  // Goes far beyond the right end and stays at the highest value.
  Drag({209, 232}, {900, 240});
  EXPECT_EQ(slider.Value(), 4);
  // Lowering the limit pulls the value down with it, from 4 to 3.
  slider.highest = 3;
  EXPECT_EQ(slider.Value(), 3);
  Language::Set("AR", true);
  // The layout is mirrored: the slider now begins at 1280 - 418 = 862, and a tap 9 units from its
  // right end means 0.
  Tap({862 + 418 - 9, 232});
  EXPECT_EQ(slider.Value(), 0) << "it begins at the right";
}

TEST_F(ControlsTest, AListTakesTheDragFromItsButtonsAndGlidesOn) {
  ScrollView& view = Make<ScrollView>(canvas, {0, 0}, {300, 300});
  Rect& list = Make<Rect>(view, {}, {});
  list.arrange = Arrange::Column;
  int presses = 0;
  // Twenty buttons of 60 make 1200 units, of which 300 are visible, so the list can move by 900.
  for (int i = 0; i < 20; ++i) {
    Button& b = Make<Button>(list, {}, {300, 60});
    b.onPress.Add(&b, [&](Pressable&) { ++presses; });
  }
  Tap({100, 100});
  EXPECT_EQ(presses, 1);
  EXPECT_EQ(view.Longest(), 900);

  // Starts on a button, but the list takes the finger over and the button must not count a press.
  Drag({100, 250}, {100, 150}, 5);
  EXPECT_EQ(presses, 1);
  float released = view.Offset();
  EXPECT_GT(released, 100) << "it has left the finger";
  Frames(5);
  EXPECT_GT(view.Offset(), released);
  hand.Press({100, 100});
  Frames();
  float held = view.Offset();
  Frames(20);
  EXPECT_EQ(view.Offset(), held) << "a finger stops it";
  hand.Release({100, 100});
  Frames();
  EXPECT_EQ(presses, 1) << "which was not meant for a button";

  // Twice 270 downwards is more than the list has moved, so it is pulled past its beginning and
  // the offset turns negative.
  Drag({100, 20}, {100, 290}, 10);
  Drag({100, 20}, {100, 290}, 10);
  EXPECT_LT(view.Offset(), 0) << "it gives way at the end";
  Frames(90);
  EXPECT_EQ(view.Offset(), 0) << "and comes back";
  Tap({100, 100});
  hand.Turn(-1);
  Frames();
  EXPECT_GT(view.Offset(), 0);
  // Unlike a button uncovered by a closing window, one that the wheel brings under the hand may be
  // pressed at once.
  Tap({100, 100});
  EXPECT_EQ(presses, 3) << "the wheel has brought another one";
  view.SetShare(1);
  // A share of 1 is the very end, where the lower edge of the list meets that of the view at 300.
  EXPECT_EQ(view.Offset(), 900);
  canvas.LayOut();
  EXPECT_EQ(list.OnCanvas().Bottom(), 300);
  view.Show(*list.Children()[0]);
  // Show glides there, so it needs some frames to arrive.
  Frames(30);
  EXPECT_EQ(view.Offset(), 0);
  Button& cover = Make<Button>(canvas, {0, 0}, {300, 300});
  cover.onPress.Add(&cover, [&](Pressable&) { cover.object->SetActive(false); });
  Tap({100, 250});
  // The wait after something is uncovered applies to presses, not to drags.
  Drag({100, 250}, {100, 150});
  EXPECT_GT(view.Offset(), 50) << "pulled where a tap has just uncovered it";
}

TEST_F(ControlsTest, AFieldIsWrittenInLettersNotInBytes) {
  TextField& name = Make<TextField>(canvas, {0, 0}, {400, 68});
  std::vector<std::string> heard;
  name.onChange.Add(&name, [&](const std::string& t) { heard.push_back(t); });
  // Nothing has the focus yet, so these letters go nowhere.
  hand.Type("lost");
  Tap({380, 30});
  EXPECT_TRUE(name.HasFocus());
  hand.Type("Ñañü");
  // Removes the whole ü, not one of its bytes. Left then steps before the last ñ, which is where
  // the é goes in.
  hand.KeyDown(Key::Backspace);
  hand.KeyDown(Key::Left);
  hand.Type("é");
  Frames();
  EXPECT_EQ(name.Get(), "Ñaéñ");
  // Four units are used, so the shield with its two just fits and the x is refused.
  name.limit = 6;
  hand.KeyDown(Key::End);
  hand.Type("🛡x");  // two units, then one too many
  Frames();
  EXPECT_EQ(name.Get(), "Ñaéñ🛡");

  // Everything arrives before a single frame, so the field has to know that Control was down when
  // the key was, although it is up again by then.
  auto withControl = [&](Key key) {
    hand.KeyDown(Key::Control);
    hand.KeyDown(key);
    hand.KeyUp(Key::Control);
    Frames();
  };
  withControl(Key::A);
  withControl(Key::X);
  EXPECT_EQ(name.Get(), "");
  withControl(Key::V);
  EXPECT_EQ(name.Get(), "Ñaéñ🛡");
  // The filter drops the exclamation marks and the field itself turns the line break into a space,
  // so "a!b\n!c" becomes "ab c".
  name.filter = [](std::string text) {
    std::erase(text, '!');
    return text;
  };
  withControl(Key::A);
  hand.Type("a!b\n!c");
  Frames();
  EXPECT_EQ(name.Get(), "ab c");

  std::string ended;
  name.onEnd.Add(&name, [&](const std::string& t) {
    // Empties the field before t is read: the text handed to the handler must not change with it.
    // Being quiet, it must not reach onChange either, so the last text heard stays "ab c".
    name.SetQuietly("");
    ended = t;
  });
  name.password = true;
  EXPECT_EQ(name.Says(), "••••");
  hand.KeyDown(Key::Enter);
  Frames();
  EXPECT_EQ(ended, "ab c");
  // Enter has ended the writing, so these letters are lost.
  hand.Type("more");
  Frames();
  EXPECT_EQ(name.Get(), "");
  EXPECT_EQ(heard.back(), "ab c");

  // With this set, Enter sends the line but keeps the focus.
  name.writesOn = true;
  name.Focus();
  for (const char* line : {"one", "two"}) {
    hand.Type(line);
    hand.KeyDown(Key::Enter);
    Frames();
    EXPECT_EQ(ended, line) << "without a press between two lines";
  }
}

TEST_F(ControlsTest, OneTabIsChosenAndItsPageShown) {
  Rect &window = Make<Rect>(canvas, {}, {600, 600}), &bar = Make<Rect>(window, {}, {600, 64});
  bar.arrange = Arrange::Row;
  std::vector<Tab*> tabs;
  for (const char* page : {"sound", "graphics"}) {
    tabs.push_back(&Make<Tab>(bar, {}, {200, 64}));
    // A tab knows its page only by the name of an object in the window.
    tabs.back()->page = page;
    Make<Rect>(window, {0, 70}, {600, 500}, page);
  }
  tabs[0]->chosen = true;
  // The pages of the tabs not chosen are hidden while frames run, not when the tabs are made.
  Frames(2);
  EXPECT_FALSE(window.object->Find("graphics")->IsActive());
  Tap({300, 30});
  EXPECT_TRUE(tabs[1]->chosen && !tabs[0]->chosen);
  EXPECT_TRUE(window.object->Find("graphics")->IsActive());
  EXPECT_FALSE(window.object->Find("sound")->IsActive());
}

TEST_F(ControlsTest, FingersAreApartAndMayBeHeldToOne) {
  Button &a = Make<Button>(canvas, {0, 0}, {100, 68}), &b = Make<Button>(canvas, {200, 0}, {100, 68});
  std::string heard;
  a.onPress.Add(&a, [&](Pressable&) { heard += 'a'; });
  b.onPress.Add(&b, [&](Pressable&) { heard += 'b'; });
  // The second finger is lifted first. With several allowed that gives "ba", with one only the
  // first finger counts and adds "a", together "baa".
  for (bool several : {true, false}) {
    Pointers::Get().severalFingers = several;
    hand.Press({50, 30}, 0);
    hand.Press({250, 30}, 1);
    Frames();
    hand.Release({250, 30}, 1);
    hand.Release({50, 30}, 0);
    Frames();
  }
  EXPECT_EQ(heard, "baa");
  Pointers::Get().enabled = false;
  Tap({50, 30});
  EXPECT_EQ(heard, "baa");
}

struct House : Component, PointerHandler {
  std::string heard;
  DESCRIBED_CLASS(House)
  void OnPointerDown(const PointerEvent&) override { heard += "down "; }
  void OnPointerClick(const PointerEvent&) override { heard += "click "; }
  // Asked with the present and the first place of the finger; up to 70 pixels the press remains a
  // click.
  bool TakesDrag(const PointerEvent& e) override { return glm::distance(e.at, e.pressedAt) > 70; }
  void OnDragBegin(const PointerEvent&) override { heard += "drag "; }
  void OnDragEnd(const PointerEvent&) override { heard += "end "; }
};
DESCRIBE(House) { type.Base<Component>(); }

TEST_F(ControlsTest, TheSceneGetsThePressesThatNoCanvasTakes) {
  House& house = world.Create("house").Add<House>();
  // The camera shows 7.2 units on 720 pixels, 100 for each unit. The house reaches from -6.4 to 0
  // and so covers the pixels 0 to 640.
  house.object->Add<BoxCollider>().size = {6.4f, 7.2f, 1};
  house.object->SetPosition({-3.2f, 0, 0});  // the left half of the screen
  CameraView& camera = world.Create("camera").Add<CameraView>();
  camera.height = 7.2f;
  camera.object->SetPosition({0, 0, -10});
  Button& b = Make<Button>(canvas, {100, 100}, {100, 68});
  Tap({150, 130});
  EXPECT_EQ(house.heard, "");
  EXPECT_EQ(Pointers::Get().Selected(), b.object);
  Tap({50, 50});
  EXPECT_EQ(house.heard, "down click ");
  EXPECT_FALSE(Pointers::Get().Selected()) << "the scene takes the selection away";
  house.heard = "";
  // 60 pixels are too few for a drag, so it ends as a click; the 200 below are enough and leave no
  // click.
  Drag({50, 50}, {110, 50});
  EXPECT_EQ(house.heard, "down click ") << "its drags begin further off";
  house.heard = "";
  Drag({50, 50}, {250, 50});
  EXPECT_EQ(house.heard, "down drag end ");

  auto seen = ScreenReader::Find("House");
  ASSERT_TRUE(seen && !seen->covered);
  EXPECT_NEAR(seen->area.Middle().x, 320, 1);
  // Covers 300 to 500 both ways, which includes the middle of the house at (320, 360).
  Make<Rect>(canvas, {300, 300}, {200, 200}).touch = Touch::Solid;
  EXPECT_TRUE(ScreenReader::Find("House")->covered);
}

// Notes what one clock sees of the first finger and of Back.
struct Watcher : Component {
  std::string seen;
  DESCRIBED_CLASS(Watcher)
  void OnFrame() override {
    Input& in = Input::Get();
    const Clock& c = GetClock();
    // The press goes first when both have happened, so the release has to wait for the clock's
    // next step.
    seen += in.WasPressed(c) ? 'P' : in.WasReleased(c) ? 'R' : in.IsHeld(c) ? 'h' : '.';
    if (in.Moved(c).x != 0) seen += std::to_string(int(in.Moved(c).x));
    if (in.Take(c, Key::Back)) seen += 'B';
  }
};
DESCRIBE(Watcher) { type.Base<Component>(); }

TEST_F(ControlsTest, EachClockSeesAPressInExactlyOneStep) {
  // One follows the clock of the stage, the other that of the canvas, and both read the same
  // input.
  auto& onStage = world.Create("stage").Add<Watcher>();
  auto& onScreen = canvas.object->Add<Watcher>();
  Frames();
  onStage.seen = onScreen.seen = "";
  hand.Press({100, 100});
  // Pressed, moved and released before any frame has run: neither event may be lost.
  hand.Release({110, 100});
  world.Frame(1.0 / 240);  // a picture without a step of the stage
  world.Frame(3.0 / 60);
  world.Frame(1.0 / 60);
  // The screen makes one step for each frame: the press with its 10 pixels, the release, then
  // nothing.
  EXPECT_EQ(onScreen.seen, "P10R.");
  EXPECT_EQ(onStage.seen.substr(0, 4), "P10R");
  EXPECT_EQ(std::count(onStage.seen.begin(), onStage.seen.end(), 'P'), 1);

  onStage.seen = onScreen.seen = "";
  // Stops the clock of the stage while that of the screen goes on.
  world.stageSpeed = 0;
  hand.Press({0, 0});
  hand.KeyDown(Key::Back);
  Frames();
  hand.Release({0, 0});
  Frames();
  world.stageSpeed = 1;
  // The stage moves again, and must not be given the press, release or Back that came while it
  // stood still.
  Frames(2);
  EXPECT_EQ(onScreen.seen, "PBR..");
  EXPECT_EQ(onStage.seen.find_first_of("PRB"), std::string::npos) << "what a pause began is none of the stage's";

  onScreen.seen = "";
  hand.Press({0, 0});
  Frames();
  hand.ReleaseAll();
  Frames(2);
  EXPECT_EQ(onScreen.seen, "P..") << "what another window interrupts is no release: nobody meant it";
}

// One turns it over what one wants to see nearer, and that is where signs stand.
TEST_F(ControlsTest, TheWheelReachesTheSceneThroughItsOwnSigns) {
  Make<Button>(canvas, {0, 0}, {100, 100});
  Make<Button>(canvas, {200, 0}, {100, 100}).object->Add<Follow>();
  // The plain button keeps the wheel from the stage, the one with Follow lets it through.
  for (auto [x, isSeen] : {std::pair(50, false), {250, true}}) {
    hand.Move({x, 50});
    Frames();
    hand.Turn(1);
    float seen = 0;
    // Summed over three frames, since the stage need not make a step in each.
    for (int i = 0; i < 3; ++i) Frames(), seen += hand.Wheel(world.stage);
    EXPECT_EQ(seen != 0, isSeen) << x;
  }
}
}  // namespace
