/*
 * Tests how windows cover one another, come back and close, and how buttons take presses while
 * that happens. QevWindow keeps the opened windows in state shared by the whole program, which the
 * fixture resets before each test. Tests open and close PlainWindows and then look at the count,
 * at the current and the uppermost window, and at what the windows did to the scene camera and the
 * city. The last tests turn to VeltrinButton, which refuses some presses, and to the helpers that
 * block input to the city.
 */
#include <gtest/gtest.h>

#include "core/CityCamera.h"
#include "engine/input/input.h"
#include "engine/paint/painter.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/surface.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "windows/common/QevWindow.h"
#include "windows/common/popups/YesNoWindow.h"

namespace {
// Gives tests a way to the settings of QevWindow and records what the stack does with a window.
// The settings are made before the window is opened.
class PlainWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(PlainWindow)
  void MakePopup() { popUpWindow = true; }
  void StayOnTop() { popUpWindow = staysOnTop = true; }
  // Without a background the window leaves the scene in view. To be called once for a window, as
  // the pointer is null afterwards.
  void ShowTheScene() { instancedBackground->Destroy(), instancedBackground = nullptr; }
  // Closing a window that is not open does nothing here, so the base class is not asked to close
  // it twice.
  void Close(bool withAnimation) override {
    if (IsOpened()) QevWindow::Close(withAnimation);
  }
  bool isOver = false;  // what it shows
  // Once isOver is set, opening has no effect, and the stack has to manage with a window that
  // refuses to come back.
  void Open() override {
    if (!isOver) QevWindow::Open();
  }
  int fromStack = 0;
  void OpenFromStack() override {
    // Counted before the base class acts, so a window that then refuses to open is counted too.
    ++fromStack;
    QevWindow::OpenFromStack();
  }
};
DESCRIBE(PlainWindow) { type.Base<QevWindow>(); }

// Put on a parent of buttons, it makes them act at once instead of sinking first.
class HurriedPage : public Component, public PressesAtOnce {
 public:
  DESCRIBED_CLASS(HurriedPage)
};
DESCRIBE(HurriedPage) { type.Base<Component>(); }

// Stands in for the camera of the city and only remembers what it is told. Both ToggleCamera and
// SetMove write to on, so city.on tells whether the windows leave the city free to move, by
// whichever way they stopped it.
class StillCamera : public CityCamera {
 public:
  StillCamera() { current = this; }
  bool on = true, dragged = false;
  void ToggleCamera(bool v) override { on = v; }
  bool CanMove() const override { return on; }
  void SetMove(bool v) override { on = v; }
  bool CanZoom() const override { return false; }
  void SetZoom(bool) override {}
  bool HasJustDragged() const override { return dragged; }
};

class WindowStackTest : public testing::Test {
 protected:
  World world;
  StillCamera city;
  Canvas& canvas = Canvas::Make("hud");
  CameraView& camera = world.Create("camera").Add<CameraView>();

  // The opened windows are kept outside the world, so those of an earlier test would otherwise
  // still be counted.
  WindowStackTest() { QevWindow::Reset(); }
  PlainWindow& Make(const char* name) {
    Object& o = world.Create(name, canvas.object);
    o.Add<Panel>();
    return o.Add<PlainWindow>();
  }
  VeltrinButton& MakeButton(Object* parent) {
    Object& o = world.Create("button", parent);
    o.Add<Button>();
    return o.Add<VeltrinButton>();
  }
  // Runs whole frames: 0.1 seconds are about six of them. What Destroy does and what buttons do
  // after a delay is seen only after such a wait.
  void Wait(float seconds) {
    for (float t = 0; t < seconds; t += 1 / 60.0f) world.Frame(1 / 60.0);
  }
};

TEST_F(WindowStackTest, AQuestionThatStopsTheTimeIsAnsweredFirst) {
  auto& question = QevWindow::Of<YesNoWindow>();
  question.Open(nullptr, "EXIT_TITLE", "EXIT_CONTENT", true);
  PlainWindow& later = Make("later");
  // Opened last, this window would lie on top if the order of opening alone decided.
  later.Open();
  EXPECT_EQ(QevWindow::GetUppermost(), &question);
  question.Close(false);
  EXPECT_EQ(QevWindow::GetUppermost(), &later);
}

TEST_F(WindowStackTest, HalfThePicturesAreDrawnWhileAWindowIsSeenAndNoLonger) {
  PlainWindow &window = Make("window"), &popup = Make("popup");
  popup.MakePopup();
  window.Open();
  popup.Open();
  // Only the popup goes. The rate must not return to 60 as long as one window is left.
  popup.Close(true);
  EXPECT_EQ(world.pictureRate, 30) << "the window is still there";
  // Destroyed without being closed, the window must still give the rate back.
  window.object->Destroy();  // with its scene
  Wait(0.1f);
  EXPECT_EQ(world.pictureRate, 60);
}

