#pragma once
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/ui/pressable.h"
#include "engine/ui/reader.h"

// Through these two events buttons block and release each other.
struct VeltrinButtonDisable {
  static Event<Pressable&> DisableClickEvent;  // a press was accepted
  static Event<Pressable&> EnableClickEvent;
};

// For windows whose buttons act at once, without the punch.
struct PressesAtOnce {
  virtual ~PressesAtOnce() = default;
};

// The button of every window: stands beside a control that can be pressed and lets one press through at a time.
// While a button sinks and springs back and does its work, all others ignore what they get.
class VeltrinButton : public Component, public PointerHandler {
 public:
  static constexpr float FIRST_LOOK = 1;  // seconds in which something new on it can have been read
  Event<Object&> OnClickEvent;            // the button's action
  Event<Object&> OnPointerDownEvent, OnPointerUpEvent, OnCancelEvent;
  Event<Object&, bool> OnPointerPressEvent;  // down or up

  AssetRef<SoundClip> audioClip;
  bool useDefaultAudioClipIfNull = true;
  bool colorTintGreyOnDisable = true;
  std::string stringCategory, stringName;  // a signal for each accepted press
  DESCRIBED_CLASS(VeltrinButton)

  Pressable* Button() const;
  bool IsInteractable() const;
  void SetInteractable(bool on);
  void SwitchMaterial(bool interactable);  // the grey look of all its pictures
  // It does something else from now on: the press that it works on and a second tap meant what stood there before.
  // Where that can't be taken back, it takes none at all for so long, until it can have been read.
  void Rest(float seconds = 0);
  void TakeNext();  // it does the same with the next of a row
  // Whether a control takes no press yet; for scripts, which would press at once.
  static bool IsResting(const Seen& control);
  // One was pressed, and what it does is still to come: nothing else should open by itself meanwhile.
  static bool IsAnyWorking() { return !Pointers::Get().severalFingers; }

  void OnPointerDown(const PointerEvent& e) override;
  void OnPointerUp(const PointerEvent& e) override;
  void OnPointerCancel(const PointerEvent& e) override;

 protected:
  virtual void OnClick();
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnPressed(Pressable&) { OnClick(); }
  void OnOtherWorks(Pressable& other);
  void OnOtherIsDone(Pressable& other);
  void Reset();
  void RunAction();
  void LetGo(bool isNext);
  Pressable* button_ = nullptr;  // also while the object is being destroyed
  double restsSince_ = 0, restsUntil_ = 0;
  bool _working = false;
  bool _blockedByAnother = false;
  bool _blockAnimation = false;
};

// The click of plain controls that are no VeltrinButton; a burst of them sounds once.
class DefaultButtonSound : public Component {
 public:
  static constexpr const char* DEFAULT_CLIP = "sounds/GeneralClick";
  static void Play();
  DESCRIBED_CLASS(DefaultButtonSound)

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnPressed(Pressable&) { Play(); }
};

// A surface that is pressed and dragged, such as a model that turns under the finger.
class DragButton : public Component, public PointerHandler {
 public:
  Event<Object&, bool> OnPointerPressEvent;
  Event<Object&, vec2> OnDragEvent;  // in pixels since the last one
  DESCRIBED_CLASS(DragButton)

  void OnPointerDown(const PointerEvent& e) override;
  void OnPointerUp(const PointerEvent& e) override;
  bool TakesDrag(const PointerEvent& e) override { return true; }
  void OnDrag(const PointerEvent& e) override;
};

// Lets presses and drags through, or not, for whoever handles them by hand.
namespace GestureController {
constexpr float k_buttonPressDeltaTime = 0.25f;
constexpr float k_nextFrameTime = 0.06f;
void EnableInput(bool on);
void EnableDrag(bool on);
bool CanDrag();
bool WaitingForScreens();
void SetWaitingForScreens(bool waiting);
bool CanPressButton(float delay, bool allowMultitouch);  // yes counts as a press: the next one waits for a moment
}  // namespace GestureController
