#include "core/scenes/SceneSignals.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/resources/QevResourcesManager.h"
#include "data/serialization/CompactSave.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/Cheats.h"
#include "devtools/DeveloperWindow.h"
#include "devtools/staff/CampaignsManagementEditCampaign.h"
#include "devtools/staff/OfferConfiguratorScene.h"
#include "devtools/staff/OfferContentWindow.h"
#include "devtools/staff/OfferLayouts.h"
#include "devtools/staff/OnlineInitForMaintenanceState.h"
#include "devtools/staff/OnlineMessagesAdminMenu.h"
#include "devtools/staff/PlayedElsewhere.h"
#include "devtools/staff/StaffDesk.h"
#include "devtools/staff/UIRecoverySystemPopup.h"
#include "devtools/staff/UsersMaintenanceBanMenu.h"
#include "devtools/staff/UsersMaintenanceOperationsMenu.h"
#include "engine/base/guid.h"
#include "engine/files/csv.h"
#include "engine/files/database.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "online/server/SnapshotRequests.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/messages/OnlineMessagesController.h"
#include "rules/messages/server/MessageRequests.h"
#include "rules/messages/server/StaffMessages.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/shop/CampaignsManager.h"
#include "rules/shop/ShopManager.h"
#include "rules/shop/ShopOffersManager.h"
#include "services/Services.h"
#include "services/backend/BackendServer.h"
#include "services/backend/NameRequests.h"
#include "services/standins/StoreBook.h"
#include "support/running_game.h"

namespace {
// A player at home, and the staff at the same machine.
class StaffTest : public RunningGame {
 protected:
  // Comes first in the tests that need the staff. It moves the player into another city, saves
  // that and signs the staff in, and gives false at the first wait that fails, so that a test
  // stops there and not later for a reason that is harder to see.
  bool BothAreThere() {
    if (!ComesToCity()) return false;
    Cheats::Do("City", {"5"});
    // The old city must be gone first. Otherwise ReachesCity could find the player in a city
    // before the change has begun.
    if (!PassUntil([] { return !IsInCity(); }) || !ReachesCity()) return false;
    SaveGameManager::Instance->SaveGame(true);
    StaffDesk::Get().SetPreviewMode(false);
    StaffDesk::Get().Employ("a long key");
    // Waits for the save as well, so that a test does not change or upload the city while the one
    // from above is still being written.
    return PassUntil([] { return StaffDesk::Get().IsSignedIn(); }) &&
           PassUntil([] { return !SaveGameManager::Instance->IsSaving(); });
  }
  bool OpensFile() {
    std::string name = CurrentGame::User()->customUsername;
    UsersMaintenanceOperationsMenu::Open(CurrentGame::UserId());
    // The file is shown once the server has answered. Until then there may be no page at all or
    // still the menu, so both are ruled out before the rows are searched for "Banned", which
    // stands in a player's file.
    return PassUntil([&] { return Page() && Page()->title != "Menu" && Has("Banned"); });
  }
  // A reference to the staff's own connection. Its delay slows only what the staff asks for, which
  // lets a test put the player's deeds between a request and its answer.
  static BackendStandIn& StaffsWay() { return StaffDesk::ServerHere().WayOf("staff"); }
  static const Panel* Page() { return QevWindow::Of<DeveloperWindow>().Current(); }
  static bool Has(const std::string& label) {
    for (auto& row : Page()->rows())
      if (row.label.starts_with(label)) return true;
    return false;
  }
  // Gives a copy of the first row whose label begins so. A label that is not there throws with the
  // page's title, which tells a wrong page from a wrong value.
  static Panel::Row Row(const std::string& label) {
    for (auto& row : Page()->rows())
      if (row.label.starts_with(label)) return row;
    throw std::runtime_error("no row " + label + " on the page " + Page()->title);
  }
  // The first button called so in a row whose label begins so.
  void PressIn(const std::string& row, const std::string& button) {
    // The row is matched by its beginning and the button by its whole label. An empty row name
    // fits all rows, so PressIn("", "Send") presses the first "Send" from the top.
    for (auto& r : Page()->rows())
      for (auto& b : r.buttons)
        if (r.label.starts_with(row) && b.label == button) {
          // Leaves both loops at once, because a press may build the page anew. The half second
          // lets questions and quick answers appear before the next call looks at the page.
          b.press();
          return Pass(0.5);
        }
    throw std::runtime_error("no button " + button + " on the page " + Page()->title);
  }
  // To 777, in the file that is open.
  void ChangesHardCoins() {
    PressIn("City of", "Game");
    PressIn("resources", "Open");
    Row("HARD_COIN").write("777");
    Panel::Back();
    Panel::Back();
  }
  void SendsIt() {
    PressIn("Not sent yet", "Upload now");
    PressIn("", "Yes");
  }
  // Another one, with the same city.
  std::string SecondPlayer() {
    std::map<std::string, std::string> city;
    // The city is read through the game's own connection, which is signed in as the player; what
    // follows is served directly for the new account, so the running game stays who he is.
    Services::Get().backend.Ask(GetUserData{}, [&](const auto& result) { city = result.answer.data; });
    PassUntil([&] { return !city.empty(); });
    BackendServer& server = game->Outside().backend.Server();
    std::string id = server.Serve("", "LoginWithCustomID", ToJson(LoginWithCustomID{"new phone"})).signedInAs;
    server.Serve(id, "ChangeUserName", ToJson(ChangeUserName{"Bert"}));
    auto profile = QevSerializator<UserInfo>::Deserialize(city[QevOnlineManager::USER_INFO_KEY]);
    // The profile was copied with the first player's id in it. It has to carry the new one, or the
    // second account would hold a city that names somebody else.
    profile->SetUserId(id);
    city[QevOnlineManager::USER_INFO_KEY] = QevSerializator<UserInfo>::Serialize(*profile);
    server.Serve(id, "UpdateUserData", ToJson(UpdateUserData{city, {}}));
    return id;
  }
  // On another device, after he has taken what the server had.
  void PlaysOn(const std::string& player) {
    BackendServer& server = game->Outside().backend.Server();
    GetUserData::Answer city;
    FromJson(server.Serve(player, "GetUserData", ToJson(GetUserData{})).answer, city);
    // Takes the city first and uploads afterwards, as a device does that has loaded what the
    // server kept for it.
    server.Serve(player, "OnlineCityTaken", ToJson(OnlineCityTaken{}));
    auto profile = QevSerializator<UserInfo>::Deserialize(city.data[QevOnlineManager::USER_INFO_KEY]);
    // Moves the time of writing on by 5 seconds: a profile written at 12:00:00 comes back as
    // 12:00:05 and so stands for a later state than the one just read.
    profile->lastTimeWriteOnlineUtc = profile->lastTimeWriteOnlineUtc.AddSeconds(5);
    UpdateUserData next{{{QevOnlineManager::USER_INFO_KEY, QevSerializator<UserInfo>::Serialize(*profile)}}};
    server.Serve(player, "UpdateUserData", ToJson(next));
  }
  static int HardCoins() { return QevResourcesManager::Instance->GetResource(ResourceTypes::HARD_COIN); }
  // By that button of the staff's menu.
  bool OpensPage(const std::string& row, const std::string& title) {
    Cheats::Do("Menu", {"Staff"});
    Pass(0.5);
    PressIn(row, title);
    return PassUntil([&] { return Page()->title == title; });
  }
  // That the player has been sent.
  std::shared_ptr<OnlineMessage> FindLetterWithCity() {
    OnlineMessagesController::Instance->ForceCheckForNewOnlineMessages();
    std::shared_ptr<OnlineMessage> letter;
    // Asked again until a letter with a city is there. With several of them the last in the list
    // wins; if none comes in time the result is null, which callers have to check.
    PassUntil([&] {
      for (auto& message : OnlineMessagesController::GetMessages())
        if (OnlineMessagesController::HasCity(*message)) letter = message;
      return bool(letter);
    });
    return letter;
  }
  // The page shows an earlier one: support sends it, and he plays on in it.
  bool TakesSentCity() {
    PressIn("", "Send");
    PressIn("", "Yes");
    Pass(2);
    auto letter = FindLetterWithCity();
    // The order counts: the letter is tested before it is used, RestoreCity must accept it, and
    // the running city must be left before arriving in the next one proves anything.
    return letter && OnlineMessagesController::RestoreCity(*letter) && PassUntil([] { return !IsInCity(); }) &&
           ReachesCity();
  }
};

TEST_F(StaffTest, MendsACityThatThePlayerHasFromHisNextStartOn) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId();
  // Both are signed in on one machine over separate connections. The staff's id must differ from
  // the player's, and the game's own connection must still name the player.
  EXPECT_NE(StaffDesk::Get().Id(), player);
  EXPECT_EQ(Services::Get().backend.PlayerId(), player) << "the player stays himself";
  ASSERT_TRUE(OpensFile());
  ChangesHardCoins();
  EXPECT_EQ(Row("Not sent yet").value(), "1 change");
  SendsIt();
  ASSERT_TRUE(PassUntil([] { return Row("Not sent yet").value() == "0 changes"; }));
  EXPECT_NE(HardCoins(), 777) << "he plays on until he starts again";
  // The gold and the upload give the player's side a state later than the one the staff has worked
  // on. The server still has to keep the staff's city for him, which the 777 coins after the next
  // start show.
  Cheats::Do("Give", {"GOLD", "1"});
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");  // does not write over what the staff has sent
  Pass(3);
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(CurrentGame::UserId(), player);
  EXPECT_EQ(HardCoins(), 777);
  // The staff signs in again after the start before it asks for anything.
  StaffDesk::Get().SignIn("a long key");
  ASSERT_TRUE(PassUntil([] { return StaffDesk::Get().IsSignedIn(); }));
  std::vector<OnlineMessageRecoveryData> snapshots;
  StaffDesk::Get().Ask(GetRecoveryData{player}, [&](const auto& answer) { snapshots = answer.snapshots; });
  // More than one snapshot is expected: besides the staff's work, the city that the player had on
  // his device is kept. The first in the list is that one, without changes by the staff.
  ASSERT_TRUE(PassUntil([&] { return snapshots.size() > 1; }));
  EXPECT_FALSE(snapshots[0].HasChanges()) << "what he had on his device can be given back too";
}

TEST_F(StaffTest, WhoeverPlaysOnInTheNewerCityIsAskedOnceHisOtherDeviceHasTakenTheEarlierOne) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  ChangesHardCoins();
  SendsIt();
  ASSERT_TRUE(PassUntil([] { return Row("Not sent yet").value() == "0 changes"; }));
  QevWindow::CloseAll();
  Backend& other = game->Outside().backend.WayOf("his other device");
  // Signs in with the device id of this machine, so the server meets the same player on a second
  // connection. When that one reports the staff's city as taken, it no longer waits for the
  // running game, whose next upload then leads to the question of the two cities.
  other.Ask(LoginWithCustomID{Services::Get().device.GetFacts().uniqueId, false}, {});
  other.Ask(OnlineCityTaken{}, {});
  Pass(1);
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("Two cities").has_value(); })) << ScreenReader::Describe();
  // Here "yes" chooses the city on the server, so the running one is left and the staff's 777
  // coins arrive.
  Press("yesButton");
  ASSERT_TRUE(PassUntil([] { return !IsInCity(); }) && ReachesCity());
  EXPECT_EQ(HardCoins(), 777);
}

TEST_F(StaffTest, ACityThatThePlayerHasTakenIsNotForcedOnHimAgain) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId();
  // Sets the mark that he must take the server's city. The file opened next has read this mark,
  // and the player clears it afterwards, so the open page knows an older standing than the server.
  StaffDesk::Get().Change(SetPlayerStanding{player, {.takeOnline = true}}, [](const auto&) {});
  Pass(0.5);
  ASSERT_TRUE(OpensFile());
  Services::Get().backend.Ask(OnlineCityTaken{});
  Pass(0.5);
  PressIn("Maintenance", "Block player");
  ASSERT_TRUE(PassUntil([] { return Row("Maintenance").value() == "he has to wait"; }));
  std::optional<PlayerStanding> standing;
  StaffDesk::Get().Ask(GetPlayerAccount{player}, [&](const auto& account) { standing = account.standing; });
  ASSERT_TRUE(PassUntil([&] { return standing.has_value(); }));
  EXPECT_TRUE(standing->maintenance);
  // Blocking him from the outdated page may change the maintenance alone. If the whole standing
  // were written back as the page had read it, the cleared mark would return and the city would be
  // forced on him a second time.
  EXPECT_FALSE(standing->takeOnline);
}