TEST_F(WindowStackTest, ClosingTheTopBringsBackTheOneBelow) {
  // The background picture is taken while the interface is drawn, so this test needs a real screen
  // and painter, if an invisible one.
  auto screen = Screen::Open({.width = 64, .height = 36, .visible = false});
  ASSERT_TRUE(screen);
  Painter painter;
  PlainWindow &a = Make("a"), &b = Make("b"), &popup = Make("popup");
  popup.MakePopup();
  EXPECT_FALSE(a.object->IsActive());
  a.Open();
  Wait(0.1f);
  EXPECT_TRUE(camera.IsEnabled()) << "its picture for the background is still to be taken";
  painter.Begin(64, 36, 1);
  Ui::Get().Draw(painter);
  painter.End();
  Wait(0.1f);
  EXPECT_FALSE(camera.IsEnabled()) << "the scene rests behind a window";
  EXPECT_FALSE(city.on);
  // A full window hides the one below and both are counted. The popup further down leaves b active
  // and current.
  b.Open();
  EXPECT_FALSE(a.object->IsActive());
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 2);

  popup.Open();
  EXPECT_TRUE(b.object->IsActive());
  EXPECT_EQ(QevWindow::GetCurrentOpenedWindow(), &b);
  popup.Close(true);
  EXPECT_TRUE(b.object->IsActive());

  // Closing b brings back a through OpenFromStack, once; the popup closed before has not caused
  // such a call.
  b.Close(true);
  EXPECT_TRUE(a.object->IsActive());
  EXPECT_EQ(a.fromStack, 1);
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 1);
  a.Close(true);
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0);
  EXPECT_TRUE(camera.IsEnabled());
  EXPECT_TRUE(city.on);
}

// chests has no background, so the scene is needed whenever it is on top. It has to return both
// from a window of its own standing and from a child of chests. No frame passes between Close and
// the check, so the camera is switched on within the call.
TEST_F(WindowStackTest, TheSceneIsThereAgainForWindowsThatLeaveItInView) {
  PlainWindow &chests = Make("chests"), &shop = Make("shop"), &child = Make("child");
  chests.ShowTheScene();
  child.SetParentWindow(&chests);
  chests.Open();
  for (PlainWindow* above : {&shop, &child}) {
    above->Open();
    Wait(0.1f);
    EXPECT_FALSE(camera.IsEnabled());
    above->Close(true);
    EXPECT_TRUE(camera.IsEnabled()) << above->object->name;
  }
}

TEST_F(WindowStackTest, WhatIsOverMeanwhileDoesNotComeBackAndKeepsNothingCovered) {
  PlainWindow &a = Make("a"), &b = Make("b"), &c = Make("c");
  for (PlainWindow* w : {&a, &b, &c}) w->Open();
  // When c closes, b is next but refuses, so the stack goes on to a. In the second round a refuses
  // as well and nothing is left: the count must be 0 and the city free, although no window was
  // closed in the usual way.
  b.isOver = true;
  c.Close(true);
  EXPECT_EQ(QevWindow::GetCurrentOpenedWindow(), &a);
  EXPECT_TRUE(a.IsOpened());
  c.Open();
  a.isOver = true;
  c.Close(true);
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0);
  EXPECT_TRUE(city.on);
}

TEST_F(WindowStackTest, WhatIsClosedStaysClosedWhoeverOpensMeanwhile) {
  PlainWindow &a = Make("a"), &b = Make("b"), &c = Make("c");
  // b opens in the middle of the closing of a. By then a must be off the stack, or closing b would
  // bring it back.
  a.OnClose.Add(&canvas, [&] { b.Open(); });
  a.Open();
  a.Close(true);
  EXPECT_TRUE(b.IsOpened());
  b.Close(true);
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0);
  EXPECT_TRUE(city.on);

  // The other way round: b is closed while c covers it, and must not appear when c goes.
  b.Open();
  c.Open();
  b.Close(true);  // below it
  c.Close(true);
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0);
  EXPECT_FALSE(b.IsOpened());
  EXPECT_TRUE(city.on);
}

TEST_F(WindowStackTest, WhatIsHiddenForAWhileIsGoneOnceItIsClosed) {
  PlainWindow &a = Make("a"), &b = Make("b");
  a.Open();
  b.Open();
  // Hiding is not closing: b stays opened and keeps a covered, and a second Open shows it again.
  // Only Close gives its place to a, even if b is hidden at that moment.
  b.Hide();
  EXPECT_TRUE(b.IsOpened() && !b.IsSeen());
  EXPECT_FALSE(a.IsSeen()) << "its place is kept";
  b.Open();
  EXPECT_TRUE(b.IsSeen());
  b.Hide();
  b.Close(true);
  EXPECT_TRUE(a.IsSeen());
  a.Close(true);
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0);
  EXPECT_TRUE(city.on);
}

