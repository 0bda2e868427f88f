#include "windows/clans/ClanFormFields.h"

#include "engine/base/figures.h"
#include "engine/base/plain_text.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "windows/clans/ClanFlagEditorWindow.h"
#include "windows/clans/UIClan.h"

DESCRIBE(DropdownChangerValueWithArrows) {
  type.Base<Component>();
  FIELDS(previosResult, nextResult, caption);
}
DESCRIBE(ClanFormFields) {
  type.Base<Component>();
  FIELDS(nameInput, descriptionInput, permissionDropdown, minFameDropdown, languageDropdown, flag, editFlagButton);
}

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
  OnChanged.Raise(index);
}

int ClanFormFields::GetFameDropdownValue(int minFame) {
  auto found = std::find(std::begin(MIN_FAMES), std::end(MIN_FAMES), minFame);
  return found == std::end(MIN_FAMES) ? 0 : int(found - std::begin(MIN_FAMES));
}

int ClanFormFields::GetLanguageDropdownValue(const std::string& code) {
  auto found = std::find_if(std::begin(LANGUAGES), std::end(LANGUAGES), [&](auto& l) { return l.code == code; });
  return found == std::end(LANGUAGES) ? 0 : int(found - std::begin(LANGUAGES));
}

void ClanFormFields::OnCreate() {
  for (TextField* input : {nameInput.Get(), descriptionInput.Get()})
    input->onChange.Add(this, [this](const std::string&) { onChange.Raise(); });
  editFlagButton->OnClickEvent.Add(this, &ClanFormFields::OnClickEditFlagButtonClicked);
  permissionDropdown->SetOptions({Words::Key("_CLAN_PERMISSION_ANYONE"), Words::Key("_CLAN_PERMISSION_REQUIRED")});
  std::vector<Words> fames{Words::Key("CLAN_MIN_FAME_NONE")}, languages;
  for (int fame : MIN_FAMES)
    if (fame > 0) fames.push_back(Grouped(fame));
  for (const GameLanguage& language : LANGUAGES) languages.push_back(Words::Key("_" + std::string(language.name)));
  minFameDropdown->SetOptions(std::move(fames));
  languageDropdown->SetOptions(std::move(languages));
}

void ClanFormFields::Show() {
  const ClanInfoData* clan = Clan::Current();
  Fill(clan ? ClanForm::Of(*clan)
            : ClanForm{.bannerBase64 = UIClan::GetDefaultBanner(),
                       .language = ClanInfoData::LanguageOf(Language::Code())});
}

void ClanFormFields::Fill(const ClanForm& form) {
  nameInput->SetQuietly(form.teamName);
  descriptionInput->SetQuietly(form.description);
  permissionDropdown->Select(form.isOpen ? 0 : 1);
  minFameDropdown->Select(GetFameDropdownValue(form.minFame));
  languageDropdown->Select(GetLanguageDropdownValue(form.language));
  bannerBase64 = form.bannerBase64;
  flag->RefreshContent(bannerBase64);
  onChange.Raise();
}

ClanForm ClanFormFields::Read() const {
  return {nameInput->Get(),
          descriptionInput->Get(),
          bannerBase64,
          permissionDropdown->Index() == 0,
          MIN_FAMES[minFameDropdown->Index()],
          LANGUAGES[languageDropdown->Index()].code};
}

bool ClanFormFields::IsNamed() const { return !Trim(nameInput->Get()).empty(); }

void ClanFormFields::OnClickEditFlagButtonClicked(Object& pressed) {
  // The window comes back from below the editor with what was written so far.
  auto take = [this, &pressed, form = Read(), isNew = !Clan::HasClan()](const std::string& code) {
    ClanForm changed = form;
    changed.bannerBase64 = code;
    Fill(changed);
    // Another clan may have taken him in meanwhile.
    if (!isNew && Clan::HasClan() && Clan::Current()->bannerBase64 != code) onNewBanner.Raise(pressed);
  };
  QevWindow::Of<ClanFlagEditorWindow>().Open(bannerBase64, take);
}
