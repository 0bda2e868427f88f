#pragma once
#include "windows/common/QevTabWindow.h"

// A window whose tabs are categories of a grid, which its class fills. It is filled before it opens, and begins with
// the first one also when it comes back from below another window.
class QevGridWindow : public QevTabWindow {
 public:
  DESCRIBED_CLASS(QevGridWindow)
  using QevTabWindow::Open;
  void Open(int category) override;
  void OpenFromStack() override { Open(); }
  void Close(bool withAnimation) override;
  void ReloadGrid();

 protected:
  void OnTab(int) override { ReloadGrid(); }
  virtual void LoadGrid(int category) {}
  virtual void CleanGrid();  // by default all that the grid holds
  Ref<Rect> gridTransform;   // where its items go
};
