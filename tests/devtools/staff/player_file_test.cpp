/*
 * Mends a player's city from his file and checks whose version wins when several sides act at
 * once. Changes gather in the file as not sent yet; sending puts them on the server, and the
 * player gets them at his next start. In between he may play on, use another device or be let in
 * by a colleague, so sending and moving have to look at the state on the server again. The tests
 * play the other side through the player's own connection, direct calls to the server or its
 * database, and then compare what each side is left with.
 */
#include "data/player/PfGameData.h"
#include "devtools/staff/MaintenanceV2.h"
#include "devtools/staff/staff_fixture.h"
#include "engine/files/database.h"
#include "online/server/SnapshotRequests.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"

namespace {
TEST_F(StaffTest, MendsACityThatThePlayerHasFromHisNextStartOn) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId();
  // Staff and player are signed in side by side in one program under different accounts, so
  // opening a file must not change who plays.
  EXPECT_NE(StaffDesk::Get().Id(), player);
  EXPECT_EQ(Services::Get().backend.PlayerId(), player) << "the player stays himself";
  ASSERT_TRUE(OpensFile());
  ChangesHardCoins();
  EXPECT_EQ(Row("Not sent yet").value(), "1 change");
  SendsIt();
  ASSERT_TRUE(PassUntil([] { return Row("Not sent yet").value() == "0 changes"; }));
  EXPECT_NE(HardCoins(), 777) << "he plays on until he starts again";
  Cheats::Do("Give", {"GOLD", "1"});
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");  // does not write over what the staff has sent
  Pass(3);
  // Starts the game anew, which is when the sent city is taken. The staff's sign-in does not last
  // through it and is repeated below.
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(CurrentGame::UserId(), player);
  EXPECT_EQ(HardCoins(), 777);
  StaffDesk::Get().SignIn("a long key");
  ASSERT_TRUE(PassUntil([] { return StaffDesk::Get().IsSignedIn(); }));
  std::vector<OnlineMessageRecoveryData> snapshots;
  StaffDesk::Get().Ask(GetRecoveryData{player}, [&](const auto& answer) { snapshots = answer.snapshots; });
  // More than one snapshot has to be there: the mended city and the one it replaced. The first in
  // the list is checked to be free of changes, as it stands for what the player had himself.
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
  // Signs in with the same device id over a second connection, so that the server sees the same
  // player. That device then reports the sent city as taken, which leaves this game with the older
  // one.
  other.Ask(LoginWithCustomID{Services::Get().device.GetFacts().uniqueId, false}, {});
  other.Ask(OnlineCityTaken{}, {});
  Pass(1);
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("Two cities").has_value(); })) << ScreenReader::Describe();
  Press("yesButton");
  // Saying yes leaves the running city and loads the other one, so he has to be seen out of it
  // before he can be seen arriving.
  ASSERT_TRUE(PassUntil([] { return !IsInCity(); }) && ReachesCity());
  EXPECT_EQ(HardCoins(), 777);
}

TEST_F(StaffTest, ACityThatThePlayerHasTakenIsNotForcedOnHimAgain) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId();
  // Set directly and before the file is opened, so that the page reads a standing in which the
  // city is still to be taken.
  StaffDesk::Get().Change(SetPlayerStanding{player, {.takeOnline = true}}, [](const auto&) {});
  Pass(0.5);
  ASSERT_TRUE(OpensFile());
  // The player takes it while the page still shows the older standing. If blocking wrote that
  // whole standing back, takeOnline would be true again and the city would be forced on him a
  // second time.
  Services::Get().backend.Ask(OnlineCityTaken{});
  Pass(0.5);
  PressIn("Maintenance", "Block player");
  ASSERT_TRUE(PassUntil([] { return Row("Maintenance").value() == "he has to wait"; }));
  std::optional<PlayerStanding> standing;
  StaffDesk::Get().Ask(GetPlayerAccount{player}, [&](const auto& account) { standing = account.standing; });
  ASSERT_TRUE(PassUntil([&] { return standing.has_value(); }));
  EXPECT_TRUE(standing->maintenance);
  EXPECT_FALSE(standing->takeOnline);
}

TEST_F(StaffTest, WhatAPlayerHasDoneMeanwhileIsNotWrittenOver) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  // Written before the player uploads his newer city, so this change rests on a version that is
  // out of date when it is sent. It must be turned down, and his next start may not show 777.
  ChangesHardCoins();
  Cheats::Do("Give", {"GOLD", "1"});
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
  Pass(3);
  SendsIt();
  Pass(2);
  ASSERT_TRUE(ComesToCity());
  EXPECT_NE(HardCoins(), 777);
}

