/*
 * Selects the category, which fills the grid, before the window is shown, and empties the grid
 * after closing.
 */
#include "windows/common/QevGridWindow.h"

DESCRIBE(QevGridWindow) {
  type.Base<QevTabWindow>();
  FIELDS(gridTransform);
}

void QevGridWindow::Open(int category) {
  Select(category);
  QevWindow::Open();
}
void QevGridWindow::Close(bool withAnimation) {
  QevTabWindow::Close(withAnimation);
  CleanGrid();
}
void QevGridWindow::ReloadGrid() {
  CleanGrid();
  LoadGrid(lastButtonIndex);
}
// Goes through a copy, as destroying items may change the list of children.
void QevGridWindow::CleanGrid() {
  if (gridTransform)
    for (Object* item : std::vector(gridTransform->object->Children())) item->Destroy();
}
