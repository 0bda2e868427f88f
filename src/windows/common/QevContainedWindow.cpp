/*
 * Closes the part without animation when its parent window closes, and listens for that only while
 * it is enabled.
 */
#include "windows/common/QevContainedWindow.h"

DESCRIBE(QevContainedWindow) { type.Base<Component>(); }

void QevContainedWindow::OnEnable() {
  if (parentWindow) parentWindow->OnClose.Add(this, &QevContainedWindow::HandleParentOnClose);
}
void QevContainedWindow::OnDisable() {
  if (parentWindow) parentWindow->OnClose.Remove(this, &QevContainedWindow::HandleParentOnClose);
}
