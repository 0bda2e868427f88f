/*
 * Plays the real game from its start-up against a simulated backend, network, shop and account
 * provider, and checks which city a player ends up with. A test typically uploads a city, changes
 * one side behind the game's back (local files, server rows, connection, clock, another device),
 * then starts or uploads again and looks at the screen. The amount of wood marks a city, so 777,
 * 333 or 888 tells whose state survived. One fixture deals with a single player on two devices,
 * the other with two players joined by an account. Outside conditions are set right after a start,
 * while the sign-in is still to come or under way.
 */
#include <filesystem>
#include <thread>

#include "core/texts/MomentText.h"
#include "data/player/GameData.h"
#include "data/player/LiveData.h"
#include "data/player/MultiplayerRecords.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/serialization/QevSerializator.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SaveSoon.h"
#include "data/storage/SavedGame.h"
#include "engine/files/background.h"
#include "engine/files/database.h"
#include "engine/files/files.h"
#include "online/Outbox.h"
#include "online/PackedSave.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "online/Uploader.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/shop/ShopManager.h"
#include "services/Backend.h"
#include "services/Device.h"
#include "services/Services.h"
#include "services/SignIn.h"
#include "services/backend/BackendServer.h"
#include "services/backend/StaffRequests.h"
#include "services/standins/StoreBook.h"
#include "support/on_devices.h"
#include "windows/rewards/FacebookReminderWindow.h"

namespace {
// Fixture for one player whose two devices share one id. The second device is no second game: it
// is another way into the same backend, with a session of its own.
class SignInTest : public OnDevices {
 protected:
  // Two devices with the same player, both awake: he plays on the other one for a minute.
  void PlayOnTheOther(int wood = 777) { PlayOnTheOther(*CurrentGame::gameData, wood); }
  // Works on copies of the city and the profile and sends them as the other device would: sign in
  // with the same id, then write profile, packed city and uploader mark in one request. The write
  // is nested in the answer to the sign-in because it needs the session that arrives there.
  // Afterwards this device no longer holds the latest session, and its own next upload is refused.
  void PlayOnTheOther(GameData city, int wood) {
    Backend& other = game->Outside().backend.WayOf("another device");
    city.resources["WOOD"] = wood;
    UserInfo profile = *CurrentGame::User();
    profile.deviceName = "Another device";
    // A minute past the server's present time, so that the other device's city is later than what
    // this one has just uploaded.
    profile.lastTimeWriteOnlineUtc = CurrentGame::ServerTime().AddSeconds(60);
    std::optional<bool> kept;
    other.Ask(LoginWithCustomID{Services::Get().device.GetFacts().uniqueId, false}, [&](const auto& login) {
      std::map<std::string, std::string> sent{
          {QevOnlineManager::USER_INFO_KEY, QevSerializator<UserInfo>::Serialize(profile)},
          {QevOnlineManager::SAVE_KEY, PackedSave::Pack(QevSerializator<GameData>::Serialize(city))},
          {Uploader::KEY, "another"}};
      other.Ask(UpdateUserData{sent, {}, login.answer.session}, [&](const auto& result) { kept = result.IsSuccess(); });
    });
    // Empty means not answered yet, false means refused. A failed ASSERT leaves this helper alone
    // and not the test, which is why the callers wrap it in ASSERT_NO_FATAL_FAILURE.
    ASSERT_TRUE(PassUntil([&] { return kept.has_value(); }));
    EXPECT_TRUE(*kept);
  }
};
class AccountTest : public OnDevices {};

TEST_F(SignInTest, TheFirstStartMakesAnAccountThatStays) {
  ASSERT_TRUE(ComesToCity());
  std::string player = CurrentGame::UserId();
  EXPECT_FALSE(player.empty());
  // The second start can find the same player only if the first one has finished writing.
  ASSERT_TRUE(PassUntil([] { return !SaveGameManager::Instance->IsSaving(); }));
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(CurrentGame::UserId(), player);
  EXPECT_EQ(Services::Get().backend.PlayerId(), player);
}

TEST_F(SignInTest, ADeviceWithoutAnIdFindsItsPlayerAgain) {
  std::string player;
  // The id is cleared after both starts and before their sign-in, so the second start has to find
  // the player by something else that the device has kept. In the first round there is no earlier
  // player to compare with.
  for (int start = 0; start < 2; ++start) {
    Start();
    game->Outside().device.facts.uniqueId.clear();
    ASSERT_TRUE(ReachesCity());
    ASSERT_FALSE(Services::Get().backend.PlayerId().empty());
    if (start > 0) EXPECT_EQ(Services::Get().backend.PlayerId(), player);
    player = Services::Get().backend.PlayerId();
    ASSERT_TRUE(PassUntil([] { return !SaveGameManager::Instance->IsSaving(); }));
  }
}

TEST_F(SignInTest, ALostCityComesBackFromTheServerUnasked) {
  PlayAndUpload(777);
  LoseCity();
  // The first round fetches the city from the server, the second shows that the next start still
  // has it.
  for (int start = 0; start < 2; ++start) {
    ASSERT_TRUE(ComesToCity()) << ScreenReader::Describe();
    EXPECT_EQ(Wood(), 777);
  }
  game.reset();  // only the city's files, and what lies there instead is none
  std::filesystem::remove_all(folder + "/Backup");
  std::filesystem::remove(folder + "/GameData_main.enc");
  Files::Write(folder + "/GD.bytes", "{}");
  ASSERT_TRUE(ComesToCity()) << ScreenReader::Describe();
  EXPECT_EQ(Wood(), 777);

  // This text is the city with 777 wood, kept to be put back after 888 has been uploaded. Unlike a
  // missing city it is a real one, so the game may not replace it without asking.
  const std::string older = Files::Read(folder + "/GD.bytes").value();
  PlayAndUpload(888);
  // The game has to be gone before the old file is put back, or a save of its own could land on
  // top of it.
  game.reset();
  ASSERT_TRUE(Files::Write(folder + "/GD.bytes", older));
  Start();
  EXPECT_TRUE(Asks()) << "an earlier city does not take the place of what he has sent since";
}

TEST_F(SignInTest, ACityBegunWithoutAConnectionAsksWhenThereIsOne) {
  // With the profile lost the device knows nothing of an earlier city; with the profile kept it
  // still has the old level beside a new city. The question has to come in both cases and has to
  // show the new city's own level.
  for (bool losesProfile : {true, false}) {
    SCOPED_TRACE(losesProfile);
    PlayAndUpload(777);
    // The question shows a level one higher than the stored one, so 11 appears below as "City
    // level 12", and the city just begun as "City level 1".
    CurrentGame::User()->lvl = 11;
    ASSERT_TRUE(Upload());
    game.reset();
    if (losesProfile) LoseCity();
    for (const char* file : {"GD.bytes", "GameData_main.enc", "Backup/GameData_main.enc"})
      std::filesystem::remove(folder + "/" + file);
    for (int start = 0; start < 2; ++start) {  // after the second one the new city is no longer new
      Start();
      // The connection is cut before the sign-in is through, so the start-up cannot learn of the
      // city on the server and begins a new one.
      game->Outside().network.SetUp(false);
      ASSERT_TRUE(ReachesCity());
      EXPECT_FALSE(Upload());
      Pass(1);
    }
    game->Outside().network.SetUp(true);
    ASSERT_TRUE(Asks());
    EXPECT_TRUE(ScreenReader::Find("City level 1")) << "what the device really has";
    EXPECT_TRUE(ScreenReader::Find("City level 12"));
    Press(Key::Back);
    ASSERT_TRUE(Asks()) << "a question of this weight is not closed by a key";
    game->Pause(true);
    game->Pause(false);
    ASSERT_TRUE(Asks()) << "nor by a look at something else";
    game.reset();  // closed without an answer
    Start();
    ASSERT_TRUE(Asks());
    EXPECT_EQ(WoodOnServer(), 777);
    // In the question about two cities "noButton" stays with this device's city and "yesButton"
    // takes the one from the server. Staying gives up the city on the server, so it has to be
    // confirmed with a second "Yes"; until then the server keeps its 777.
    Press("noButton");
    Press("Yes");
    ASSERT_TRUE(ReachesCity());
    ASSERT_TRUE(Upload());
    EXPECT_NE(WoodOnServer(), 777) << "it was the player's wish";
  }
}

// The player's other device has been updated before this one.
TEST_F(SignInTest, ACityFromANewerVersionIsNeitherTakenNorWrittenOver) {
  PlayAndUpload(777);
  UserInfo newer = *CurrentGame::User();
  newer.gameVersion = "v.99.0.0";
  std::string text = QevSerializator<UserInfo>::Serialize(newer);
  // Only the profile is replaced. The city on the server keeps its 777 wood, so a later change of
  // that number would come from this device.
  Services::Get().backend.Ask(UpdateUserData{{{QevOnlineManager::USER_INFO_KEY, text}}, {}});
  Pass(1);
  // First the device has a city of its own, then none. Neither may lead past the notice: with a
  // city it could write over the newer one, without one it would have to take a city that it may
  // not understand.
  for (bool losesCity : {false, true}) {
    if (losesCity) LoseCity();
    Start();
    ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("A new version").has_value(); }));
    EXPECT_FALSE(Upload());
    EXPECT_EQ(WoodOnServer(), 777);
  }
  game->Outside().network.SetUp(false);
  // An absence of 60 seconds is long enough for the game to go through its start-up again on
  // return. Several tests here use it to get a new sign-in without a new game.
  game->Sleep(60);
  EXPECT_TRUE(ReachesCity()) << "without a connection nobody needs it";
}

