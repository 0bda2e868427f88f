#pragma once
#include "ui/QevWindow.h"

class Slider;
class Text;
class Toggle;

// The player's settings. Sound and language change at once, the way scenes are drawn when the window closes; all of it
// stays for the next run.
class QevOptionWindow : public QevWindow {
 public:
  static constexpr int CITY_NAME_MAX_LENGTH = 30;
  AssetRef<SoundClip> clickSound = AssetRef<SoundClip>(std::string(DefaultButtonSound::DEFAULT_CLIP));
  DESCRIBED_CLASS(QevOptionWindow)
  void Open() override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;

 private:
  void ShowTexts();
  void HandleOnClickMusic(bool on);
  void HandleOnClickFx(bool on);
  void ToggleLocalNotifications(bool on);
  void ShadowQualityChange(float value);
  void ResolutionMultiplierChange(float value);
  void GraphicsChanged(const char* option, int value);
  void LanguageButton_OnClickEvent(Object&);
  void ChangeCityNameOnOnClickEvent(Object&);
  void OnCityNamed(const std::string& name);
  void OnShareButtonClicked(Object&);

  Ref<Toggle> musicToggle, fxToggle, notificationsToggle;
  Ref<Toggle> antialiasingCity, antialiasingCombat, hqShaders;
  Ref<Slider> shadowQuality, resolutionMultiplier;
  Ref<Text> shadowQualityLabel, resolutionMultiplierLabel, cityName, lastTimeSaved, buddyCodeLabel;
  Ref<VeltrinButton> languageButton, changeCityName, shareButton;
  bool hasChangedOption = false;
};