TEST_F(StaffTest, PlaysTheCityOfAPlayerWhoGetsItBackWhole) {
  ASSERT_TRUE(BothAreThere());
  int coins = HardCoins();
  std::string home = Files::DataFolder(), player = CurrentGame::UserId();
  auto plays = [&] {
    if (!OpensFile()) return false;
    // Removed before each round, so that the last check of this test proves that playing a city
    // writes the player's id there again.
    Preferences::Delete(StaffDesk::LAST_USER_KEY);
    PressIn("City of", "Play");
    return PassUntil([] { return QevOnlineManager::performingMaintenance; }) && ReachesCity();
  };
  // The city that is played lies in a data folder of its own. Being home therefore means that the
  // folder is the first one again and that the city there has been reached.
  auto comesHome = [&] { return PassUntil([&] { return Files::DataFolder() == home; }) && ReachesCity(); };
  auto does = [&](const char* button) {
    Cheats::Do("Menu", {"Staff"});
    Pass(0.5);
    PressIn("You play the city", button);
  };
  ASSERT_TRUE(plays());
  EXPECT_EQ(CurrentGame::UserId(), player);
  EXPECT_FALSE(Services::Get().backend.IsSignedIn()) << "nothing that is done here reaches the server by itself";
  Cheats::Do("Give", {"HardCoins", "100"});
  SaveGameManager::Instance->SaveGame(true);
  Pass(3);

  Start();  // killed there, the game goes on at home, whose player is this very one
  Pass(5);
  EXPECT_EQ(Files::DataFolder(), home);
  EXPECT_FALSE(QevOnlineManager::performingMaintenance);
  EXPECT_FALSE(IsInCity()) << "he waits";
  StaffDesk::Get().SignIn("a long key");
  ASSERT_TRUE(PassUntil([] { return StaffDesk::Get().IsSignedIn(); }));
  Cheats::Do("Menu", {"Staff"});
  Pass(0.5);
  // After the restart he is still marked as waiting, because the city was neither given back nor
  // left. The staff's menu must offer to let him in, and the row must go once that is done.
  PressIn("He still waits", "Let him in");
  ASSERT_TRUE(PassUntil([] { return !Has("He still waits for the staff"); }));
  QevWindow::Of<DeveloperWindow>().Close(true);
  // The second wait begins only if the first has run out, so the game gets up to twice the usual
  // time.
  ASSERT_TRUE(PassUntil(IsInCity) || PassUntil(IsInCity));
  // The 100 coins were given to the city in the other folder, which was not handed back, so his
  // own amount is unchanged.
  EXPECT_EQ(HardCoins(), coins);

  ASSERT_TRUE(plays());
  Cheats::Do("Give", {"HardCoins", "100"});
  does("Leave it as it was");
  ASSERT_TRUE(comesHome());
  EXPECT_EQ(HardCoins(), coins);

  ASSERT_TRUE(plays());
  Cheats::Do("Give", {"HardCoins", "30"});
  // Without a network the city can't be handed over. The game must stay in it with the 30 coins,
  // so that the same button works once the connection is back.
  game->Outside().network.SetUp(false);
  does("Give it back");
  Pass(2);
  EXPECT_TRUE(QevOnlineManager::performingMaintenance) << "nothing is lost without a connection";
  game->Outside().network.SetUp(true);
  does("Give it back");
  ASSERT_TRUE(comesHome());
  EXPECT_EQ(HardCoins(), coins + 30);

  // Sends the city and loses the answer: the button is pressed directly, without the waiting of
  // PressIn, and the network is cut at once. True means that the game is still in the player's
  // city, since it can't know whether the city arrived.
  auto losesAnswer = [&] {
    Cheats::Do("Menu", {"Staff"});
    Pass(0.5);
    auto row = Row("You play the city");
    row.buttons[0].press();
    game->Outside().network.SetUp(false);
    Pass(10);  // longer than the game asks again by itself
    game->Outside().network.SetUp(true);
    return QevOnlineManager::performingMaintenance;
  };
  ASSERT_TRUE(plays());
  Cheats::Do("Give", {"HardCoins", "40"});
  ASSERT_TRUE(losesAnswer());
  Cheats::Do("Give", {"HardCoins", "2"});  // whoever goes on meanwhile loses nothing of it
  does("Give it back");
  ASSERT_TRUE(comesHome());
  // The 72 are made up of 30 from the round before, 40 that were sent when the answer got lost,
  // and 2 given afterwards. The second handing over must bring the later state and not count the
  // first one twice.
  EXPECT_EQ(HardCoins(), coins + 72);

  ASSERT_TRUE(plays());
  Cheats::Do("Give", {"HardCoins", "500"});
  ASSERT_TRUE(losesAnswer());
  does("Leave it as it was");
  ASSERT_TRUE(comesHome());
  // The 500 may have reached the server although no answer came back. Leaving the city as it was
  // has to undo that too, so the sum stays at the 72 of the round before.
  EXPECT_EQ(HardCoins(), coins + 72);
  EXPECT_EQ(Preferences::GetText(StaffDesk::LAST_USER_KEY), player);
}

TEST_F(StaffTest, WhoseCityCannotBeTakenKeepsNobodyWaiting) {
  ASSERT_TRUE(BothAreThere());
  // Tries to take a player's city, waits until this is reported as failed and gives the message,
  // so that the two reasons can be told apart.
  auto fails = [&](const std::string& id) {
    PlayedElsewhere::DoMaintenance(id, true);
    PassUntil([] { return OnlineInitForMaintenanceState::initFailed; });
    return OnlineInitForMaintenanceState::initFailedMessage;
  };
  EXPECT_EQ(fails("nobody"), "Error retrieving user name: False");
  game->Outside().network.SetUp(false);
  // The game notices the cut with some delay. Without this wait the second attempt could fail for
  // another reason than the missing internet.
  ASSERT_TRUE(PassUntil([] { return !QevOnlineManager::InternetAvailable(); }));
  EXPECT_EQ(fails(CurrentGame::UserId()), "Couldn't initialize online because there isn't internet available");
  game->Outside().network.SetUp(true);
  EXPECT_TRUE(IsInCity());
  // A failed attempt must leave no one noted as waiting on this machine, and the running city must
  // not have been left.
  EXPECT_FALSE(Preferences::Has(StaffDesk::LOCKED_KEY));
}

TEST_F(StaffTest, WhoWaitsForACityThatWasNotTakenIsNotForgotten) {
  ASSERT_TRUE(BothAreThere());
  std::string home = Files::DataFolder(), player = CurrentGame::UserId();
  // With the delay the player goes to the map before the answers come. The preparation still
  // succeeds, but nobody is in the city any more to be carried over, so the game stays at home.
  StaffsWay().delay = 2;
  PlayedElsewhere::DoMaintenance(player, true);
  Cheats::Do("Go to map", {});  // before the answers come
  ASSERT_TRUE(PassUntil([] { return OnlineInitForMaintenanceState::initSuccess; }));
  ASSERT_TRUE(PassUntil([] { return IsIn(GameFSM::Instance->mapState); }));
  Pass(3);
  StaffsWay().delay = 0;
  Cheats::Do("Go to city", {});
  ASSERT_TRUE(ReachesCity());
  ASSERT_FALSE(PlayedElsewhere::IsElsewhere());
  // Playing a preview changes the data folder and comes home again by the same way as a player's
  // city. That return must not wipe the note about the player who is still waiting.
  PlayedElsewhere::PlayPreview();
  ASSERT_TRUE(PassUntil([&] { return Files::DataFolder() != home; }) && ReachesCity());
  PlayedElsewhere::ComeHome();
  ASSERT_TRUE(PassUntil([&] { return Files::DataFolder() == home; }));
  Pass(5);
  EXPECT_EQ(Preferences::GetText(StaffDesk::LOCKED_KEY), player);
  ASSERT_TRUE(OpensFile());
  // Only unblocking him ends the wait, and with it the note in the preferences goes.
  PressIn("Maintenance", "Unblock player");
  EXPECT_TRUE(PassUntil([] { return !Preferences::Has(StaffDesk::LOCKED_KEY); })) << "he waits no longer";
}

TEST_F(StaffTest, WhatIsWrittenWhileTheServerAnswersIsKept) {
  ASSERT_TRUE(BothAreThere());
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  ASSERT_TRUE(OpensFile());
  // Kept as a reference, so that setting it later in the test changes the staff's connection
  // itself.
  double& delay = StaffsWay().delay;
  ChangesHardCoins();
  delay = 2;
  SendsIt();
  // The upload with 777 is still under way here. The 888 are written into the same file before the
  // answer, which must not put the field back to what was sent.
  PressIn("City of", "Game");
  PressIn("resources", "Open");
  Row("HARD_COIN").write("888");
  Pass(6);
  EXPECT_EQ(Row("HARD_COIN").value(), "888");
  // Written after the answer, so this differs from what the server has and the file must count one
  // change again.
  Row("HARD_COIN").write("889");
  Panel::Back();
  Panel::Back();
  EXPECT_EQ(Row("Not sent yet").value(), "1 change");
  SendsIt();
  ASSERT_TRUE(PassUntil([] { return Row("Not sent yet").value() == "0 changes"; }));

  PressIn("More", "Save recovery");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
  PressIn("", "Send");
  PressIn("", "Yes");
  PressIn("", "Edit");
  // The letter is already on its way when the snapshot is edited. The change must therefore be
  // marked as unsent and not pass for a part of that letter.
  PressIn("", "Refresh training");
  PressIn("", "Save");
  Pass(3);
  Panel::Back();
  EXPECT_TRUE(Has("<color=orange>Training refreshed")) << "not what was sent before";

  delay = 0;
  OfferConfiguratorScene::Open();
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Offers"; }));
  PressIn("Layout", "Choose");
  PressIn("ITEMSSCROOL", "Take");
  Row("Name").write("Blades");
  PressIn("Items", "Add");
  Row("Hard coins").write("100");
  PressIn("Not validated", "Validate");
  delay = 2;
  PressIn("Valid", "Create");
  Pass(2);
  // The first "Create" has not been answered yet. The second must not make another offer, and the
  // 200 coins written after it must stay in the form and be counted as unsent.
  PressIn("Valid", "Create");
  Row("Hard coins").write("200");
  Pass(8);
  EXPECT_EQ(Row("Id").value(), "blades");
  EXPECT_EQ(Row("Hard coins").value(), "200");
  EXPECT_FALSE(Page()->unsent().empty());
  int64_t made = 0;
  // Counts by name and not by id, since a second offer of this name could have been given another
  // id.
  OfferConfiguratorScene::GetAllOffers(
      [&](const auto& all) { made = std::ranges::count(all, "Blades", &GameOfferContent::offerName); });
  ASSERT_TRUE(PassUntil([&] { return made > 0; }));
  EXPECT_EQ(made, 1) << "pressed twice";
}

TEST_F(StaffTest, WhatAPlayerHasDoneMeanwhileIsNotWrittenOver) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  ChangesHardCoins();
  // The file was opened before this upload and still shows the earlier city. Sending its 777 coins
  // would take back what the player has done since, so the upload must not reach him.
  Cheats::Do("Give", {"GOLD", "1"});
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
  Pass(3);
  SendsIt();
  Pass(2);
  ASSERT_TRUE(ComesToCity());
  EXPECT_NE(HardCoins(), 777);
}

TEST_F(StaffTest, ABanHasAReasonAndAnEnd) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  PressIn("Banned", "Ban menu");
  // A ban needs a reason; without one the button throws and nothing is sent.
  EXPECT_THROW(PressIn("", "Ban"), Cheats::Fault) << "without a reason";
  Row("Ban reason").write("BAN_REASON_HACK");
  Row("Ban minutes").write("90");
  PressIn("", "Ban");
  Pass(1);
  Panel::Back();
  ASSERT_TRUE(PassUntil([] { return Row("Banned").value().starts_with("until "); }));
  Start();
  // The new start has to read the ban first. Only then does being outside the city show that the
  // ban holds him back and not that he is still loading.
  ASSERT_TRUE(PassUntil([] { return CurrentGame::userSaveGame && CurrentGame::userSaveGame->banInfo; }));
  Pass(3);
  EXPECT_FALSE(IsInCity());
  // The ban lasts 90 minutes, so 91 are beyond its end whatever time the steps above have taken.
  game->Sleep(91 * 60);
  ASSERT_TRUE(ComesToCity());
  StaffDesk::Get().SignIn("a long key");
  ASSERT_TRUE(PassUntil([] { return StaffDesk::Get().IsSignedIn(); }) && OpensFile());
  EXPECT_EQ(Row("Banned").value(), "") << "it is over";
  // Once the ban is over, a city that the staff mends must reach him in the usual way at the next
  // start.
  ChangesHardCoins();
  SendsIt();
  Pass(2);
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(HardCoins(), 777) << "he gets what others get, too";
}

