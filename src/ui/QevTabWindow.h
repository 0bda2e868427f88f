#pragma once
#include "engine/ui/tab.h"
#include "ui/QevWindow.h"

// A window with tabs. It opens with the first one, or where it was when it comes back from below another window. Pages
// of the layout follow their tabs by themselves; a component on a page is enabled with it.
class QevTabWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(QevTabWindow)
  void Open() override { Open(0); }
  void OpenFromStack() override { Open(lastButtonIndex); }
  virtual void Open(int tab);
  Tab* GetButton(int index) const;

 protected:
  void OnCreate() override;
  virtual void OnTab(int index) {}  // chosen by the player or by opening
  int lastButtonIndex = 0;

 private:
  void ButtonClickedHandler(Pressable& source);
  std::vector<Ref<Tab>> buttons;
};

// One whose tabs are categories of a grid, which its class fills.
class QevGridWindow : public QevTabWindow {
 public:
  DESCRIBED_CLASS(QevGridWindow)
  void Close(bool withAnimation) override;
  void ReloadGrid();

 protected:
  void OnTab(int) override { ReloadGrid(); }
  virtual void LoadGrid(int category) {}
  virtual void CleanGrid();  // by default all that the grid holds
  Ref<Rect> gridTransform;   // where its items go
};
