#pragma once
#include "engine/ui/rect.h"
#include "windows/common/VeltrinButton.h"

class CameraView;

// What stands behind a window: the scene as it was when the first window opened, blurred, or a dark tint. As long as
// that picture is seen, and no longer, the scene itself is not drawn.
class RenderTextureBackground : public Component {
 public:
  DESCRIBED_CLASS(RenderTextureBackground)
  // With the picture behind the window below, no new one is taken.
  void WindowOpened(const RenderTextureBackground* below);
  void ShowTint();

 protected:
  void OnLateFrame() override;
  void OnDisable() override;

 private:
  Ref<CameraView> mainCamera;
};

// The base of every window of the game; it stands on the root of the window's layout. Opened windows form a stack of
// which only the top one is seen; closing it brings back the one below, and whoever is closed below others is gone as
// well. Popups and windows with a parent stay outside the stack. What opens lies over all that is there already.
class QevWindow : public Component {
 public:
  // The scene's one window of that class, opened or not. It is made from the layout of the same name when first asked
  // for.
  template <class T>
  static T& Of() {
    return static_cast<T&>(Of(T::StaticType()));
  }
  static QevWindow& Of(const Type& type);

  Event<> OnClose, OnOpen;
  static Event<> OnWindowsOpen, OnWindowsClose;  // of any window
  static inline Ref<QevWindow> LastToOpen;       // the one that OnWindowsOpen tells of
  static Event<> OnHideViews;                    // whatever is no window closes too

  DESCRIBED_CLASS(QevWindow)

  virtual void Open();
  virtual void OpenFromStack() { Open(); }
  // Those that move out of sight do so first and call CloseTweenFinished at the end.
  virtual void Close(bool withAnimation);
  void CloseTweenFinished();
  // Closes with it, and is never stacked.
  void SetParentWindow(QevWindow* window) { parentWindow = window; }
  void Hide();        // stays on the stack
  bool TryToClose();  // false when the player has no cross for it, or may not press it
  virtual void HandleBackgroundClicked(Object& source);
  void ToggleCloseIfBackgroundClicked(bool toggle) { closeIfBackgroundIsClicked = toggle; }
  bool IsOpened() const { return isSeen_ || IsOnStack(); }  // until it is closed, also while another window covers it
  bool IsSeen() const { return isSeen_; }
  bool IsClosing() const { return isClosing_; }
  virtual bool ShowsCounters() const { return true; }         // of what is paid with in it
  bool IsCovered() const { return !isSeen_ && IsOnStack(); }  // by the window above it

  static void CloseAll(QevWindow* exceptThisOne = nullptr);
  static bool IsClosingAll();
  static int GetOpenedWindows();
  static QevWindow* GetCurrentOpenedWindow();
  static QevWindow* GetUppermost();  // popups too, which are on no stack
  // Nothing is open, pressed or being written: what opens by itself now disturbs nobody.
  static bool IsPlayerFree();
  static void Reset();

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

  bool m_lowFrameRate = true;
  bool popUpWindow = false;
  bool staysOnTop = false;  // also over what opens later
  std::string openSound = "window-open", closeSound = "window-close";
  bool closeIfBackgroundIsClicked = true;
  Ref<QevWindow> parentWindow;
  Ref<VeltrinButton> closeButton;  // named so in the layout
  Ref<Object> instancedBackground;

 private:
  void CloseHandler(Object&) { Close(true); }
  void CloseByPress() { Close(true); }
  void HandleParentOnClose() { Close(false); }
  void MakeBackground();
  void ComeUp();
  void PutLast();
  void SetSeen(bool on);
  void LeaveStack();
  RenderTextureBackground* Background() const;
  bool IsStacked() const { return !popUpWindow && !parentWindow; }
  bool IsOnStack() const;
  // Nothing else tells where a window stands: the stack itself does.
  bool isSeen_ = false, isClosing_ = false, isHiding_ = false;
};

// Keeps the camera over the city still while its object is there.
class BlockInputHelperForWindows : public Component {
 public:
  static bool IsBlockingInput();
  static void ResetInputBlock();  // those that are there no longer count
  DESCRIBED_CLASS(BlockInputHelperForWindows)

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  static inline int blockingWindowsOpened = 0;
  static inline int generation = 0;
  int countedIn_ = -1;
  bool m_restoreCameraMove = false, m_restoreCameraZoom = false;
};