TEST_F(StaffTest, ManyAreBannedAtOnceAndTheStaffNever) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId(), staff = StaffDesk::Get().Id();
  BanInfo ban{.banReason = BanReason::BAN_REASON_HACK, .banMinutes = 5};
  std::map<std::string, std::string> bans;
  // Reads both bans anew. The map is emptied first and the wait ends at two entries, so an old
  // answer can't stand for a new one. The id is captured by value because the loop's variable is
  // gone when the answer comes.
  auto reads = [&] {
    bans.clear();
    for (const std::string& id : {player, staff})
      StaffDesk::Get().Ask(GetPlayerAccount{id}, [&bans, id](const auto& answer) { bans[id] = answer.standing.ban; });
    return PassUntil([&] { return bans.size() == 2; });
  };
  // One id of the three belongs to nobody and one to the staff. Neither may keep the player from
  // being banned, and the staff's own account must come out without a ban.
  UsersMaintenanceBanMenu::BanUser({player, "nobody", staff}, ban);
  Pass(1);
  ASSERT_TRUE(reads());
  EXPECT_FALSE(bans[player].empty());
  EXPECT_TRUE(bans[staff].empty());
  UsersMaintenanceBanMenu::UnbanUser({player});
  Pass(1);
  ASSERT_TRUE(reads());
  EXPECT_TRUE(bans[player].empty());
}

TEST_F(StaffTest, WhatIsMendedCanBeTakenBackAndACityMovesOnlyFromWhoWaits) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  // The reset is made in the open file and not yet on the server, which is why "Undo all" can take
  // it back to 0 changes.
  PressIn("City of", "Reset game");
  PressIn("", "Yes");
  EXPECT_NE(Row("Not sent yet").value(), "0 changes");
  PressIn("Not sent yet", "Undo all");
  Pass(1);
  EXPECT_EQ(Row("Not sent yet").value(), "0 changes");
  Panel::Row moves = Row("Another player");
  // The staff's own account serves as a player who exists but does not wait. A city that its owner
  // may be playing must not be moved, so the file stays without changes.
  moves.write(StaffDesk::Get().Id());
  moves.buttons[0].press();
  Pass(1);
  EXPECT_EQ(Row("Not sent yet").value(), "0 changes") << "its player does not wait";
}

TEST_F(StaffTest, WhoMovesToAnotherAccountTakesHisCityAlong) {
  ASSERT_TRUE(BothAreThere());
  std::string old = CurrentGame::UserId();
  std::map<std::string, std::string> city;
  Services::Get().backend.Ask(GetUserData{}, [&](const auto& result) { city = result.answer.data; });
  ASSERT_TRUE(PassUntil([&] { return !city.empty(); }));
  // What others know of him; his game that still runs says nothing but zeros.
  auto figures = [&] {
    int64_t count = -1;
    Database(folder + "/backend.db")
        .Each("SELECT count(*) FROM statistics WHERE player = ? AND value > 0", {old},
              [&](const Database::Row& row) { count = row.Integer(0); });
    return count;
  };
  EXPECT_GT(figures(), 0);
  BackendServer& server = game->Outside().backend.Server();
  std::string heir = server.Serve("", "LoginWithCustomID", ToJson(LoginWithCustomID{"new phone"})).signedInAs;
  server.Serve(heir, "UpdateUserData", ToJson(UpdateUserData{city, {}}));
  // Puts the old player to wait, since a city moves only from somebody who does.
  PlayerRecords::SetMaintenance(old, true, [] {});
  UsersMaintenanceOperationsMenu::Open(heir);
  ASSERT_TRUE(PassUntil([&] { return Page() && Has("Banned"); }));
  Panel::Row moves = Row("Another player");
  // The file that is open belongs to the heir, and the old id names the one whose city comes over.
  // The change waits there until SendsIt.
  moves.write(old);
  moves.buttons[0].press();
  ASSERT_TRUE(PassUntil([] { return Row("Not sent yet").value() != "0 changes"; }));
  SendsIt();
  ASSERT_TRUE(PassUntil([] { return Row("Not sent yet").value() == "0 changes"; }));
  // After the move the figures must be gone from the old account, or others would still meet it
  // although its city lives on elsewhere.
  EXPECT_EQ(figures(), 0) << "nobody meets the old one any more";
}

TEST_F(StaffTest, ACityThatBeginsAnewTravelsInALetterToo) {
  ASSERT_TRUE(BothAreThere());
  Cheats::Do("Give", {"HardCoins", "777"});
  // Level and coins are raised before the snapshot, so that a city begun anew can be told from it:
  // the level must fall from 3 to 0 and the coins below the 777 that were given.
  CurrentGame::User()->lvl = 3;
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  ASSERT_TRUE(OpensFile());
  PressIn("More", "Save recovery");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
  PressIn("", "Edit");
  // The reset is applied to the snapshot in the editor. The running city is untouched until the
  // letter with the result is accepted in TakesSentCity.
  PressIn("", "Reset game");
  ASSERT_TRUE(TakesSentCity());
  EXPECT_EQ(CurrentGame::User()->lvl, 0);
  EXPECT_LT(HardCoins(), 777);
}

TEST_F(StaffTest, AnEarlierCityTravelsInALetterAndThePlayerDecides) {
  ASSERT_TRUE(BothAreThere());
  Cheats::Do("Give", {"HardCoins", "100"});
  // Remembered with the 100 coins in it. If he began with 200, the snapshot has 300, the running
  // city goes back to 200, and accepting the letter must give 300.
  int coins = HardCoins();
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  Cheats::Do("Give", {"HardCoins", "-100"});
  ASSERT_TRUE(OpensFile());
  PressIn("More", "Save recovery");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
  PressIn("", "Edit");
  PressIn("", "Refresh training");
  PressIn("", "Save");
  Panel::Back();
  // The second row of the page tells what was changed in the snapshot. The note has to be there
  // after the editor was left, or the letter would go out without the edit.
  EXPECT_NE(Page()->rows()[1].label.find("Training refreshed"), std::string::npos) << "what was saved is kept";
  PressIn("", "Send");
  PressIn("", "Yes");
  Pass(2);
  auto letter = FindLetterWithCity();
  ASSERT_TRUE(letter);
  EXPECT_EQ(HardCoins(), coins - 100);
  // The player decides here: up to this call his coins are those of the running city, and only
  // accepting the letter exchanges it.
  EXPECT_TRUE(OnlineMessagesController::RestoreCity(*letter));
  ASSERT_TRUE(PassUntil([] { return !IsInCity(); }) && ReachesCity());
  EXPECT_EQ(HardCoins(), coins);
  for (auto& message : OnlineMessagesController::GetMessages())
    EXPECT_FALSE(OnlineMessagesController::HasCity(*message)) << "it counts once";
}

TEST_F(StaffTest, WhatWasPaidSinceAnEarlierCityIsAlsoHisInThatOne) {
  ASSERT_TRUE(BothAreThere());
  CurrentGame::gameData->m_createUserDate = PlayFabCore::Instance->authRequest.created;  // his first city
  int coins = HardCoins();
  game->Outside().purchases.askPlayer = nullptr;
  // Buys one pack and waits until the coins have risen, since the shop credits them later. It
  // gives false if they do not rise in time.
  auto buy = [&] {
    int before = HardCoins();
    ShopManager::Instance->Buy(*TarskShopItem::Find("hardCoinPack1"), {});
    return PassUntil([&] { return HardCoins() > before; });
  };
  ASSERT_TRUE(buy());
  int bought = HardCoins() - coins;
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  ASSERT_TRUE(buy());
  // The sale has to be confirmed before the city is exchanged, so that it stands in the book as
  // finished when the earlier city looks for what was paid since.
  ASSERT_TRUE(PassUntil([] { return StoreSale::ReadAll().back().isConfirmed; }));
  Cheats::Do("Give", {"HardCoins", "-100"});
  ASSERT_TRUE(OpensFile());
  PressIn("More", "Save recovery");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
  ASSERT_TRUE(TakesSentCity());
  Pass(5);
  // The first pack is in the snapshot and the second has to be added to it, while the 100 coins
  // taken by the cheat stay behind with the later city. From 300 coins and packs of 50 that makes
  // 400.
  EXPECT_EQ(HardCoins(), coins + 2 * bought);
}

