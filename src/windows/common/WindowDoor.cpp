#include "windows/common/WindowDoor.h"

#include "windows/common/QevWindow.h"

DESCRIBE(WindowDoor) {
  type.Base<Component>();
  FIELDS(window);
}

void WindowDoor::OnStart() {
  auto* button = Get<VeltrinButton>();
  if (!button) return;
  button->OnClickEvent.Add(this, &WindowDoor::OnClick);
  const Type* type = Type::Find(window);
  if (!type || !type->Is(QevWindow::StaticType())) button->SetInteractable(false);
}

void WindowDoor::OnClick(Object&) { QevWindow::Of(*Type::Find(window)).Open(); }
