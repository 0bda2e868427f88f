/*
 * Keeps the stack of opened windows and what stands behind them. Open activates the window's
 * object, and OnEnable then puts it on the stack and deactivates the one it covers. Close
 * deactivates the object, and OnDisable takes it off the stack and opens the one below. The
 * windows share two lists: openedWindowsStack holds the stacked ones, covered or not, and
 * seenWindows those that are visible, popups too. The flags isHiding_ and closingAll keep
 * OnDisable and LeaveStack from doing their usual work.
 */
#include "windows/common/QevWindow.h"

#include "core/CityCamera.h"
#include "core/sound/SoundManager.h"
#include "engine/base/log.h"
#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/motion.h"
#include "engine/ui/surface.h"
#include "engine/world/world.h"
#include "windows/common/BatterySaving.h"
#include "windows/common/floats/QevUIFloat.h"

Event<> QevWindow::OnWindowsOpen;
Event<> QevWindow::OnWindowsClose;
Event<> QevWindow::OnHideViews;

DESCRIBE(RenderTextureBackground) { type.Base<Component>(); }
DESCRIBE(QevWindow) {
  type.Base<Component>();
  FIELDS(m_lowFrameRate, popUpWindow, closeIfBackgroundIsClicked, openSound, closeSound);
  type.Operation("Close", &QevWindow::CloseByPress);
}
DESCRIBE(BlockInputHelperForWindows) { type.Base<Component>(); }

// A window that comes back is its own "below" and keeps the picture it has. One that opens over
// another borrows that one's picture, and only the first one takes the scene. The camera is stored
// before these returns, since OnLateFrame needs it in each case.
void RenderTextureBackground::WindowOpened(const RenderTextureBackground* below) {
  mainCamera = CameraView::Main();
  Backdrop& image = *Get<Backdrop>();
  if (below == this) return;
  if (below) return image.ShowLike(*below->Get<Backdrop>());
  if (!mainCamera) return ShowTint();
  image.ShowScene();
}
void RenderTextureBackground::ShowTint() { Get<Backdrop>()->blurred = false; }

// The camera goes on drawing until the picture has been taken, and rests after that. With a tint,
// blurred is false and the camera is left alone.
void RenderTextureBackground::OnLateFrame() {
  const Backdrop& image = *Get<Backdrop>();
  if (mainCamera && image.blurred) mainCamera->SetEnabled(!image.IsTaken());
}
// OnLateFrame no longer runs once this is disabled, so the camera has to be switched on here.
void RenderTextureBackground::OnDisable() {
  if (mainCamera) mainCamera->SetEnabled(true);
}

namespace {
constexpr int WINDOWS_ORDER = 100;  // over HUDs

using Stack = std::vector<Ref<QevWindow>>;
Stack openedWindowsStack;
Stack seenWindows;  // popups too
bool closingAll = false;

// Drops windows that were destroyed before it looks, so the result is a living window or null.
QevWindow* Top() {
  std::erase_if(openedWindowsStack, [](const Ref<QevWindow>& w) { return !w; });
  return openedWindowsStack.empty() ? nullptr : openedWindowsStack.back().Get();
}
void ToggleCityCamera(bool on) {
  if (CityCamera::current) CityCamera::current->ToggleCamera(on);
}
}  // namespace

QevWindow& QevWindow::Of(const Type& type) {
  static std::map<const Type*, Ref<QevWindow>> made;
  static Ref<Canvas> canvas;
  // A reference into a std::map stays valid when other entries are added, even if making this
  // window asks for another one. An entry whose window is gone tests false and is filled anew.
  Ref<QevWindow>& window = made[&type];
  if (window) return *window;
  if (!canvas) canvas = Canvas::Make("Windows", WINDOWS_ORDER);
  Object* layout = Assets::Template("layouts/" + std::string(type.name));
  if (layout) window = World::Get().Instantiate(*layout, canvas->object).Get<QevWindow>();
  if (!window) throw std::runtime_error("no layout for the window " + std::string(type.name));
  return *window;
}

void QevWindow::OnCreate() {
  // It starts hidden. isSeen_ is still false, so OnDisable leaves the stack alone.
  object->SetActive(false);
  if (Object* cross = object->Find("closeButton")) closeButton = cross->Get<VeltrinButton>();
  MakeBackground();
}

bool QevWindow::TryToClose() {
  Pressable* cross = closeButton ? closeButton->Button() : object->GetInChildren<CloseButton>();
  if (!cross || !cross->IsInteractable()) return false;
  Close(false);
  return true;
}

void QevWindow::MakeBackground() {
  Object& behind = World::Get().Create("background", object->Parent());
  behind.SetActive(false);
  // With the window's own index it comes to lie directly behind it.
  behind.SetSiblingIndex(object->SiblingIndex());
  behind.Add<Backdrop>();
  behind.Add<RenderTextureBackground>();
  VeltrinButton& button = behind.Add<VeltrinButton>();
  button.useDefaultAudioClipIfNull = false;
  button.OnClickEvent.Add(this, &QevWindow::HandleBackgroundClicked);
  instancedBackground = behind;
}
RenderTextureBackground* QevWindow::Background() const {
  return instancedBackground ? instancedBackground->Get<RenderTextureBackground>() : nullptr;
}