TEST_F(StaffTest, SnapshotsTellWhatBecameOfThemAndTheCityOutlivesThem) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId();
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  // This record can't be read as a city. Its time, read as milliseconds, lies about 11.6 days
  // after the start of 1970, which sets its row apart from the real snapshot's.
  Services::Get().backend.Ask(KeepSnapshot{{.d = "bm8gY2l0eQ==", .t = 1'000'000'000}});
  // Puts another device's name into the profile on the server before the game uploads again. The
  // file must then show the player as using several devices.
  Services::Get().backend.Ask(UpdateUserData{{{"UserInfo", R"({"deviceName":"(Phone) Another"})"}}});
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
  Pass(3);
  ASSERT_TRUE(OpensFile());
  EXPECT_NE(Row("Created").label.find("Multi Device: <b><color=gain>T</color></b>"), std::string::npos);
  EXPECT_NE(Row("Created").label.find("Changed: <b>F</b>"), std::string::npos);
  PressIn("More", "Save recovery");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
  auto damaged = Row("1970");
  EXPECT_TRUE(damaged.value().starts_with("[ERROR]"));
  // Without buttons the damaged record can't be sent or put back by mistake, and the "Send"
  // pressed below belongs to the good one.
  EXPECT_TRUE(damaged.buttons.empty()) << "nobody gets this one";
  auto areSent = [] {
    // Tests that the row has a value function before calling it, since rows without one are
    // possible and calling an empty function throws.
    return std::ranges::count_if(Page()->rows(), [](auto& row) { return row.value && row.value() == "sent"; });
  };
  EXPECT_EQ(areSent(), 0);
  PressIn("", "Send");
  PressIn("", "Yes");
  ASSERT_TRUE(PassUntil([&] { return areSent() == 1; }));

  PressIn("", "Purge uploaded files");
  PressIn("", "Yes");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery" && Has("There is none"); }));
  std::map<std::string, std::string> kept;
  StaffDesk::Get().Ask(GetUserData{player, {}}, [&](const auto& answer) { kept = answer.data; });
  Pass(1);
  // The purge removes the snapshots and must leave the city itself, which the server keeps under
  // another key.
  EXPECT_FALSE(kept[QevOnlineManager::SAVE_KEY].empty());
}

TEST_F(StaffTest, ASnapshotThatIsPutBackBringsTheLevelToo) {
  ASSERT_TRUE(BothAreThere());
  int level = CurrentGame::User()->lvl;
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  // Lowers the level and uploads it, so that the server's city differs from the snapshot.
  // Otherwise the last check would pass even if nothing had been put back.
  CurrentGame::User()->lvl = 1;
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
  Pass(3);
  ASSERT_TRUE(OpensFile());
  PressIn("More", "Save recovery");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
  // Changes the open file, which then has to be uploaded like any other change. The player sees
  // the old level after his next start.
  PressIn("", "Put back");
  SendsIt();
  ASSERT_TRUE(PassUntil([] { return Row("Not sent yet").value() == "0 changes"; }));
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(CurrentGame::User()->lvl, level);
}

TEST_F(StaffTest, APresentArrivesAndIsTakenOnce) {
  ASSERT_TRUE(BothAreThere());
  int coins = HardCoins();
  OnlineMessagesAdminMenu::Open(CurrentGame::UserId());
  auto chooses = [&](const std::string& message) {
    PressIn("Message", "Choose");
    PressIn(message, "Take");
  };
  chooses("Apology");
  PressIn("", "Write");
  PressIn("Present", "Open");
  // The template already brings a gift of this kind. It is removed and added again, so that the 30
  // written below are the whole amount.
  PressIn("Hard Reward", "Remove");
  PressIn("", "Add a gift");
  PressIn("Hard Reward", "Take");
  Row("Hard Reward").write("30");
  Panel::Back();
  Panel::Row keeps = Row("Keep as a template");  // and the next such letter is written quickly
  keeps.write("Thirty");
  // Keeps the changed letter under the name written just before. Choosing "Thirty" afterwards
  // proves that the template carries the present with it.
  keeps.buttons[0].press();
  Panel::Back();
  chooses("Thirty");
  PressIn("", "Write");
  PressIn("", "Send");
  // A second press on the same letter must not send another. The count of letters below would
  // otherwise be 2.
  PressIn("", "Send");  // the second time changes nothing
  Pass(1);
  OnlineMessagesController::Instance->ForceCheckForNewOnlineMessages();
  std::vector<std::string> letters;
  // Waits until a letter with this title and a gift in it has arrived, and collects the ids to
  // show that there is exactly one.
  ASSERT_TRUE(PassUntil([&] {
    letters.clear();
    for (auto& message : OnlineMessagesController::GetMessages())
      if (message->titleKey == "LETTER_SORRY_TITLE" && OnlineMessagesController::HasGift(*message))
        letters.push_back(message->id);
    return !letters.empty();
  }));
  ASSERT_EQ(letters.size(), 1u);
  QevWindow::CloseAll();
  Pass(1);
  Press("mail");
  Pass(1);
  // From here on the present is taken as a player does it, through the mail window and the chest.
  // The coins may rise only after "Claim all".
  Press("Open the gift");
  ASSERT_TRUE(PassUntil([] { return bool(ScreenReader::Find("touchToOpenMsg")); }));
  Pass(1);
  Press("areaToClickAndOpenChest");
  ASSERT_TRUE(PassUntil([] { return bool(ScreenReader::Find("Claim all")); }));
  Press("Claim all");
  ASSERT_TRUE(PassUntil([&] { return HardCoins() != coins; }));
  EXPECT_EQ(HardCoins(), coins + 30);
  // The letter itself may remain in the list. What must be gone is its gift, or it could be
  // claimed again.
  for (auto& message : OnlineMessagesController::GetMessages())
    EXPECT_FALSE(message->id == letters[0] && OnlineMessagesController::HasGift(*message)) << "it is empty";
}

TEST_F(StaffTest, WhatTheFormPromisesIsInTheLetterAndEveryNamedGiftCanBeGiven) {
  ASSERT_TRUE(BothAreThere());
  OnlineMessagesAdminMenu::Open("");
  PressIn("", "New message");
  Row("Title").write("LETTER_PRESENT_TITLE");
  PressIn("Kind", "Choose");
  PressIn("TYPE_GIFT", "Take");
  PressIn("Gift", "Open");
  // Fills several kinds of presents at once, by the labels of the form. A count of 0 is accepted,
  // while a negative one is refused below.
  for (auto [row, count] :
       {std::pair("Items R3", "2"), std::pair("Spear, man", "1"), std::pair("Hard Reward", "40"),
        std::pair("Customization Wildcard Reward", "3"), std::pair("Wood Reward", "500"), std::pair("Items R1", "0")})
    Row(row).write(count);
  EXPECT_THROW(Row("Statue, gold").write("-1"), Cheats::Fault);
  Panel::Back();
  Panel::Row name = Row("Name of the template");
  // Without a name the template can't be kept; the same button works after one has been written.
  EXPECT_THROW(name.buttons[0].press(), Cheats::Fault);
  name.write("From the form");
  name.buttons[0].press();
  EXPECT_EQ(Row("Message").value(), "From the form");
  OnlineMessage letter = OnlineMessagingMenu::GetAllMessages().at("From the form");
  // Adds up how many of a kind the letter's gift holds. A gift that can't be read counts as 0
  // here, so the checks below fail with a plain number instead of a crash.
  auto find = [&](const std::string& kind) {
    auto gift = OnlineMessagesController::ReadGift(letter);
    int count = 0;
    for (auto& line : gift ? gift->GetAllRewards() : RewardsRegistry::Lines())
      if (line->kind->name == kind) count += line->quantity;
    return count;
  };
  EXPECT_EQ(find("Hard Reward"), 40);
  EXPECT_EQ(find("Customization Wildcard Reward"), 3);
  EXPECT_EQ(find("Wood Reward"), 500);
  EXPECT_EQ(find("Fighter_Statue_Spear_Male"), 1);
  // Reading the letter twice must give the same content, even where the form names only a rarity
  // and not a certain item. What the player is shown is then also what he gets.
  auto first = OnlineMessagesController::ReadGift(letter), again = OnlineMessagesController::ReadGift(letter);
  EXPECT_EQ(ToJson(first->Save()), ToJson(again->Save())) << "he gets what the letter shows";
  // Pins the number of named gifts, so whoever adds or removes one has to change it here. The loop
  // then makes sure that a letter with just that gift can be read.
  ASSERT_EQ(OnlineGiftMessageSO::GetAllGifts().size(), 37u);
  for (auto& known : OnlineGiftMessageSO::GetAllGifts()) {
    letter.body = ToJson(GiftContent{.concreteGifts = {known.ToGift()}});
    EXPECT_TRUE(OnlineMessagesController::ReadGift(letter)) << EnumName(known.name);
  }
  letter.body = ToJson(GiftContent{.concreteGifts = {{"OfferGift", "specialOfferAfterPack1", 1, ""}}});
  std::string shown = ToJson(OnlineMessagesController::ReadGift(letter)->Save());
  TarskShopItem sold = *TarskShopItem::Find("specialOfferAfterPack1");
  // The product behind the gift is changed after the letter was written: it now holds 1000 hard
  // coins more. The letter must go on giving what it showed before.
  sold.hardCoinsContent += 1000;
  TarskShopItem::SetSentContents({sold});
  EXPECT_EQ(ToJson(OnlineMessagesController::ReadGift(letter)->Save()), shown) << "a campaign sells something else";
  // Cleared again, since these contents are kept by the class and not by this test.
  TarskShopItem::SetSentContents({});
}

TEST_F(StaffTest, AMessageOrAnOfferIsSentToWhomTheFormNames) {
  ASSERT_TRUE(BothAreThere());
  OnlineMessage group;
  group.messageTarget = OnlineMessageTarget::TARGET_GROUP;
  OnlineMessagingMenu::KeepTemplate("To a clan", group);
  OnlineMessagesAdminMenu::Open("");
  // Gives the names of the visible send buttons in the order of the page, with a space after each.
  // An empty text means that the form offers nothing to send yet.
  auto buttons = [&] {
    std::string names;
    for (auto& row : Page()->rows())
      for (auto& button : row.buttons)
        if (button.name.starts_with("send")) names += button.name + " ";
    return names;
  };
  auto chooses = [&](const std::string& message) {
    PressIn("Message", "Choose");
    PressIn(message, "Take");
  };
  EXPECT_EQ(buttons(), "");
  chooses("News");
  EXPECT_EQ(buttons(), "sendMessageToMyself ");
  Row("To these players").write("somebody");
  EXPECT_EQ(buttons(), "sendMessage ");
  // Naming an offer turns the form to another purpose: the message and the players chosen before
  // are dropped, so that nobody gets an offer because his id was left from a message.
  Row("An offer as a present").write("any");
  EXPECT_EQ(buttons(), "sendOfferTomyself ") << "another deed, and nobody is named yet";
  EXPECT_EQ(Row("Message").value(), "Select a Message");
  chooses("Link");
  EXPECT_THROW(PressIn("", "To myself"), Cheats::Fault) << "it leads nowhere yet";
  chooses("To a clan");
  // A letter to a clan can't be sent from this form without more being named, so there is no
  // button. Choosing a message has also emptied the offer again.
  EXPECT_EQ(buttons(), "");
  EXPECT_EQ(Row("An offer as a present").value(), "");
  PressIn("", "Delete");
  EXPECT_FALSE(OnlineMessagingMenu::GetAllMessages().contains("To a clan"));
}

TEST_F(StaffTest, AnOfferIsGivenAwayByItsId) {
  ASSERT_TRUE(ComesToCity());
  GameOfferContent offer{.id = "week", .windowLayout = GameOffersWindowLayout::THREEOFFERS};
  // The coins mark which part of the offer was found: 1 for the first, 2 for the second.
  offer.offer1.hardCoinsContent = 1, offer.offer2.hardCoinsContent = 2;
  struct Case {
    const char* id;
    int coins;  // 0: there is no such offer
    size_t statues;
  } cases[] = {{"week", 1, 0},           {"week_2", 2, 0},   {"week_5", 0, 0},
               {"week_TH_FEMALE", 1, 1}, {"week_A_B", 1, 0}, {"month_TH_FEMALE", 0, 0}};
  for (const Case& c : cases) {
    auto found = OnlineMessagesAdminMenu::GetOffer({offer}, c.id);
    ASSERT_EQ(found.has_value(), c.coins > 0) << c.id;
    if (!found) continue;
    EXPECT_EQ(found->hardCoinsContent, c.coins) << c.id;
    EXPECT_EQ(found->guaranteeStatues.size(), c.statues) << c.id;
    EXPECT_TRUE(ChestRewardGenerator::AreValid(*found)) << c.id;
  }
}

TEST_F(StaffTest, AMessageGoesToThoseWhoseProfileFits) {
  ASSERT_TRUE(BothAreThere());
  // The country has to be saved after the earlier save is done, because the server looks for
  // players by the profile that it was sent.
  PassUntil([] { return !SaveGameManager::Instance->IsSaving(); });
  CurrentGame::User()->SetCountry("ES");
  SaveGameManager::Instance->SaveGame(true);
  Pass(2);
  struct Case {
    const char* query;
    int players;  // 0: refused
  } cases[] = {{"lvl>=1 country=ES", 1}, {"lvl=0", 0}, {"lvl>=99", 0}, {"country=FR", 0}, {"", 0}, {"nothing=5", 0},
               {"lvl>=2' OR '1'='1", 0}, {"lvl", 0}};
  for (const Case& c : cases) {
    OnlineMessage message = OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, "");
    message.messageTarget = OnlineMessageTarget::TARGET_CUSTOM;
    message.customTargetQuery = c.query;
    int players = 0;
    // Each case is sent under a new id, so none can pass for a repetition of the one before.
    StaffDesk::Get().Ask(SendOnlineMessage{message, NewGuid()}, [&](const auto& answer) { players = answer.players; });
    Pass(0.5);
    EXPECT_EQ(players, c.players) << c.query;
  }
}

TEST_F(StaffTest, ALetterComesOnceAndStaysAwayOnceItIsDiscarded) {
  ASSERT_TRUE(BothAreThere());
  std::string id = CurrentGame::UserId();
  // Names the same player twice, with a comma and a semicolon as they come when ids are pasted. He
  // must be counted once and get one letter.
  OnlineMessage letter = OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, id + ", " + id + ";");
  int players = 0;
  StaffDesk::Get().Ask(SendOnlineMessage{letter, NewGuid()}, [&](const auto& answer) { players = answer.players; });
  // Counts the letters to this player on the server. On the way it takes over the last one as the
  // server holds it, so that its id is known when it is discarded below.
  auto count = [&] {
    size_t found = 0;
    Services::Get().backend.Ask(GetOnlineMessages{}, [&](const auto& result) {
      for (const OnlineMessage& message : result.answer.messages) found += message.targetPlayerIds == id;
      if (found) letter = result.answer.messages.back();
    });
    Pass(0.5);
    return found;
  };
  EXPECT_EQ(count(), 1u);
  EXPECT_EQ(players, 1);
  Services::Get().backend.Ask(DiscardMessage{letter.id}, [](const auto&) {});
  EXPECT_EQ(count(), 0u);
}

TEST_F(StaffTest, AnOfferIsWrittenDownAsATableThatItsNameCannotBreak) {
  ASSERT_TRUE(ComesToCity());
  // The name has an equals sign at its beginning, a comma and quotes, each of which means
  // something in a table.
  GameOfferContent offer{.id = "shelf", .offerName = "=a,\"b\""};
  offer.windowLayout = GameOffersWindowLayout::THREEOFFERS;
  offer.offer1.guaranteeEquipable = {{3, "Some/Table", Rarity::R2}, {4, "Some/Table", Rarity::R2}};
  offer.offer2.highlightedItem = {{5, "EquipableItems/Consumables/TRAINING/Consumable Training"}};
  CsvTable table(OfferConfiguratorScene::CreateCsv(offer));
  // This layout shows three offers, so the table has three rows with the ids "shelf_1" and
  // onwards. The scrolling layout below is a single offer and gives one row.
  ASSERT_EQ(table.Rows(), 3u);
  EXPECT_EQ(table.At(0, "OfferId"), "shelf_1");
  // The apostrophe in front makes spreadsheets take the name as text and not as a formula. Comma
  // and quotes come back unchanged from reading the table.
  EXPECT_EQ(table.At(0, "OfferName"), "'=a,\"b\"");
  // The two entries of rarity R2 are added up, 3 + 4 = 7. The second offer has none of them and
  // gets a 0 instead of an empty cell.
  EXPECT_EQ(table.At(0, "ItemRarity2"), "7");
  EXPECT_EQ(table.At(1, "ItemRarity2"), "0");
  // Of the item's path only the last part is written into the table.
  EXPECT_EQ(table.At(1, "HighlightedConsumable"), "Consumable Training");
  offer.windowLayout = GameOffersWindowLayout::THREEOFFERSCROLL;
  EXPECT_EQ(CsvTable(OfferConfiguratorScene::CreateCsv(offer)).Rows(), 1u);
}