TEST_F(StaffTest, WhatIsMendedCanBeTakenBackAndACityMovesOnlyFromWhoWaits) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  EXPECT_THROW(PressIn("City of", "Reset game"), std::runtime_error) << "he may be playing";
  PressIn("Maintenance", "Block player");
  Pass(1);
  // Possible now that he is blocked, and still only a change in the file: nothing reaches him
  // before it is sent, so "Undo all" can bring it back to 0.
  PressIn("City of", "Reset game");
  PressIn("", "Yes");
  EXPECT_NE(Row("Not sent yet").value(), "0 changes");
  PressIn("Not sent yet", "Undo all");
  Pass(1);
  EXPECT_EQ(Row("Not sent yet").value(), "0 changes");
  // The staff's own account serves as one that is not blocked. Moving its city must leave nothing
  // behind in this file.
  MovesCityOf(StaffDesk::Get().Id());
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
    // Starts at -1, so a query that returned nothing cannot pass for a player without figures. It
    // reads the server's table itself, since the running game would not show them.
    int64_t count = -1;
    Database(folder + "/backend.db")
        .Each("SELECT count(*) FROM statistics WHERE player = ? AND value > 0", {old},
              [&](const Database::Row& row) { count = row.Integer(0); });
    return count;
  };
  EXPECT_GT(figures(), 0);
  BackendServer& server = game->Outside().backend.Server();
  // Makes a second account straight on the server, without a game of its own, and keeps the id it
  // was given.
  std::string heir = server.Serve("", "LoginWithCustomID", ToJson(LoginWithCustomID{"new phone"})).signedInAs;
  city.erase(QevOnlineManager::SAVE_KEY);  // he has long been away: his city is still in its old form
  // The heir gets the whole city under the old key and none under the new one, so the move has to
  // cope with an account that was never converted.
  city[PfGameData::KEY] = PfGameData::SetGameDataToPlayFab(*CurrentGame::gameData);
  server.Serve(heir, "UpdateUserData", ToJson(UpdateUserData{city, {}}));
  PlayerRecords::SetMaintenance(old, true, [] {});
  UsersMaintenanceOperationsMenu::Open(heir);
  ASSERT_TRUE(PassUntil([&] { return Page() && Has("Banned"); }));
  PressIn("Maintenance", "Block player");
  ASSERT_TRUE(IsAskedWhetherItMoves(old));
  // Leaving the question counts as no: nothing may be unsent, and the old account must keep its
  // figures. Only the Yes further down moves the city.
  Panel::Back();
  Pass(2);
  EXPECT_EQ(Row("Not sent yet").value(), "0 changes");
  EXPECT_GT(figures(), 0) << "nobody has said yes";
  ASSERT_TRUE(IsAskedWhetherItMoves(old));
  PressIn("", "Yes");
  // A move finishes by itself: the heir, blocked above, is let in again, nothing is left to send,
  // and the old account loses its figures so that others no longer meet it.
  EXPECT_TRUE(PassUntil([] { return Row("Maintenance").value() == "he can play"; })) << "in his new city";
  EXPECT_EQ(Row("Not sent yet").value(), "0 changes");
  EXPECT_EQ(figures(), 0) << "nobody meets the old one any more";
}

TEST_F(StaffTest, WhatIsDecidedAboutAPlayerAtTheSameTimeAllHolds) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId();
  StaffDesk::Get().Change(SetPlayerStanding{player, {.takeOnline = true}}, [](const auto&) {});
  Pass(0.5);
  ASSERT_TRUE(OpensFile());
  StaffsWay().delay = 2;
  // Both decisions are on their way at the same time, and the player's report comes in over his
  // own connection in between. Each may change only its own part; one that wrote back the standing
  // it had read would undo the others.
  PressIn("Maintenance", "Block player");
  PressIn("Only cheats", "Switch");
  Services::Get().backend.Ask(OnlineCityTaken{});
  // Long enough for both even if the second waits for the first, at 2 each.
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
  // Written while 777 is on its way, so this change builds on a city that the player is about to
  // receive.
  Row("HARD_COIN").write("888");
  Panel::Back();
  Panel::Back();
  // He takes the 777 and plays on, so the server now has something newer than the file knows. The
  // 888 sent below must be refused and stay unsent, or his progress would be gone.
  PlaysOn(CurrentGame::UserId());
  Pass(8);
  StaffsWay().delay = 0;
  SendsIt();
  Pass(3);
  EXPECT_NE(Row("Not sent yet").value(), "0 changes") << "he must be opened again";
}