TEST_F(WindowStackTest, WhoeverIsOpenedBelowAnotherComesUp) {
  PlainWindow &a = Make("a"), &b = Make("b");
  a.Open();
  b.Open();
  // Opening a again moves it up instead of adding it a second time. Were it on the stack twice,
  // one window would be left at the end, after both were closed.
  a.Open();
  EXPECT_EQ(QevWindow::GetCurrentOpenedWindow(), &a);
  EXPECT_TRUE(a.IsSeen());
  EXPECT_TRUE(b.IsOpened() && !b.IsSeen()) << "covered";
  a.Close(true);
  EXPECT_TRUE(b.IsSeen());
  b.Close(true);
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0);
}

TEST_F(WindowStackTest, WhatOpensLiesOverAllThatIsThere) {
  // The question is made first and so starts below a among the children of the canvas. Opening has
  // to move it up there, not only on the stack.
  PlainWindow &question = Make("question"), &a = Make("a"), &gate = Make("gate");
  question.MakePopup();
  a.Open();
  question.Open();
  EXPECT_EQ(QevWindow::GetUppermost(), &question) << "though it was made before";
  EXPECT_LT(a.object->SiblingIndex(), question.object->SiblingIndex());
  gate.StayOnTop();
  gate.Open();
  // Even opened again after the gate, the question stays below it, as the gate is set to stay on
  // top.
  question.Open();
  EXPECT_EQ(QevWindow::GetUppermost(), &gate);
}

TEST_F(WindowStackTest, CloseAllOpensNoneAndStopsAtTheOneToKeep) {
  PlainWindow &a = Make("a"), &b = Make("b"), &c = Make("c"), &child = Make("child");
  child.SetParentWindow(&c);
  for (PlainWindow* w : {&a, &b, &c, &child}) w->Open();
  // Four are open, but the child belongs to c and is not counted.
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 3);
  QevWindow::CloseAll(&b);
  EXPECT_EQ(QevWindow::GetCurrentOpenedWindow(), &b);
  EXPECT_FALSE(child.IsOpened()) << "closes with its parent";
  QevWindow::CloseAll();
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0);
  // Neither a nor b may be opened on the way down, not even for a moment.
  EXPECT_EQ(a.fromStack + b.fromStack, 0);
  a.Open();
  QevWindow::CloseAll();
  EXPECT_FALSE(a.IsOpened()) << "though it was hidden when all were closed before";
}

TEST_F(WindowStackTest, ATapBesideClosesAllDownToWhoeverWaitsForAnAnswer) {
  PlainWindow &below = Make("below"), &between = Make("between"), &top = Make("top"), &popup = Make("popup");
  PlainWindow& price = Make("price");
  popup.MakePopup();
  price.MakePopup();
  // Four rounds: a full window or a popup on top, each with a lowest window that may be closed by
  // the tap or one that waits. The tap on last also closes price and between; below remains only
  // if it waits, which makes the count 1 instead of 0.
  for (PlainWindow* last : {&top, &popup})
    for (bool waits : {false, true}) {
      SCOPED_TRACE(last->object->name + (waits ? ", waits" : ""));
      below.ToggleCloseIfBackgroundClicked(!waits);
      for (PlainWindow* w : {&below, &between, &price, last}) w->Open();
      last->HandleBackgroundClicked(*last->object);
      EXPECT_FALSE(last->IsOpened());
      EXPECT_FALSE(price.IsOpened());
      EXPECT_FALSE(between.IsOpened());
      EXPECT_EQ(below.IsSeen(), waits);
      EXPECT_EQ(QevWindow::GetOpenedWindows(), int(waits));
      EXPECT_EQ(between.fromStack, 0);
      // Empties the stack, as the same windows are opened again in the next round.
      QevWindow::CloseAll();
    }
}

TEST_F(WindowStackTest, AWindowThatIsDestroyedTakesOnlyItselfOffTheStack) {
  PlainWindow &a = Make("a"), &b = Make("b");
  a.Open();
  b.Open();
  // Here a is covered, not on top. Destroying it must take the count from 2 to 1 and leave b where
  // it is.
  a.object->Destroy();
  Wait(0.1f);
  EXPECT_EQ(QevWindow::GetCurrentOpenedWindow(), &b);
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 1);
}