TEST_F(StaffTest, OffersThatPlayersHaveTogetherHoldTheSameForOneProduct) {
  ASSERT_TRUE(ComesToCity());
  std::vector<ShopOfferRule> offers{{.id = "first"}, {.id = "second"}};
  const std::string product = TarskShopItem::GetAll()[0].inGameItemName;
  // Both rules sell the same product and name no offer, so its contents agree and there is nothing
  // to find.
  for (ShopOfferRule& offer : offers) offer.products = {product};
  EXPECT_TRUE(OfferContentWindow::FindFaults(offers, {}).empty());
  // Now the two differ, and the offer named does not exist either. Both faults have to be told,
  // each once and with the id of the rule that it belongs to.
  offers[0].offer = "chest";
  std::string wanted = "second: another offer has other contents for " + product;
  auto found = OfferContentWindow::FindFaults(offers, {});
  EXPECT_EQ(std::count(found.begin(), found.end(), wanted), 1);
  EXPECT_EQ(std::count(found.begin(), found.end(), "first: there is no offer chest"), 1);
}

TEST_F(StaffTest, AnOfferIsFilledOnlyWithWhatItsLayoutHasRoomFor) {
  ASSERT_TRUE(ComesToCity());
  // The scene is held by the test as well as by the page, so that it can be asked directly for
  // what is unsent.
  auto scene = std::make_shared<OfferConfiguratorScene>();
  Panel::Open({"Offers", [scene] { return scene->Rows(); }});
  auto takes = [&](const std::string& layout) {
    PressIn("Layout", "Choose");
    PressIn(layout, "Take");
  };
  PressIn("Consumables", "Add");
  PressIn("Consumable", "Choose");
  PressIn("Chosen", "Add");
  Row("Forge stones").write("5");
  EXPECT_EQ(Row("Consumables").value(), "1 kind");
  // This layout has no room for consumables. What was chosen for the old one is dropped, the
  // buttons go, the stones fall back to 0, and writing them is refused.
  takes("HIGHLITEDSTATUEBOOSTER");
  EXPECT_EQ(Row("Consumables").value(), "not in this layout");
  EXPECT_TRUE(Row("Consumables").buttons.empty());
  EXPECT_EQ(Row("Forge stones").value(), "0");
  EXPECT_THROW(Row("Forge stones").write("5"), Cheats::Fault);
  takes("THREEOFFERS");
  PressIn("Highlighted item", "Add");
  // A boost is chosen first and a consumable after it. The place for the highlighted item holds
  // one thing, so the later choice must replace the earlier.
  PressIn("Boost", "Choose");
  PressIn("Consumable", "Choose");
  PressIn("Chosen", "Add");
  EXPECT_EQ(Row("Highlighted item").value(), "1 kind") << "one is shown in large";
  EXPECT_EQ(scene->Unsent(), "The changes of this offer are");
}

TEST_F(StaffTest, ALayoutHoldsAnOfferToWhatItShows) {
  ASSERT_TRUE(ComesToCity());
  using Layout = GameOffersWindowLayout;
  using Recipe = ChestReward::ChestRewardInfo;
  const ChestReward::ItemOrLootTable thing{1, "Any"};
  struct Case {
    Layout layout;
    int savings;
    Recipe recipe;
    size_t faults;
  } cases[] = {
      {Layout::CUSTOMOFFER, 0, {}, 1},
      {Layout::HIGHLITEDSTATUECONTENT, 0, {}, 4},  // equipment, a statue, something more, and what is saved
      {Layout::HIGHLITEDSTATUECONTENT,
       -5,
       {.guaranteeCustomizationWildCard = 1, .guaranteeEquipable = {thing}, .guaranteeStatues = {thing}},
       0},
      {Layout::HIGHLITEDSTATUEBOOSTER,
       10,
       {.hardCoinsContent = 5,
        .guaranteeEquipable = {thing},
        .guaranteeStatues = {thing},
        .guaranteeBoosters = {thing, thing}},
       1},
      {Layout::CUSTOMIZABLE, 0, {.hardCoinsContent = 1, .guaranteeCustomizationWildCard = 1}, 0},
      {Layout::THREEOFFERS, 0, {.highlightedItem = {thing}}, 2},  // of the second and the third
  };
  for (const Case& c : cases) {
    // The recipe fills the first offer alone. A layout with three offers therefore still lacks the
    // second and the third, which makes the 2 faults of the last case.
    GameOfferContent offer{.windowLayout = c.layout, .offer1 = c.recipe, .percentageOfSavings = c.savings};
    EXPECT_EQ(OfferLayouts::FindFaults(offer).size(), c.faults) << EnumName(c.layout);
  }
}

TEST_F(StaffTest, ALiveEventThatWasChangedReachesThePlayerAtHisNextStart) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("", "Live events"));
  // Changes the title of one event and sends the list. It is used twice: the first title has no
  // text in the game and is refused, and the second call writes over it.
  auto sends = [&](const std::string& title) {
    PressIn("3  WinterFeast", "Open");
    Row("m_titleKey").write(title);
    Panel::Back();
    PressIn("Live events, not sent yet", "Send");
  };
  EXPECT_THROW(sends("EVENT_WINTERFEST"), Cheats::Fault) << "there is no such text";
  sends("EVENT_SUMMERGAMES");
  ASSERT_TRUE(PassUntil([] { return Row("Live events, not sent yet").value() == "0 changes"; }));
  ASSERT_TRUE(ComesToCity());
  std::string title;
  // Asks in the way the player's game does after its start. A missing event gives "none", so the
  // wait below ends in that case too and the comparison tells what happened.
  LiveEventContentDownloader::Instance->DownloadLiveEvent(
      {.eventId = "WinterFeast"}, [&](const auto& event) { title = event ? event->m_titleKey : "none"; });
  ASSERT_TRUE(PassUntil([&] { return !title.empty(); }));
  EXPECT_EQ(title, "EVENT_SUMMERGAMES");
}

TEST_F(StaffTest, ACampaignTakesDatesAndCountriesAsPeopleWriteThemAndIsForgottenByAllWhoWereInIt) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(CampaignsManager::IsAbFeatureActive(CampaignTypes::PiggyBank));
  ASSERT_TRUE(OpensPage("", "Campaigns"));
  std::shared_ptr<CampaignsManagementScene> shipped;
  CampaignsManagementScene::Load([&](auto scene) { shipped = scene; });
  ASSERT_TRUE(PassUntil([&] { return bool(shipped); }));
  // The campaigns that come with the game must pass the same checks as edited ones, or the staff
  // could not change them without mending something else first.
  for (const Campaign& campaign : shipped->All())
    EXPECT_EQ(CampaignsManagementEditCampaign::CheckErrors(*shipped, campaign), std::vector<std::string>())
        << campaign.m_id << " could not be changed";
  PressIn("Savings", "Edit");
  // Three ways to write one moment. The month comes first in the forms with slashes, so 5/6 is the
  // 6th of May, and 8:30 PM is the same as 20:30.
  for (const char* written : {"5/6/2026 8:30 PM", "05/06/2026 20:30", "2026-05-06T20:30:00Z"}) {
    Row("Start, UTC").write(written);
    EXPECT_EQ(Row("Start, UTC").value(), "05/06/2026 20:30:00") << written;
  }
  // There is no 13th month, and a date that can't be read is refused at once instead of being kept
  // as another one.
  EXPECT_THROW(Row("Start, UTC").write("13/13/2026 8:30"), Cheats::Fault);
  PressIn("For whom", "Open");
  // One unknown country makes the whole list fail. Afterwards the field is emptied again, so that
  // the campaign is not limited to countries when it is sent.
  EXPECT_THROW(Row("These countries").write("ES;XX"), Cheats::Fault);
  Row("These countries").write("ES;NZ");
  EXPECT_EQ(Row("These countries").value(), "ES;NZ");
  Row("These countries").write("");
  Panel::Back();
  // Some ways of reading numbers accept "nan", which slips through comparisons since all of them
  // are false for it. The check of the probabilities has to catch it.
  Row("Group 0: chance").write("nan");
  EXPECT_TRUE(Has("<color=loss>Content probabilities"));
  Row("Group 0: chance").write("0.5");  // too little for who is in it, but all can forget it
  Panel::Back();

  PressIn("Savings", "Force delete");
  PressIn("", "Yes");
  PressIn("Campaigns, not sent yet", "Send");
  ASSERT_TRUE(PassUntil([] { return Row("Campaigns, not sent yet").value() == "0 changes"; }));
  ASSERT_TRUE(ComesToCity());
  // The player was in this campaign when the test began. After the forced deletion and a new start
  // he must no longer be, while a campaign that was not touched stays active.
  EXPECT_FALSE(CampaignsManager::IsAbFeatureActive(CampaignTypes::PiggyBank));
  EXPECT_TRUE(CampaignsManager::IsAbFeatureActive(CampaignTypes::Targeting)) << "the others stay";
}

TEST_F(StaffTest, AnOfferThatTheStaffHasWrittenIsMadeToPlayersAndChangesWithTheList) {
  ASSERT_TRUE(BothAreThere());
  const std::string product = TarskShopItem::GetAll()[0].inGameItemName;
  auto opens = [&](const std::string& page) { return OpensPage("What they are offered", page); };
  // Saves, starts the game again and waits until the player is offered the product with just these
  // coins in it. The save comes first, so that the start goes on from the present state.
  auto comesWith = [&](int coins) {
    SaveGameManager::Instance->SaveGame(true);
    return PassUntil([] { return !SaveGameManager::Instance->IsSaving(); }) && ComesToCity() && PassUntil([&] {
             auto offer = ShopOffersManager::GetOffer(false);
             return offer && offer->inApp1Id == product && TarskShopItem::Find(product)->hardCoinsContent == coins;
           });
  };
  // Gives the player a running offer that would last two more days, to see that the staff's offer
  // takes its place and does not wait for its end.
  auto own = std::make_shared<GameOfferProperties>();  // one of the game's, which gives way
  own->id = own->consumeId = "BeforePurchaseA";
  own->inApp1Id = "specialOfferBeforePurchaseA";
  own->expireDate = CurrentGame::ServerTime().AddDays(2);
  CurrentGame::gameData->SetSpecialOfferInfo(own);

  ASSERT_TRUE(opens("Offers"));
  PressIn("Layout", "Choose");
  PressIn("ITEMSSCROOL", "Take");
  Row("Name").write("Coins & blades");
  PressIn("Not validated", "Validate");
  EXPECT_FALSE(Has("Valid")) << "there is nothing in it";
  PressIn("Items", "Add");
  Row("Hard coins").write("4321");
  PressIn("Not validated", "Validate");
  PressIn("Valid", "Create");
  // The id is made from the name: "Coins & blades" becomes "coins-blades". The campaign below
  // refers to the offer by this id.
  ASSERT_TRUE(PassUntil([] { return Row("Id").value() == "coins-blades"; }));

  ASSERT_TRUE(opens("Campaigns"));
  PressIn("", "New campaign");
  Row("Name").write("Present week");
  PressIn("Type", "Choose");
  PressIn("Offer", "Take");
  PressIn("", "New group");
  Row("Group 0: chance").write("1");
  PressIn("Group 0", "Edit content");
  // The group's content names the product and the offer that fills it. The three ways back
  // afterwards lead from the offer through the group to the list of campaigns.
  PressIn("", "New offer");
  PressIn("New", "Edit");
  Row("Id").write("present-week");
  PressIn("", "Add a product");
  PressIn(product, "Take");
  PressIn("What is in it", "Choose");
  PressIn("Coins & blades#coins-blades", "Take");
  Panel::Back();
  Panel::Back();
  Panel::Back();
  PressIn("Present week", "Start");
  PressIn("Campaigns, not sent yet", "Send");
  ASSERT_TRUE(PassUntil([] { return Row("Campaigns, not sent yet").value() == "0 changes"; }));
  EXPECT_TRUE(comesWith(4321));
  EXPECT_GT(CampaignsManager::Instance->m_userSegmentationData->m_userCampaignProgress, 0)
      << "some are for those who came far";

  StaffDesk::Get().SignIn("a long key");
  ASSERT_TRUE(PassUntil([] { return StaffDesk::Get().IsSignedIn(); }));
  ASSERT_TRUE(opens("Offers"));
  PressIn("Offer", "Choose");
  PressIn("Coins & blades#coins-blades", "Take");
  // Changes the offer and leaves the campaign alone. Since the campaign holds just the offer's id,
  // the player must find 1234 coins in the same product after his next start.
  Row("Hard coins").write("1234");
  PressIn("Not validated", "Validate");
  PressIn("Valid", "Modify");
  ASSERT_TRUE(PassUntil([] { return Page()->unsent().empty(); }));
  EXPECT_TRUE(comesWith(1234));
}

