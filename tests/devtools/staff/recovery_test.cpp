#include "data/serialization/CompactSave.h"
#include "devtools/staff/UIRecoverySystemPopup.h"
#include "devtools/staff/staff_fixture.h"
#include "online/PlayFabCore.h"
#include "online/server/SnapshotRequests.h"
#include "rules/shop/ShopManager.h"
#include "services/standins/StoreBook.h"

namespace {
TEST_F(StaffTest, ACityThatBeginsAnewTravelsInALetterToo) {
  ASSERT_TRUE(BothAreThere());
  Cheats::Do("Give", {"HardCoins", "777"});
  CurrentGame::User()->lvl = 3;
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  ASSERT_TRUE(OpensFile());
  PressIn("More", "Save recovery");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
  PressIn("", "Edit");
  // Works on the snapshot being edited. TakesSentCity looks for "Send" right after it, so the
  // reset needs no "Save" and no way back first.
  PressIn("", "Reset game");
  ASSERT_TRUE(TakesSentCity());
  EXPECT_EQ(CurrentGame::User()->lvl, 0);
  EXPECT_LT(HardCoins(), 777);
}

TEST_F(StaffTest, AnEarlierCityTravelsInALetterAndThePlayerDecides) {
  ASSERT_TRUE(BothAreThere());
  Cheats::Do("Give", {"HardCoins", "100"});
  // Taken between the two gifts: from 500 coins the snapshot holds 600 and the running city falls
  // to 500 again, so the letter has to bring back 600.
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
  EXPECT_NE(Page()->rows()[1].label.find("Training refreshed"), std::string::npos) << "what was saved is kept";
  PressIn("", "Send");
  PressIn("", "Yes");
  Pass(2);
  auto letter = FindLetterWithCity();
  ASSERT_TRUE(letter);
  // The letter changes nothing by itself; he keeps the coins of his running city until RestoreCity
  // is called.
  EXPECT_EQ(HardCoins(), coins - 100);
  EXPECT_TRUE(OnlineMessagesController::RestoreCity(*letter));
  ASSERT_TRUE(PassUntil([] { return !IsInCity(); }) && ReachesCity());
  EXPECT_EQ(HardCoins(), coins);
  // A letter that still held the city would let him go back to it a second time.
  for (auto& message : OnlineMessagesController::GetMessages())
    EXPECT_FALSE(OnlineMessagesController::HasCity(*message)) << "it counts once";
}

TEST_F(StaffTest, WhatWasPaidSinceAnEarlierCityIsAlsoHisInThatOne) {
  ASSERT_TRUE(BothAreThere());
  CurrentGame::gameData->m_createUserDate = PlayFabCore::Instance->authRequest.created;  // his first city
  int coins = HardCoins();
  game->Outside().purchases.askPlayer = nullptr;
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
  ASSERT_TRUE(PassUntil([] { return StoreSale::ReadAll().back().isConfirmed; }));
  Cheats::Do("Give", {"HardCoins", "-100"});
  ASSERT_TRUE(OpensFile());
  PressIn("More", "Save recovery");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
  ASSERT_TRUE(TakesSentCity());
  Pass(5);
  // The snapshot holds one purchase, the second was made after it, and the 100 coins taken away
  // belong to the later city alone. With 500 coins and a pack of 120 the snapshot has 620 and the
  // later city 640, but 740 must come out.
  EXPECT_EQ(HardCoins(), coins + 2 * bought);
}

TEST_F(StaffTest, SnapshotsTellWhatBecameOfThemAndTheCityOutlivesThem) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId();
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  // Read as milliseconds since the start of 1970, 990'000'000 are about 11.5 days, hence the row
  // of 12 January below. What it holds can't be read as a city.
  Services::Get().backend.Ask(KeepSnapshot{{.d = "bm8gY2l0eQ==", .t = 990'000'000}});
  Services::Get().backend.Ask(UpdateUserData{{{"UserInfo", R"({"deviceName":"(Phone) Another"})"}}});
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
  Pass(3);
  ASSERT_TRUE(OpensFile());
  EXPECT_NE(Row("Created").label.find("Multi Device: <b><color=#55ff55ff>T</color></b>"), std::string::npos);
  EXPECT_NE(Row("Created").label.find("Changed: <b>F</b>"), std::string::npos);
  PressIn("More", "Save recovery");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
  auto damaged = Row("Monday, 12 January 1970");
  EXPECT_TRUE(damaged.value().starts_with("[ERROR]"));
  ASSERT_EQ(damaged.buttons.size(), 1u) << "nobody gets this one";
  EXPECT_EQ(damaged.buttons[0].label, "Data");
  auto areSent = [] {
    // A row may have no value, so the function is tested before it is called.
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
  EXPECT_FALSE(kept[QevOnlineManager::SAVE_KEY].empty());
}

TEST_F(StaffTest, ASnapshotThatIsPutBackBringsTheLevelToo) {
  ASSERT_TRUE(BothAreThere());
  int level = CurrentGame::User()->lvl;
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  CurrentGame::User()->lvl = 1;
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
  Pass(3);
  ASSERT_TRUE(OpensFile());
  PressIn("More", "Save recovery");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
  // Fills the open file; the server gets the city with SendsIt, and the game at its next start.
  PressIn("", "Put back");
  SendsIt();
  ASSERT_TRUE(PassUntil([] { return Row("Not sent yet").value() == "0 changes"; }));
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(CurrentGame::User()->lvl, level);
}

TEST_F(StaffTest, NothingIsDoneToAnotherPlayerThanThePageNames) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId(), other = SecondPlayer();
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  UIRecoverySystemPopup::Open();
  auto finds = [&](const std::string& id) {
    Row("Player ID").write(id);
    PressIn("Player ID", "Find");
  };
  finds(player);
  ASSERT_TRUE(PassUntil([] { return Page()->rows().size() > 2; }));
  // A copy of the button, which can still be pressed when the page has been built anew without it.
  auto purges = Page()->rows().back().buttons[0];
  Row("Player ID").write(other);
  EXPECT_EQ(Page()->rows().size(), 1u) << "what was found is not his";
  EXPECT_THROW(purges.press(), Cheats::Fault) << "it lay under the finger";
  StaffsWay().delay = 2;
  finds(player);
  Row("Player ID").write(other);
  Pass(8);
  EXPECT_EQ(Page()->rows().size(), 1u) << "nor is what comes late";
}

