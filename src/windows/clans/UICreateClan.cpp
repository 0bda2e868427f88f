#include "windows/clans/UICreateClan.h"

#include "core/sound/SoundManager.h"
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
  form->onChange.Add(this, [this, &create] { create.SetInteractable(form->IsNamed()); });
  form->onNewBanner.Add(this, [this](Object& pressed) { OnCreateButton(pressed, true); });
  create.OnClickEvent.Add(this, [this](Object& pressed) { OnCreateButton(pressed, false); });
  cancelButton->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<UIClanPopup>().RefreshContent(); });
}

void UICreateClan::OnEnable() {
  cancelButton->object->SetActive(Clan::HasClan());
  createButton->label = Words::Key(Clan::HasClan() ? "CLAN_SAVE" : "CLAN_FOUND");
  form->Show();
}

// A new banner takes along what else is written, and leaves him at his form.
void UICreateClan::OnCreateButton(Object& pressed, bool staysHere) {
  ClanForm written = form->Read();
  std::erase(written.teamName, '#');
  bool isNew = !Clan::HasClan();
  auto answer = AwaitedAnswer::To(pressed, [staysHere, isNew] {
    if (isNew) SoundManager::PlayUI("clan-join");
    if (!staysHere) QevWindow::Of<UIClanPopup>().RefreshContent();
  });
  isNew ? Clan::CreateClan(written, answer) : Clan::ModifyClanData(written, answer);
}
