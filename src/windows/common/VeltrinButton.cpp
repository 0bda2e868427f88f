/*
 * Turns a press into a click that follows a short animation. OnClick tests whether the button may
 * act, tells the others through DisableClickEvent and starts sound and punch; RunAction then frees
 * the others and raises OnClickEvent. Each enabled button hears these events and blocks itself
 * while another one works. The rest is the common press sound with a least gap, a button that
 * reports drags, and GestureController, whose shared state holds presses back by time.
 */
#include "windows/common/VeltrinButton.h"

#include "core/LandDrag.h"
#include "core/sound/SoundManager.h"
#include "engine/ui/image.h"
#include "engine/ui/ui.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"
#include "windows/common/UISignals.h"

Event<Pressable&> VeltrinButtonDisable::DisableClickEvent;
Event<Pressable&> VeltrinButtonDisable::EnableClickEvent;

DESCRIBE(VeltrinButton) {
  type.Base<Component>();
  FIELDS(audioClip, useDefaultAudioClipIfNull, colorTintGreyOnDisable, _blockAnimation, stringCategory, stringName);
}

namespace {
constexpr float PUNCH = 0.25f;  // how much larger, and for how long
}

Pressable* VeltrinButton::Button() const { return Get<Pressable>(); }

bool VeltrinButton::IsInteractable() const {
  Pressable* button = Button();
  return button && button->IsInteractable();
}
void VeltrinButton::SetInteractable(bool on) {
  if (Pressable* button = Button()) button->interactable = on;
  SwitchMaterial(on);
}
void VeltrinButton::SwitchMaterial(bool interactable) {
  if (!colorTintGreyOnDisable) return;
  for (Image* image : object->GetAllInChildren<Image>(true)) image->grey = interactable ? 0 : 1;
}

void VeltrinButton::OnEnable() {
  button_ = Button();
  if (Pressable* button = Button()) {
    button->onPress.Add(this, &VeltrinButton::OnPressed);
    // Where the press itself has handlers, or a parent wants it at once, the click does not wait
    // for the animation either.
    if (button->HasBoundHandlers() || object->GetInParents<PressesAtOnce>()) _blockAnimation = true;
  }
  VeltrinButtonDisable::DisableClickEvent.Add(this, &VeltrinButton::OnOtherWorks);
  VeltrinButtonDisable::EnableClickEvent.Add(this, &VeltrinButton::OnOtherIsDone);
  Reset();
}
void VeltrinButton::OnDisable() {
  // OnClick switched this off, and RunAction will not switch it on again: after Reset the end of
  // the tween finds _working false.
  if (_working) Pointers::Get().severalFingers = true;
  Reset();
  if (Pressable* button = Button()) button->onPress.Remove(this, &VeltrinButton::OnPressed);
  VeltrinButtonDisable::DisableClickEvent.Remove(this, &VeltrinButton::OnOtherWorks);
  VeltrinButtonDisable::EnableClickEvent.Remove(this, &VeltrinButton::OnOtherIsDone);
}

// Whoever is destroyed while he works lets the others go, too.
void VeltrinButton::Reset() {
  _working = _blockedByAnother = false;
  if (button_) VeltrinButtonDisable::EnableClickEvent.Raise(*button_);
}
// The event also reaches the button that raised it, which must not block itself.
void VeltrinButton::OnOtherWorks(Pressable& other) {
  if (&other != Button()) _blockedByAnother = true;
}
void VeltrinButton::OnOtherIsDone(Pressable& other) {
  if (&other != Button()) _blockedByAnother = false;
}

// Rest(1) at second 10 refuses clicks until 11. A click whose animation is still running is
// dropped by LetGo.
void VeltrinButton::Rest(float seconds) {
  restsSince_ = World::Get().screen.time;
  restsUntil_ = restsSince_ + seconds;
  LetGo(false);
}
void VeltrinButton::TakeNext() { LetGo(true); }
void VeltrinButton::LetGo(bool isNext) {
  Pointers::Get().TreatAsNew(*object, isNext);
  if (!_working) return;
  Pointers::Get().severalFingers = true;
  Reset();
}

bool VeltrinButton::IsResting(const Seen& control) {
  const VeltrinButton* button = control.object->Get<VeltrinButton>();
  return (button && World::Get().screen.time < button->restsUntil_) ||
         Pointers::Get().IsSecondTap(Ui::Get().ToPixel(control.area.Middle()));
}

