/*
 * Switches a window between a page for clan members and one for everybody else. hasClan remembers
 * which page is up: a change of the clan that leaves it true or false only renews title and edit
 * button, while joining or leaving goes through RefreshContent, which starts the page afresh. The
 * button that opens the window is here too, and is shown only to those who have a clan or its
 * hall.
 */
#include "windows/clans/UIClanPopup.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/ui/surface.h"
#include "online/QevOnlineManager.h"
#include "rules/city/buildings/ClanBuilding.h"
#include "rules/clans/Clan.h"

DESCRIBE(UIClanPopup) {
  type.Base<QevWindow>();
  FIELDS(inClanRoot, noClanRoot, panelRoot, inClanToggle, noClanToggle, editButton);
}
DESCRIBE(UIClanButton) { type.Base<Component>(); }

void UIClanPopup::OnCreate() {
  QevWindow::OnCreate();
  Clan::OnChanged.Add(this, &UIClanPopup::HandleClanChanged);
}

void UIClanPopup::Open() {
  // Clans look at what he has reached by now.
  if (QevOnlineManager::Instance) QevOnlineManager::Instance->UpdatePlayerStatistics();
  QevWindow::Open();
  RefreshContent();
}
void UIClanPopup::OpenFromStack() {
  // The window must be open first, or HandleClanChanged returns at once. Going through it keeps
  // the panel he left, if he still has or still lacks a clan.
  QevWindow::Open();
  HandleClanChanged();
}

void UIClanPopup::RefreshContent() {
  // Set before ShowClan, which reads Clan::Current() on the strength of it.
  hasClan = Clan::HasClan();
  inClanRoot->SetActive(hasClan);
  noClanRoot->SetActive(!hasClan);
  ShowClan();
  // Before the tab is chosen, or the panel it brings up would be closed again.
  CloseAllPanels();
  (hasClan ? inClanToggle : noClanToggle)->Choose();
}

// What he reads or writes stays under his hands, unless his clan has come or gone.
void UIClanPopup::HandleClanChanged() {
  if (!IsOpened()) return;
  hasClan == Clan::HasClan() ? ShowClan() : RefreshContent();
}

void UIClanPopup::ShowClan() {
  Get<Panel>()->title = hasClan ? Words::Name(Clan::Current()->teamName) : Words::Key("CLAN_FIND_TITLE");
  editButton->object->SetActive(Clan::IsMaster());
}

void UIClanPopup::CloseAllPanels() {
  for (Object* panel : panelRoot->Children()) panel->SetActive(false);
}

// Nobody meets clans before his city has their hall.
void UIClanButton::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<UIClanPopup>().Open(); });
  const GameData* game = CurrentGame::gameData.get();
  auto isHall = [](auto& building) { return building.second->originalPrefab == ClanBuilding::BONUS_DATA_BUILDING_ID; };
  object->SetActive(Clan::HasClan() || (game && std::ranges::any_of(game->buildings, isHall)));
}

void UIClanButton::OnFrame() {
  auto& button = *Get<VeltrinButton>();
  // Being equal means being wrong here: a button that can be pressed while a request runs is
  // switched off, one that cannot while none runs is switched on. Otherwise nothing is set.
  if (button.IsInteractable() == Clan::IsRequestRunning()) button.SetInteractable(!Clan::IsRequestRunning());
}
