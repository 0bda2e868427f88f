/*
 * Shows the settings and account data from the device record and writes changes straight back into
 * it. A sound switch sets the record and the live volume, asks for a save and reports the change;
 * the language button saves too, but redraws the texts instead of reporting. Both ways of opening
 * pass through OpenFromStack, which copies the record into the controls. The graphics panel
 * differs: its changes are applied in Close. OnFrame watches for the touch that leads to the code
 * prompt, whose answer comes back through an event.
 */
#include "windows/common/options/QevOptionWindow.h"

#include "core/sound/SoundManager.h"
#include "core/texts/LocalizationDelta.h"
#include "core/texts/LocalizationManager.h"
#include "core/texts/MomentText.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/storage/SaveSoon.h"
#include "engine/input/input.h"
#include "engine/input/keyboard.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/tab.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "services/Services.h"
#include "services/Support.h"
#include "windows/common/options/CityNameWindow.h"
#include "windows/common/options/GraphicsPanel.h"
#include "windows/common/options/OptionRecord.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/TextWindows.h"

Event<> QevOptionWindow::OnTutorialForced;

DESCRIBE(QevOptionWindow) {
  type.Base<QevWindow>();
  FIELDS(TERMS_AND_CONDITIONS_ID, hardcodedPasswordToDisableMultiplayerTutorial, musicToggle, fxToggle, graphicsPanel,
         cityName, savedWhere, lastTimeSaved, buddyCodeLabel, languageButton, changeCityName, shareButton, helpButton,
         termsAndConditions);
}

namespace {
// What is loaded is turned into a code first, because the index is looked up by code. The result
// indexes GetAllAvailableLanguages, so the loaded language has to be in that list.
size_t CurrentLanguage() {
  const std::string& loaded = LocalizationManager::getInstance().getLanguageLoaded();  // a name or a code
  return size_t(LocalizationManager::GetLanguageIndex(LocalizationManager::GetLanguageCode(loaded)));
}
}  // namespace

void QevOptionWindow::OnCreate() {
  QevWindow::OnCreate();
  musicToggle->onChange.Add(this, &QevOptionWindow::HandleOnClickMusic);
  fxToggle->onChange.Add(this, &QevOptionWindow::HandleOnClickFx);
  languageButton->OnClickEvent.Add(this, &QevOptionWindow::LanguageButton_OnClickEvent);
  changeCityName->OnClickEvent.Add(this, &QevOptionWindow::ChangeCityNameOnOnClickEvent);
  shareButton->OnClickEvent.Add(this, &QevOptionWindow::OnShareButtonClicked);
  helpButton->OnClickEvent.Add(this, &QevOptionWindow::HelpButtonOnClick);
  termsAndConditions->OnClickEvent.Add(this, &QevOptionWindow::TermsAndConditionsButtonOnClick);
  changeCityName->Get<Button>()->label = Words::Key(CHANGE_NAME_KEY);
}

void QevOptionWindow::Open() {
  OpenFromStack();
  object->GetInChildren<Tab>()->Choose();  // the account's; graphics and notifications open from there
}

// Whoever comes back finds the tab that he has left.
void QevOptionWindow::OpenFromStack() {
  QevWindow::Open();
  // Set quietly, since the onChange handlers would save and report a change that the player did
  // not make.
  musicToggle->SetQuietly(OptionRecord::Device().music);
  fxToggle->SetQuietly(OptionRecord::Device().fx);
  ShowTexts();
}

void QevOptionWindow::ShowTexts() {
  const UserInfo& user = *OptionRecord::Device().user;
  const auto& languages = LocalizationManager::GetAllAvailableLanguages();
  // The key is the language's entry in the list with an underscore in front, so an entry "X" is
  // looked up as "_X".
  languageButton->Get<Button>()->label = Words::Key("_" + languages[CurrentLanguage()]);
  cityName->text = user.customUsername;
  buddyCodeLabel->text = user.GetUserId();
  // Without an id there is nothing to copy, so the button goes together with its parent and all
  // that stands in it.
  shareButton->object->Parent()->SetActive(!user.GetUserId().empty());
  DateTime saved = user.lastTimeWriteOnlineUtc;
  savedWhere->icon = saved.IsSet() ? "cloud" : "offline";
  lastTimeSaved->text =
      saved.IsSet() ? Words::Key("ONLINE_LAST_SAVE", {MomentText(saved)}) : Words::Key("ONLINE_NO_SYNC_YET");
}

