/*
 * Runs the form on which a clan's name, description, entry rules and banner are chosen, and the
 * choices between arrows that it is built from. Fill writes a ClanForm into the inputs and Read
 * collects one again, where fame and language are indexes into minFames and languages. OnCreate
 * turns those same lists into captions, so they have to be final before it runs and keep their
 * order afterwards. The banner is held as a code beside its picture, and both change only through
 * Fill.
 */
#include "windows/clans/ClanFormFields.h"

#include "engine/base/plain_text.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "windows/clans/ClanFlagEditorWindow.h"
#include "windows/clans/UIClan.h"
#include "windows/common/AwaitedAnswer.h"

DESCRIBE(DropdownChangerValueWithArrows) {
  type.Base<Component>();
  FIELDS(previosResult, nextResult, caption);
}
DESCRIBE(ClanFormFields) {
  type.Base<Component>();
  FIELDS(nameInput, descriptionInput, permissionDropdown, minFameDropdown, languageDropdown, flag, editFlagButton);
  FIELDS(minFames, languages);
}

void DropdownChangerValueWithArrows::OnCreate() {
  previosResult->OnClickEvent.Add(this, [this](Object&) { Step(-1); });
  nextResult->OnClickEvent.Add(this, [this](Object&) { Step(1); });
}
void DropdownChangerValueWithArrows::SetOptions(std::vector<Words> options) { options_ = std::move(options); }
void DropdownChangerValueWithArrows::Select(int to) {
  // SetOptions has to come before the first Select: with no options the upper bound would be -1,
  // below the lower one, and there would be no caption to take.
  index = std::clamp(to, 0, int(options_.size()) - 1);
  caption->text = options_[size_t(index)];
}
void DropdownChangerValueWithArrows::Step(int by) {
  int count = int(options_.size());
  // Adding count keeps a step back from the first option from going negative: with 8 options, (0 -
  // 1 + 8) % 8 is 7, and (7 + 1 + 8) % 8 is 0.
  Select((index + by + count) % count);
  OnChanged.Raise(index);
}

template <class T>
static int PlaceOf(const std::vector<T>& choices, const T& value) {
  // With the default fames, 800 gives 2; 500 is not among them and gives 0, which Read then
  // returns as minFames[0].
  auto found = std::ranges::find(choices, value);
  return found == choices.end() ? 0 : int(found - choices.begin());
}
int ClanFormFields::GetFameDropdownValue(int minFame) const { return PlaceOf(minFames, minFame); }
int ClanFormFields::GetLanguageDropdownValue(const std::string& code) const { return PlaceOf(languages, code); }

void ClanFormFields::OnCreate() {
  for (TextField* input : {nameInput.Get(), descriptionInput.Get()})
    input->onChange.Add(this, [this](const std::string&) { onChange.Raise(); });
  editFlagButton->OnClickEvent.Add(this, &ClanFormFields::OnClickEditFlagButtonClicked);
  permissionDropdown->SetOptions({Words::Key("_CLAN_PERMISSION_ANYONE"), Words::Key("_CLAN_PERMISSION_REQUIRED")});
  std::vector<Words> fames, names;
  for (int fame : minFames) fames.push_back(fame > 0 ? Words(std::to_string(fame)) : Words::Key("CLAN_MIN_FAME_NONE"));
  if (languages.empty())
    for (const GameLanguage& language : LANGUAGES) languages.push_back(language.code);
  for (const std::string& code : languages) {
    // The empty code matches no language, and known is then the end of the array; the line below
    // tests for it before it reads known. A code that is not empty has to be one of LANGUAGES.
    auto known = std::ranges::find(LANGUAGES, code, &GameLanguage::code);
    names.push_back(Words::Key(code.empty() ? "CLAN_LANGUAGE_ANY" : "_" + std::string(known->name)));
  }
  minFameDropdown->SetOptions(std::move(fames));
  languageDropdown->SetOptions(std::move(names));
}

void ClanFormFields::Show() {
  const ClanInfoData* clan = Clan::Current();
  Fill(clan ? ClanForm::Of(*clan)
            : ClanForm{.bannerBase64 = UIClan::GetDefaultBanner(),
                       .language = languages.front().empty() ? "" : ClanInfoData::LanguageOf(Language::Code())});
}

void ClanFormFields::Fill(const ClanForm& form) {
  nameInput->SetQuietly(form.teamName);
  descriptionInput->SetQuietly(form.description);
  permissionDropdown->Select(form.isOpen ? 0 : 1);
  minFameDropdown->Select(GetFameDropdownValue(form.minFame));
  languageDropdown->Select(GetLanguageDropdownValue(form.language));
  bannerBase64 = form.bannerBase64;
  flag->RefreshContent(bannerBase64);
  // Raised once all parts are in place, so that a listener calling Read gets the whole new form.
  onChange.Raise();
}

ClanForm ClanFormFields::Read() const {
  return {nameInput->Get(),
          descriptionInput->Get(),
          bannerBase64,
          permissionDropdown->Index() == 0,
          minFames[size_t(minFameDropdown->Index())],
          languages[size_t(languageDropdown->Index())]};
}

bool ClanFormFields::IsNamed() const { return !Trim(nameInput->Get()).empty(); }

void ClanFormFields::OnClickEditFlagButtonClicked(Object& pressed) {
  // The window comes back from below the editor with what was written so far.
  auto take = [this, &pressed, form = Read(), isNew = !Clan::HasClan()](const std::string& code) {
    ClanForm changed = form;
    changed.bannerBase64 = code;
    // Comes before EditClanFrag, which takes the new code from bannerBase64.
    Fill(changed);
    // Another clan may have taken him in meanwhile.
    if (!isNew && Clan::HasClan() && Clan::Current()->bannerBase64 != code) EditClanFrag(pressed);
  };
  QevWindow::Of<ClanFlagEditorWindow>().Open(bannerBase64, take);
}

// A clan bears its new banner at once; what else is written waits for the button.
void ClanFormFields::EditClanFrag(Object& pressed) {
  // Starts from the clan as it stands and not from Read, so that a half-written name is not sent
  // along.
  ClanForm changed = ClanForm::Of(*Clan::Current());
  changed.bannerBase64 = bannerBase64;
  Clan::ModifyClanData(changed, AwaitedAnswer::To(pressed));
}