TEST_F(SignInTest, WhatWasPlayedElsewhereMeanwhileIsNotOverwrittenUnasked) {
  PlayAndUpload(777);
  ASSERT_NO_FATAL_FAILURE(PlayOnTheOther());
  // The other device has written 777 again, the same amount as before. 333 therefore exists on
  // this device alone, and seeing it on the server would mean that the upload went through
  // unasked.
  CurrentGame::gameData->resources["WOOD"] = 333;
  EXPECT_FALSE(Upload());
  ASSERT_TRUE(Asks());
  EXPECT_EQ(WoodOnServer(), 777);
  Press("noButton");
  Press("Yes");
  ASSERT_TRUE(ReachesCity());
  EXPECT_EQ(World::Get().stageSpeed, 1) << "the city stood still behind two questions, one inside the other";
  ASSERT_TRUE(Upload()) << "this device goes on";
  EXPECT_EQ(WoodOnServer(), 333);
}

TEST_F(SignInTest, WhoPlaysOnElsewhereWhileThisDeviceAsksIsAskedOnceAndGetsTheNewestCity) {
  PlayAndUpload(777);
  ASSERT_NO_FATAL_FAILURE(PlayOnTheOther());
  EXPECT_FALSE(Upload());
  ASSERT_TRUE(Asks());
  // When the question appeared the server held 777, and now it holds 888. The answer has to fetch
  // what is there at that moment and not what was found when the question was put, and the
  // refreshed city must not raise a second question.
  ASSERT_NO_FATAL_FAILURE(PlayOnTheOther(888));
  Press("yesButton");
  ASSERT_TRUE(ReachesCity()) << ScreenReader::Describe();
  EXPECT_EQ(Wood(), 888);
}

TEST_F(SignInTest, ADeviceThatOnlyHearsOfTheClanLeavesTheCityToTheOneThatIsPlayedOn) {
  PlayAndUpload(777);
  Backend& other = game->Outside().backend.WayOf("another device");
  // Stays 0 until the sign-in is answered, so a positive number means that the other device has
  // its session. This session is used once more at the end.
  int64_t session = 0;
  other.Ask(LoginWithCustomID{Services::Get().device.GetFacts().uniqueId, false},
            [&](const auto& login) { session = login.answer.session; });
  other.Ask(CreateClan{{.teamName = "Third Legion"}}, {});
  ASSERT_TRUE(PassUntil([&] { return session > 0; }));
  Pass(1);
  Clan::GetMyClan({});
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  // Gives this device time for whatever the news of the clan might set off. If it signed in again
  // or took over the writing, the other device's older session would be refused below.
  Pass(5);
  std::optional<bool> kept;
  other.Ask(UpdateUserData{{{Uploader::KEY, "another"}}, {}, session},
            [&](const auto& result) { kept = result.IsSuccess(); });
  ASSERT_TRUE(PassUntil([&] { return kept.has_value(); }));
  EXPECT_TRUE(*kept);
}

// The other device signs in but writes nothing. The upload is refused because of the later
// session, yet the city on the server is still the one this device sent, so there is nothing to
// ask: within ten seconds 778 has to arrive by itself.
TEST_F(SignInTest, WhatIsRefusedBecauseAnotherDeviceHasOnlyWokenIsSentAgain) {
  PlayAndUpload(777);
  game->Outside()
      .backend.WayOf("another device")
      .Ask(LoginWithCustomID{Services::Get().device.GetFacts().uniqueId, false}, {});
  CurrentGame::gameData->resources["WOOD"] = 778;
  EXPECT_FALSE(Upload());
  Pass(10);
  EXPECT_EQ(WoodOnServer(), 778);
}

TEST_F(SignInTest, ACityThatWasPlayedWithTheClockSetAheadDoesNotPassForTheNewest) {
  PlayAndUpload(777);
  ASSERT_NO_FATAL_FAILURE(PlayOnTheOther());
  game.reset();
  // The device's clock jumps by two days while the simulated server is told of the difference and
  // keeps the right time. Started without a connection, the game has nothing but the wrong clock
  // to date its city by. Once connected, the question must show the server's present time and not
  // a moment two days later, which would make this city look newer than the other device's.
  const TimeSpan ahead = TimeSpan::Days(2);
  DeviceClock::Advance(ahead);
  Start();
  game->Outside().backend.SetDeviceClockAhead(ahead);
  game->Outside().network.SetUp(false);
  ASSERT_TRUE(ReachesCity());
  EXPECT_FALSE(Upload());
  game->Outside().network.SetUp(true);
  ASSERT_TRUE(Asks());
  EXPECT_EQ(ScreenReader::Find("localDate")->words, FullMomentText(CurrentGame::ServerTime()));
}