void QevOptionWindow::Close(bool withAnimation) {
  // The city name button closes the window through here as well, so changed graphics are applied
  // on that way too.
  graphicsPanel->ApplyChanges();
  QevWindow::Close(withAnimation);
}

void QevOptionWindow::HandleOnClickMusic(bool on) {
  OptionRecord::Device().music = on;
  SoundManager& sound = *SoundManager::Instance();
  // Off is volume 0; on returns to the manager's default volume, not to one remembered from
  // before.
  sound.SetMusicVolume(on ? sound.defaultMusicVolume : 0);
  SaveSoon();
  OptionRecord::Report("Music", on);
}
void QevOptionWindow::HandleOnClickFx(bool on) {
  OptionRecord::Device().fx = on;
  SoundManager& sound = *SoundManager::Instance();
  sound.SetFXVolume(on ? sound.defaultFXVolume : 0);
  SaveSoon();
  OptionRecord::Report("Fx", on);
}

void QevOptionWindow::LanguageButton_OnClickEvent(Object&) {
  auto& texts = LocalizationManager::getInstance();
  const auto& languages = LocalizationManager::GetAllAvailableLanguages();
  // Goes one language on and wraps at the end: with 3 languages, index 2 gives (2 + 1) % 3 = 0.
  texts.LoadLanguageV2(LocalizationManager::GetLanguageCode(languages[(CurrentLanguage() + 1) % languages.size()]));
  // The recent entries go in after the language is loaded and before ShowTexts, which builds the
  // labels anew.
  LocalizationDelta::LoadRecentEntriesIntoLocalizationManager();
  // The record takes what the manager reports as loaded, not what was asked for.
  OptionRecord::Device().language = texts.getLanguageLoaded();
  SaveSoon();
  ShowTexts();
}

void QevOptionWindow::ChangeCityNameOnOnClickEvent(Object&) {
  Close(true);
  Of<CityNameWindow>().Open(OptionRecord::Device().user->customUsername, "CITY_NAME", CITY_NAME_MAX_LENGTH);
}

void QevOptionWindow::OnShareButtonClicked(Object&) {
  Clipboard::Set(OptionRecord::Device().user->GetUserId());
  ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get("OPTIONS_COPIED"));
}

void QevOptionWindow::HelpButtonOnClick(Object&) {
  if (Services::Exist()) Services::Get().support.ShowQuestions();
}
void QevOptionWindow::TermsAndConditionsButtonOnClick(Object&) {
  if (Services::Exist()) Services::Get().support.ShowSection(TERMS_AND_CONDITIONS_ID);
}

void QevOptionWindow::OnFrame() {
  constexpr int FINGERS = 5;
  // The flag keeps the prompt from opening, and the listener from being added, again on each frame
  // while the fingers stay down.
  if (hardcodedPasswordToDisableMultiplayerTutorial.empty() || passwordWindowOpened) return;
  // Exactly five fingers count, not four or six. Once the record is set, the touch does nothing
  // more.
  if (OptionRecord::Device().forceMultiplayerTutorial || Input::Get().FingerCount(GetClock()) != FINGERS) return;
  passwordWindowOpened = true;
  auto& window = Of<WriteTextWindow>();
  window.OnWriteNameEnd.Add(this, &QevOptionWindow::OnAccessCode);
  window.OpenForPassword();
}
// The listener goes first, because the same window also asks for other texts and would hand those
// here too. The flag is cleared for a wrong code as well, so the touch can be tried again.
void QevOptionWindow::OnAccessCode(const std::string& code) {
  Of<WriteTextWindow>().OnWriteNameEnd.Remove(this, &QevOptionWindow::OnAccessCode);
  passwordWindowOpened = false;
  if (code != hardcodedPasswordToDisableMultiplayerTutorial) return;
  OptionRecord::Device().forceMultiplayerTutorial = true;
  SaveSoon();
  OnTutorialForced.Raise();
}
