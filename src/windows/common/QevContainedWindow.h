#pragma once
#include "windows/common/QevWindow.h"

// A part of a window that opens and closes within it, such as what a tab shows. It is never stacked.
class QevContainedWindow : public Component {
 public:
  DESCRIBED_CLASS(QevContainedWindow)
  void SetparentWindow(QevWindow& parent) { parentWindow = parent; }
  virtual void Open() { object->SetActive(true); }
  virtual void Close(bool withAnimation) { CloseTweenFinished(); }
  void CloseTweenFinished() { object->SetActive(false); }

 protected:
  void OnEnable() override;
  void OnDisable() override;
  Ref<QevWindow> parentWindow;

 private:
  void HandleParentOnClose() { Close(false); }
};