bool QevWindow::IsOnStack() const {
  return std::any_of(openedWindowsStack.begin(), openedWindowsStack.end(),
                     [this](const Ref<QevWindow>& window) { return window == this; });
}

// The background moves first and the window after it, so the window ends up over its own
// background.
void QevWindow::PutLast() {
  int last = int(object->Parent()->Children().size());
  if (instancedBackground) instancedBackground->SetSiblingIndex(last);
  object->SetSiblingIndex(last);
}
void QevWindow::ComeUp() {
  if (!object->Parent()) return;
  PutLast();
  // One that stays on top is done here. After any other, those that stay on top are moved up
  // again.
  if (staysOnTop) return;
  for (const Ref<QevWindow>& other : seenWindows)
    if (other && other != this && other->staysOnTop) other->PutLast();
}

// Little moves in most of them: the battery is saved until the last of those is gone, be it closed or left behind with
// its scene.
void QevWindow::SetSeen(bool on) {
  isSeen_ = on;
  // Taking itself out first keeps a window from being listed twice, and without empty entries the
  // test below can read each one.
  std::erase_if(seenWindows, [this](const Ref<QevWindow>& w) { return !w || w == this; });
  if (on) seenWindows.emplace_back(this);
  bool rests = std::ranges::any_of(seenWindows, [](const Ref<QevWindow>& w) { return w->m_lowFrameRate; });
  BatterySaving::SetMode(rests ? FrameRateMode::Low : FrameRateMode::None);
}

void QevWindow::Open() {
  QevUIFloat::IgnoreClicks();
  bool isNew = !IsOpened(), comesBack = Top() == this;
  // A stacked window that is seen or comes back keeps its place. Popups and windows with a parent
  // come up each time.
  if (!IsStacked() || (!isSeen_ && !comesBack)) ComeUp();
  // Read before SetActive, as OnEnable puts this window on the stack and it would then find itself
  // instead of the one below.
  QevWindow* below = Top();
  LastToOpen = this;
  OnWindowsOpen.Raise();
  if (isNew && !openSound.empty()) SoundManager::PlayUI(openSound);
  // An Open that comes while Close is still telling its listeners does not activate the object.
  if (!isClosing_) {
    if (Rect* rect = Get<Rect>(); rect && isNew) Motion::Open(*rect);
    object->SetActive(true);
  }
  if (RenderTextureBackground* background = Background()) {
    if (popUpWindow)
      background->ShowTint();
    else
      background->WindowOpened(below ? below->Background() : nullptr);
  }
  OnOpen.Raise();
}

void QevWindow::OnEnable() {
  // Without this a second call would add the handlers twice.
  if (isSeen_) return;
  SetSeen(true);
  if (instancedBackground) instancedBackground->SetActive(true);
  if (parentWindow) parentWindow->OnClose.Add(this, &QevWindow::HandleParentOnClose);
  if (closeButton) closeButton->OnClickEvent.Add(this, &QevWindow::CloseHandler);
  if (!IsStacked() || Top() == this) return;  // it comes back
  // One that closes makes way; it would come back when this one is closed. Whoever was below others comes up.
  std::erase_if(openedWindowsStack, [this](const Ref<QevWindow>& w) { return w && (w->isClosing_ || w == this); });
  QevWindow* covered = Top();
  openedWindowsStack.emplace_back(this);
  // The new window is on the stack already, so the covered one finds another on top in its
  // OnDisable and keeps its place: with A open, opening B gives A, B, and only B is seen. With
  // nothing below, this is the first window and the city camera goes off.
  covered ? covered->CloseTweenFinished() : ToggleCityCamera(false);
}

// Without animation another one follows, or a whole stack goes.
void QevWindow::Close(bool withAnimation) {
  QevUIFloat::IgnoreClicks();
  if (withAnimation && isSeen_ && !closeSound.empty()) SoundManager::PlayUI(closeSound);
  isClosing_ = true;
  // Listeners are told while the window is still active. Parts and windows that belong to it close
  // now, before it goes itself.
  OnWindowsClose.Raise();
  OnClose.Raise();
  CloseTweenFinished();
  if (IsCovered()) LeaveStack();  // it was inactive already, and would come back
}
void QevWindow::CloseTweenFinished() {
  object->SetActive(false);
  isClosing_ = false;
}
// OnDisable runs inside CloseTweenFinished and reads the flag there, so the window keeps its place
// and still counts as opened.
void QevWindow::Hide() {
  isHiding_ = true;
  CloseTweenFinished();
  isHiding_ = false;
}

void QevWindow::OnDisable() {
  if (!isSeen_) return;
  SetSeen(false);
  if (instancedBackground) instancedBackground->SetActive(false);
  if (parentWindow) parentWindow->OnClose.Remove(this, &QevWindow::HandleParentOnClose);
  if (closeButton) closeButton->OnClickEvent.Remove(this, &QevWindow::CloseHandler);
  const QevWindow* top = Top();
  bool isCovered = top && top != this;
  // Only the top window leaves here. One that was just covered, or is hiding, stays on the stack.
  if (IsStacked() && !isCovered && !isHiding_) LeaveStack();
}

