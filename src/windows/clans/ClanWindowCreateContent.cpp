#include "windows/clans/ClanWindowCreateContent.h"

#include "core/sound/SoundManager.h"
#include "engine/base/figures.h"
#include "engine/base/plain_text.h"
#include "rules/clans/server/ClanRequests.h"
#include "windows/clans/ClanFlagEditorWindow.h"
#include "windows/clans/UIClan.h"
#include "windows/common/AwaitedAnswer.h"

DESCRIBE(DropdownChangerValueWithArrows) {
  type.Base<Component>();
  FIELDS(previosResult, nextResult, caption);
}
DESCRIBE(ClanWindowCreateContent) {
  type.Base<ClanWindowBaseContent>();
  FIELDS(nameInput, descriptionInput, permissionDropdown, minFameDropdown, languageDropdown, flag, editFlagButton);
}

namespace {
ClanForm FormOf(const ClanInfoData& clan) {
  return {clan.teamName, clan.description, clan.bannerBase64, clan.isOpen, clan.minFame, clan.language};
}
}  // namespace

void DropdownChangerValueWithArrows::OnCreate() {
  previosResult->OnClickEvent.Add(this, [this](Object&) { Step(-1); });
  nextResult->OnClickEvent.Add(this, [this](Object&) { Step(1); });
}
void DropdownChangerValueWithArrows::SetOptions(std::vector<Words> options) { options_ = std::move(options); }
void DropdownChangerValueWithArrows::Select(int to) {
  index = std::clamp(to, 0, int(options_.size()) - 1);
  caption->text = options_[size_t(index)];
}
void DropdownChangerValueWithArrows::Step(int by) {
  int count = int(options_.size());
  Select((index + by + count) % count);
}

int ClanWindowCreateContent::GetFameDropdownValue(int minFame) {
  auto found = std::find(std::begin(MIN_FAMES), std::end(MIN_FAMES), minFame);
  return found == std::end(MIN_FAMES) ? 0 : int(found - std::begin(MIN_FAMES));
}

int ClanWindowCreateContent::GetLanguageDropdownValue(const std::string& code) {
  auto found = std::find_if(std::begin(LANGUAGES), std::end(LANGUAGES), [&](auto& l) { return l.code == code; });
  return found == std::end(LANGUAGES) ? 0 : int(found - std::begin(LANGUAGES));
}

void ClanWindowCreateContent::OnCreate() {
  for (TextField* input : {nameInput.Get(), descriptionInput.Get()})
    input->onChange.Add(this, [this](const std::string&) { RefreshButton(); });
  editFlagButton->OnClickEvent.Add(this, &ClanWindowCreateContent::OnClickEditFlagButtonClicked);
  permissionDropdown->SetOptions({Words::Key("_CLAN_PERMISSION_ANYONE"), Words::Key("_CLAN_PERMISSION_REQUIRED")});
  std::vector<Words> fames{Words::Key("CLAN_MIN_FAME_NONE")}, languages;
  for (int fame : MIN_FAMES)
    if (fame > 0) fames.push_back(Grouped(fame));
  for (const GameLanguage& language : LANGUAGES) languages.push_back(Words::Key("_" + std::string(language.name)));
  minFameDropdown->SetOptions(std::move(fames));
  languageDropdown->SetOptions(std::move(languages));
}

void ClanWindowCreateContent::Show() {
  if (!createClanButton) {
    createClanButton = mainWindow->object->Find("createClanButton")->Get<Button>();
    cancelButton = mainWindow->object->Find("cancelButton")->Get<Button>();
    createClanButton->Get<VeltrinButton>()->OnClickEvent.Add(this, &ClanWindowCreateContent::CreateEditClan);
    cancelButton->Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) { mainWindow->MyClanState(); });
  }
  const ClanInfoData* clan = Clan::Current();
  cancelButton->object->SetActive(clan != nullptr);
  mainWindow->object->Find("changeLater")->Get<Text>()->alpha = clan ? 0 : 1;
  createClanButton->label = Words::Key(clan ? "CLAN_SAVE" : "CLAN_FOUND");
  Fill(clan ? FormOf(*clan)
            : ClanForm{.bannerBase64 = UIClan::GetDefaultBanner(),
                       .language = ClanInfoData::LanguageOf(Language::Code())});
}

void ClanWindowCreateContent::Fill(const ClanForm& form) {
  nameInput->SetQuietly(form.teamName);
  descriptionInput->SetQuietly(form.description);
  permissionDropdown->Select(form.isOpen ? 0 : 1);
  minFameDropdown->Select(GetFameDropdownValue(form.minFame));
  languageDropdown->Select(GetLanguageDropdownValue(form.language));
  bannerBase64 = form.bannerBase64;
  flag->RefreshContent(bannerBase64);
  RefreshButton();
}

ClanForm ClanWindowCreateContent::Read() const {
  return {nameInput->Get(),
          descriptionInput->Get(),
          bannerBase64,
          permissionDropdown->Index() == 0,
          MIN_FAMES[minFameDropdown->Index()],
          LANGUAGES[languageDropdown->Index()].code};
}

void ClanWindowCreateContent::RefreshButton() {
  bool isDescribed = Clan::HasClan() || !descriptionInput->Get().empty();
  createClanButton->Get<VeltrinButton>()->SetInteractable(isDescribed && !Trim(nameInput->Get()).empty());
}

void ClanWindowCreateContent::CreateEditClan(Object& pressed) {
  auto answer = AwaitedAnswer::To(pressed, [this, isNew = !Clan::HasClan()] {
    if (isNew) SoundManager::PlayUI("clan-join");
    mainWindow->MyClanState();
  });
  Clan::HasClan() ? Clan::ModifyClanData(Read(), answer) : Clan::CreateClan(Read(), answer);
}

void ClanWindowCreateContent::OnClickEditFlagButtonClicked(Object&) {
  // The window comes back from below the editor with what was written so far.
  auto take = [this, form = Read(), isNew = !Clan::HasClan()](const std::string& code) {
    ClanForm changed = form;
    changed.bannerBase64 = code;
    Fill(changed);
    if (!isNew) EditClanFrag();  // another clan may have taken him in meanwhile
  };
  QevWindow::Of<ClanFlagEditorWindow>().Open(bannerBase64, take);
}

// A clan bears its new banner at once; what else is written waits for the button.
void ClanWindowCreateContent::EditClanFrag() {
  if (!Clan::HasClan() || Clan::Current()->bannerBase64 == bannerBase64) return;
  ClanForm form = FormOf(*Clan::Current());
  form.bannerBase64 = bannerBase64;
  Clan::ModifyClanData(form, AwaitedAnswer::To(*editFlagButton->object));
}