TEST_F(StaffTest, ALetterThatSaysThatHeWasTakenIntoAClanShowsHimTheClanAtOnce) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(PassUntil([] { return QevOnlineManager::Instance->IsReady(); }));
  Pass(2);
  ASSERT_FALSE(Clan::HasClan());
  BackendServer& server = game->Outside().backend.Server();
  // Served directly for the player, so the server has him in a clan while his running game has not
  // heard of it.
  ASSERT_EQ(
      server.Serve(CurrentGame::UserId(), "CreateClan", ToJson(CreateClan{{.teamName = "Falcons"}})).error.message, "");
  Pass(1);
  ASSERT_FALSE(Clan::HasClan()) << "he does not know yet";
  OnlineMessage letter = OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_CLAN_ACTION, CurrentGame::UserId());
  // Tells in the letter's body that he was taken in. On reading it the game must fetch the clan by
  // itself, without a new start.
  letter.body = ToJson(OnlineMessageClanAction{"Falcons", "Ana", ClanActionType::JOIN});
  OnlineMessagingMenu::Send(letter);
  Pass(1);
  OnlineMessagesController::Instance->ForceCheckForNewOnlineMessages();
  Pass(3);
  EXPECT_TRUE(Clan::HasClan());
}

TEST_F(StaffTest, ThePlayersAccountMayNothingOfThis) {
  ASSERT_TRUE(ComesToCity());
  ASSERT_TRUE(PassUntil([] { return QevOnlineManager::Instance->IsReady(); }));
  int refused = 0;
  // Counts only refusals with just this message. Another error, say about missing data, would
  // leave the count short of the 6 requests.
  auto counts = [&](const auto& result) { refused += result.error.message == "Only the staff may do that"; };
  Backend& backend = Services::Get().backend;
  std::string id = CurrentGame::UserId();
  backend.Ask(SendOnlineMessage{}, counts);
  backend.Ask(GetRecoveryData{id}, counts);
  backend.Ask(ReplaceCity{.playerId = id}, counts);
  backend.Ask(PurgeUploadedFiles{id}, counts);
  backend.Ask(FindPlayers{"a"}, counts);
  backend.Ask(SetPlayerStanding{id, {}}, counts);
  Pass(1);
  EXPECT_EQ(refused, 6);
  // The staff's page refuses as well, before anything is asked from the server.
  EXPECT_THROW(UsersMaintenanceOperationsMenu::Open(id), Cheats::Fault);
}

TEST_F(StaffTest, WhatIsDecidedAboutAPlayerAtTheSameTimeAllHolds) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId();
  // Begins with a city that he has to take, so that three parts of his standing are in play below.
  StaffDesk::Get().Change(SetPlayerStanding{player, {.takeOnline = true}}, [](const auto&) {});
  Pass(0.5);
  ASSERT_TRUE(OpensFile());
  StaffsWay().delay = 2;
  // With the delay of 2, the second button is pressed before the first is answered, and the player
  // takes his city meanwhile. Each request may change its own part and has to leave the other two
  // as they are.
  PressIn("Maintenance", "Block player");
  PressIn("Only cheats", "Switch");
  Services::Get().backend.Ask(OnlineCityTaken{});
  Pass(12);
  StaffsWay().delay = 0;
  std::optional<PlayerStanding> standing;
  StaffDesk::Get().Ask(GetPlayerAccount{player}, [&](const auto& account) { standing = account.standing; });
  ASSERT_TRUE(PassUntil([&] { return standing.has_value(); }));
  EXPECT_TRUE(standing->maintenance);
  EXPECT_TRUE(standing->quarantine);
  EXPECT_FALSE(standing->takeOnline) << "he would lose what he does from now on";
}

TEST_F(StaffTest, WhoeverPlaysOnInWhatHeWasSentLosesNothingToWhatIsSentNext) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  ChangesHardCoins();
  StaffsWay().delay = 2;
  SendsIt();
  PressIn("City of", "Game");
  PressIn("resources", "Open");
  // Written on top of the city that was sent with 777 coins, while the answer is still out.
  Row("HARD_COIN").write("888");
  Panel::Back();
  Panel::Back();
  // The player takes that city elsewhere and plays on in it, so the server now has a later one.
  // Sending the 888 would undo what he did there, and the change must stay unsent until his file
  // is read again.
  PlaysOn(CurrentGame::UserId());
  Pass(8);
  StaffsWay().delay = 0;
  SendsIt();
  Pass(3);
  EXPECT_NE(Row("Not sent yet").value(), "0 changes") << "he must be opened again";
}

TEST_F(StaffTest, NothingIsDoneToAnotherPlayerThanThePageNames) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId(), other = SecondPlayer();
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  // The page is opened without a player. What it lists belongs to the id in its field, and both
  // may come apart while somebody types.
  UIRecoverySystemPopup::Open();
  auto finds = [&](const std::string& id) {
    Row("Player ID").write(id);
    PressIn("Player ID", "Find");
  };
  finds(player);
  ASSERT_TRUE(PassUntil([] { return Page()->rows().size() > 2; }));
  // Keeps a copy of the last row's button. It can be pressed after the id was changed, as happens
  // when a page changes just before a click.
  auto purges = Page()->rows().back().buttons[0];
  Row("Player ID").write(other);
  EXPECT_EQ(Page()->rows().size(), 1u) << "what was found is not his";
  EXPECT_THROW(purges.press(), Cheats::Fault) << "it lay under the finger";
  StaffsWay().delay = 2;
  // Asks for the first player and names the other before the answer is there. The late answer
  // belongs to an id that no longer stands in the field and must not be listed under the new one.
  finds(player);
  Row("Player ID").write(other);
  Pass(8);
  EXPECT_EQ(Page()->rows().size(), 1u) << "nor is what comes late";
}

TEST_F(StaffTest, AnAnswerThatComesLateOpensNoPageOverAnother) {
  ASSERT_TRUE(BothAreThere());
  Cheats::Do("Menu", {"Staff"});
  StaffsWay().delay = 2;
  UsersMaintenanceOperationsMenu::Open(CurrentGame::UserId());
  // Leaves the request unanswered and opens another page. When the player's file finally comes, it
  // must not cover what is being looked at now.
  Pass(0.5);
  Cheats::Do("Menu", {"Gladiators"});
  Pass(8);
  EXPECT_EQ(Page()->title, "Gladiators");
}

TEST_F(StaffTest, WhoeverHasNotMovedKeepsHisClanAndHisPlaces) {
  ASSERT_TRUE(BothAreThere());
  // Gives the recovery page something to put back later, taken from the player's own city.
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  std::string other = SecondPlayer();
  Cheats::Do("Give", {"HardCoins", "100"});
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
  Pass(3);
  PlayerRecords::SetMaintenance(other, true, [] {});
  ASSERT_TRUE(OpensFile());
  Panel::Row moves = Row("Another player");
  moves.write(other);
  moves.buttons[0].press();
  // The other's city is now in the open file, but nothing has been sent, so both players still are
  // who they were on the server. A reset or an older city on top of that would mix the two.
  ASSERT_TRUE(PassUntil([] { return Row("Not sent yet").value() != "0 changes"; }));
  EXPECT_THROW(PressIn("City of", "Reset game"), Cheats::Fault);
  PressIn("More", "Save recovery");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
  EXPECT_THROW(PressIn("", "Put back"), Cheats::Fault) << "the player's own city would be sent as the other's";
}

TEST_F(StaffTest, WhoeverPlaysTheCityOfAPlayerWhoWasLetInMeanwhileComesHome) {
  ASSERT_TRUE(BothAreThere());
  std::string home = Files::DataFolder(), other = SecondPlayer();
  PlayedElsewhere::DoMaintenance(other, true);
  ASSERT_TRUE(PassUntil([] { return QevOnlineManager::performingMaintenance; }) && ReachesCity());
  // Ends the waiting directly in the server's database, without the staff's tool, so the game that
  // plays his city learns nothing of it.
  Database(home + "/backend.db").Run("UPDATE standings SET maintenance = 0");
  // He plays on and uploads, which makes the server's city later than the one that was taken for
  // playing.
  PlaysOn(other);
  Cheats::Do("Menu", {"Staff"});
  Pass(0.5);
  // Handing the city back would write over that later state, so the game has to stay where it is.
  // Leaving the city as it was sends nothing of it, and so it must still lead home.
  PressIn("You play the city", "Give it back");
  Pass(3);
  EXPECT_TRUE(QevOnlineManager::performingMaintenance) << "the player has a newer one";
  PressIn("You play the city", "Leave it as it was");
  EXPECT_TRUE(PassUntil([&] { return Files::DataFolder() == home; }) && ReachesCity());
}

TEST_F(StaffTest, WhoWaitsForTheStaffIsNotForgottenWithTheSettings) {
  ASSERT_TRUE(ComesToCity());
  // The player noted here has to be let in by the staff one day. If the note went with the other
  // settings, nothing on this machine would tell who is waiting.
  Preferences::SetText(StaffDesk::LOCKED_KEY, "somebody");
  Cheats::Do("Delete local saves", {});
  EXPECT_EQ(Preferences::GetText(StaffDesk::LOCKED_KEY), "somebody");
}

TEST_F(StaffTest, ALetterWhoseAnswerGotLostIsSentOnce) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId();
  auto sends = [&] {
    OnlineMessagingMenu::Send(OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, player));
    Pass(1);
  };
  auto count = [&] {
    // Starts at -1 to mark that no answer has come, since 0 letters is a proper result.
    int64_t found = -1;
    Services::Get().backend.Ask(GetOnlineMessages{}, [&](const auto& result) {
      found = std::ranges::count(result.answer.messages, player, &OnlineMessage::targetPlayerIds);
    });
    PassUntil([&] { return found >= 0; });
    return found;
  };
  int64_t before = count();
  StaffsWay().delay = 1;
  OnlineMessagingMenu::Send(OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, player));
  // Half of the delay passes before the network is cut, so the letter goes out and its answer does
  // not come back.
  Pass(0.5);
  game->Outside().network.SetUp(false);
  Pass(20);  // longer than the game asks again by itself
  game->Outside().network.SetUp(true);
  StaffsWay().delay = 0;
  Pass(5);
  ASSERT_EQ(count(), before + 1);
  // The same letter as the one whose answer got lost. From 3 letters before, the lost one made 4,
  // and this repetition must leave it at 4. Once it has been answered, sending the same text is a
  // new letter and makes 5.
  sends();
  EXPECT_EQ(count(), before + 1);
  sends();
  EXPECT_EQ(count(), before + 2) << "the next one is another";
}

TEST_F(StaffTest, OnlyTheOfferThatWasChosenIsDeleted) {
  ASSERT_TRUE(BothAreThere());
  std::vector<std::string> ids;
  auto reads = [&] {
    ids.clear();
    OfferConfiguratorScene::GetAllOffers([&](const auto& all) {
      for (const GameOfferContent& offer : all) ids.push_back(offer.id);
    });
    return PassUntil([&] { return !ids.empty(); });
  };
  ASSERT_TRUE(reads());
  OfferConfiguratorScene::Open();
  ASSERT_TRUE(PassUntil([] { return Page() && Page()->title == "Offers"; }));
  PressIn("Offer", "Choose");
  PressIn("", "Take");
  // The comparison is used as an index: if the chosen offer is the first in the list, it gives 1
  // and so the second, otherwise 0. In both cases another offer than the chosen one is named.
  std::string chosen = Row("Id").value(), another = ids[chosen == ids[0]];
  // Writes an id into the form, deletes and reads the list again. True means that this id is gone
  // from the server's list, which must still hold at least one offer for the reading to succeed.
  auto deletes = [&](const std::string& id) {
    Row("Id").write(id);
    if (Has("Not validated")) PressIn("Not validated", "Validate");
    PressIn("", "Delete");
    PressIn("", "Yes");
    Pass(1);
    return reads() && std::ranges::find(ids, id) == ids.end();
  };
  // The id in the field was overwritten by hand, while the form still holds the offer that was
  // chosen. Deletion must not follow the written id to an offer that nobody has looked at.
  EXPECT_FALSE(deletes(another)) << "its id alone stood there";
  EXPECT_TRUE(deletes(chosen));
}