// With A, B, C on the stack, closing C opens B. If B does not become active it leaves as well, and
// A has its turn. Closing A from below changes nothing that is seen, as C is still on top. The
// city camera comes back only when the stack is empty.
void QevWindow::LeaveStack() {
  bool wasTop = Top() == this;
  std::erase(openedWindowsStack, Ref<QevWindow>(this));
  if (QevWindow* top = Top()) {
    if (!wasTop || closingAll) return;
    top->OpenFromStack();
    // Opening may have put another window on top or taken this one away; then there is nothing
    // left to do.
    if (Top() != top || top->object->IsActiveSelf()) return;
    return top->LeaveStack();  // what it showed is over by now
  }
  ToggleCityCamera(true);
}

// Closes all, down to whoever waits for an answer: such a tap would not close him either. Popups are on no stack, and
// one may lie below.
void QevWindow::HandleBackgroundClicked(Object&) {
  if (!closeIfBackgroundIsClicked) return;
  // Goes through a copy, because each Close changes seenWindows. Only the popup that was clicked
  // closes with animation.
  for (const Ref<QevWindow>& window : Stack(seenWindows))
    if (window && window->popUpWindow && window->closeIfBackgroundIsClicked) window->Close(window == this);
  // The last match wins, so this is the uppermost window that refuses. With A refusing below B and
  // C, C and B close and A stays.
  Ref<QevWindow> waits;
  for (const Ref<QevWindow>& window : openedWindowsStack)
    if (window && !window->closeIfBackgroundIsClicked) waits = window;
  CloseAll(waits);
  // LeaveStack opens nothing while closingAll is set, so the one that waits has to be brought back
  // here.
  if (waits && waits->IsCovered()) waits->OpenFromStack();
}

void QevWindow::CloseAll(QevWindow* exceptThisOne) {
  closingAll = true;
  OnHideViews.Raise();
  bool isFirst = true;
  // A window that is closing already ends the loop, so it is not closed a second time. Only the
  // first one closes with animation.
  for (QevWindow* top = Top(); top && top != exceptThisOne && !top->isClosing_; top = Top()) {
    top->Close(std::exchange(isFirst, false));
    // Some have a question first, or wait for something: not now.
    if (Top() == top && !top->isClosing_) top->QevWindow::Close(false);
  }
  closingAll = false;
}

bool QevWindow::IsClosingAll() { return closingAll; }
int QevWindow::GetOpenedWindows() {
  // Called for what it removes: destroyed windows must not be counted.
  Top();
  return int(openedWindowsStack.size());
}
QevWindow* QevWindow::GetCurrentOpenedWindow() { return Top(); }
QevWindow* QevWindow::GetUppermost() {
  // The canvas order counts first and the place among siblings second: (100, 1) lies above (0, 9),
  // and (100, 2) above both.
  auto height = [](const QevWindow& window) {
    const Rect* rect = window.Get<Rect>();
    const Canvas* canvas = rect ? rect->GetCanvas() : nullptr;
    return std::pair(canvas ? canvas->order : 0, window.object->SiblingIndex());
  };
  QevWindow* top = nullptr;
  for (const Ref<QevWindow>& window : seenWindows)
    if (window && (!top || height(*window) > height(*top))) top = window;
  return top;
}
bool QevWindow::IsPlayerFree() {
  return GetOpenedWindows() == 0 && !GetUppermost() && !VeltrinButton::IsAnyWorking() && !Pointers::Get().Focused();
}
// Forgets the stack without closing any window or telling a listener.
void QevWindow::Reset() {
  openedWindowsStack.clear();
  closingAll = false;
  QevUIFloat::NextClick = 0;
}

bool BlockInputHelperForWindows::IsBlockingInput() { return blockingWindowsOpened > 0; }
// Two helpers may be counted when this sets the number to 0. Their countedIn_ no longer matches
// the new generation, so OnDisable does not take them off again and the count cannot fall to -2.
void BlockInputHelperForWindows::ResetInputBlock() {
  blockingWindowsOpened = 0;
  ++generation;
}
void BlockInputHelperForWindows::OnEnable() {
  ++blockingWindowsOpened;
  countedIn_ = generation;
  CityCamera* camera = CityCamera::current;
  // Remembers only what it switched off itself, so a camera that could not move before is not set
  // moving by OnDisable.
  if (camera && camera->CanMove()) m_restoreCameraMove = true, camera->SetMove(false);
  if (camera && camera->CanZoom()) m_restoreCameraZoom = true, camera->SetZoom(false);
}
void BlockInputHelperForWindows::OnDisable() {
  if (countedIn_ == generation) --blockingWindowsOpened;
  CityCamera* camera = CityCamera::current;
  if (camera && std::exchange(m_restoreCameraMove, false)) camera->SetMove(true);
  if (camera && std::exchange(m_restoreCameraZoom, false)) camera->SetZoom(true);
}
