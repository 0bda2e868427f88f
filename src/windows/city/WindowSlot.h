#pragma once
#include "windows/common/QevWindow.h"

// One window of a HUD, made when it is first needed.
template <class T>
class WindowSlot {
 public:
  T& operator*() const { return QevWindow::Of<T>(); }
  T* operator->() const { return &**this; }
};
