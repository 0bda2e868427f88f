/*
 * Looks up the window's type by its name and sends the button's press there. With a level set, the
 * object's visibility is worked out anew on creation, at scene start and after building level-ups.
 */
#include "windows/common/WindowDoor.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/city/CityManager.h"
#include "windows/common/QevWindow.h"

DESCRIBE(WindowDoor) {
  type.Base<Component>();
  FIELDS(window, fromHeadquarters);
}

void WindowDoor::OnCreate() {
  // With 0 or less the door has no condition and listens to nothing.
  if (fromHeadquarters <= 0) return;
  ShowIfOpen();
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { OnCity(); });
}
void WindowDoor::OnCity() {
  ShowIfOpen();
  if (CityManager* city = CityManager::Instance) city->OnBuildingLevelUp.Add(this, [this](Building&) { ShowIfOpen(); });
}
void WindowDoor::ShowIfOpen() {
  const auto& game = CurrentGame::gameData;
  // Without game data the door stays hidden too.
  object->SetActive(game && game->GetHqLevel() >= fromHeadquarters);
}

void WindowDoor::OnStart() {
  auto* button = Get<VeltrinButton>();
  if (!button) return;
  button->OnClickEvent.Add(this, &WindowDoor::OnClick);
  const Type* type = Type::Find(window);
  // OnClick relies on this check: it dereferences what Find returns without looking.
  if (!type || !type->Is(QevWindow::StaticType())) button->SetInteractable(false);
}

void WindowDoor::OnClick(Object&) { QevWindow::Of(*Type::Find(window)).Open(); }
