/*
 * Pairs tabs with contained windows by the order in which both are found among the children. A
 * press goes through ButtonClickedHandler to Select, which closes the part shown so far, opens the
 * one with the same index and then calls OnTab. Open selects as well, after the window itself has
 * opened.
 */
#include "windows/common/QevTabWindow.h"

#include "engine/ui/scroll_view.h"

DESCRIBE(QevTabWindow) { type.Base<QevWindow>(); }

void QevTabWindow::OnCreate() {
  QevWindow::OnCreate();
  for (Tab* tab : object->GetAllInChildren<Tab>(true)) {
    buttons.emplace_back(tab);
    tab->onPress.Add(this, &QevTabWindow::OnPressed);
  }
  for (QevContainedWindow* window : object->GetAllInChildren<QevContainedWindow>(true)) {
    windows.emplace_back(window);
    window->SetparentWindow(*this);
    window->object->SetActive(false);
  }
}

Tab* QevTabWindow::GetButton(int index) const {
  return index >= 0 && index < int(buttons.size()) ? buttons[size_t(index)].Get() : nullptr;
}
int QevTabWindow::GetButtonIndex(const Object& source) const {
  auto isIt = [&](const Ref<Tab>& tab) { return tab && tab->object == &source; };
  return int(std::find_if(buttons.begin(), buttons.end(), isIt) - buttons.begin());
}
QevContainedWindow* QevTabWindow::GetWindow(int index) const {
  return index >= 0 && index < int(windows.size()) ? windows[size_t(index)].Get() : nullptr;
}

void QevTabWindow::Open(int tab) {
  QevWindow::Open();
  Select(tab);
}
void QevTabWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  // The member is emptied before the call, so it no longer names a part that is closing.
  if (QevContainedWindow* window = std::exchange(activeWindow, {})) window->Close(withAnimation);
  ShowListsFromStart();
}

// Tabs may share a list: where one was left says nothing of another.
void QevTabWindow::ShowListsFromStart() {
  for (ScrollView* list : object->GetAllInChildren<ScrollView>(true)) list->SetOffset(0);
}

void QevTabWindow::Select(int tab) {
  // The index is stored first because OnTab may read it, as ReloadGrid does. Choosing the same tab
  // again leaves its lists where they are.
  if (std::exchange(lastButtonIndex, tab) != tab) ShowListsFromStart();
  if (Tab* button = GetButton(tab)) button->Choose();
  QevContainedWindow* window = GetWindow(tab);
  // A tab without a contained window still closes the one before it, and activeWindow becomes
  // empty.
  if (activeWindow && activeWindow != window) activeWindow->Close(false);
  activeWindow = window;
  if (window) window->Open();
  OnTab(tab);
}
void QevTabWindow::ButtonClickedHandler(Object& source) {
  if (int index = GetButtonIndex(source); index != lastButtonIndex) Select(index);
}