void VeltrinButton::OnClick() {
  // After Rest(1) at 10, a finger whose taps go back to 9.8 and that taps at 10.9 moves the end to
  // 10.9 plus QuickTaps::SECONDS, if that is later than 11. For taps that began at 10.2 the end
  // stays at 11.
  double now = World::Get().screen.time;
  // A finger that was there before taps on without looking. One that comes here means the button.
  if (now < restsUntil_ && Pointers::Get().Taps().Since() < restsSince_)
    restsUntil_ = std::max(restsUntil_, now + QuickTaps::SECONDS);
  if (!IsInteractable() || _working || _blockedByAnother || now < restsUntil_) return;
  if (LandDrag::WasLastPress()) return;
  // The signal goes out at once, while OnClickEvent waits for RunAction.
  if (!stringCategory.empty() && !stringName.empty()) UISignals::Send(stringCategory, stringName);
  VeltrinButtonDisable::DisableClickEvent.Raise(*Button());
  _working = true;
  Pointers::Get().severalFingers = false;
  if (audioClip)
    SoundManager::PlayUI(audioClip);
  else if (useDefaultAudioClipIfNull)
    DefaultButtonSound::Play();
  if (_blockAnimation) return RunAction();
  // By the end of the tween the button may be destroyed or reset; alive and _working stand for
  // these two cases.
  Tweens::PunchScale(*object, vec3(PUNCH), PUNCH, 1, 0).OnKill([this, alive = Ref(this)] {
    if (alive && _working) RunAction();
  });
}

// The click is raised last. Its handlers may close the window or use other buttons, and by then
// nothing is blocked and no member is needed any more.
void VeltrinButton::RunAction() {
  _working = false;
  Pointers::Get().severalFingers = true;
  VeltrinButtonDisable::EnableClickEvent.Raise(*Button());
  OnClickEvent.Raise(*object);
}

void VeltrinButton::OnPointerDown(const PointerEvent&) {
  if (!IsInteractable()) return;
  OnPointerDownEvent.Raise(*object);
  OnPointerPressEvent.Raise(*object, true);
}
// A button that is made uninteractable while it is held reports no release, so a listener can't
// count on one after each press.
void VeltrinButton::OnPointerUp(const PointerEvent&) {
  if (!IsInteractable()) return;
  OnPointerUpEvent.Raise(*object);
  OnPointerPressEvent.Raise(*object, false);
}
void VeltrinButton::OnPointerCancel(const PointerEvent&) {
  if (IsInteractable()) OnCancelEvent.Raise(*object);
}

DESCRIBE(DefaultButtonSound) { type.Base<Component>(); }

void DefaultButtonSound::OnEnable() {
  if (Pressable* button = Get<Pressable>()) button->onPress.Add(this, &DefaultButtonSound::OnPressed);
}
void DefaultButtonSound::OnDisable() {
  if (Pressable* button = Get<Pressable>()) button->onPress.Remove(this, &DefaultButtonSound::OnPressed);
}
void DefaultButtonSound::Play() {
  constexpr double LEAST_GAP = 0.1;
  static double lastReproduceSecond = -1;
  double now = World::Get().screen.time;
  // After a sound at 5.0 one at 5.05 is left out and one at 5.2 is played. If the clock has
  // started again and shows 0.3, the first test fails and the sound is played.
  if (now >= lastReproduceSecond && now - lastReproduceSecond < LEAST_GAP) return;
  lastReproduceSecond = now;
  SoundManager::PlayUI(AssetRef<SoundClip>(std::string(DEFAULT_CLIP)));
}

DESCRIBE(DragButton) { type.Base<Component>(); }

void DragButton::OnPointerDown(const PointerEvent&) { OnPointerPressEvent.Raise(*object, true); }
void DragButton::OnPointerUp(const PointerEvent&) { OnPointerPressEvent.Raise(*object, false); }
void DragButton::OnDrag(const PointerEvent& e) { OnDragEvent.Raise(*object, Ui::Get().ToPixel(e.moved)); }

namespace {
struct Gestures {
  bool input = true, drag = true, waiting = false;
  // nextPress does not start at 0, so single presses are refused for that first stretch of screen
  // time too.
  double nextPress = GestureController::k_buttonPressDeltaTime, nextFrame = 0;
} gestures;
}  // namespace

void GestureController::EnableInput(bool on) { gestures.input = on; }
void GestureController::EnableDrag(bool on) { gestures.drag = on; }
bool GestureController::CanDrag() { return gestures.drag; }
bool GestureController::WaitingForScreens() { return gestures.waiting; }
void GestureController::SetWaitingForScreens(bool waiting) {
  // Only the change from waiting to not waiting starts the pause; saying false again does not
  // prolong it.
  if (gestures.waiting && !waiting) gestures.nextFrame = World::Get().screen.time + k_nextFrameTime;
  gestures.waiting = waiting;
}
// It doesn't only ask: each true answer starts the gap before the next press, so call it once for
// a press. allowMultitouch passes over that gap, but not over disabled input, waiting or the pause
// after it.
bool GestureController::CanPressButton(float delay, bool allowMultitouch) {
  double now = World::Get().screen.time;
  if (!gestures.input || gestures.waiting || now < gestures.nextFrame) return false;
  if (now < gestures.nextPress && !allowMultitouch) return false;
  gestures.nextPress = now + k_buttonPressDeltaTime + delay;
  return true;
}