TEST_F(WindowStackTest, TheSecondTapIsNotForAButtonThatHasComeSinceTheFirst) {
  // The order matters: HurriedPage stays on the canvas once it is added, so the round without it
  // comes first.
  for (bool isAtOnce : {false, true}) {
    SCOPED_TRACE(isAtOnce ? "acts at once" : "sinks first");
    if (isAtOnce) canvas.object->Add<HurriedPage>();
    VeltrinButton &first = MakeButton(canvas.object), &next = MakeButton(canvas.object);
    for (VeltrinButton* button : {&first, &next}) button->Get<Button>()->size = {300, 84};
    next.object->SetActive(false);
    int firsts = 0, nexts = 0;
    first.OnClickEvent.Add(&canvas, [&](Object& pressed) {
      ++firsts;
      pressed.SetActive(false);
      next.object->SetActive(true);
    });
    // Goes and comes back within its own press. That must not count as having newly come, or its
    // second tap would be lost.
    next.OnClickEvent.Add(&canvas, [&](Object& pressed) {
      ++nexts;
      pressed.SetActive(false);
      pressed.SetActive(true);
    });
    Wait(1);
    vec2 finger = Ui::Get().ToPixel(first.Button()->OnCanvas().Middle());
    // One tap takes about 0.4 seconds, long enough for a button that sinks first to act.
    auto tap = [&] {
      Input::Get().Press(finger);
      Wait(0.05f);
      Input::Get().Release(finger);
      Wait(0.35f);
    };
    // The first tap swaps the buttons at the same place, so the second one meets a button that has
    // only just come and has to be ignored.
    tap(), tap();
    EXPECT_EQ(firsts, 1);
    EXPECT_EQ(nexts, 0);
    Wait(0.5f);
    tap(), tap();
    EXPECT_EQ(nexts, 2) << "it has come again, and was meant";
    // Rest makes the button ignore taps for a while, as if it had just come. Half a second later
    // it would take them again.
    next.Rest();
    tap();
    EXPECT_EQ(nexts, 2) << "it does something else by now";
    Wait(0.5f);
    Input::Get().Press(finger);
    Wait(0.05f);
    // Here the rest begins between press and release, and the release must not count either.
    next.Rest();
    Input::Get().Release(finger);
    Wait(0.35f);
    EXPECT_EQ(nexts, 2) << "and the finger was down already";
    next.object->Destroy();
  }
}

TEST_F(WindowStackTest, OnePressIsHandledAtATime) {
  VeltrinButton &first = MakeButton(canvas.object), &second = MakeButton(canvas.object);
  int firsts = 0, seconds = 0;
  first.OnClickEvent.Add(&canvas, [&](Object&) { ++firsts; });
  second.OnClickEvent.Add(&canvas, [&](Object&) { ++seconds; });
  // While the first press is still under way, the second button and a repeated press are both
  // refused: one click comes of three presses.
  first.Button()->Press();
  second.Button()->Press();
  first.Button()->Press();
  EXPECT_EQ(firsts, 0) << "it springs back first";
  Wait(0.4f);
  EXPECT_EQ(firsts, 1);
  EXPECT_EQ(seconds, 0);
  second.Button()->Press();
  Wait(0.4f);
  EXPECT_EQ(seconds, 1);

  first.Button()->Press();
  // A press that is cut short is dropped and must not hold up others: second acts, and several
  // fingers are allowed again.
  first.object->SetActive(false);  // before it could act
  second.Button()->Press();
  Wait(0.4f);
  EXPECT_EQ(firsts, 1);
  EXPECT_EQ(seconds, 2);
  EXPECT_TRUE(Pointers::Get().severalFingers);

  VeltrinButton& third = MakeButton(canvas.object);
  third.Button()->Press();
  // The same with a button that is destroyed before it could act.
  third.object->Destroy();
  Wait(0.4f);
  second.Button()->Press();
  Wait(0.4f);
  EXPECT_EQ(seconds, 3) << "what has gone holds nobody up";

  city.dragged = true;
  second.Button()->Press();
  Wait(0.4f);
  EXPECT_EQ(seconds, 3) << "the press that ends a drag of the city";
}

// A bare count would fail here: the reset makes it 0, next makes it 1, and switching off old would
// bring it to 0 while next still blocks. A helper from before the reset must therefore take
// nothing away.
TEST_F(WindowStackTest, HelpersThatAreGoneDoNotUnblockTheCity) {
  Object& old = world.Create("old");
  old.Add<BlockInputHelperForWindows>();
  EXPECT_TRUE(BlockInputHelperForWindows::IsBlockingInput());
  BlockInputHelperForWindows::ResetInputBlock();
  EXPECT_FALSE(BlockInputHelperForWindows::IsBlockingInput());
  Object& next = world.Create("next");
  next.Add<BlockInputHelperForWindows>();
  old.SetActive(false);
  EXPECT_TRUE(BlockInputHelperForWindows::IsBlockingInput());
  next.SetActive(false);
  EXPECT_FALSE(BlockInputHelperForWindows::IsBlockingInput());
}
}  // namespace
