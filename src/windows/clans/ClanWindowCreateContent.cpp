/*
 * Runs the form that founds a clan or changes the player's own, with Clan::HasClan() choosing
 * between the two at each step. Initialize wires the buttons in the window's foot, Show sets them
 * anew, and a change in the form goes through RefreshButton before CreateEditClan can send it.
 */
#include "windows/clans/ClanWindowCreateContent.h"

#include "rules/clans/server/ClanRequests.h"
#include "windows/common/AwaitedAnswer.h"

DESCRIBE(ClanWindowCreateContent) {
  type.Base<ClanWindowBaseContent>();
  FIELDS(form);
}

void ClanWindowCreateContent::Initialize(ClanWindow& window) {
  ClanWindowBaseContent::Initialize(window);
  form->onChange.Add(this, &ClanWindowCreateContent::RefreshButton);
  createClanButton = window.object->Find("createClanButton")->Get<Button>();
  cancelButton = window.object->Find("cancelButton")->Get<Button>();
  createClanButton->Get<VeltrinButton>()->OnClickEvent.Add(this, &ClanWindowCreateContent::CreateEditClan);
  cancelButton->Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) { mainWindow->MyClanState(); });
}

void ClanWindowCreateContent::Show() {
  cancelButton->object->SetActive(Clan::HasClan());
  mainWindow->object->Find("changeLater")->Get<Text>()->alpha = Clan::HasClan() ? 0 : 1;
  createClanButton->label = Words::Key(Clan::HasClan() ? "CLAN_SAVE" : "CLAN_FOUND");
  // Comes before form->Show(), so that a change the form reports while it is being filled is not
  // undone here.
  createClanButton->Get<VeltrinButton>()->SetInteractable(false);
  form->Show();
}

void ClanWindowCreateContent::RefreshButton() {
  auto& button = *createClanButton->Get<VeltrinButton>();
  if (Clan::HasClan())
    button.SetInteractable(form->IsNamed());
  else if (form->HasName() && form->HasDescription())
    button.SetInteractable(true);
}

void ClanWindowCreateContent::CreateEditClan(Object& pressed) {
  // One answer serves both requests, as both lead to the clan's own page.
  auto answer = AwaitedAnswer::To(pressed, [this] { mainWindow->MyClanState(); });
  Clan::HasClan() ? Clan::ModifyClanData(form->Read(), answer) : Clan::CreateClan(form->Read(), answer);
}
