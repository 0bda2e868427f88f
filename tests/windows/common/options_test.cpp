#include "core/quality/QualitySettingsConfigurator.h"
#include "core/sound/SoundManager.h"
#include "core/texts/LocalizationManager.h"
#include "data/enums/Languages.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/files/background.h"
#include "engine/input/input.h"
#include "engine/ui/reader.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "engine/ui/ui.h"
#include "services/backend/PlayerRequests.h"
#include "services/standins/StandIns.h"
#include "support/at_windows.h"
#include "tutorials/FirstChoices.h"
#include "windows/common/options/AccountPanel.h"
#include "windows/common/options/QevOptionWindow.h"
#include "windows/common/popups/TextWindows.h"

namespace {
class OptionsTest : public AtWindows {
 protected:
  OptionsTest() { CurrentGame::userSaveGame = std::make_shared<UserLocalData>(); }
  // The language and the two pointers are static and would otherwise reach the tests that come
  // after.
  ~OptionsTest() override {
    LocalizationManager::getInstance().LoadLanguageV2("EN");
    CurrentGame::userSaveGame = nullptr;
    CurrentGame::gameData = nullptr;
  }
  StandIns outside;
};

TEST_F(OptionsTest, EachOneWorksAtOnceAndIsKept) {
  UserLocalData& device = *CurrentGame::userSaveGame;
  auto& window = QevWindow::Of<QevOptionWindow>();
  window.Open();
  Wait(0.5f);
  Toggle& music = *window.object->Find("musicToggle")->Get<Toggle>();
  // The second press comes without a frame in between and must not turn the music on again.
  for (int i = 0; i < 2; ++i) music.Press();  // while its thumb is on its way
  EXPECT_FALSE(device.music);
  EXPECT_EQ(SoundManager::Instance()->GetMusicVolume(), 0);

  EXPECT_TRUE(ScreenReader::Find("English"));
  Press("languageButton");
  EXPECT_EQ(device.language, "ES");
  EXPECT_TRUE(ScreenReader::Find("Música")) << "what is open changes too";
  // Starts at 1 because one press has been made above. Together there are as many presses as
  // languages, which leads round to the first.
  for (size_t i = 1; i < std::size(LANGUAGES); ++i) Press("languageButton");
  EXPECT_EQ(device.language, "EN") << "the first comes after the last";
  // The device still has EN, after which ES would come. That DE follows shows that the button goes
  // on from the language that is loaded.
  LocalizationManager::getInstance().LoadLanguageV2("french");  // as the system calls it
  Press("languageButton");
  EXPECT_EQ(device.language, "DE");
  LocalizationManager::getInstance().LoadLanguageV2("EN");

  const Object& reminders = *window.object->Find("notificationsPanel");
  Press("Notifications");
  EXPECT_TRUE(reminders.IsActive());
  window.Close(true);
  // The panel that was open has to be open again when the window comes back from the stack, and a
  // further press closes it.
  window.OpenFromStack();
  Wait(0.5f);
  EXPECT_TRUE(reminders.IsActive()) << "after a window that lay over it";
  Press("Notifications");
  EXPECT_FALSE(reminders.IsActive()) << "put away again";

  auto& quality = QualitySettingsConfigurator::Instance();
  Press("Graphics");
  window.object->Find("resolutionMultiplier")->Get<Slider>()->Set(0);
  Press("antialiasingCity");
  // The toggle has moved, but the setting is taken over by Close and not by the press.
  EXPECT_FALSE(quality.UseMSAA) << "when the window closes";
  window.Close(true);
  EXPECT_TRUE(quality.UseMSAA);

  window.Open();
  // Opened anew, the controls have to show what was kept: music off, antialiasing on.
  EXPECT_FALSE(music.IsOn());
  EXPECT_TRUE(window.object->Find("antialiasingCity")->Get<Toggle>()->IsOn());
}

// The window of names, for a player who can pay.
class CityNameTest : public OptionsTest {
 protected:
  CityNameTest() {
    CurrentGame::gameData = game;
    // The manager has to exist before the next line goes through its static Instance. The member
    // game is already made by then, as members come before the constructor's body.
    world.Create("Resources").Add<QevResourcesManager>().Initialize(game);
    QevResourcesManager::Instance->SetResource(ResourceTypes::HARD_COIN, 100);
    CurrentGame::User()->SetUserName("Roma");
  }
  ~CityNameTest() override { CurrentGame::gameData = nullptr; }
  // Opens the window, types into the field, pays, and gives the answer 0.6 seconds to arrive. A
  // server that is slower than that has not answered yet when this returns.
  void Rename(const char* letters) {
    QevWindow::Of<QevOptionWindow>().Open();
    Wait(0.5f);
    Press("changeCityName");
    Input::Get().Type(letters);
    Wait(0.1f);
    Press("m_hardButton");
    for (int i = 0; i < 30; ++i) Wait(0.02f), outside.Update(0.02), Background::WaitForAll();
  }
  int HardCoins() const { return QevResourcesManager::Instance->GetResource(ResourceTypes::HARD_COIN); }
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
};

TEST_F(CityNameTest, ANewNameCostsHardCoinsAndTheNextOneHasToWait) {
  Rename("!");
  EXPECT_EQ(HardCoins(), 100) << "it is the old name";
  EXPECT_TRUE(ScreenReader::Find("A name needs three letters")) << "nobody would know why not";
  Press("m_inputText");
  Input::Get().Type("Roma Nova#");
  Wait(0.1f);
  Press("m_hardButton");
  // The # is not taken into the name. It costs 30 coins, hence 70 of the 100 are left.
  EXPECT_EQ(CurrentGame::User()->GetUserName(), "Roma Nova");
  EXPECT_EQ(HardCoins(), 70);

  // Tried straight after the first change, so nothing may be paid.
  Rename(" II");
  EXPECT_EQ(HardCoins(), 70);
  // Ten seconds on, 50 are left, so the wait is a minute. The next 60 lead past its end. Moving
  // the clock spares the test from running those frames.
  DeviceClock::Advance(TimeSpan::Seconds(10));
  Wait(0.1f);
  EXPECT_TRUE(ScreenReader::Find("Next change in 50s")) << ScreenReader::Describe();
  DeviceClock::Advance(TimeSpan::Seconds(60));
  Wait(0.1f);
  // The press on its beginning puts the caret there.
  auto field = ScreenReader::Find("m_inputText");
  ASSERT_TRUE(field);
  Tap({field->area.x + 16, field->area.Middle().y});
  Input::Get().Type("Alta ");
  Wait(0.1f);
  Press("m_hardButton");
  EXPECT_EQ(CurrentGame::User()->GetUserName(), "Alta Roma Nova");
}

TEST_F(CityNameTest, ANewcomersNameIsTakenOrHeHearsWhyNot) {
  auto name = [this](const char* letters) {
    FirstChoices::NameCity();
    Wait(0.5f);
    Input::Get().Type(letters);
    Wait(0.1f);
    Press("okButton");
    return CurrentGame::User()->GetUserName();
  };
  // Two signs are enough here, while the two Latin letters of "Al" below are too few.
  EXPECT_EQ(name("東京"), "東京");
  EXPECT_FALSE(ScreenReader::Find("A name needs three letters"));
  // The size counts bytes. "Al" would have 2, so at least 11 show that another name took its
  // place.
  EXPECT_GE(name("Al").size(), 11u) << "an invented one";
  EXPECT_TRUE(ScreenReader::Find("A name needs three letters")) << ScreenReader::Describe();
}

TEST_F(CityNameTest, ANameThatIsAskedForAgainBeforeTheServerAnswersIsPaidOnce) {
  CurrentGame::User()->SetUserId("somebody");
  outside.backend.Ask(LoginWithCustomID{"me"});
  // Five seconds are longer than the 0.6 that Rename gives, so both requests are made before the
  // first answer. The delay is set after signing in, which it need not slow down.
  outside.backend.delay = 5;
  for (int times = 0; times < 2; ++times) {
    Rename("Roma Nova");
    QevWindow::CloseAll();
  }
  // Nothing is taken off before the server has answered.
  EXPECT_EQ(HardCoins(), 100);
  // Twelve seconds, enough for both answers. Paid twice, the name would leave 40 coins and not 70.
  for (int i = 0; i < 600; ++i) Wait(0.02f), outside.Update(0.02), Background::WaitForAll();
  EXPECT_EQ(CurrentGame::User()->GetUserName(), "Roma Nova");
  EXPECT_EQ(HardCoins(), 70);
}

TEST_F(CityNameTest, WhatTheServerDoesNotTakeCostsNothing) {
  CurrentGame::User()->SetUserId("somebody");
  outside.backend.Ask(LoginWithCustomID{"me"});
  // The sign-in above still succeeds, and it is the change of name that fails.
  outside.backend.fails = true;
  Rename("Roma Nova");
  EXPECT_EQ(CurrentGame::User()->GetUserName(), "Roma");
  EXPECT_EQ(HardCoins(), 100);
  EXPECT_TRUE(ScreenReader::Find("You have paid nothing"));
  outside.backend.fails = false;
  // Closes the message. The name typed before is still in the field, so the second try needs no
  // typing.
  Press("closeButton");
  Press("m_hardButton");
  for (int i = 0; i < 30; ++i) Wait(0.02f), outside.Update(0.02), Background::WaitForAll();
  EXPECT_EQ(CurrentGame::User()->GetUserName(), "Roma Nova");
  EXPECT_EQ(HardCoins(), 70);
}

TEST_F(OptionsTest, AccountsElsewhereAndTheEndOfOnesOwn) {
  CurrentGame::User()->SetUserId("5F7A");
  auto& window = QevWindow::Of<QevOptionWindow>();
  Scope scope;
  std::vector<std::string> heard;
  bool works = false;
  AccountPanel::signIn = [&](SignInKind kind, Reply<bool> answer) {
    heard.push_back("in " + EnumName(kind));
    if (works) outside.signIn.Start(kind, {});
    outside.Update(0.1);
    answer(works);
  };
  AccountPanel::signOut = [&](SignInKind kind, Reply<bool> answer) {
    heard.push_back("out " + EnumName(kind));
    answer(true);
  };
  outside.sharing.onOpen.Add(&scope, [&](const std::string& address) { heard.push_back(address); });
  // A successful sign-in closes the window, so it is opened again where needed before the
  // account's page is chosen.
  auto press = [&](const char* button) {
    if (!window.IsOpened()) window.Open();
    Wait(0.5f);
    Press("Account");
    Press(button);
    outside.Update(0.1);
    Wait(0.5f);
  };
  press("appleBtnLogin");
  // A sign-in that failed leaves the window open for another try, and one that worked closes it.
  EXPECT_TRUE(window.IsOpened());
  works = true;
  press("appleBtnLogin");
  EXPECT_FALSE(window.IsOpened());
  press("appleBtnLogout");
  press("playBtn");
  EXPECT_TRUE(window.IsOpened());
  press("gamesBtnLogout");
  EXPECT_EQ(heard, (std::vector<std::string>{"in Identity", "in Identity", "out Identity", "in Games", "out Games"}));
  // Both hooks are static and hold references to locals of this test, so they must be gone before
  // it ends.
  AccountPanel::signIn = AccountPanel::signOut = nullptr;

  press("deleteAccountButton");
  Press("yesButton");
  EXPECT_TRUE(heard.back().starts_with("mailto:support@carvalon.example?subject=Delete%20my%20account&body="));
  // The player's id closes the mail, so whoever reads it knows which account is meant.
  EXPECT_TRUE(heard.back().ends_with("5F7A"));
  EXPECT_TRUE(ScreenReader::Find("support@carvalon.example")) << "where no mail program opens";
}

TEST_F(OptionsTest, WarOrdersWaitForTheServer) {
  auto& window = QevWindow::Of<QevOptionWindow>();
  Toggle& orders = *window.object->Find("warOrdersPush")->Get<Toggle>();
  auto answer = [&] {
    for (int i = 0; i < 5; ++i) Background::WaitForAll(), outside.Update(0.1), Wait(0.02f);
  };
  // Closing first makes the window ask the server again, so the toggle shows what is kept there
  // and not what it showed before.
  auto open = [&] {
    window.Close(false);
    window.Open();
    Wait(0.5f);
    Press("Notifications");
  };
  open();
  EXPECT_TRUE(orders.waiting) << "nobody is signed in";
  outside.backend.Ask(LoginWithCustomID{"me"});
  answer();
  open();
  answer();
  EXPECT_FALSE(orders.waiting);
  Press("warOrdersPush");
  answer();
  open();
  answer();
  EXPECT_TRUE(orders.IsOn()) << "the server has kept it";
  outside.backend.fails = true;
  Press("warOrdersPush");
  answer();
  // The press wanted to turn it off. As the server failed, the toggle returns to what was last
  // kept and waits no longer.
  EXPECT_TRUE(orders.IsOn() && !orders.waiting) << "and not taken this";
  EXPECT_TRUE(ScreenReader::Find("The server did not answer"));
  open();
  answer();
  Tap(orders.OnCanvas().Middle());
  EXPECT_TRUE(ScreenReader::Find("This needs the internet")) << "nobody knows what is kept there";
  outside.backend.fails = false;
  // The window stays open and is not touched: within these six seconds it has to ask again of its
  // own accord.
  Wait(6);
  answer();
  EXPECT_TRUE(orders.IsOn() && !orders.waiting && orders.IsInteractable()) << "by itself";
}

TEST_F(OptionsTest, FiveFingersAskForTheCodeOnlyWhereThereIsOne) {
  auto& window = QevWindow::Of<QevOptionWindow>();
  auto& asked = QevWindow::Of<WriteTextWindow>();
  // Five fingers lie side by side in a corner for 0.2 seconds and are then lifted, so that the
  // next call begins with none down.
  auto hold = [&] {
    for (int finger = 0; finger < 5; ++finger) Input::Get().Press({5 + finger, 5}, finger);
    Wait(0.2f);
    for (int finger = 0; finger < 5; ++finger) Input::Get().Release({5 + finger, 5}, finger);
    Wait(0.2f);
  };
  // The fingers come down in the corner, and a click on the background would close the window
  // under test.
  window.ToggleCloseIfBackgroundClicked(false);
  window.Open();
  Wait(0.5f);
  hold();
  EXPECT_FALSE(asked.IsOpened());
  window.hardcodedPasswordToDisableMultiplayerTutorial = "#open";
  // The wrong code comes first: the flag is checked at the top of each round, so the second round
  // sees that the first changed nothing. The right one sets it.
  for (const char* code : {"", "#open"}) {
    EXPECT_FALSE(CurrentGame::userSaveGame->forceMultiplayerTutorial);
    hold();
    ASSERT_TRUE(asked.IsOpened());
    Input::Get().Type(code);
    Wait(0.2f);
    Press("okButton");
  }
  EXPECT_TRUE(CurrentGame::userSaveGame->forceMultiplayerTutorial);
}
}  // namespace