TEST_F(StaffTest, AnOfferThatSomebodyElseHasDeletedDoesNotComeBackUnnoticed) {
  ASSERT_TRUE(BothAreThere());
  OfferConfiguratorScene::Open();
  ASSERT_TRUE(PassUntil([] { return Page() && Page()->title == "Offers"; }));
  PressIn("Offer", "Choose");
  PressIn("", "Take");
  Row("Hard coins").write("4321");
  PressIn("Not validated", "Validate");
  // Somebody else on the staff empties the whole list on the server after the offer was opened
  // here.
  game->Outside().backend.Server().Serve(StaffDesk::Get().Id(), "SetTitleData",
                                         ToJson(SetTitleData{GameOfferContent::COLLECTION_NAME, "[]"}));
  // There is nothing left to modify, so the change stays unsent and the offer must not return by
  // the way. "Create" says plainly that it is wanted, and that goes through.
  PressIn("Valid", "Modify");
  Pass(1);
  EXPECT_NE(Page()->unsent(), "");
  PressIn("Valid", "Create");
  Pass(1);
  EXPECT_EQ(Page()->unsent(), "");
}

TEST_F(StaffTest, AnOfferIsChangedBackOnlyOnceTheServerHasAnsweredTheChange) {
  ASSERT_TRUE(BothAreThere());
  OfferConfiguratorScene::Open();
  ASSERT_TRUE(PassUntil([] { return Page() && Page()->title == "Offers"; }));
  PressIn("Offer", "Choose");
  PressIn("", "Take");
  // The amount the server holds at first. Writing it again later looks like no change, though a
  // different one is on its way.
  std::string before = Row("Hard coins").value();
  StaffsWay().delay = 1;
  Row("Hard coins").write("4321");
  PressIn("Not validated", "Validate");
  PressIn("Valid", "Modify");
  Row("Hard coins").write(before);
  PressIn("Not validated", "Validate");
  // Pressed while the first change is unanswered. Compared with the last known state it would be
  // equal, and the server would be left with 4321. It has to stay unsent until the answer is
  // there, and the next press then sends it.
  PressIn("Valid", "Modify");
  Pass(4);
  EXPECT_NE(Page()->unsent(), "") << "it passed for no change";
  PressIn("Valid", "Modify");
  Pass(4);
  EXPECT_EQ(Page()->unsent(), "");
}

TEST_F(StaffTest, WhoeverGoesBackToTheGamesOwnListLosesNothingThatSomebodyElseHasSentMeanwhile) {
  ASSERT_TRUE(BothAreThere());
  Cheats::Do("Menu", {"For all players"});
  Pass(0.5);
  PressIn("News", "Open");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "News"; }));
  BackendServer& server = game->Outside().backend.Server();
  const std::string theirs = "{\"id\":\"theirs\"}";
  // Somebody else sends a list after the page was opened, so the page knows an older state than
  // the server.
  server.Serve(StaffDesk::Get().Id(), "SetTitleData", ToJson(SetTitleData{"News", theirs}));
  // Asks for the game's own list and gives what the server holds afterwards. An empty text means
  // that nothing sent by the staff is left and the game falls back to its own.
  auto goesBack = [&] {
    PressIn("News, not sent yet", "The game's own");
    PressIn("", "Yes");
    GetTitleData::Answer answer;
    FromJson(server.Serve("", "GetTitleData", ToJson(GetTitleData{{"News"}})).answer, answer);
    return answer.data["News"];
  };
  // The first try must spare the unknown list. After the page was opened again, the same step is
  // taken with that list in view, and then it is removed.
  EXPECT_EQ(goesBack(), theirs);
  Panel::Back();
  PressIn("News", "Open");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "News"; }));
  EXPECT_EQ(goesBack(), "");
}

TEST_F(StaffTest, AnEventOfTheArenaIsSentOnlyWithDatesAndAKindThatPlayersGamesRead) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("Events", "Events of the Arena"));
  // Writes one field of the first event and gives back what stood there, so that the loop can
  // restore it and try the next field alone.
  auto writes = [&](const char* field, const std::string& text) {
    PressIn("0  ", "Open");
    std::string before = Row(field).value();
    Row(field).write(text);
    Panel::Back();
    return before;
  };
  // The text is no date in the form that is read, and no kind of event either, so it has to be
  // refused in all three fields before anything is sent.
  for (const char* field : {"startDate", "endDate", "eventType"}) {
    std::string before = writes(field, "24.12.2026");
    EXPECT_THROW(PressIn("Events of the Arena, not", "Send"), Cheats::Fault) << field;
    writes(field, before);
  }
  writes("endDate", "2030-12-24");
  PressIn("Events of the Arena, not", "Send");
  EXPECT_EQ(Page()->unsent(), "");
}

TEST_F(StaffTest, WhatWasWrittenLastBeforeAPageIsLeftIsKept) {
  ASSERT_TRUE(BothAreThere());
  std::shared_ptr<CampaignsManagementScene> scene;
  CampaignsManagementScene::Load([&](auto loaded) { scene = loaded; });
  ASSERT_TRUE(PassUntil([&] { return bool(scene); }));
  // Points into the scene that the page works on too, so what the page writes can be read here
  // without loading it again.
  auto campaign = std::ranges::find(scene->All(), CampaignTypes::LiveEvent, &Campaign::m_type);
  ASSERT_NE(campaign, scene->All().end());
  CampaignsManagementEditCampaign::Open(scene, campaign->m_id);
  PressIn("Group 0", "Edit content");
  Press("value");
  // Typed through the real input and left with "Back", without confirming the field first. The
  // last letters must still be in the campaign when the page closes.
  Input::Get().Type("Zz");
  Press("Back");
  EXPECT_EQ(Page()->title, "Campaign");
  EXPECT_NE(campaign->m_groups[0].m_contentJson.find("Zz"), std::string::npos);
}

TEST_F(StaffTest, AnOfferWhoseAnswerGotLostIsSentAgain) {
  ASSERT_TRUE(BothAreThere());
  std::vector<GameOfferContent> all;
  auto reads = [&] {
    all.clear();
    OfferConfiguratorScene::GetAllOffers([&](const auto& offers) { all = offers; });
    return PassUntil([&] { return !all.empty(); });
  };
  ASSERT_TRUE(reads());
  size_t before = all.size();
  OfferConfiguratorScene::Open();
  ASSERT_TRUE(PassUntil([] { return Page() && Page()->title == "Offers"; }));
  PressIn("Offer", "Choose");
  PressIn("", "Take");
  struct Case {
    // The deed is the button, "lost" the coins sent when the answer fails, and "next" the coins
    // sent afterwards. The first case repeats the same amount, the others change it in between.
    const char *deed, *lost, *next;
  } cases[] = {{"Modify", "4321", "4321"}, {"Modify", "4322", "4323"}, {"Create", "4324", "4325"}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.next);
    // Without an id the offer counts as a new one, so that "Create" does not meet the offer that
    // was chosen.
    if (c.deed == std::string("Create")) Row("Id").write("");
    Row("Hard coins").write(c.lost);
    PressIn("Not validated", "Validate");
    StaffsWay().delay = 1;
    PressIn("Valid", c.deed);
    Pass(1);  // the list has been read, and the new one is on its way
    game->Outside().network.SetUp(false);
    Pass(3);
    game->Outside().network.SetUp(true);
    ASSERT_NE(Page()->unsent(), "");
    Row("Hard coins").write(c.next);
    // A changed amount has to be validated again, while the same one may still pass as validated.
    if (Has("Not validated")) PressIn("Not validated", "Validate");
    PressIn("Valid", c.deed);
    Pass(4);
    EXPECT_EQ(Page()->unsent(), "");
    StaffsWay().delay = 0;
    ASSERT_TRUE(reads());
    // The comparison adds 1 for "Create" and 0 for "Modify". With 5 offers before, the list has 5,
    // 5 and then 6, so an offer whose answer was lost must not be added a second time.
    EXPECT_EQ(all.size(), before + (c.deed == std::string("Create")));
    EXPECT_EQ(std::to_string(std::ranges::find(all, Row("Id").value(), &GameOfferContent::id)->offer1.hardCoinsContent),
              c.next);
  }
}

TEST_F(StaffTest, AListWhoseAnswerGotLostIsToldToHaveArrivedWhenItIsSentAgain) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("", "Campaigns"));
  PressIn("Savings", "Stop");
  StaffsWay().delay = 1;
  PressIn("Campaigns, not sent yet", "Send");
  // The list has gone out with the delay of 1, and the cut keeps its answer away. The page can't
  // know whether it arrived.
  game->Outside().network.SetUp(false);
  Pass(3);
  game->Outside().network.SetUp(true);
  // The server may already hold this very list. That must not be taken for somebody else's change:
  // the page has to report it as sent and go back to 0 changes.
  PressIn("Campaigns, not sent yet", "Send");
  Pass(4);
  EXPECT_EQ(Row("Campaigns, not sent yet").value(), "0 changes");
  EXPECT_TRUE(ScreenReader::Find("Sent. Players have it after their next start")) << ScreenReader::Describe();
}

TEST_F(StaffTest, AListWhoseAnswerGotLostCanBeTakenBack) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("", "Campaigns"));
  auto sends = [&] { PressIn("Campaigns, not sent yet", "Send"); };
  PressIn("Savings", "Stop");
  StaffsWay().delay = 1;
  sends();
  game->Outside().network.SetUp(false);
  Pass(3);
  game->Outside().network.SetUp(true);
  PressIn("Savings", "Start");
  // The campaign runs again as it did at first, so compared with the list that was loaded nothing
  // has changed. Since the stopped one may have arrived, the page still has to offer sending.
  EXPECT_EQ(Row("Campaigns, not sent yet").value(), "1 change") << "players may have the other one";
  sends();
  Pass(4);
  std::shared_ptr<CampaignsManagementScene> onServer;
  // Loads the list afresh, so the check looks at the server and not at the page's own copy.
  CampaignsManagementScene::Load([&](auto scene) { onServer = scene; });
  ASSERT_TRUE(PassUntil([&] { return bool(onServer); }));
  EXPECT_TRUE(std::ranges::find(onServer->All(), "Savings", &Campaign::m_descriptiveName)->m_isRunning);
}

TEST_F(StaffTest, ACityThatCannotBeReadGivesWayToAnEarlierOne) {
  ASSERT_TRUE(BothAreThere());
  std::string other = SecondPlayer();
  OnlineMessageRecoveryData record = OnlineMessageRecoveryData::Of(*CurrentGame::gameData, *CurrentGame::User());
  // Adds the user's part to the game before it is serialized, so that level and profile can be
  // restored from the record even when the profile on the server is the damaged half.
  CurrentGame::gameData->FillExtraData(*CurrentGame::User());
  record.d = CompactSave::Serialize(*CurrentGame::gameData);
  BackendServer& server = game->Outside().backend.Server();
  server.Serve(other, "KeepSnapshot", ToJson(KeepSnapshot{record}));
  // Damages the city in the first round and the profile in the second. One of them is enough to
  // make the player unreadable, and the snapshot must mend either.
  for (const char* damaged : {QevOnlineManager::SAVE_KEY, QevOnlineManager::USER_INFO_KEY}) {
    server.Serve(other, "UpdateUserData", ToJson(UpdateUserData{{{damaged, "damaged"}}}));
    UsersMaintenanceOperationsMenu::Open(other);
    ASSERT_TRUE(PassUntil([] { return Page() && Has("His city can't be read"); })) << damaged;
    PressIn("More", "Save recovery");
    ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
    PressIn("", "Put back");
    PressIn("More", "Save recovery");
    ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
    // While the city is put back only in the open file, the snapshots are the last readable state
    // on the server, so purging them is refused.
    EXPECT_THROW(PressIn("", "Purge uploaded files"), Cheats::Fault) << "nothing has been sent yet";
    Panel::Back();
    StaffsWay().delay = 2;
    // The undo takes as long as the staff's answers do. The upload is confirmed before it is
    // through, so the city must go out whole and not half undone.
    PressIn("Not sent yet", "Undo all");
    SendsIt();  // before it is undone
    Pass(12);
    StaffsWay().delay = 0;
    ASSERT_EQ(Row("Not sent yet").value(), "0 changes");
    std::optional<PlayerRecords> now;
    PlayerRecords::Read(other, [&](PlayerRecords records) { now = std::move(records); });
    ASSERT_TRUE(PassUntil([&] { return now.has_value(); }));
    ASSERT_TRUE(now->HasCity());
    // The snapshot was made from the first player's city. Level and fighters must be his, but the
    // id has to be that of the account which got it.
    EXPECT_EQ(now->profile->GetUserId(), other);
    EXPECT_EQ(now->profile->lvl, CurrentGame::User()->lvl);
    EXPECT_EQ(now->game->fighters.size(), CurrentGame::gameData->fighters.size());
    server.Serve(other, "OnlineCityTaken", ToJson(OnlineCityTaken{}));
  }
}