TEST_F(SignInTest, ANewStartAsksBeforeOpenGates) {
  PlayAndUpload(777);
  ASSERT_NO_FATAL_FAILURE(PlayOnTheOther());
  // Begins the start-up again inside the running game. It is not enough that the question exists:
  // it must also be uncovered, or the player would stand before something that he cannot answer.
  GameFSM::Instance->TryAgain();
  ASSERT_TRUE(PassUntil([] {
    auto question = ScreenReader::Find("Two cities");
    return question && !question->covered;
  })) << ScreenReader::Describe();
}

TEST_F(SignInTest, WhatWasPaidHereIsAlsoHisInTheCityOfTheOtherDevice) {
  // In the first round the other device has already written when the purchase is made, so the
  // purchase meets the conflict. In the second the purchase is granted and confirmed first, and
  // then the other device writes the city from before it. The store has nothing left to deliver
  // there, so the coins have to come from the game's own record of the sale.
  for (bool isForgottenByStore : {false, true}) {
    SCOPED_TRACE(isForgottenByStore);
    PlayAndUpload(777);
    // Copied before the purchase, so this city lacks the 700 coins when the other device writes it
    // later.
    GameData earlier = *CurrentGame::gameData;
    if (!isForgottenByStore) ASSERT_NO_FATAL_FAILURE(PlayOnTheOther());
    auto held = [] { return QevResourcesManager::Instance->GetResource(ResourceTypes::HARD_COIN); };
    auto isConfirmed = [] { return StoreSale::ReadAll().back().isConfirmed; };
    int before = held();
    game->Outside().purchases.askPlayer = nullptr;
    TarskShopItem offered = *TarskShopItem::Find("hardCoinPack1");
    offered.hardCoinsContent = 700;
    TarskShopItem::SetSentContents({offered});
    ShopManager::Instance->Buy(*TarskShopItem::Find("hardCoinPack1"), {});
    TarskShopItem::SetSentContents({});  // what he has ordered is his, also when the offer is over
    ASSERT_TRUE(PassUntil([&] { return held() == before + 700; }));
    if (isForgottenByStore) {
      ASSERT_TRUE(PassUntil(isConfirmed));
      ASSERT_NO_FATAL_FAILURE(PlayOnTheOther(earlier, 888));
      EXPECT_FALSE(Upload());
    }
    ASSERT_TRUE(Asks());
    auto asked = [this] { return game->Outside().backend.CountAsked("ValidatePurchase"); };
    // Counted before the answer is given, so that the wait below recognises a new request and does
    // not take an earlier one for it.
    int earlierQuestions = asked();
    Press("yesButton");
    if (isForgottenByStore) {  // the connection breaks before the server has answered
      ASSERT_TRUE(PassUntil([&] { return asked() > earlierQuestions; }));
      game->Outside().network.SetUp(false);
      Pass(2);
      game->Outside().network.SetUp(true);
    }
    ASSERT_TRUE(ReachesCity());
    EXPECT_TRUE(PassUntil([&] { return held() == before + 700; })) << held() - before;
    EXPECT_TRUE(PassUntil(isConfirmed)) << "nothing else waits for it";
    ASSERT_TRUE(ComesToCity());
    Pass(5);
    // After one more start and five seconds the gain is still 700. A sale granted both by the old
    // path and after the change of city would show as 1400.
    EXPECT_EQ(held(), before + 700) << "once";
  }
}

TEST_F(SignInTest, WhatWasPaidUnheardByTheServerHoldsWhatWasSeenAlsoInTheCityOfTheOtherDevice) {
  PlayAndUpload(777);
  auto held = [] { return QevResourcesManager::Instance->GetResource(ResourceTypes::HARD_COIN); };
  int before = held();
  ASSERT_NO_FATAL_FAILURE(PlayOnTheOther());
  game->Outside().purchases.askPlayer = nullptr;
  // The server cannot confirm the purchase while it fails, so no coins are granted yet. The offer
  // of 700 is withdrawn meanwhile; when the server answers again, the amount has to come from what
  // was noted at the time of the order.
  game->Outside().backend.fails = true;
  TarskShopItem offered = *TarskShopItem::Find("hardCoinPack1");
  offered.hardCoinsContent = 700;
  TarskShopItem::SetSentContents({offered});
  ShopManager::Instance->Buy(*TarskShopItem::Find("hardCoinPack1"), {});
  TarskShopItem::SetSentContents({});
  Pass(1);
  EXPECT_EQ(held(), before);
  game->Outside().backend.fails = false;
  EXPECT_FALSE(Upload());
  ASSERT_TRUE(Asks());
  Press("yesButton");
  ASSERT_TRUE(ReachesCity());
  // Waits for some gain first and compares afterwards, so that a wrong amount is reported as a
  // number and not as a wait that ran out.
  EXPECT_TRUE(PassUntil([&] { return held() > before; }));
  EXPECT_EQ(held(), before + 700);
}

TEST_F(SignInTest, AnAttackThatWasSeenHereIsKnownInTheCityOfTheOtherDevice) {
  PlayAndUpload(777);
  MatchResultSummary attack;
  attack.attacker.playerId = attack.winnerId = "rival";
  attack.defender.playerId = CurrentGame::UserId();
  attack.matchDate = CurrentGame::ServerTime();
  // The attack is put straight into the server's table, as if a rival had fought while this player
  // was at home.
  Database(folder + "/backend.db")
      .Run("INSERT INTO attacks (defender, summary) VALUES (?, ?)", {CurrentGame::UserId(), ToJson(attack)});
  ASSERT_NO_FATAL_FAILURE(PlayOnTheOther());
  // Asks for new results and expects exactly one. It is called before and after the change of
  // city: the adopted city has not recorded the attack, so it has to be reported there again. This
  // works only if the server keeps the row after the first report and drops it once it has a city
  // that knows the attack.
  auto isSeen = [&] {
    MultiplayerEventsController& league = *MultiplayerEventsController::Instance;
    league.CheckForNewMultiplayerResults();
    if (!PassUntil([&] { return league.ThereAreNewMatchResults(); })) return false;
    MultiplayerEventsController::Summaries log;
    int fame = 0;
    return league.ProcessAndRetrieveNewMultiplayerResults(true, log, fame).size() == 1;
  };
  EXPECT_TRUE(isSeen());
  ASSERT_TRUE(Asks());
  Press("yesButton");
  ASSERT_TRUE(ReachesCity());
  EXPECT_TRUE(isSeen());
  auto count = [&] {
    int waiting = 0;
    Database(folder + "/backend.db").Each("SELECT 1 FROM attacks", {}, [&](const Database::Row&) { ++waiting; });
    return waiting;
  };
  EXPECT_TRUE(PassUntil([&] { return count() == 0; })) << "the server has the city that knows it";
}