TEST_F(StaffTest, ACityThatCouldNotMoveIsNotSentByItself) {
  ASSERT_TRUE(BothAreThere());
  // An empty id means that the preparation failed, so it is checked before it is used.
  std::string other = OpensFileWhileAnotherWaits();
  ASSERT_NE(other, "");
  ASSERT_TRUE(IsAskedWhetherItMoves(other));
  // Happens between the question and the answer. The Yes has to check again whether the other
  // player still waits, and not rely on what was true when it was asked.
  PlayerRecords::SetMaintenance(other, false, [] {});  // a colleague lets him in again
  Pass(1);
  PressIn("", "Yes");
  Pass(2);
  PressIn("Not sent yet", "List");
  EXPECT_TRUE(Has("As it was")) << "the player's own city would be lost to the other's";
}

TEST_F(StaffTest, WhoeverOnlyLooksLeavesNoOtherCityToBeSentLater) {
  ASSERT_TRUE(BothAreThere());
  std::string other = OpensFileWhileAnotherWaits();
  ASSERT_NE(other, "");
  // Only looking from here on. The question still comes, but its Yes may leave no change behind,
  // because switching to writing later would make that change ready to send.
  MaintenanceV2::SetWriteMode(false);
  ASSERT_TRUE(IsAskedWhetherItMoves(other));
  PressIn("", "Yes");
  Pass(2);
  PressIn("From now on", "Write");
  EXPECT_EQ(Row("Not sent yet").value(), "0 changes");
  // Shows that writing really is on again, so the 0 above is not owed to the read mode.
  EXPECT_TRUE(StaffDesk::CanWrite());
}

TEST_F(StaffTest, NobodyIsThrownOutOfAClanWithoutAQuestion) {
  ASSERT_TRUE(BothAreThere());
  std::string other = SecondPlayer();
  Cheats::Do("Clan", {"Falcons"});
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  // The second player joins directly on the server, so this game learns of him only by fetching
  // the clan anew. That is why members() asks each time and waits before it counts.
  game->Outside().backend.Server().Serve(other, "JoinClan", ToJson(JoinClan{Clan::Current()->teamId}));
  auto members = [&] {
    Clan::GetMyClan([](bool, const std::string&) {});
    Pass(1);
    return Clan::Current()->members.size();
  };
  ASSERT_EQ(members(), 2u);
  ASSERT_TRUE(OpensFile());
  PressIn("More", "Backend tests");
  PressIn("Clan of", "Kick the last");
  // The press alone changes nothing, so there are still 2; only the Yes brings it down to 1.
  EXPECT_EQ(members(), 2u);
  PressIn("", "Yes");
  EXPECT_EQ(members(), 1u);
}

TEST_F(StaffTest, ACityWhoseAnswerGotLostCanBeTakenBack) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  // Writes a new amount and returns the one that stood there, which gives the test the original
  // value to go back to. The two Backs return to the file.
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
  // Cut right after sending, so nobody here can know whether the 777 arrived.
  game->Outside().network.SetUp(false);
  Pass(20);  // longer than the game asks again by itself
  game->Outside().network.SetUp(true);
  StaffsWay().delay = 0;
  // Back to the original value, which would normally be no change at all. As the server may have
  // the 777, it has to count as one and be sent.
  coins(before);
  EXPECT_EQ(Row("Not sent yet").value(), "1 change") << "he may have the other one";
  SendsIt();
  Pass(1);
  std::string now;
  // Read afresh from the server, since the file would only show what was written into it.
  PlayerRecords::Read(CurrentGame::UserId(),
                      [&](PlayerRecords records) { now = std::to_string(records.game->resources["HARD_COIN"]); });
  ASSERT_TRUE(PassUntil([&] { return !now.empty(); }));
  EXPECT_EQ(now, before);
}

TEST_F(StaffTest, NobodyLosesHisClanToAQuestionThatComesLate) {
  ASSERT_TRUE(BothAreThere());
  std::string other = OpensFileWhileAnotherWaits();
  ASSERT_NE(other, "");
  ChangesHardCoins();
  StaffsWay().delay = 1;
  MovesCityOf(other);
  // Pressed while the question about the move is still delayed. That question must not replace the
  // one this press brings up, or a Yes meant for sending the coins would agree to moving the other
  // city.
  PressIn("Not sent yet", "Upload now");
  Pass(3);
  EXPECT_TRUE(Has("Send it to the player?"));
}
}  // namespace