TEST_F(StaffTest, ACityThatCannotBeReadGivesWayToAnEarlierOne) {
  ASSERT_TRUE(BothAreThere());
  std::string other = SecondPlayer();
  OnlineMessageRecoveryData record = OnlineMessageRecoveryData::Of(*CurrentGame::gameData, *CurrentGame::User());
  CurrentGame::gameData->FillExtraData(*CurrentGame::User());
  // Written after FillExtraData, so that what it adds from the user is in the serialized city.
  record.d = CompactSave::Serialize(*CurrentGame::gameData);
  BackendServer& server = game->Outside().backend.Server();
  server.Serve(other, "KeepSnapshot", ToJson(KeepSnapshot{record}));
  for (const char* damaged : {QevOnlineManager::SAVE_KEY, QevOnlineManager::USER_INFO_KEY}) {
    server.Serve(other, "UpdateUserData", ToJson(UpdateUserData{{{damaged, "damaged"}}}));
    UsersMaintenanceOperationsMenu::Open(other);
    ASSERT_TRUE(PassUntil([] { return Page() && Has("His city can't be read"); })) << damaged;
    PressIn("More", "Save recovery");
    ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
    PressIn("", "Put back");
    PressIn("More", "Save recovery");
    ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
    EXPECT_THROW(PressIn("", "Purge uploaded files"), Cheats::Fault) << "nothing has been sent yet";
    Panel::Back();
    StaffsWay().delay = 2;
    // The delay of 2 outlasts the half second after a press, so the undo still waits for its
    // answer when the upload is pressed.
    PressIn("Not sent yet", "Undo all");
    SendsIt();  // before it is undone
    Pass(12);
    StaffsWay().delay = 0;
    ASSERT_EQ(Row("Not sent yet").value(), "0 changes");
    std::optional<PlayerRecords> now;
    PlayerRecords::Read(other, [&](PlayerRecords records) { now = std::move(records); });
    ASSERT_TRUE(PassUntil([&] { return now.has_value(); }));
    ASSERT_TRUE(now->HasCity());
    EXPECT_EQ(now->profile->GetUserId(), other);
    EXPECT_EQ(now->profile->lvl, CurrentGame::User()->lvl);
    EXPECT_EQ(now->game->fighters.size(), CurrentGame::gameData->fighters.size());
    // Marks the mended city as taken, so that the next round starts with nothing waiting for him.
    server.Serve(other, "OnlineCityTaken", ToJson(OnlineCityTaken{}));
  }
}
}  // namespace
