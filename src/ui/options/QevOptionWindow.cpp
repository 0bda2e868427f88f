/*
 * Ties the option controls to the player's stored settings. OnCreate subscribes the handlers, Open
 * copies the stored values into the controls, and ShowTexts rebuilds the words beside them. The
 * handlers for sound, notifications, language and city name save as soon as they have a value to
 * keep. Those for graphics only write the setting and raise hasChangedOption, which Close turns
 * into a single save followed by ApplySavedConfig.
 */
#include "ui/options/QevOptionWindow.h"

#include "core/names/CityNameUtils.h"
#include "core/quality/QualitySettingsConfigurator.h"
#include "core/sound/SoundManager.h"
#include "core/texts/LocalizationManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "engine/input/keyboard.h"
#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "services/Analytics.h"
#include "services/LocalNotifications.h"
#include "services/Services.h"
#include "ui/popups/ErrorMessageManager.h"
#include "ui/popups/TextWindows.h"

DESCRIBE(QevOptionWindow) {
  type.Base<QevWindow>();
  FIELDS(clickSound, musicToggle, fxToggle, notificationsToggle, antialiasingCity, antialiasingCombat, hqShaders,
         shadowQuality, resolutionMultiplier, shadowQualityLabel, resolutionMultiplierLabel, cityName, lastTimeSaved,
         buddyCodeLabel, languageButton, changeCityName, shareButton);
}

namespace {
// Makes an empty set of settings when there is none yet, so callers can write to the result
// without a check. Ask again each time instead of keeping the reference, since it points into
// whatever userSaveGame holds now.
UserLocalData& Settings() {
  if (!CurrentGame::userSaveGame) CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  return *CurrentGame::userSaveGame;
}
// Without a SaveGameManager the change stays in memory only.
void Save() {
  if (SaveGameManager::Instance) SaveGameManager::Instance->SaveGame(false, true);
}
void Report(const char* option, const std::string& value) {
  if (Services::Exist()) Services::Get().analytics.Send("OptionChange", {{"option", option}, {"value", value}});
}
// What is loaded may be a name or a code, so it is turned into a code before its index is looked
// up. The result is used as an index into GetAllAvailableLanguages.
size_t CurrentLanguage() {
  const std::string& loaded = LocalizationManager::getInstance().getLanguageLoaded();  // a name or a code
  return size_t(LocalizationManager::GetLanguageIndex(LocalizationManager::GetLanguageCode(loaded)));
}
const char* Word(bool on) { return on ? "True" : "False"; }
}  // namespace

void QevOptionWindow::OnCreate() {
  QevWindow::OnCreate();
  musicToggle->onChange.Add(this, &QevOptionWindow::HandleOnClickMusic);
  fxToggle->onChange.Add(this, &QevOptionWindow::HandleOnClickFx);
  notificationsToggle->onChange.Add(this, &QevOptionWindow::ToggleLocalNotifications);
  languageButton->OnClickEvent.Add(this, &QevOptionWindow::LanguageButton_OnClickEvent);
  changeCityName->OnClickEvent.Add(this, &QevOptionWindow::ChangeCityNameOnOnClickEvent);
  shareButton->OnClickEvent.Add(this, &QevOptionWindow::OnShareButtonClicked);
  // One binding serves three toggles through a pointer to the bool it changes. The field and the
  // name are captured by value because they must outlive this call. The setting is written before
  // GraphicsChanged, which ends by reading the settings again in ShowTexts.
  auto bind = [this](Toggle& toggle, bool UserLocalData::*field, const char* name) {
    toggle.onChange.Add(this, [this, field, name](bool on) {
      Settings().*field = on;
      GraphicsChanged(name, on);
    });
  };
  bind(*antialiasingCity, &UserLocalData::antialiasingCity, "CityAliasing");
  bind(*antialiasingCombat, &UserLocalData::antialiasingCombat, "CombatAliasing");
  bind(*hqShaders, &UserLocalData::hqShaders, "HQShaders");
  shadowQuality->onChange.Add(this, &QevOptionWindow::ShadowQualityChange);
  resolutionMultiplier->onChange.Add(this, &QevOptionWindow::ResolutionMultiplierChange);
}

void QevOptionWindow::Open() {
  QevWindow::Open();
  const UserLocalData& settings = Settings();
  // The controls are set quietly because a change event would run the handlers, which report to
  // analytics and either save or mark the graphics as changed, though the player touched nothing.
  musicToggle->SetQuietly(settings.music);
  fxToggle->SetQuietly(settings.fx);
  notificationsToggle->SetQuietly(settings.localNotifications);
  antialiasingCity->SetQuietly(settings.antialiasingCity);
  antialiasingCombat->SetQuietly(settings.antialiasingCombat);
  hqShaders->SetQuietly(settings.hqShaders);
  shadowQuality->SetQuietly(float(settings.shadowQuality));
  resolutionMultiplier->SetQuietly(float(settings.resolutionMultiplier));
  ShowTexts();
}