// The staff has mended the city on the server.
TEST_F(SignInTest, TheStaffsCityReplacesTheOneOnTheDeviceOnce) {
  PlayAndUpload(777);
  std::string player = CurrentGame::UserId();
  // This 5 is saved on the device but not uploaded, while the server still has 777. Ordinarily
  // that is simply progress to be sent; the staff's flag turns it round.
  CurrentGame::gameData->resources["WOOD"] = 5;
  SaveGameManager::Instance->ForceLocalSave();
  ASSERT_TRUE(PassUntil([] { return !SaveGameManager::Instance->IsSaving(); }));
  game.reset();
  Database server(folder + "/backend.db");
  server.Run("INSERT OR REPLACE INTO standings (player, takeOnline) VALUES (?, 1)", {player});
  auto isWanted = [&] {
    bool wanted = false;
    server.Each("SELECT takeOnline FROM standings", {}, [&](const Database::Row& row) { wanted = row.Integer(0); });
    return wanted;
  };
  Start();
  // The moment the flag is cleared matters. From then on the server no longer demands the
  // exchange, so its city must already be on disk: if the game died in between, the next start
  // would go on with 5 and send it. The file is therefore read before the city is even reached.
  ASSERT_TRUE(PassUntil([&] { return !isWanted(); }));
  EXPECT_EQ(SavedGame::Load().gameData->resources["WOOD"], 777) << "what a killed game would go on with";
  ASSERT_TRUE(ReachesCity());
  EXPECT_EQ(Wood(), 777);
}

TEST_F(SignInTest, NobodyPlaysOnForLongInACityThatTheStaffHasInHand) {
  PlayAndUpload(777);
  Database server(folder + "/backend.db");
  server.Run("INSERT OR REPLACE INTO standings (player, maintenance) VALUES (?, 1)", {CurrentGame::UserId()});
  CurrentGame::gameData->resources["WOOD"] = 5;
  EXPECT_FALSE(Upload());
  EXPECT_TRUE(PassUntil([] { return ScreenReader::Find("Work in the city").has_value(); })) << ScreenReader::Describe();
  // The work is done and the mended city is to be taken. After the return from the long absence
  // the 5 is gone and 777 is back.
  server.Run("UPDATE standings SET maintenance = 0, takeOnline = 1");
  game->Sleep(60);
  EXPECT_TRUE(PassUntil([] { return Wood() == 777 && IsInCity(); }));
  CurrentGame::gameData->resources["WOOD"] = 6;
  EXPECT_TRUE(Upload());
  // The same demand, now in the middle of play. The refused upload is how the game learns of it: 7
  // is given up, and the 6 that was uploaded last comes back without a question.
  server.Run("UPDATE standings SET takeOnline = 1");
  CurrentGame::gameData->resources["WOOD"] = 7;
  EXPECT_FALSE(Upload());
  EXPECT_TRUE(PassUntil([] { return Wood() == 6 && IsInCity(); }));
}

TEST_F(SignInTest, WhoeverWasAwayForLongMeetsWeakerOpponents) {
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(CurrentGame::liveData->timeAway.ticks, 0);
  // The ways in which the sign-in after eight days can go. In each the absence has to be measured
  // from the last real visit, although the server may have recorded a sign-in that the device
  // never heard of.
  enum class Line { Good, Breaks, Slow, LosesTime };
  for (Line line : {Line::Good, Line::Breaks, Line::Slow, Line::LosesTime}) {
    SCOPED_TRACE(int(line));
    MultiplayerManager::Instance->SetElo(0);
    Pass(1);
    game.reset();
    DeviceClock::Advance(TimeSpan::Days(8));
    Start();
    auto& outside = game->Outside();
    if (line == Line::Breaks) {  // the server lets him in, and he doesn't hear of it
      // With an answer that takes a second, the connection can be cut after the server has
      // received the request and before the device hears of it. The two seconds let that answer go
      // astray.
      outside.backend.delay = 1;
      ASSERT_TRUE(PassUntil([&] { return outside.backend.CountAsked("LoginWithCustomID") > 0; }));
      outside.network.SetUp(false);
      Pass(2);
      outside.network.SetUp(true);
    } else if (line == Line::Slow) {  // he hears of it just after the start-up has given up
      outside.backend.delay = 5;
      // The number of sign-ins asked for serves as the clock here: the server's speed and failure
      // are changed after the first, the second and the fourth request, whatever time the game
      // leaves between them.
      ASSERT_TRUE(PassUntil([&] { return outside.backend.CountAsked("LoginWithCustomID") == 1; }));
      outside.backend.delay = 0.1;
      outside.backend.fails = true;
      ASSERT_TRUE(PassUntil([&] { return outside.backend.CountAsked("LoginWithCustomID") == 2; }));
      outside.backend.fails = false;
      outside.backend.delay = 3.2;
      ASSERT_TRUE(PassUntil([&] { return outside.backend.CountAsked("LoginWithCustomID") == 4; }));
      outside.backend.delay = 0;
    } else if (line == Line::LosesTime) {  // he is let in, and never hears how late it is
      outside.backend.delay = 1;
      // The core may not exist yet just after a start, hence the check before its field is read.
      // The failure then lasts 1.1 seconds, longer than the delay of 1, so the player gets into
      // the city without the server's time.
      ASSERT_TRUE(PassUntil([] { return PlayFabCore::Instance && PlayFabCore::Instance->authRequest.LoginSucceded; }));
      outside.backend.fails = true;
      Pass(1.1);
      outside.backend.fails = false;
      outside.backend.delay = 0;
      ASSERT_TRUE(ReachesCity());
      EXPECT_FALSE(CurrentGame::liveData->serverTimeSet);
    }
    // Being in the city is not enough, as the server's time may arrive later. Without it the time
    // away cannot be relied on.
    ASSERT_TRUE(PassUntil([] { return IsInCity() && CurrentGame::liveData->serverTimeSet; }));
    EXPECT_GT(CurrentGame::liveData->timeAway.TotalDays(), 7.9);
    if (line == Line::LosesTime) MultiplayerManager::Instance->RefreshServerData();  // as the Arena does
    // The rating was set to 0 before the eight days, so a value below 0 shows that the absence has
    // lowered it.
    EXPECT_TRUE(PassUntil([&] { return MultiplayerManager::Instance->Elo() < 0; }));
  }
}

TEST_F(SignInTest, WhoeverLeavesAtOnceComesBackWithoutAQuestion) {
  ASSERT_TRUE(ComesToCity());
  game.reset();
  EXPECT_TRUE(ComesToCity()) << ScreenReader::Describe();
}

TEST_F(SignInTest, WhoeverClosesTheWindowFindsHisLastStepsOnHisOtherDevice) {
  PlayAndUpload(777);
  CurrentGame::gameData->resources["WOOD"] = 778;
  // The test does not upload the 778 itself. Closing has to send it, which shows when the device's
  // own files are gone and the number still comes back.
  game->Close();
  game->Run();
  LoseCity();
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(Wood(), 778);
}

TEST_F(SignInTest, WhoeverLeavesWhileHeIsBeingSignedInAgainKeepsWhatHeHasDone) {
  PlayAndUpload(777);
  game->Outside().backend.delay = 3;
  // On return the sign-in takes 3 seconds, so one second later the start-up is still under way.
  // Saving must work in this state too: 778 through the requested save within a tenth of a second,
  // and 779 on the spot when the game is paused, with no frame in between.
  game->Sleep(60);
  Pass(1);
  ASSERT_TRUE(CurrentGame::isStartingUp);
  CurrentGame::gameData->resources["WOOD"] = 778;
  SaveSoon("Upgrade Building");
  Pass(0.1);  // and he is killed
  EXPECT_EQ(SavedGame::Load().gameData->resources["WOOD"], 778);
  CurrentGame::gameData->resources["WOOD"] = 779;
  game->Pause(true);  // nobody comes back from there
  EXPECT_EQ(SavedGame::Load().gameData->resources["WOOD"], 779);
}

