#pragma once
#include "windows/common/QevWindow.h"

class GraphicsPanel;
class Image;
class Text;
class Toggle;

// The player's settings. Sound and language change at once, the way scenes are drawn when the window closes or with the
// next scene; all of it stays for the next run.
class QevOptionWindow : public QevWindow {
 public:
  static constexpr int CITY_NAME_MAX_LENGTH = 30;
  static constexpr const char* CHANGE_NAME_KEY = "CHANGE_CITY_NAME";
  std::string TERMS_AND_CONDITIONS_ID = "TERMS";  // a page of the support service
  // Whoever holds five fingers on the window and knows this code may begin what others meet later. Without a code
  // nobody is asked.
  std::string hardcodedPasswordToDisableMultiplayerTutorial;
  static Event<> OnTutorialForced;
  DESCRIBED_CLASS(QevOptionWindow)
  void Open() override;
  void OpenFromStack() override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void ShowTexts();
  void HandleOnClickMusic(bool on);
  void HandleOnClickFx(bool on);
  void LanguageButton_OnClickEvent(Object&);
  void ChangeCityNameOnOnClickEvent(Object&);
  void OnShareButtonClicked(Object&);
  void HelpButtonOnClick(Object&);
  void TermsAndConditionsButtonOnClick(Object&);
  void OnAccessCode(const std::string& code);

  Ref<Toggle> musicToggle, fxToggle;
  Ref<GraphicsPanel> graphicsPanel;
  Ref<Image> savedWhere;
  Ref<Text> cityName, lastTimeSaved, buddyCodeLabel;
  Ref<VeltrinButton> languageButton, changeCityName, shareButton, helpButton, termsAndConditions;
  bool passwordWindowOpened = false;
};