TEST_F(StaffTest, NobodyIsThrownOutOfAClanWithoutAQuestion) {
  ASSERT_TRUE(BothAreThere());
  std::string other = SecondPlayer();
  Cheats::Do("Clan", {"Falcons"});
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  game->Outside().backend.Server().Serve(other, "JoinClan", ToJson(JoinClan{Clan::Current()->teamId}));
  // Asks the server for the clan before counting, because the running game does not learn by
  // itself that somebody joined or was removed.
  auto members = [&] {
    Clan::GetMyClan([](bool, const std::string&) {});
    Pass(1);
    return Clan::Current()->members.size();
  };
  ASSERT_EQ(members(), 2u);
  ASSERT_TRUE(OpensFile());
  PressIn("More", "Backend tests");
  // This press must only bring up the question. Both members are still there until "Yes" is
  // pressed, and then one remains.
  PressIn("Clan of", "Kick the last");
  EXPECT_EQ(members(), 2u);
  PressIn("", "Yes");
  EXPECT_EQ(members(), 1u);
}

TEST_F(StaffTest, ALetterThatMayGoToManyAsksFirst) {
  ASSERT_TRUE(BothAreThere());
  // A broadcast goes to all, and a query may fit all as well. The query is set for both kinds,
  // though the first has no need of it.
  for (auto target : {OnlineMessageTarget::TARGET_BROADCAST, OnlineMessageTarget::TARGET_CUSTOM}) {
    OnlineMessage message = OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, "");
    message.messageTarget = target;
    message.customTargetQuery = "lvl>=1";
    int sent = 0;
    OnlineMessagesAdminMenu::Open("");
    // The callback runs when the letter has been sent. It must not run before the question is
    // answered, which is why the counter is 0 first and 1 after "Yes".
    OnlineMessagingMenu::Send(message, [&] { ++sent; });
    Pass(1);
    EXPECT_EQ(sent, 0) << EnumName(target);
    PressIn("Every player", "Yes");
    EXPECT_EQ(sent, 1) << EnumName(target);
  }
}

TEST_F(StaffTest, ACityWhoseAnswerGotLostCanBeTakenBack) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  // Writes the coins in the open file and gives what stood there before, so that the same amount
  // can be put back later.
  auto coins = [&](const std::string& next) {
    PressIn("City of", "Game");
    PressIn("resources", "Open");
    std::string before = Row("HARD_COIN").value();
    Row("HARD_COIN").write(next);
    Panel::Back();
    Panel::Back();
    return before;
  };
  std::string before = coins("777");
  StaffsWay().delay = 1;
  SendsIt();
  game->Outside().network.SetUp(false);
  Pass(20);  // longer than the game asks again by itself
  game->Outside().network.SetUp(true);
  StaffsWay().delay = 0;
  // The old amount is back in the file, but the city with 777 may be on the server. The page must
  // count this as a change, so that it can be sent and undo the other.
  coins(before);
  EXPECT_EQ(Row("Not sent yet").value(), "1 change") << "he may have the other one";
  SendsIt();
  Pass(1);
  std::string now;
  // Reads the coins from the player's records on the server, since the open file would show the
  // old amount in any case.
  PlayerRecords::Read(CurrentGame::UserId(),
                      [&](PlayerRecords records) { now = std::to_string(records.game->resources["HARD_COIN"]); });
  ASSERT_TRUE(PassUntil([&] { return !now.empty(); }));
  EXPECT_EQ(now, before);
}

TEST_F(StaffTest, ABanThatIsWrittenIsNotReplacedByOneThatWasAskedForBefore) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId(), other = SecondPlayer();
  UsersMaintenanceBanMenu::BanUser({player}, {.banReason = BanReason::BAN_REASON_HACK, .banMinutes = 9000});
  Pass(1);
  UsersMaintenanceBanMenu::Open(player);
  StaffsWay().delay = 2;
  // Asks for the ban of the first player with the slow connection. Before the answer comes,
  // another player and 60 minutes are written into the form.
  PressIn("", "Get ban info");
  Row("Player IDs").write(other);
  Row("Ban minutes").write("60");
  Pass(4);
  // The late answer belongs to a player who is no longer named and must not replace the 60. Asked
  // again for the first player, the form shows his ban, of whose 9000 minutes hardly any have
  // passed.
  EXPECT_EQ(Row("Ban minutes").value(), "60");
  Row("Player IDs").write(player);
  PressIn("", "Get ban info");
  Pass(4);
  EXPECT_GT(std::stoi(Row("Ban minutes").value()), 8000);
}

TEST_F(StaffTest, WhoeverSignsInTwiceIsSignedIn) {
  ASSERT_TRUE(BothAreThere());
  std::string id = StaffDesk::Get().Id();
  StaffsWay().delay = 2;
  // The two gaps lie on either side of the delay of 2: after 0.2 the first sign-in is still
  // unanswered, after 3.0 it has had time for an answer. Both times the staff must end up signed
  // in with the same id.
  for (double between : {0.2, 3.0}) {
    StaffDesk::Get().SignIn("a long key");
    Pass(between);
    StaffDesk::Get().SignIn("a long key");
    Pass(8);
    EXPECT_TRUE(StaffDesk::Get().IsSignedIn());
    EXPECT_EQ(StaffDesk::Get().Id(), id);
  }
}

TEST_F(StaffTest, AnOfferIsGivenAwayOnceThoughTheServerIsSlow) {
  ASSERT_TRUE(BothAreThere());
  std::string player = SecondPlayer(), offer;
  OfferConfiguratorScene::GetAllOffers([&](const auto& all) { offer = all[0].id; });
  ASSERT_TRUE(PassUntil([&] { return !offer.empty(); }));
  OnlineMessagesAdminMenu::Open("");
  Row("An offer as a present").write(offer);
  Row("To these players").write(player);
  StaffsWay().delay = 1;
  // The answer takes longer than the half second that passes here, so the question must be there
  // before the server has said anything.
  PressIn("", "Send");
  EXPECT_EQ(Page()->title, "Are you sure?") << "whoever is not asked at once presses again";
  PressIn("Send it to", "Yes");
  Pass(4);
  EXPECT_EQ(Page()->title, "Messages");
  GetOnlineMessages::Answer letters;
  // Read for the receiver straight from the server. One letter must be there for him, though
  // nothing was answered at once.
  FromJson(game->Outside().backend.Server().Serve(player, "GetOnlineMessages", ToJson(GetOnlineMessages{})).answer,
           letters);
  EXPECT_EQ(std::ranges::count(letters.messages, player, &OnlineMessage::targetPlayerIds), 1);
}

TEST_F(StaffTest, AListThatIsChangedWhileTheServerAnswersCanBeSentAtOnce) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("", "Campaigns"));
  StaffsWay().delay = 2;
  // The second campaign is stopped and sent while the first sending is unanswered. Neither may be
  // refused because of the other, and once both are through nothing is left to send.
  for (const char* campaign : {"Savings", "Orders in the fight"}) {
    PressIn(campaign, "Stop");
    PressIn("Campaigns, not sent yet", "Send");
  }
  Pass(8);
  EXPECT_EQ(Row("Campaigns, not sent yet").value(), "0 changes");
}

TEST_F(StaffTest, NobodyLosesHisClanToACityThatCameAfterTheQuestion) {
  ASSERT_TRUE(BothAreThere());
  std::string other = SecondPlayer();
  Cheats::Do("Give", {"HardCoins", "100"});
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
  Pass(3);
  PlayerRecords::SetMaintenance(other, true, [] {});
  ASSERT_TRUE(OpensFile());
  ChangesHardCoins();
  StaffsWay().delay = 1;
  Panel::Row moves = Row("Another player");
  moves.write(other);
  // With the slow connection the other's city is still on its way when "Upload now" is pressed, so
  // the question is about the 777 coins and says nothing of a moved city.
  moves.buttons[0].press();
  PressIn("Not sent yet", "Upload now");
  Pass(3);
  // By now that city has arrived in the file. "Yes" would agree to more than was asked, so it has
  // to be refused instead of moving the city unannounced.
  EXPECT_THROW(PressIn("", "Yes"), Cheats::Fault);
}

TEST_F(StaffTest, WhatIsWrittenWhileAPageComesStandsWhereItWasWritten) {
  ASSERT_TRUE(BothAreThere());
  Cheats::Do("Menu", {"Staff"});
  Pass(0.5);
  StaffsWay().delay = 2;
  PressIn("What they are offered", "Offers");
  // The page of offers has been asked for but is not there yet. What is typed now belongs to the
  // field on the staff's page and must still be there on coming back.
  Press("inputForId");
  Input::Get().Type("Bert");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Offers"; }));
  // Typed after the new page has come up. It must not land in the offer, as "Back" would then have
  // something unsent to ask about, nor be added to "Bert".
  Input::Get().Type("x");
  Press("Back");
  EXPECT_EQ(Page()->title, "Staff") << "nothing has been written in the offer";
  EXPECT_EQ(Row("Player").value(), "Bert");
}

TEST_F(StaffTest, ADoubleClickCountsOnce) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  // Clicks with real input on the place where the button was seen, twice in quick succession. The
  // place is looked up once, so the second click hits whatever has appeared there meanwhile.
  auto clicksTwice = [&](const char* button) {
    Pass(0.5);
    auto seen = ScreenReader::Find(button);
    ASSERT_TRUE(seen) << button;
    vec2 at = Ui::Get().ToPixel(seen->area.Middle());
    for (int i = 0; i < 2; ++i) {
      Input::Get().Press(at);
      Pass(0.05);
      Input::Get().Release(at);
      Pass(0.1);
    }
    Pass(1);
  };
  clicksTwice("Block player");
  // The button that takes the place of "Block player" does the opposite. If the second click
  // counted, he would be let in again at once.
  EXPECT_EQ(Row("Maintenance").value(), "he has to wait");
  clicksTwice("Unblock player");
  EXPECT_EQ(Row("Maintenance").value(), "he can play");
  PressIn("City of", "Game");
  PressIn("fighters", "Open");
  size_t before = Page()->rows().size();
  // Removing a row moves the next one up under the finger, and the second click must not remove
  // that one too.
  clicksTwice("Remove");
  EXPECT_EQ(Page()->rows().size(), before - 1);
  ASSERT_TRUE(OpensPage("Events", "Events' calendar"));
  // Six double clicks are twelve steps forward, which is one year: from March the calendar must
  // show March of the next year. Turning pages is where quick clicks all have to count.
  for (int i = 0; i < 6; ++i) clicksTwice("Next");
  int year = CurrentGame::ServerTime().Year() + 1;
  EXPECT_TRUE(Has(CurrentGame::ServerTime().Format("MMMM ") + std::to_string(year))) << "each of these was meant";
}

TEST_F(StaffTest, WhatIsNotSentYetOutlivesTheScene) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  ChangesHardCoins();
  PressIn("City of", "Visit");
  // Opens a page that belongs to the scene on top of the file, so that leaving the scene closes it
  // and the file with its unsent change has to survive by itself.
  Panel::Open(*Panel::Find("Gladiators"));  // goes with its scene
  ASSERT_TRUE(PassUntil([] { return bool(CurrentGame::isSpectator); }));
  Pass(5);
  Cheats::Do("Go to city", {});
  ASSERT_TRUE(PassUntil([] { return !CurrentGame::isSpectator; }) && ReachesCity());
  // Opens the window again after two changes of scene. The player's file must come back with its
  // one change and the button to send it.
  Press(Key::F1);
  EXPECT_TRUE(ScreenReader::Find("Upload now")) << ScreenReader::Describe();
  ASSERT_TRUE(Has("Not sent yet"));
  EXPECT_EQ(Row("Not sent yet").value(), "1 change");
  PressIn("Not sent yet", "Undo all");
  // Nothing is unsent any more, so the file need not be kept. The recovery page is asked for with
  // a slow answer, and the window is closed before it comes.
  StaffsWay().delay = 3;
  PressIn("More", "Save recovery");
  Press(Key::F1);
  Cheats::Do("Go to map", {});
  ASSERT_TRUE(PassUntil([] { return IsIn(GameFSM::Instance->mapState); }));
  Pass(5);
  // The answer has arrived by now, in another scene. It must not open the window by itself, and
  // the key has to start at the menu again.
  EXPECT_FALSE(Panel::AreOpen()) << "a page that was asked for in the scene before";
  Press(Key::F1);
  EXPECT_EQ(Page()->title, "Menu");
}
}  // namespace