TEST_F(SignInTest, WhoeverLooksAtSomethingElseRightAfterHisChoiceIsInTheCityThatHeChose) {
  PlayAndUpload(777);
  ASSERT_NO_FATAL_FAILURE(PlayOnTheOther(888));
  EXPECT_FALSE(Upload());
  ASSERT_TRUE(Asks());
  // The reference becomes empty when the game object behind it is destroyed, so waiting for that
  // tells a real new beginning from an old city that merely stays on the screen.
  Ref<GameFSM> before = GameFSM::Instance;
  vec2 yes = Ui::Get().ToPixel(ScreenReader::Find("yesButton")->area.Middle());
  // The button is pressed and released by hand so that the short look away can follow as soon as
  // the choice has been taken up, before the new city stands.
  Input::Get().Press(yes);
  Pass(0.1);
  Input::Get().Release(yes);
  ASSERT_TRUE(PassUntil([] { return SaveConflicts::isUntouched; }));
  game->Sleep(1);
  EXPECT_TRUE(PassUntil([&] { return !before; })) << "the old city stands there, and the new one is played";
  ASSERT_TRUE(ReachesCity());
  EXPECT_EQ(Wood(), 888);
}

// Nobody with two devices escapes a lost fight; whoever did not choose is not to blame.
TEST_F(SignInTest, WhoeverTakesTheCityOfHisOtherDeviceHasLeftHisFight) {
  for (bool byStaff : {false, true}) {
    SCOPED_TRACE(byStaff);
    PlayAndUpload(777);
    // Notes a running match with one fighter and a loss of 5. Both rounds end without a running
    // match, but the window about the fight that was left appears only when the player chose the
    // other city himself, not when the staff exchanged it.
    MultiplayerRecords::SetFightersForOnGoingMatch({{CurrentGame::gameData->fighters[0]->id, 1}}, -5, "");
    if (byStaff) {
      Database(folder + "/backend.db")
          .Run("INSERT OR REPLACE INTO standings (player, takeOnline) VALUES (?, 1)", {CurrentGame::UserId()});
      game->Sleep(60);
    } else {
      ASSERT_NO_FATAL_FAILURE(PlayOnTheOther());
      EXPECT_FALSE(Upload());
      ASSERT_TRUE(Asks());
      Press("yesButton");
    }
    Ref<GameFSM> before = GameFSM::Instance;
    ASSERT_TRUE(PassUntil([&] { return !before; })) << "it begins anew";
    ASSERT_TRUE(ReachesCity());
    Pass(1);
    EXPECT_EQ(bool(ScreenReader::Find("You left a fight")), !byStaff) << ScreenReader::Describe();
    EXPECT_FALSE(MultiplayerRecords::ThereIsAnOnGoingMatch());
  }
}

TEST_F(SignInTest, WhatCannotBeReadOnTheServerIsNotWrittenOver) {
  PlayAndUpload(777);
  // The text under the save key cannot be read as a city. The player gets a city to play in, but
  // its upload has to be refused, because what lies on the server may still be worth mending.
  Services::Get().backend.Ask(UpdateUserData{{{QevOnlineManager::SAVE_KEY, "no city at all"}}, {}});
  Pass(0.1);
  LoseCity();
  ASSERT_TRUE(ComesToCity()) << "the player can go on";
  EXPECT_FALSE(Upload());
}

TEST_F(SignInTest, WhoeverCannotKeepHisOnlineCityIsToldAndGetsItWhenHeCan) {
  PlayAndUpload(777);
  for (const char* why : {"No room left", "Your city can’t be saved"}) {
    LoseCity();
    Files::SimulateFullDisk(true);
    Start();
    bool isWriteProtected = std::string(why) != "No room left";
    // With the free space at exactly the required minimum, lack of room is no longer the
    // explanation although writing still fails. The player must then read the other message.
    if (isWriteProtected) game->Outside().device.freeSpace = GameFSM::MIN_DISK_SPACE;
    EXPECT_TRUE(PassUntil([&] { return ScreenReader::Find(why).has_value(); })) << ScreenReader::Describe();
    // The message still has to stand after five seconds. A start-up that kept beginning anew would
    // fetch the same city again and again without being able to keep it.
    Pass(5);
    EXPECT_TRUE(ScreenReader::Find(why)) << "it began anew";
    Files::SimulateFullDisk(false);
    game->Sleep(60);
    ASSERT_TRUE(ReachesCity());
    EXPECT_EQ(Wood(), 777);
  }
}

// It is on the server alone then: the device goes on from where it could write last.
TEST_F(SignInTest, WhatAFullDeviceCouldNotKeepIsNotWrittenOverOnTheServer) {
  PlayAndUpload(777);
  Files::SimulateFullDisk(true);
  CurrentGame::gameData->resources["WOOD"] = 778;
  // The upload succeeds although the disk takes nothing: the server now has 778 and the device's
  // files still have 777.
  EXPECT_TRUE(Upload());
  game.reset();
  Files::SimulateFullDisk(false);
  Start();
  game->Outside().network.SetUp(false);
  ASSERT_TRUE(ReachesCity());
  EXPECT_EQ(Wood(), 777);
  // Saves the older city once more without a connection, which gives it a later date than the one
  // on the server. That must not make 777 pass for the newer city, so the question has to come and
  // 778 must still be there to take.
  SaveGameManager::Instance->SaveGame();
  Pass(1);
  game->Outside().network.SetUp(true);
  ASSERT_TRUE(Asks());
  Press("yesButton");
  ASSERT_TRUE(ReachesCity());
  EXPECT_EQ(Wood(), 778);
}

