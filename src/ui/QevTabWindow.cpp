/*
 * Keeps the content of a window in step with its tabs. Opening calls OnTab in any case, a press
 * only when it changes the tab; a grid window answers by emptying its grid and loading the chosen
 * category. Both paths share lastButtonIndex.
 */
#include "ui/QevTabWindow.h"

DESCRIBE(QevTabWindow) { type.Base<QevWindow>(); }
DESCRIBE(QevGridWindow) {
  type.Base<QevTabWindow>();
  FIELDS(gridTransform);
}

void QevTabWindow::OnCreate() {
  QevWindow::OnCreate();
  for (Tab* tab : object->GetAllInChildren<Tab>(true)) {
    buttons.emplace_back(tab);
    tab->onPress.Add(this, &QevTabWindow::ButtonClickedHandler);
  }
}
Tab* QevTabWindow::GetButton(int index) const {
  return index >= 0 && index < int(buttons.size()) ? buttons[size_t(index)].Get() : nullptr;
}

void QevTabWindow::Open(int tab) {
  // Set before Choose, so that a press raised by it would find no change and OnTab still runs
  // once.
  lastButtonIndex = tab;
  if (Tab* button = GetButton(tab)) button->Choose();
  OnTab(tab);
  QevWindow::Open();
}
void QevTabWindow::ButtonClickedHandler(Pressable& source) {
  auto pressed = std::find_if(buttons.begin(), buttons.end(), [&](auto& tab) { return tab.Get() == &source; });
  int index = int(pressed - buttons.begin());
  if (std::exchange(lastButtonIndex, index) != index) OnTab(index);
}

void QevGridWindow::Close(bool withAnimation) {
  QevTabWindow::Close(withAnimation);
  CleanGrid();
}
void QevGridWindow::ReloadGrid() {
  CleanGrid();
  LoadGrid(lastButtonIndex);
}
void QevGridWindow::CleanGrid() {
  // Runs over a copy, so the loop holds even if Destroy alters the list.
  if (gridTransform)
    for (Object* item : std::vector(gridTransform->object->Children())) item->Destroy();
}
