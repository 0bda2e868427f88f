#pragma once
#include "engine/ui/tab.h"
#include "windows/common/QevContainedWindow.h"

// A window with tabs. It opens with the first one, or where it was when it comes back from below another window. Each
// tab shows the contained window that stands in the same order; plain pages follow their tabs by themselves.
class QevTabWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(QevTabWindow)
  void Open() override { Open(0); }
  void OpenFromStack() override { Open(lastButtonIndex); }
  virtual void Open(int tab);
  void Close(bool withAnimation) override;

  Tab* GetButton(int index) const;
  int GetButtonIndex(const Object& source) const;  // their number when it is none of them
  QevContainedWindow* GetWindow(int index) const;
  void ButtonClickedHandler(Object& source);  // chooses a tab as the player would

 protected:
  void OnCreate() override;
  void Select(int tab);
  void ShowListsFromStart();
  virtual void OnTab(int index) {}  // chosen by the player or by opening
  int lastButtonIndex = 0;

 private:
  void OnPressed(Pressable& source) { ButtonClickedHandler(*source.object); }
  std::vector<Ref<Tab>> buttons;
  std::vector<Ref<QevContainedWindow>> windows;
  Ref<QevContainedWindow> activeWindow;
};