TEST_F(AccountTest, AnAccountLeadsToTheCityFromAnotherDeviceAndBack) {
  PlayAndUpload(777);
  std::string first = CurrentGame::UserId();
  EXPECT_EQ(LogIn(), true);
  Pass(1);
  EXPECT_EQ(CurrentGame::UserId(), first);
  // The countdown to the next upload shows whether the game reckons with a second device. With one
  // device it stays above this threshold although an account is linked; after the city of another
  // device has been taken it may be no more than this.
  constexpr int SOON = UploadCountdown::MULTIDEVICE_ONLINE_THRESHOLD;
  auto upload = [] { return SaveGameManager::Instance->uploads.SecondsLeftToUpload(); };
  EXPECT_GT(upload(), SOON);

  GoToAnotherDevice();
  PlayAndUpload(333);
  std::string second = CurrentGame::UserId();
  EXPECT_NE(second, first);
  auto& startUp = GameFSM::Instance->startUp;
  startUp.SkipInitializationWhenReturningFromBackground(60);  // he has just paid for something: that changes nothing
  // Both switches are turned on so that the choice is recorded as an event. The name in the query
  // below has to match the recorded one letter for letter, including its spelling.
  PlayFabCore::Instance->enableEventTracker = PlayFabCore::Instance->enableAnalyticsPlayFab = true;
  EXPECT_EQ(LogIn(), true);
  ASSERT_TRUE(AsksForAccount());
  Press("noButton");
  ASSERT_TRUE(ReachesCity());
  bool isCounted = false;
  Database(folder + "/backend.db")
      .Each("SELECT 1 FROM events WHERE name = 'Discarting game data from cloud'", {},
            [&](const Database::Row&) { isCounted = true; });
  EXPECT_TRUE(isCounted) << "though he was between two cities";
  EXPECT_EQ(CurrentGame::UserId(), second);
  EXPECT_EQ(Services::Get().backend.PlayerId(), second);

  // Left without an upload on purpose. The game must send it while changing to the account's city,
  // and signing out at the end has to bring back 334 and not 333.
  CurrentGame::gameData->resources["WOOD"] = 334;  // goes to the server before the city is left
  TakeCityOfAccount();
  EXPECT_EQ(CurrentGame::UserId(), first);
  EXPECT_EQ(Wood(), 777);
  EXPECT_LE(upload(), SOON) << "he may go on over there at any time";
  ASSERT_TRUE(ComesToCity()) << "the next start finds the same player";
  EXPECT_EQ(CurrentGame::UserId(), first);

  GameFSM::Instance->startUp.SkipInitializationWhenReturningFromBackground(60);
  GameFSM::Instance->account.LogoutOfAccount(SignInKind::Identity, {});
  ASSERT_TRUE(PassUntil([&] { return CurrentGame::UserId() == second && IsInCity(); }));
  EXPECT_EQ(Wood(), 334);
}

TEST_F(AccountTest, WhoeverSignsInIsAskedAlsoWhenTheStaffHasChangedTheOtherCity) {
  // The first id is the player whose account is linked and whose city has 777 wood, the second is
  // the one who plays on this device with 333. The staff's flag is set for the first, while this
  // device still belongs to the second. It must not be taken as leave to exchange the city without
  // asking.
  auto [first, second] = PlayOnTwoDevices();
  Database(folder + "/backend.db").Run("INSERT OR REPLACE INTO standings (player, takeOnline) VALUES (?, 1)", {first});
  EXPECT_EQ(LogIn(), true);
  ASSERT_TRUE(AsksForAccount());
  Press("noButton");
  ASSERT_TRUE(ReachesCity());
  EXPECT_EQ(CurrentGame::UserId(), second);
}

TEST_F(AccountTest, WhoeverCannotGoBackToHisOwnCityStaysInThatOfTheAccount) {
  auto [first, second] = PlayOnTwoDevices();
  TakeCityOfAccount();
  auto signOut = [] { GameFSM::Instance->account.LogoutOfAccount(SignInKind::Identity, {}); };
  signOut();
  // The slowness begins once the old session has been dropped, so that it hits the sign-in to the
  // device's own city. That one is given up, and the game must return to the account's city,
  // online and with the first player, instead of staying between the two.
  ASSERT_TRUE(PassUntil([] { return !QevOnlineManager::IsOnline(); }));
  game->Outside().backend.delay = 9;  // the start-up does not wait so long
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("No connection").has_value(); }));
  game->Outside().backend.delay = 0;
  ASSERT_TRUE(PassUntil([] { return IsInCity() && QevOnlineManager::IsOnline(); }));
  EXPECT_EQ(CurrentGame::UserId(), first);
  EXPECT_EQ(Services::Get().backend.PlayerId(), first);

  signOut();
  ASSERT_TRUE(PassUntil([&] { return CurrentGame::UserId() == second && IsInCity(); })) << ScreenReader::Describe();
  EXPECT_EQ(Wood(), 333) << "his own, without a question";
  ASSERT_TRUE(Upload());
  EXPECT_EQ(WoodOnServer(), 333);
}

TEST_F(AccountTest, AMatchCountsForWhoeverFoughtItThoughTheServerHearsOfItLater) {
  PlayAndUpload(777);
  EXPECT_EQ(LogIn(), true);
  GoToAnotherDevice();
  PlayAndUpload(333);
  std::string fighter = CurrentGame::UserId();
  Services::Get().backend.Ask(BeginMatch{"somebody"});
  // A report is kept on the device until it can be sent, and it belongs to whoever was signed in
  // when it was added. Here that is the fighter, just before the device changes to another player.
  Outbox<ReportMatch> reports("TEST_REPORTS", {BackendErrorCode::InvalidRequest});
  reports.Add({"somebody", "{}", 50});
  TakeCityOfAccount();
  ASSERT_NE(CurrentGame::UserId(), fighter);

  // One second past the shortest length of a match, so that its duration cannot be the reason for
  // a score of 0.
  DeviceClock::Advance(TimeSpan::Seconds(BeginMatch::SHORTEST + 1));
  int score = 0;
  auto send = [&] {
    reports.Send(*GameFSM::Instance, [&](const ReportMatch&, const auto& answer) { score = answer.score; });
    Pass(1);
  };
  send();
  // Empty here means that nothing waits for the player now signed in. The report itself is still
  // kept, as the score of 50 shows after the fighter has come back.
  EXPECT_TRUE(reports.Waiting().empty()) << "it is not his";
  GameFSM::Instance->account.LogoutOfAccount(SignInKind::Identity, {});
  ASSERT_TRUE(PassUntil([&] { return CurrentGame::UserId() == fighter && IsInCity(); }));
  send();
  EXPECT_EQ(score, 50);
  EXPECT_TRUE(reports.Waiting().empty());
}

TEST_F(AccountTest, ADeviceFindsItsAccountsCityWhileTheProviderIsSilentAndUntilItIsUnlinked) {
  auto [first, second] = PlayOnTwoDevices();
  EXPECT_FALSE(QevOnlineManager::LinkedAccount());
  TakeCityOfAccount();
  Start();
  // The provider cannot be asked at this start, so the device has to find the account's player
  // through what it remembers of the link.
  game->Outside().signIn.fails = true;
  ASSERT_TRUE(ReachesCity());
  EXPECT_EQ(Services::Get().backend.PlayerId(), first);
  game->Outside().signIn.fails = false;

  std::optional<bool> unlinked;
  // Unlinking does two things: the device returns to its own player, and the account is no longer
  // tied to the first city. The sign-in that follows therefore links it to the second player and
  // raises no question.
  GameFSM::Instance->account.UnlinkAccount([&](bool works) { unlinked = works; });
  ASSERT_TRUE(PassUntil([&] { return CurrentGame::UserId() == second && IsInCity(); }));
  EXPECT_EQ(unlinked, true);
  EXPECT_FALSE(QevOnlineManager::LinkedAccount());
  EXPECT_EQ(LogIn(), true);
  Pass(1);
  EXPECT_EQ(CurrentGame::UserId(), second) << "the account is free for another city";
}