void QevOptionWindow::ShowTexts() {
  const UserLocalData& settings = Settings();
  static constexpr const char* SHADOWS[] = {"SHADOW_QUALITY_OFF", "SHADOW_QUALITY_LOW", "SHADOW_QUALITY_HIGH"};
  // A stored value outside the table is pulled to its nearest end: 5 reads as SHADOW_QUALITY_HIGH
  // and -1 as SHADOW_QUALITY_OFF.
  shadowQualityLabel->text = Words::Key(SHADOWS[std::clamp(settings.shadowQuality, 0, 2)]);
  // The factor is asked of the configurator; settings.resolutionMultiplier is only the whole
  // number at which the slider stands.
  resolutionMultiplierLabel->text =
      "x" + Log::ToText(QualitySettingsConfigurator::Instance().GetSavedResolutionMultiplier());
  const auto& languages = LocalizationManager::GetAllAvailableLanguages();
  languageButton->Get<Button>()->label = Words::Key("_" + languages[CurrentLanguage()]);
  cityName->text = settings.user->customUsername;
  buddyCodeLabel->text = settings.user->GetUserId();
  // The parent is switched, so whatever stands beside the button under it goes too. With an empty
  // user id there would be nothing to copy.
  shareButton->object->Parent()->SetActive(!settings.user->GetUserId().empty());
  // The time is kept in UTC and turned into local time only for display.
  DateTime saved = settings.user->lastTimeWriteOnlineUtc;
  lastTimeSaved->text = saved.IsSet() ? Words::Key("ONLINE_LAST_SAVE", {saved.ToLocal().Format("yyyy-MM-dd HH:mm")})
                                      : Words::Key("ONLINE_NO_SYNC_YET");
}

void QevOptionWindow::Close(bool withAnimation) {
  // The flag is read and cleared in one step, so closing again without a new change neither saves
  // nor applies. However often a slider was moved, it costs one save and one ApplySavedConfig
  // here.
  if (std::exchange(hasChangedOption, false)) {
    Save();
    QualitySettingsConfigurator::Instance().ApplySavedConfig();
  }
  QevWindow::Close(withAnimation);
}

void QevOptionWindow::HandleOnClickMusic(bool on) {
  Settings().music = on;
  SoundManager& sound = *SoundManager::Instance();
  // Off means volume 0 and on means the manager's default volume, so no earlier volume needs to be
  // remembered.
  sound.SetMusicVolume(on ? sound.defaultMusicVolume : 0);
  Save();
  Report("Music", Word(on));
}
void QevOptionWindow::HandleOnClickFx(bool on) {
  Settings().fx = on;
  SoundManager& sound = *SoundManager::Instance();
  sound.SetFXVolume(on ? sound.defaultFXVolume : 0);
  Save();
  Report("Fx", Word(on));
}

// The device may refuse; until it has answered, the switch waits.
void QevOptionWindow::ToggleLocalNotifications(bool on) {
  // Ends both ways through this method, at once or after the device has answered. It stores the
  // answer and not the wish: if permission is refused, the switch goes back to off, and false is
  // saved and reported. SetQuietly keeps that correction from being handled as a new choice.
  auto keep = [this](bool enabled) {
    notificationsToggle->waiting = false;
    notificationsToggle->SetQuietly(enabled);
    Settings().localNotifications = enabled;
    Save();
    Report("ToggleNotifications", Word(enabled));
  };
  // Switching off needs no permission, and without services there is nobody to ask, so the choice
  // is kept right away.
  if (!on || !Services::Exist()) return keep(on);
  notificationsToggle->waiting = true;
  Services::Get().notifications.AskPermission({this, keep});
}

// Callers store the new value first, because ShowTexts reads it back. One flag lives in the
// settings, the other in this window for Close. The value is reported as a number, so a toggle
// switched on sends "1", where the music switch sends "True".
void QevOptionWindow::GraphicsChanged(const char* option, int value) {
  Settings().hasChangedGraphicOptions = hasChangedOption = true;
  SoundManager::Instance()->Play2DSound(clickSound, SoundMangerAudiomixers::UI);
  Report(option, std::to_string(value));
  ShowTexts();
}
void QevOptionWindow::ShadowQualityChange(float value) {
  // The cast drops the fraction, so 1.9 is stored as 1.
  Settings().shadowQuality = int(value);
  GraphicsChanged("ShadowQuality", int(value));
}
void QevOptionWindow::ResolutionMultiplierChange(float value) {
  Settings().resolutionMultiplier = int(value);
  GraphicsChanged("ResolutionMultiplier", int(value));
}

void QevOptionWindow::LanguageButton_OnClickEvent(Object&) {
  auto& texts = LocalizationManager::getInstance();
  const auto& languages = LocalizationManager::GetAllAvailableLanguages();
  // Steps to the next language and wraps at the end: with five languages, index 4 leads to (4 + 1)
  // % 5 = 0.
  texts.LoadLanguageV2(LocalizationManager::GetLanguageCode(languages[(CurrentLanguage() + 1) % languages.size()]));
  // Read back after loading, so the setting holds what was loaded and not what was asked for.
  Settings().language = texts.getLanguageLoaded();
  Save();
  ShowTexts();
}

void QevOptionWindow::ChangeCityNameOnOnClickEvent(Object&) {
  auto& window = Of<WriteTextWindow>();
  // The listener stays on the text window only until a name arrives; OnCityNamed takes it off
  // again.
  window.OnWriteNameEnd.Add(this, &QevOptionWindow::OnCityNamed);
  window.Open(Settings().user->customUsername, "CITY_NAME", CITY_NAME_MAX_LENGTH, CityNameUtils::CityNameValidator);
}
void QevOptionWindow::OnCityNamed(const std::string& name) {
  // Taken off before the name is stored, so that a text written there later for another purpose
  // does not rename the city.
  Of<WriteTextWindow>().OnWriteNameEnd.Remove(this, &QevOptionWindow::OnCityNamed);
  Settings().user->SetUserName(name);
  Save();
  ShowTexts();
}

void QevOptionWindow::OnShareButtonClicked(Object&) {
  Clipboard::Set(Settings().user->GetUserId());
  ErrorMessageManager::Instance().ShowError(VeltrinLocalization::Get("OPTIONS_COPIED"), false);
}
