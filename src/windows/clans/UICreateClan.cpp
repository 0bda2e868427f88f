/*
 * Runs one form for two deeds: whether the player has a clan decides the labels, the cancel button
 * and, at the press, whether the form changes that clan or founds a new one. Success and cancel
 * both lead back to the popup's first panel.
 */
#include "windows/clans/UICreateClan.h"

#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "windows/clans/UIClanPopup.h"
#include "windows/common/AwaitedAnswer.h"

DESCRIBE(UICreateClan) {
  type.Base<Component>();
  FIELDS(form, createButton, cancelButton);
}

void UICreateClan::OnCreate() {
  auto& create = *createButton->Get<VeltrinButton>();
  // Checked at each change of the form, so a clan without a name cannot be sent.
  form->onChange.Add(this, [this, &create] { create.SetInteractable(form->IsNamed()); });
  create.OnClickEvent.Add(this, &UICreateClan::OnCreateButton);
  cancelButton->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<UIClanPopup>().RefreshContent(); });
}

void UICreateClan::OnEnable() {
  cancelButton->object->SetActive(Clan::HasClan());
  createButton->label = Words::Key(Clan::HasClan() ? "CLAN_SAVE" : "CLAN_FOUND");
  form->Show();
}

void UICreateClan::OnCreateButton(Object& pressed) {
  ClanForm written = form->Read();
  // "#Wolves" becomes "Wolves": a search that begins with '#' looks for an id, and would miss such
  // a name.
  std::erase(written.teamName, '#');
  auto answer = AwaitedAnswer::To(pressed, [] { QevWindow::Of<UIClanPopup>().RefreshContent(); });
  Clan::HasClan() ? Clan::ModifyClanData(written, answer) : Clan::CreateClan(written, answer);
}