TEST_F(AccountTest, WhatWasDoneInsteadOfAnAnswerWaitsOnlineForWhoeverMovesLater) {
  std::string second = PlayOnTwoDevices().second;
  EXPECT_EQ(LogIn(), true);
  ASSERT_TRUE(AsksForAccount());
  // The question was left unanswered, so the device still belongs to the second player. His 334 is
  // made offline and has to reach the server before he moves; otherwise signing out would bring
  // back 333.
  Start();  // he closes the game, and plays on without a connection
  game->Outside().network.SetUp(false);
  ASSERT_TRUE(ReachesCity());
  CurrentGame::gameData->resources["WOOD"] = 334;
  game->Outside().network.SetUp(true);
  ASSERT_TRUE(AsksForAccount());
  Press("yesButton");
  Press("Yes");
  ASSERT_TRUE(PassUntil([] { return IsInCity() && Wood() == 777; }));
  GameFSM::Instance->account.LogoutOfAccount(SignInKind::Identity, {});
  ASSERT_TRUE(PassUntil([&] { return CurrentGame::UserId() == second && IsInCity(); }));
  EXPECT_EQ(Wood(), 334);
}

// Both devices have the same name.
TEST_F(AccountTest, WhoComesBackFromAnotherDeviceIsAskedThoughHePlayedHereInBetween) {
  PlayAndUpload(777);
  // The folder stands for the device and also holds the server's database. It is remembered here
  // because going to another device changes it.
  std::string home = folder, player = CurrentGame::UserId();
  EXPECT_EQ(LogIn(), true);
  GoToAnotherDevice();
  PlayAndUpload(333);
  TakeCityOfAccount();
  game->Pause(true);  // whoever leaves has his city online
  EXPECT_EQ(CurrentGame::UserId(), player);
  // The game is closed before its database is copied. The copy carries over what the server has
  // learnt from the other device, while the city's files at home stay as they were.
  game.reset();
  std::filesystem::copy(folder + "/backend.db", home + "/backend.db",
                        std::filesystem::copy_options::overwrite_existing);
  folder = home;
  Start();
  game->Outside().network.SetUp(false);
  ASSERT_TRUE(ReachesCity());
  // The save gives the home city a later date than the one online. Since the device names are
  // equal too, neither date nor name may decide that nobody else has played; the player has to be
  // asked.
  SaveGameManager::Instance->ForceLocalSave();
  Pass(2);
  game->Outside().network.SetUp(true);
  ASSERT_TRUE(Asks());
  Press("yesButton");
  EXPECT_TRUE(ReachesCity());
}

TEST_F(AccountTest, AnAccountThatLeadsNowhereDoesNotKeepThePlayerFromTheServer) {
  PlayAndUpload(777);
  std::string player = CurrentGame::UserId();
  // Signs in with the provider directly and bypasses the step that links the account on the
  // server. The device then remembers an account that the server does not know. The next start has
  // to fall back on the device's own player, and the useless link must be forgotten.
  Services::Get().signIn.Start(SignInKind::Identity, {});  // and the game dies before the server hears of it
  ASSERT_TRUE(PassUntil([] { return QevOnlineManager::LinkedAccount().has_value(); }));
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(Services::Get().backend.PlayerId(), player);
  EXPECT_TRUE(Upload());
  EXPECT_FALSE(QevOnlineManager::LinkedAccount());
  EXPECT_EQ(LogIn(), true) << "now it is linked";
}

TEST_F(AccountTest, WhoeverStaysKeepsTheAccountThatBroughtHimHere) {
  // Runs with both kinds of account, each once in either part. The first city (777) is linked to
  // "newest", the second (333) to the other kind, and a third device moves from 111 to the second.
  // There the player signs in with "newest" and declines its city. If the device remembered that
  // account nevertheless, its next start would lead to 777 instead of 333.
  for (SignInKind newest : {SignInKind::Identity, SignInKind::Games}) {
    SignInKind first = newest == SignInKind::Games ? SignInKind::Identity : SignInKind::Games;
    folder += "-new";  // another world
    PlayAndUpload(777);
    EXPECT_EQ(LogIn(newest), true);
    GoToAnotherDevice();
    PlayAndUpload(333);
    std::string here = CurrentGame::UserId();
    EXPECT_EQ(LogIn(first), true);
    GoToAnotherDevice();
    PlayAndUpload(111);
    EXPECT_EQ(LogIn(first), true);
    ASSERT_TRUE(AsksForAccount());
    Press("yesButton");
    Press("Yes");
    ASSERT_TRUE(PassUntil([&] { return IsInCity() && CurrentGame::UserId() == here; }));

    EXPECT_EQ(LogIn(newest), true);
    ASSERT_TRUE(AsksForAccount());
    Press("noButton");
    ASSERT_TRUE(ReachesCity()) << "without another question";
    EXPECT_EQ(Services::Get().backend.PlayerId(), here);
    EXPECT_EQ(Wood(), 333);
    ASSERT_TRUE(ComesToCity());
    EXPECT_EQ(CurrentGame::UserId(), here);
    game.reset();
  }
}

TEST_F(AccountTest, TheFirstAccountBringsAPresentOnce) {
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(LogIn(), true);
  ASSERT_TRUE(PassUntil([] { return CurrentGame::gameData->hasAccountGift; }));
  ASSERT_EQ(CurrentGame::gameData->pendingRewardsFromGifts.size(), 1u);
  EXPECT_EQ(CurrentGame::gameData->pendingRewardsFromGifts[0]->chestPath, "Gift_Chest");
  ASSERT_TRUE(ComesToCity());
  Pass(5);
  // One present is waiting before the second start and still one after it: the city remembers that
  // it was given.
  EXPECT_EQ(CurrentGame::gameData->pendingRewardsFromGifts.size(), 1u);
}

TEST_F(AccountTest, WhoeverSignsInWhenRemindedNeedNotWaitForHisPresent) {
  ASSERT_TRUE(ComesToCity());
  // Sets the stage for the reminder: both other requests count as dealt with, no reminder has been
  // shown before, and the last match was won by the player himself. The winner is optional and has
  // to be created before its id can be set.
  CurrentGame::userSaveGame->rateThisApp = CurrentGame::userSaveGame->facebookLike = true;
  CurrentGame::userSaveGame->lastTimeAccountReminderWasShown = {};
  MatchResults::LastMatchResult = std::make_shared<MatchResult>();
  MatchResults::LastMatchResult->winner.emplace().id = CurrentGame::UserId();
  ASSERT_TRUE(PassUntil([] { return QevWindow::Of<FacebookReminderWindow>().IsSeen(); })) << ScreenReader::Describe();
  Pass(1);
  Press("connectFacebookButton");
  EXPECT_TRUE(PassUntil([] { return CurrentGame::gameData->hasAccountGift; })) << ScreenReader::Describe();
}

TEST_F(AccountTest, WhoeverTakesHisTimeOnTheAccountsPageIsStillAskedForHisCity) {
  PlayOnTwoDevices();
  // The provider answers after half a second, long within the 120 seconds away. Its answer thus
  // meets a game that is going through its start-up again, slowed by the backend's 0.3 seconds,
  // and must be kept until the question can be put.
  game->Outside().signIn.delay = 0.5;
  GameFSM::Instance->account.LoginWithAccount(SignInKind::Identity, {});
  Pass(0.1);
  game->Outside().backend.delay = 0.3;
  game->Sleep(120);  // the page has the screen; its answer comes while the game is still coming back
  EXPECT_TRUE(AsksForAccount());
}

