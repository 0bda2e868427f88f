/*
 * Presses the controls of the option window by name and looks at both ends: what is stored in
 * UserLocalData, and what sound, texts and quality do with it. Each test starts with fresh device
 * settings. Language and settings are shared by the whole program, so the destructor puts English
 * back and lets the settings go before another test runs.
 */
#include "core/quality/QualitySettingsConfigurator.h"
#include "core/sound/SoundManager.h"
#include "core/texts/LocalizationManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserLocalData.h"
#include "engine/input/input.h"
#include "engine/ui/reader.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "engine/ui/ui.h"
#include "services/standins/StandIns.h"
#include "support/at_windows.h"
#include "ui/options/QevOptionWindow.h"
#include "ui/popups/TextWindows.h"

namespace {
class OptionsTest : public AtWindows {
 protected:
  OptionsTest() { CurrentGame::userSaveGame = std::make_shared<UserLocalData>(); }
  ~OptionsTest() override {
    LocalizationManager::getInstance().LoadLanguageV2("EN");
    CurrentGame::userSaveGame = nullptr;
  }
  StandIns outside;
};

TEST_F(OptionsTest, EachOneWorksAtOnceAndIsKept) {
  UserLocalData& device = *CurrentGame::userSaveGame;
  auto& window = QevWindow::Of<QevOptionWindow>();
  window.Open();
  Wait(0.5f);
  Press("musicToggle");
  EXPECT_FALSE(device.music);
  EXPECT_EQ(SoundManager::Instance()->GetMusicVolume(), 0);

  EXPECT_TRUE(ScreenReader::Find("English"));
  Press("languageButton");
  EXPECT_EQ(device.language, "ES");
  EXPECT_TRUE(ScreenReader::Find("Música")) << "what is open changes too";
  // One press led from EN to ES, and thirteen more come round to EN: fourteen steps in all. A
  // language added to the ring changes this number.
  for (int i = 0; i < 13; ++i) Press("languageButton");
  EXPECT_EQ(device.language, "EN") << "the first comes after the last";
  LocalizationManager::getInstance().LoadLanguageV2("french");  // as the system calls it
  // The press goes on from the language that is loaded, French, and arrives at DE. Had it started
  // from the stored EN, it would have come to ES.
  Press("languageButton");
  EXPECT_EQ(device.language, "DE");
  LocalizationManager::getInstance().LoadLanguageV2("EN");

  auto& quality = QualitySettingsConfigurator::Instance();
  window.object->Find("resolutionMultiplier")->Get<Slider>()->Set(0);
  // Unlike music and language, this choice waits in the window: the quality settings change with
  // Close.
  Press("antialiasingCity");
  EXPECT_FALSE(quality.UseMSAA) << "when the window closes";
  window.Close(true);
  EXPECT_TRUE(quality.UseMSAA);

  // The second opening must show what was kept, the music switched off and the antialiasing
  // switched on, and not the state of a new window.
  window.Open();
  EXPECT_FALSE(window.object->Find("musicToggle")->Get<Toggle>()->IsOn());
  EXPECT_TRUE(window.object->Find("antialiasingCity")->Get<Toggle>()->IsOn());
}

TEST_F(OptionsTest, TheCityTakesItsNewName) {
  QevWindow::Of<QevOptionWindow>().Open();
  Wait(0.5f);
  Press("changeCityName");
  Input::Get().Type("Nova Roma");
  Wait(0.1f);
  Press("okButton");
  // Compares just the end, which leaves open what stands before the name of the city.
  EXPECT_TRUE(CurrentGame::User()->GetUserName().ends_with("Nova Roma"));
  EXPECT_TRUE(ScreenReader::Find("Nova Roma"));
}
}  // namespace