TEST_F(AccountTest, NobodyGoesOnInTheCityThatHeIsAboutToLeave) {
  PlayOnTwoDevices();
  game->Outside().backend.delay = 0.3;
  GameFSM::Instance->account.LoginWithAccount(SignInKind::Identity, {});
  Pass(0.1);
  // Counts the frames in which the way to the missions is uncovered while the account is being
  // looked up. One such frame is allowed; more would let the player do things in a city that he is
  // about to leave.
  int free = 0;  // frames
  EXPECT_TRUE(PassUntil([&] {
    auto door = ScreenReader::Find("missions");
    free += door && !door->covered;
    return ScreenReader::Find("This account has a city").has_value();
  }));
  EXPECT_LE(free, 1) << "what he did then would be lost";
}

TEST_F(AccountTest, WhatIsDoneAfterALookAtSomethingElseIsNotLostWithTheCityThatIsLeft) {
  struct Look {
    const char* when;
    double page, moment;  // how long the account's page takes, and when he looks away; seconds
  };
  // With 0.3 seconds for an answer of the server, the moments fall into different steps. At 0.1 a
  // page of 0.5 is still open; without a page, 0.1 falls into the first request and 0.5 into the
  // one after it.
  for (Look look : {Look{"on the account's page", 0.5, 0.1},
                    {"his city is being sent", 0, 0.1},
                    {"the server looks for the account", 0, 0.5}}) {
    SCOPED_TRACE(look.when);
    folder += "-new";
    std::string second = PlayOnTwoDevices().second;
    game->Outside().signIn.delay = look.page;
    game->Outside().backend.delay = 0.3;
    GameFSM::Instance->account.LoginWithAccount(SignInKind::Identity, {});
    Pass(look.moment);
    game->Sleep(120);
    int last = 333;
    ASSERT_TRUE(PassUntil([&] {
      auto door = ScreenReader::Find("missions");
      // Whenever the city can be used, the wood rises by one, as if the player did something in
      // that frame. The last number is what he must find again after moving away and signing out.
      if (door && !door->covered) CurrentGame::gameData->resources["WOOD"] = ++last;  // in each frame
      return ScreenReader::Find("This account has a city").has_value();
    }));
    Press("yesButton");
    Press("Yes");
    ASSERT_TRUE(PassUntil([] { return IsInCity() && Wood() == 777; }));
    GameFSM::Instance->account.LogoutOfAccount(SignInKind::Identity, {});
    ASSERT_TRUE(PassUntil([&] { return CurrentGame::UserId() == second && IsInCity(); }));
    // One step may be missing: if the last number was 340, then 339 is enough, because the final
    // frame can come after the city was sent.
    EXPECT_GE(Wood(), last - 1);
  }
}

TEST_F(AccountTest, WithoutAConnectionNobodySignsInOrOut) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().network.SetUp(false);
  Pass(12);
  EXPECT_EQ(LogIn(), false);
  // A sign-in that fails must not stay half done, with the provider signed in and the server
  // knowing nothing of it.
  EXPECT_FALSE(game->Outside().signIn.IsSignedIn(SignInKind::Identity));
  EXPECT_TRUE(IsInCity());
}

TEST_F(SignInTest, ANewPlayerWhoseSignInWasNotAnsweredHasStillOneCity) {
  PlayAndUpload(777);
  BackendStandIn& server = game->Outside().backend;
  // Counts the requests whose name begins with "Login", so that it does not matter which way of
  // signing in the game chooses.
  auto logins = [&] {
    return std::count_if(server.AllAsked().begin(), server.AllAsked().end(),
                         [](auto& asked) { return asked.what.starts_with("Login"); });
  };
  auto before = logins();
  server.delay = 0.5;
  game->Sleep(60);
  ASSERT_TRUE(PassUntil([&] { return logins() > before; }));
  // The request has arrived, but its answer takes half a second and is cut off. The server now
  // counts a newer session than the device knows. The first upload is therefore refused, yet the
  // later sign-in was the device's own: no question may follow, and the second attempt has to
  // succeed.
  game->Outside().network.SetUp(false);
  Pass(1);
  game->Outside().network.SetUp(true);
  ASSERT_TRUE(ReachesCity());
  EXPECT_FALSE(Upload()) << "the server knows of a later sign-in";
  EXPECT_FALSE(Asks());
  EXPECT_TRUE(Upload());
}

TEST_F(SignInTest, ANewCityThatNeverReachedTheServerIsSentAgainSoon) {
  Start();
  ASSERT_TRUE(PassUntil([] { return SaveGameManager::Instance && SaveGameManager::Instance->uploads.IsSending(); }));
  // Lets the answer to the next request go unheard, so the device cannot know whether its first
  // upload arrived.
  game->Outside().Expect({{.answer = 1, .kind = Mishap::Unheard}});
  Pass(12);
  // Makes sure that it was the upload that went unheard. Had the mishap met another request, the
  // rest would prove nothing.
  ASSERT_EQ(game->Outside().Counted().at(0), "UpdateUserData");
  ASSERT_FALSE(CurrentGame::User()->GetHasEverBeenUploaded());
  SaveGameManager::Instance->SaveGameSoftWithUpload("Training");
  Pass(6);
  EXPECT_TRUE(CurrentGame::User()->GetHasEverBeenUploaded()) << "until then it is on this device alone";
}

// As a player's game runs: the server works while the game goes on.
TEST_F(SignInTest, SigningInWorksWithTheServerOnItsOwnThread) {
  // Runs up to 3600 frames with a real millisecond after each. The pause is needed because the
  // server works on a thread of its own, which gets nothing done by the game's clock moving on.
  auto passes = [this](auto test) {
    for (int i = 0; i < 60 * 60 && !test(); ++i) {
      game->Frame();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return test();
  };
  Start();
  Background::SetThreaded(true);
  ASSERT_TRUE(passes(IsInCity));
  EXPECT_FALSE(CurrentGame::UserId().empty());
  ASSERT_TRUE(passes([] { return !SaveGameManager::Instance->IsSaving(); }));
  // The date of creation identifies the city: a new one begun after the loss would carry another
  // date.
  DateTime begun = CurrentGame::gameData->m_createUserDate;
  LoseCity();
  Start();
  Background::SetThreaded(true);
  EXPECT_TRUE(passes([&] { return IsInCity() && CurrentGame::gameData->m_createUserDate == begun; }));
}

TEST_F(SignInTest, NothingLiesOverTheQuestionAboutTwoCities) {
  PlayAndUpload(333);
  ASSERT_NO_FATAL_FAILURE(PlayOnTheOther());
  // The account's page answers after 2 seconds, when the question about two cities is already
  // open. The answer may not cover it or get lost: the buttons must still work, and the sign-in
  // has to finish after the choice with its own message.
  game->Outside().signIn.delay = 2;
  GameFSM::Instance->account.LoginWithAccount(SignInKind::Identity, {});
  EXPECT_FALSE(Upload());
  ASSERT_TRUE(Asks());
  Pass(2);  // the account's page has answered
  Press("noButton");
  Press("Yes");
  EXPECT_TRUE(PassUntil([] { return ScreenReader::Find("Your city is safe with your account.").has_value(); }))
      << ScreenReader::Describe();
}
}  // namespace
