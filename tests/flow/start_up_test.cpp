/*
 * Starts the game, then changes what surrounds it (rows in the server's table, the network, free
 * disk space, the clock) and checks where the next start ends: in the city, behind a window that
 * forbids to play, or with a notice. Time moves when a test lets it pass, so a check is good for
 * the moment reached by then. The tests look at the screen through ScreenReader and at the state
 * held in CurrentGame, GameFSM::Instance and the other instances, which a further start reads or
 * replaces. A test that wants something to outlast a start has to save it and let that save finish
 * first.
 */
#include "core/InternetConnectionChecker.h"
#include "core/quality/FPSQualityAutoSetting.h"
#include "core/scenes/QevSceneLoader.h"
#include "core/texts/LocalizationDelta.h"
#include "core/texts/LocalizationManager.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SaveSoon.h"
#include "engine/files/database.h"
#include "engine/world/scenes.h"
#include "online/AuthenticateRequest.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "online/TitleCollections.h"
#include "rules/city/buildings/ClanBuilding.h"
#include "rules/clans/Clan.h"
#include "rules/events/SerializableLiveEvent.h"
#include "rules/items/consumables/BoosterManager.h"
#include "rules/league/LeagueEvent.h"
#include "rules/map/MapManager.h"
#include "rules/map/MapPlan.h"
#include "rules/matches/factory/MatchResults.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "support/running_game.h"
#include "windows/common/options/QevOptionWindow.h"
#include "windows/common/popups/TextWindows.h"

namespace {
// The helpers write straight into backend.db, past the game, which learns of it when it next asks
// its server. Decide needs a known player for CurrentGame::UserId(), so the tests come to the city
// once before they forbid or allow something.
class StartUpTest : public RunningGame {
 protected:
  // While the game is in the background, so that nothing of it comes in between.
  void Away(double seconds, const std::function<void()>& meanwhile) {
    // The order counts: `meanwhile` runs before the clock moves, so a date it takes from
    // ServerTime() lies `seconds` in the past when the game returns.
    game->Pause(true);
    meanwhile();
    game->Sleep(seconds);
    game->Pause(false);
  }
  // What the staff writes into the server's table.
  void Decide(bool maintenance, const std::string& ban) {
    // Maintenance and ban are written together, so a call for one of them also resets the other: a
    // Ban() ends a maintenance that an earlier Decide had set.
    Database(folder + "/backend.db")
        .Run("INSERT OR REPLACE INTO standings (player, maintenance, takeOnline, ban) VALUES (?, ?, 0, ?)",
             {CurrentGame::UserId(), int64_t(maintenance), ban});
  }
  // The text is stored as it stands, without a check that it is JSON. Tests that send damaged
  // values rely on this.
  void Publish(const char* key, const std::string& json) {
    Database(folder + "/backend.db").Run("INSERT OR REPLACE INTO titleData VALUES (?, ?)", {std::string(key), json});
  }
  // The update is forced here, so a version above the running one stops the start, while an equal
  // or lower one lets the player pass.
  void RequireVersion(const char* version) {
    Publish("PlayFabRemoteConfigVersions",
            std::string("{\"minPlayFabVersionAndroid\": \"") + version + "\", \"forcedUpdateAndroid\": true}");
  }
  void Ban(const BanInfo& ban) { Decide(false, QevSerializator<BanInfo>::Serialize(ban)); }
};

// One obstacle: make(true) puts it up, make(false) takes it away, `title` is the text looked for
// on the screen and `reason` names the case in a failure message.
struct Block {
  const char* reason;
  std::function<void(bool on)> make;
  const char* title;
};

// What the server says or the device lacks decides; once it has passed, a return from the background lets the player
// in.
TEST_F(StartUpTest, WhateverForbidsToPlayStopsTheStart) {
  // (2 * 24 + 5) * 60 + 30 = 3210 minutes, which is the 2 d 5 h 30 min that the window has to
  // show.
  constexpr int MINUTES = (2 * 24 + 5) * 60 + 30;
  const Block BLOCKS[] = {
      {"a full disk",
       [this](bool on) {
         // One below the limit is the largest value that has to stop the start. An empty optional
         // takes the pretended value away again.
         game->Outside().device.freeSpace = on ? std::optional<int64_t>(GameFSM::MIN_DISK_SPACE - 1) : std::nullopt;
       },
       "No room left"},
      {"maintenance", [this](bool on) { Decide(on, ""); }, "Work in the city"},
      {"a ban",
       [this](bool on) {
         if (!on) return Decide(false, "");
         // The ban begins before an absence of one minute. Of its 3212 minutes a little less than
         // 3211 are left when the window appears, and shown in whole minutes that is 3210. Without
         // the two extra minutes the text would be too low.
         Ban({.banType = BanType::BAN_TYPE_TEMPORAL, .banMinutes = MINUTES + 2, .banStart = CurrentGame::ServerTime()});
       },
       "Open again in 2 d 5 h 30 min"},
      {"an old version", [this](bool on) { RequireVersion(on ? "v.9.0" : "v.1.0"); }, "A new version"},
  };
  ASSERT_TRUE(ComesToCity());
  // One game runs through the whole list, so an obstacle has to be lifted and the city reached
  // before the next one is put up. That is why reaching it is asserted, while the other checks let
  // the loop go on.
  for (const Block& block : BLOCKS) {
    Away(60, [&] { block.make(true); });
    EXPECT_TRUE(PassUntil([&] { return ScreenReader::Find(block.title).has_value(); })) << block.reason;
    // The title alone does not prove that the start has stopped. Two more seconds would let a
    // start that goes on behind the window arrive in the city.
    Pass(2);
    EXPECT_FALSE(IsInCity()) << block.reason;
    EXPECT_EQ(World::Get().stageSpeed, 0) << "a fight would be lost behind this window";
    Away(60, [&] { block.make(false); });
    ASSERT_TRUE(ReachesCity()) << block.reason;
    EXPECT_FALSE(ScreenReader::Find(block.title)) << block.reason;
    EXPECT_EQ(World::Get().stageSpeed, 1) << block.reason;
  }
}

TEST_F(StartUpTest, WhoeverTriesAgainInVainIsToldWhyBeforeOpenGates) {
  ASSERT_TRUE(ComesToCity());
  game->Outside().device.freeSpace = GameFSM::MIN_DISK_SPACE - 1;
  // The game was not in the background here: the retry itself has to find out that room is
  // lacking, although the player was already in the city.
  GameFSM::Instance->TryAgain();
  EXPECT_TRUE(PassUntil([] {
    // Being somewhere on the screen is not enough. The message must also lie uncovered, or the
    // player could not read why he is kept out.
    auto why = ScreenReader::Find("No room left");
    return why && !why->covered;
  })) << ScreenReader::Describe();
}

TEST_F(StartUpTest, WhoeverComesBackAfterDaysFindsWhatIsOfferedByThen) {
  ASSERT_TRUE(ComesToCity());
  EXPECT_FALSE(ScreenReader::Find("offers"));
  // Six days pass within the same run, so the button has to come from the return and not from a
  // fresh launch.
  Away(6 * 86400, [] {});
  ASSERT_TRUE(ReachesCity());
  EXPECT_TRUE(ScreenReader::Find("offers"));
}

TEST_F(StartUpTest, AnOfferEndsWhenItWasSaidToAlsoForWhoeverOnlyLooksIn) {
  // Moves the clock on from where the last call left it, comes to the city again and tells when
  // the offer found there ends. An empty DateTime stands for no offer.
  auto comesAfter = [this](double days) {
    DeviceClock::Advance(TimeSpan::Days(days));
    EXPECT_TRUE(ComesToCity());
    auto offer = CurrentGame::gameData->GetSpecialOfferProperties();
    return offer ? offer->expireDate : DateTime();
  };
  // The days add up: 0, 6 and 9 here, then 10.1 and 10.6 for the two calls that are compared. Half
  // a day later the same end must be found, so looking in does not prolong the offer.
  for (double days : {0, 6, 3}) comesAfter(days);  // what else is new by then has been saved
  const DateTime end = comesAfter(1.1);
  EXPECT_GT(end, CurrentGame::ServerTime());
  EXPECT_EQ(comesAfter(0.5), end);
}

TEST_F(StartUpTest, ABanEndsByTheServersClockAlsoWithoutAConnection) {
  ASSERT_TRUE(ComesToCity());
  Away(1, [this] {
    Ban({.banType = BanType::BAN_TYPE_TEMPORAL, .banMinutes = 60, .banStart = CurrentGame::ServerTime()});
  });
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("The gates are closed").has_value(); }));
  // The network goes down after the ban has become known. From here on the game has to work out
  // its end from what it was already told.
  game->Outside().network.SetUp(false);
  // 50 minutes of the 60 leave the gates closed. The 10 minutes further down, with the few seconds
  // between, carry the clock past the end.
  Away(50 * 60, [] {});
  Pass(2);
  EXPECT_FALSE(IsInCity());
  Away(10 * 60, [] {});
  EXPECT_TRUE(ReachesCity());
}

TEST_F(StartUpTest, GatesThatHaveOpenedLetInWhoeverComesBack) {
  ASSERT_TRUE(ComesToCity());
  // This kind of ban is given without minutes, so waiting does not end it. What lifts it is the
  // next call of Decide.
  Away(1, [this] { Ban({.banType = BanType::BAN_TYPE_UNDEFINED}); });
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("The gates are closed").has_value(); }));
  Decide(false, "");
  Pass(25);
  EXPECT_TRUE(ScreenReader::Find("The gates are closed")) << "nobody looks while he waits";
  // An absence of one second is enough to make the game ask its server again, which 25 seconds of
  // waiting in front of the window did not.
  game->Sleep(1);
  EXPECT_TRUE(ReachesCity());
  // The ban had signed the player out, so being in the city would not prove that the login was
  // made again.
  EXPECT_TRUE(Services::Get().backend.IsSignedIn());
}

TEST_F(StartUpTest, TheCityShowsWhatASeasonsEndHasMadeOfTooMuchFame) {
  ASSERT_TRUE(ComesToCity());
  // Both values are set in the running game and not saved. The eight days then pass in the
  // background of this same run, and the city has to show the fame as it is after the season's
  // end, 31,000, and not the 31,500 from before.
  CurrentGame::User()->fame = 31500;
  CurrentGame::User()->division = LeagueEvent::Get().GetMaxDivisions(false);
  game->Sleep(8 * 86400);
  EXPECT_TRUE(PassUntil([] { return ScreenReader::Find("31,000").has_value(); }));
}

TEST_F(StartUpTest, NewsComeOnceAndGoWithTheServers) {
  ASSERT_TRUE(ComesToCity());
  Publish("News",
          R"({"id": "spring", "title": {"EN": "Spring games"}, "body": {"EN": "Come and see."}, "link": "ftp://x"})");
  ASSERT_TRUE(ComesToCity());
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("Spring games").has_value(); }));
  EXPECT_FALSE(ScreenReader::Find("moreInfo")) << "no link that a browser should open";
  Pass(1);
  Press("okButton");
  // The same news is still published, but its window was closed with okButton, so a further start
  // must not bring it again. The three seconds give it time to appear wrongly.
  ASSERT_TRUE(ComesToCity());
  Pass(3);
  EXPECT_FALSE(ScreenReader::Find("Spring games"));
  // A new id would make this news worth showing, but its `until` has passed, so it has to stay
  // away.
  Publish("News", R"({"id": "autumn", "title": {"EN": "Autumn games"}, "until": "2020-01-01T00:00:00Z"})");
  ASSERT_TRUE(ComesToCity());
  Pass(3);
  EXPECT_FALSE(ScreenReader::Find("Autumn games"));
  Publish("News", R"({"id": "winter", "title": {"EN": "Winter games"}, "link": "https://games.example"})");
  ASSERT_TRUE(ComesToCity());
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("Winter games").has_value(); }));
  Pass(1);
  // Takes the news from under the open window. The button must still open the link, so the window
  // may not depend on PlayFabCore holding the news.
  PlayFabCore::Instance->news = nullptr;
  Press("moreInfo");
  EXPECT_EQ(game->Outside().sharing.CountAsked("OpenLink"), 1) << "it is over while he reads it";
}

// Whoever comes home to many things at once hears one after the other, what waits for his word first, and after a crash
// the rest.
TEST_F(StartUpTest, NothingThatWaitsAtHomeIsLost) {
  ASSERT_TRUE(ComesToCity());
  Publish("News", R"({"id": "spring", "title": {"EN": "Spring games"}, "body": {"EN": "Come and see."}})");
  GameData& city = *CurrentGame::gameData;
  ASSERT_FALSE(city.fighters.empty());
  // A copy of a fighter the city already has is complete in its data. The id of its own keeps the
  // two apart.
  auto recruit = std::make_shared<FighterData>(*city.fighters.front());
  recruit->id = "recruit";
  city.SetPendingFighterToHire(recruit);
  city.GetAllPendingSkills()[city.fighters.front()->id] = {"JumpPushSkill", "TeleportSkill"};
  CurrentGame::User()->fame = 600;
  // The save runs on while the game goes on, so the test waits for IsSaving() to end. A start
  // before that could read the city without what has just been added.
  SaveGameManager::Instance->SaveGame(true);
  ASSERT_TRUE(PassUntil([] { return !SaveGameManager::Instance->IsSaving(); }));

  std::vector<std::string> heard;
  // Plays the part of the player for `count` windows: notes the name, settles what the window asks
  // for, closes it. If no window comes it returns early, and the comparison at the end then shows
  // which names are missing.
  auto hear = [&](int count) {
    for (int i = 0; i < count; ++i) {
      if (!PassUntil([] { return QevWindow::GetCurrentOpenedWindow() != nullptr; })) return;
      QevWindow& window = *QevWindow::GetCurrentOpenedWindow();
      heard.push_back(window.GetType().name);
      // Closing the window does not settle the matter. The recruit has to be removed from the
      // city, or he would be presented again after the next start. The pending skills below are
      // cleared for the same reason.
      if (heard.back() == "GladiatorPresentationWindow") CurrentGame::gameData->RemovePendingFighterToHire();
      Pass(0.5);
      if (heard.back() == "FighterWindow") {
        EXPECT_TRUE(ScreenReader::Find("Choose a skill")) << "the choice itself";
        CurrentGame::gameData->ClearAllPendingSkills();
      }
      QevWindow::CloseAll();
      if (QevWindow* question = QevWindow::GetUppermost()) question->Close(false);  // the choice is on no stack
      Pass(0.5);
    }
  };
  ASSERT_TRUE(ComesToCity());
  // One window is heard and its outcome saved, then the game starts anew in the middle of the
  // queue. The other three must follow in their order, without the first one being repeated.
  hear(1);
  SaveGameManager::Instance->SaveGame(true);
  ASSERT_TRUE(PassUntil([] { return !SaveGameManager::Instance->IsSaving(); }));
  ASSERT_TRUE(ComesToCity());
  hear(3);
  EXPECT_EQ(heard, (std::vector<std::string>{"GladiatorPresentationWindow", "FighterWindow", "DivisionChangeWindow",
                                             "UpdateNewsWindow"}));
}

// The first day begins with the city and its trainer, whatever has been published.
TEST_F(StartUpTest, NewsWaitForALesson) {
  ASSERT_TRUE(ComesToCity());
  Publish("News", R"({"id": "spring", "title": {"EN": "Spring games"}, "body": {"EN": "Come and see."}})");
  // An empty stage makes this lesson due again in a city that has already been played.
  CurrentGame::gameData->tutorialStages["GoToMapTutorial"] = {};
  SaveGameManager::Instance->SaveGame(true);
  ASSERT_TRUE(PassUntil([] { return !SaveGameManager::Instance->IsSaving(); }));
  isExperienced = false;
  ASSERT_TRUE(ComesToCity());
  // Waits for whichever comes first, a lesson or a window. If the news wins, the wait ends at once
  // and the checks below tell it, instead of a timeout.
  ASSERT_TRUE(PassUntil([] { return GameFSM::IsTutorialActive() || QevWindow::GetOpenedWindows() > 0; }));
  EXPECT_TRUE(GameFSM::IsTutorialActive());
  EXPECT_FALSE(ScreenReader::Find("Spring games"));
}

// It stands on no stack of windows.
TEST_F(StartUpTest, WhoeverReadsANoticeAtHomeIsLeftInPeace) {
  ASSERT_TRUE(ComesToCity());
  auto recruit = std::make_shared<FighterData>(*CurrentGame::gameData->fighters.at(0));
  recruit->id = "recruit";
  // Saves what waits, starts anew and opens a notice in the city. For four seconds neither a
  // lesson nor a window may come over it. What waits has to appear after the notice is closed,
  // which the caller checks.
  auto comesHomeToANotice = [this] {
    SaveGameManager::Instance->SaveGame(true);
    ASSERT_TRUE(PassUntil([] { return !SaveGameManager::Instance->IsSaving(); }));
    ASSERT_TRUE(ComesToCity());
    QevWindow::Of<ErrorInfoWindow>().Open("A notice", "It is long.");
    Pass(4);
    EXPECT_FALSE(GameFSM::IsTutorialActive());
    EXPECT_EQ(QevWindow::GetOpenedWindows(), 0);
    Press("closeButton");
  };
  CurrentGame::gameData->SetPendingFighterToHire(recruit);
  // An ASSERT inside the lambda leaves just the lambda. This wrapper makes the test itself stop
  // when one of them fails.
  ASSERT_NO_FATAL_FAILURE(comesHomeToANotice());
  EXPECT_TRUE(PassUntil([] { return QevWindow::GetOpenedWindows() > 0; }));
  // The second round is about the lesson alone, so the recruit of the first must not be waiting
  // any more.
  CurrentGame::gameData->RemovePendingFighterToHire();
  CurrentGame::gameData->tutorialStages["GoToMapTutorial"] = {};
  isExperienced = false;
  ASSERT_NO_FATAL_FAILURE(comesHomeToANotice());
  EXPECT_TRUE(PassUntil([] { return GameFSM::IsTutorialActive(); }));
}

TEST_F(StartUpTest, WhateverTheServerSendsTheGameGoesOn) {
  ASSERT_TRUE(ComesToCity());
  // Text that breaks off, roots of the wrong kind (list, number, null) and, last, a proper object
  // whose fields have the wrong types. The last one passes a parser and can be noticed when the
  // fields are read.
  const char* const NONSENSE[] = {"",  "{",    "[]",
                                  "7", "null", R"({"skins": 3, "id": {}, "title": "x", "banType": "?"})"};
  for (const char* text : NONSENSE) {
    for (const char* key :
         {"PlayFabRemoteConfigV2", "PlayFabRemoteConfigVersions", "GAMEVARS", "News", "LocalizationDelta"})
      Publish(key, text);
    Publish("LocalizationVersion", "3");
    // The player's own record on the server is damaged along with the published values. The
    // fighters checked below must survive this too.
    Database(folder + "/backend.db").Run("UPDATE userData SET value = ? WHERE key = 'UserInfo'", {std::string(text)});
    ASSERT_TRUE(ComesToCity()) << text;
    EXPECT_FALSE(CurrentGame::gameData->fighters.empty()) << text;
    EXPECT_TRUE(QevOnlineManager::IsOnline()) << text;
  }
}

TEST_F(StartUpTest, WhoseCityCannotBeSavedIsToldAndAskedBeforeHeLeaves) {
  ASSERT_TRUE(ComesToCity());
  auto isTold = [] { return ScreenReader::Find("Your city can’t be saved").has_value(); };
  // The message has to come, go with the first save that succeeds, and come again. The last round
  // leaves the disk full, which the questions below need.
  for (bool isFull : {true, false, true}) {
    Files::SimulateFullDisk(isFull);
    SaveGameManager::Instance->SaveGame();
    EXPECT_TRUE(PassUntil([&] { return isTold() == isFull; })) << isFull;
  }
  QevWindow::CloseAll();
  Pass(1);
  // While the city is unsaved, Close() asks instead of ending the game, and Frame() still returns
  // true. After "noButton" the game goes on and can be closed again; after "yesButton" the next
  // Frame() returns false.
  for (const char* answer : {"noButton", "yesButton"}) {
    game->Close();
    EXPECT_TRUE(game->Frame());
    Pass(0.5);
    Press(answer);
  }
  EXPECT_FALSE(game->Frame());
  Files::SimulateFullDisk(false);
  ASSERT_TRUE(ComesToCity());
  game->Close();
  EXPECT_FALSE(game->Frame()) << "there is nothing to ask";
}

TEST_F(StartUpTest, WhoeverMakesRoomAndClosesTheGameAsHeIsToldLosesNothing) {
  ASSERT_TRUE(ComesToCity());
  Pass(5);  // the new city is saved
  Files::SimulateFullDisk(true);
  // The disk is already full, so these 3 gold exist in memory alone and the save that follows
  // fails.
  QevResourcesManager::Instance->SetResource(ResourceTypes::GOLD, 3);
  SaveGameManager::Instance->SaveGame();
  Away(60, [this] { game->Outside().device.freeSpace = 0; });
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("No room left").has_value(); }));
  Files::SimulateFullDisk(false);
  // The test does not ask for another save. Within these 12 seconds the game has to repeat the
  // failed one by itself, though it still stands before "No room left". Otherwise the start below
  // would read the earlier amount.
  Pass(12);
  game->Outside().device.freeSpace.reset();
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(QevResourcesManager::Instance->GetResource(ResourceTypes::GOLD), 3);
}

TEST_F(StartUpTest, AFirstRunThatNeedsTheServerCanBeTriedAgain) {
  Start();
  // A moment is needed for GameFSM::Instance to exist, but a short one, so that the flag and the
  // lost network still meet a start that is under way.
  Pass(0.05);
  GameFSM::Instance->requireOnlineFirstExecution = true;
  game->Outside().network.SetUp(false);
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("Connect once").has_value(); }));
  Press(Key::Back);
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("Connect once")) << "no key leads past it";
  EXPECT_FALSE(IsInCity());
  game->Outside().network.SetUp(true);
  Press("Try again");
  EXPECT_TRUE(ReachesCity());
  EXPECT_FALSE(ScreenReader::Find("Connect once"));
}

TEST_F(StartUpTest, WhoeverIsBannedIsSignedOutAndWhoeverIsOldFindsTheStore) {
  ASSERT_TRUE(ComesToCity());
  StandIns& outside = game->Outside();
  Away(60, [this] { Ban({.banType = BanType::BAN_TYPE_UNDEFINED}); });
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("The gates will stay closed.").has_value(); }));
  EXPECT_EQ(outside.backend.CountAsked("SignOut"), 1);
  Pass(1);
  Press("Rules of the game");
  EXPECT_EQ(outside.sharing.CountAsked("OpenLink"), 1);

  Decide(false, "");
  RequireVersion("v.9.0");
  game->Sleep(60);
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("A new version").has_value(); }));
  Pass(1);
  Press("Update");
  // The second press must not open the store again, as the count of 1 below demands.
  Press("Update");
  EXPECT_EQ(outside.device.CountAsked("OpenStorePage"), 1);
  RequireVersion(CurrentGame::gameVersion.c_str());  // as after an update
  game->Sleep(60);
  EXPECT_TRUE(ReachesCity());
}

TEST_F(StartUpTest, WhoeverHasUpdatedPlaysThoughTheServersWordOfItGetsLost) {
  ASSERT_TRUE(ComesToCity());
  StandIns& outside = game->Outside();
  // Returns from an absence with the given mishaps and tells whether it led to the city. The wait
  // also ends at the update window, so a wrong outcome is known without a timeout.
  auto comeBack = [&](std::vector<Mishap> mishaps) {
    Away(60, [&] { outside.Expect(std::move(mishaps)); });
    return PassUntil([] { return IsInCity() || ScreenReader::Find("A new version"); }) && IsInCity();
  };
  ASSERT_TRUE(comeBack({}));
  auto asked = outside.Counted();
  // The undisturbed return has shown the order of the requests. Places are counted from 1: if
  // "GetTitleData" stands at index 4, `word` is 5, and the answer to the fifth request is the one
  // to be lost.
  size_t word = size_t(std::ranges::find(asked, "GetTitleData") - asked.begin()) + 1;
  CurrentGame::userSaveGame->updateInfo = {"v.3.0.0", "v.2.0.0", true, true};
  EXPECT_TRUE(comeBack({{.answer = word}}));
  // Checks that the request at this place was again the intended one. Had the order changed,
  // another answer would have been lost and the result above would prove nothing.
  EXPECT_EQ(outside.Counted()[word - 1], "GetTitleData");
}

TEST_F(StartUpTest, ASaveOfAnOlderVersionIsBroughtUpToDateOnce) {
  ASSERT_TRUE(ComesToCity());
  // Hides the fixture's `game` in this test: here the name means the city's data.
  GameData& game = *CurrentGame::gameData;
  FighterData& fighter = *game.fighters[0];
  // From here on the city is made to look old: a skill that has to disappear, a training below
  // zero, an earlier version and a mine whose experience is not counted. The start has to mend all
  // four.
  fighter.activeSkills = {{"TauntSkill", 0}};
  fighter.training = -3;
  game.gameVersion = "v.2.8.0";
  auto mine = std::make_shared<BuildingData>(0, 0, 0, 2, "Mine");
  game.AddBuilding(mine->id, mine);
  CurrentGame::User()->OverrideXp(0);
  SaveGameManager::Instance->ForceLocalSave();
  Pass(0.2);
  ASSERT_TRUE(ComesToCity());
  const GameData& later = *CurrentGame::gameData;
  EXPECT_EQ(later.gameVersion, GameFSM::Instance->gameVersion);
  EXPECT_EQ(later.fighters[0]->training, 0);
  EXPECT_FALSE(later.fighters[0]->SkillExist("TauntSkill", false));
  EXPECT_GT(CurrentGame::User()->GetXp(), 0) << "what the city has built counts again";
  EXPECT_TRUE(GameFSM::RequireSaveAfterInit);
  // Lets the save run that the start has asked for. Without it the next start would read the old
  // city and bring it up to date a second time.
  Pass(0.2);
  ASSERT_TRUE(ComesToCity());
  EXPECT_FALSE(GameFSM::RequireSaveAfterInit) << "there is nothing left to do";
}

TEST_F(StartUpTest, WhoseLanguageOnlyAnotherVersionHasReadsEnglish) {
  ASSERT_TRUE(ComesToCity());
  CurrentGame::userSaveGame->language = "PL";
  SaveGameManager::Instance->ForceLocalSave();
  Pass(0.2);
  LocalizationManager::getInstance() = LocalizationManager();  // as a new start has it
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(LocalizationManager::getInstance().GetText("MISSIONS"), "Missions");
  EXPECT_EQ(CurrentGame::userSaveGame->language, "PL") << "that version shall speak it again";
}

TEST_F(StartUpTest, CorrectedTextsOutliveTheRunAndAChangeOfLanguage) {
  ASSERT_TRUE(ComesToCity());
  // Puts the texts where the game keeps them on the device, so they are there before the start and
  // nothing has to be published. The header names the languages, and a row holds a key and its
  // text in each of them.
  ASSERT_TRUE(Files::Write(LocalizationDelta::GetCompleteAndUniquePath("LocalizationDelta"),
                           "KEY,EN,ES\nMISSIONS,Quests,Encargos\n"));
  ASSERT_TRUE(ComesToCity());
  EXPECT_TRUE(ScreenReader::Find("Quests"));
  Pass(1);
  Press("options");
  Pass(1);
  Press("languageButton");
  Pass(0.5);
  // The row for Spanish must take effect as well, when the language changes during the run and not
  // at a start.
  EXPECT_EQ(LocalizationManager::getInstance().GetText("MISSIONS"), "Encargos");
}

TEST_F(StartUpTest, CorrectedTextsThatCannotBeReadAreFetchedOnce) {
  ASSERT_TRUE(ComesToCity());
  auto publish = [this](const std::string& texts, int version) {
    Publish(LocalizationDelta::TITLE_KEY, texts);
    Publish(LocalizationDelta::TITLE_VERSION_KEY, std::to_string(version));
  };
  // Starts once and tells how many times that start has asked for title data.
  auto countQuestions = [this] {
    EXPECT_TRUE(ComesToCity());
    return game->Outside().backend.CountAsked("GetTitleData");
  };
  // Leaves out the one question for the texts. If a start without a version asks 4 times, `usual`
  // is 3. A new version then makes it 4 and a known one 3, even if the texts that came with it
  // could not be read.
  int usual = countQuestions() - 1;  // without a version they are asked for at each start
  publish(R"({"_base64": "damaged"})", 3);
  EXPECT_EQ(countQuestions(), usual + 1);
  EXPECT_EQ(countQuestions(), usual);
  publish(LocalizationDelta::Pack("KEY,EN,ES\nMISSIONS,Quests,Encargos\n"), 4);
  EXPECT_EQ(countQuestions(), usual + 1);
  EXPECT_TRUE(ScreenReader::Find("Quests"));
  publish("{", 5);
  countQuestions();
  EXPECT_TRUE(ScreenReader::Find("Quests")) << "the earlier ones stay";
}

// Such as a purchase in the store, which takes the screen for a moment.
TEST_F(StartUpTest, AShortAbsenceThatWasAnnouncedIsNoNewStart) {
  ASSERT_TRUE(ComesToCity());
  GameFSM& game = *GameFSM::Instance;
  int before = game.startUp.InitCount;
  game.startUp.SkipInitializationWhenReturningFromBackground(60);
  Away(50, [this] { Decide(true, ""); });  // a start would stop here
  EXPECT_TRUE(ReachesCity());
  // The return is counted, although it did not go through the steps that would have met the
  // maintenance.
  EXPECT_EQ(game.startUp.InitCount, before + 1);
  game.startUp.SkipInitializationWhenReturningFromBackground(60);
  // 70 seconds exceed the announced 60, so this return is a full start and the maintenance stops
  // it.
  this->game->Sleep(70);
  Pass(1);
  EXPECT_FALSE(IsInCity());
}

TEST_F(StartUpTest, TheProbeTellsEachChangeOnceAndGivesUpOnSilence) {
  ASSERT_TRUE(ComesToCity());
  auto& probe = *InternetConnectionChecker::Instance;
  std::string heard;
  InternetConnectionChecker::OnInternetConnectionFound.Add(&scope, [&] { heard += "found "; });
  InternetConnectionChecker::OnInternetConnectionLost.Add(&scope, [&] { heard += "lost "; });
  // A forced check forgets the earlier result: until the answer is there, the connection counts as
  // missing.
  probe.ForceCheck();
  EXPECT_FALSE(probe.InternetAvailable());
  Pass(25);
  // 25 seconds without a change bring one event. std::exchange reads what was heard and empties it
  // for the next step.
  EXPECT_EQ(std::exchange(heard, ""), "found ");
  game->Outside().network.SetUp(false);
  Pass(25);
  EXPECT_EQ(std::exchange(heard, ""), "lost ");
  game->Outside().network.SetUp(true);
  game->Outside().backend.staysSilent = true;
  probe.ForceCheck();
  Pass(InternetConnectionChecker::LONGEST_PROBE + 1);
  EXPECT_FALSE(probe.DoingCheck());
  // "lost" was already told before, but the forced check began afresh, so its result is told even
  // though it is the same.
  EXPECT_EQ(std::exchange(heard, ""), "lost ");
  game->Outside().backend.staysSilent = false;
  probe.Reset();
  Pass(60);
  EXPECT_EQ(heard, "");
  game->Sleep(60);
  Pass(0.5);
  EXPECT_EQ(heard, "found ") << "whoever comes back asks at once";
}

TEST_F(StartUpTest, OneLostAnswerIsALostConnectionButNoLostLogin) {
  ASSERT_TRUE(ComesToCity());
  auto& server = game->Outside().backend;
  std::string heard;
  InternetConnectionChecker::OnInternetConnectionFound.Add(&scope, [&] { heard += "found "; });
  InternetConnectionChecker::OnInternetConnectionLost.Add(&scope, [&] { heard += "lost "; });
  server.fails = true;
  InternetConnectionChecker::Instance->ForceCheck();
  // Long enough for the forced check to get its failed answer, which must count as a lost
  // connection at once. The recovery comes later from the probe's own next check.
  Pass(0.4);
  server.fails = false;
  Pass(1);
  EXPECT_EQ(std::exchange(heard, ""), "lost ");
  Pass(10);
  EXPECT_EQ(heard, "found ");

  server.fails = true;
  server.delay = 0.5;
  AuthenticateRequest login;
  QevOnlineManager::Instance->AuthenticateWithDevice([&](const AuthenticateRequest& answer) { login = answer; });
  // The first answer fails after 0.5 seconds, and at 0.7 the server works again. The test asks
  // once, so a login that succeeds must have been repeated by the game.
  Pass(0.7);
  server.fails = false;
  Pass(2);
  EXPECT_TRUE(login.LoginSucceded);
}

TEST_F(StartUpTest, WhoeverGoesOnRightAfterAnAbsenceGetsWhereHeWants) {
  ASSERT_TRUE(ComesToCity());
  Press("missions");
  Pass(1.5);
  game->Sleep(1);  // while the map shows its news
  ASSERT_TRUE(
      PassUntil([] { return MapManager::Instance && MapManager::Instance->IsIdle() && !CurrentGame::isStartingUp; }));
  Pass(0.5);
  Press("Mission 1");
  Pass(1);
  Press("1 The Yard");
  Pass(1);
  // Answers now take 0.4 seconds, so the look 0.3 seconds after the return falls before the first
  // of them.
  game->Outside().backend.delay = 0.4;
  game->Sleep(60);
  Pass(0.3);
  EXPECT_TRUE(ScreenReader::Find("Back online")) << "the game and its server find each other first";
  ASSERT_TRUE(PassUntil([] { return !CurrentGame::isStartingUp; }));
  Pass(0.5);
  Press("Attack");
  EXPECT_TRUE(PassUntil([] { return IsIn(GameFSM::Instance->combatState) && !CurrentGame::isStartingUp; }));
  EXPECT_TRUE(PassUntil([] { return ScreenReader::Find("surrenderButton").has_value(); }));
}

TEST_F(StartUpTest, AGlanceAtSomethingElseDuringALessonDoesNotEndSaving) {
  isExperienced = false;
  Start();
  ASSERT_TRUE(PassUntil([] { return GameFSM::IsTutorialActive() && !CurrentGame::isStartingUp; }));
  game->Sleep(1);
  ASSERT_TRUE(PassUntil([] { return !CurrentGame::isStartingUp; }));
  EXPECT_TRUE(GameFSM::IsTutorialActive());
  // Being in the lesson again is not enough: the interrupted start must not leave saving switched
  // off.
  EXPECT_TRUE(SaveGameManager::Instance->CanSave());
}

TEST_F(StartUpTest, WhoeverWaitsInAWindowIsSignedInToo) {
  Start();
  // Cut off right after the start, the game reaches the city without a login. It has to make up
  // for it later, while the option window stays open.
  game->Outside().network.SetUp(false);
  ASSERT_TRUE(ReachesCity());
  QevWindow::Of<QevOptionWindow>().Open();
  game->Outside().network.SetUp(true);
  EXPECT_TRUE(PassUntil([] { return Services::Get().backend.IsSignedIn() && !CurrentGame::isStartingUp; }));
  EXPECT_TRUE(QevWindow::Of<QevOptionWindow>().IsOpened());
}

TEST_F(StartUpTest, WhoeverPlaysAfterANewStartFindsNothingOfTheOneBefore) {
  ASSERT_TRUE(ComesToCity());
  MatchResults::LastMatchResult = std::make_shared<MatchResult>();
  Clan::SetCurrent(ClanInfoData{.teamId = "his"});
  GameFSM::Instance->startUp.RestartGame();
  // Gives the restart time to leave the old city, which ReachesCity() could otherwise still find.
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  EXPECT_FALSE(MatchResults::LastMatchResult);
  EXPECT_FALSE(Clan::HasClan());
  // Compares addresses, not amounts: the manager must point to the resources of the new city and
  // not hold on to those of the one before.
  EXPECT_EQ(QevResourcesManager::Instance->GetAllResources().get(), &CurrentGame::gameData->resources);
}

TEST_F(StartUpTest, TheFirstRunWithADisplayMeasuresItOnce) {
  Start();
  if (!game->TakePicture(folder + "/start.png")) GTEST_SKIP() << "there is no OpenGL to draw with";
  // The instance is checked first because it does not exist yet in the earliest frames.
  auto IsMeasuring = [] { return GameFSM::Instance && IsIn(GameFSM::Instance->graphicsConfigurationState); };
  ASSERT_TRUE(PassUntil(IsMeasuring));
  Pass(1);
  game->Sleep(60);  // interrupts it
  ASSERT_TRUE(PassUntil(IsMeasuring));
  Pass(3);
  EXPECT_TRUE(IsMeasuring());
  ASSERT_TRUE(ReachesCity());
  // This flag is stored with the measured options and keeps the second start from measuring again.
  EXPECT_TRUE(CurrentGame::userSaveGame->hasChangedGraphicOptions);
  GameFSM::Instance->startUp.RestartGame();
  Pass(9);
  EXPECT_TRUE(IsInCity()) << "the second start does not measure";
}

TEST_F(StartUpTest, EachOptionOfTheGraphicsChangesWhatIsDrawn) {
  ASSERT_TRUE(ComesToCity());
  std::string path = folder + "/picture.png";
  if (!game->TakePicture(path)) GTEST_SKIP() << "there is no OpenGL to draw with";
  UserLocalData& device = *CurrentGame::userSaveGame;
  device.hasChangedGraphicOptions = device.hdTextures = device.hdr = device.hqShaders = device.beautify = true;
  device.shadowQuality = device.resolutionMultiplier = 2;
  // Applies the stored options and returns the bytes of the picture, so two results are equal when
  // the files are the same to the last byte.
  auto draw = [&] {
    QualitySettingsConfigurator::Instance().ApplySavedConfig();
    QevSceneLoader::OnSceneLoaded().Raise();  // some of it waits for the next scene
    game->TakePicture(path);
    return Files::Read(path).value_or("");
  };
  std::string finest = draw();
  // The comparisons below mean something because of this check: if two pictures with the same
  // options differed, a difference would say nothing about an option.
  EXPECT_EQ(draw(), finest) << "nothing else changes it";
  // One option is turned over, drawn and turned back, so a picture differs from the finest by a
  // single option. The two for antialiasing start from their stored value, the others from true.
  for (auto option : {&UserLocalData::hdTextures, &UserLocalData::hdr, &UserLocalData::hqShaders,
                      &UserLocalData::beautify, &UserLocalData::antialiasingCity, &UserLocalData::antialiasingCombat}) {
    device.*option = !(device.*option);
    EXPECT_NE(draw(), finest) << ToJson(device);
    device.*option = !(device.*option);
  }
  for (auto option : {&UserLocalData::shadowQuality, &UserLocalData::resolutionMultiplier}) {
    device.*option = 0;
    EXPECT_NE(draw(), finest) << ToJson(device);
    device.*option = 2;
  }
}

TEST_F(StartUpTest, TheMeasuredRateChoosesAQualityThatIsStoredAsOptions) {
  // The rates 25.25 and 25 stand on either side of a limit: the first still earns Quality3, the
  // second falls to Quality2 at the same resolution.
  const struct {
    float rate;
    QualitySelector quality;
    float resolution;
  } CASES[] = {{60, QualitySelector::Quality5, 1},
               {50, QualitySelector::Quality4, 0.75f},
               {25.25f, QualitySelector::Quality3, 0.5f},
               {25, QualitySelector::Quality2, 0.5f},
               {8, QualitySelector::Quality0, 0.5f}};
  for (auto& c : CASES) {
    auto choice = FPSQualityAutoSetting::Choose(c.rate);
    EXPECT_EQ(choice.quality, c.quality) << c.rate;
    EXPECT_EQ(choice.resolutionMultiplier, c.resolution) << c.rate;
  }
  ASSERT_TRUE(ComesToCity());
  auto& quality = QualitySettingsConfigurator::Instance();
  quality.SetQuality(QualitySelector::Quality4, 0.75f);
  CurrentGame::userSaveGame->hasChangedGraphicOptions = true;
  quality.SetQuality(QualitySelector::Quality4, 0.75f);
  // Wipes the values in use, so the 4 and the 10 expected at the end can come from the stored
  // options alone.
  quality.qualityLevel = quality.MaxNumberOfFightersInCity = 0;
  quality.ApplySavedConfig();
  // The width drawn stays between 960 and 1920. 2560 * 0.75 is just 1920; 2960 * 0.75 would be
  // 2220, so the factor falls to 1920 / 2960; 800 * 0.75 would be 600, so it rises to 1.2, which
  // gives 960. 1280 * 0.75 is 960 and stays as it is.
  for (auto [width, resolution] : {std::pair(2560, 0.75f), {2960, 1920 / 2960.0f}, {800, 1.2f}, {1280, 0.75f}}) {
    Ui::Get().SetScreen(width, 720);  // as whoever fills the whole display does
    Pass(0.1);
    EXPECT_FLOAT_EQ(quality.resolutionMultiplier, resolution) << width;
  }
  EXPECT_EQ(quality.qualityLevel, 4);
  EXPECT_EQ(quality.MaxNumberOfFightersInCity, 10);
}

TEST_F(StartUpTest, AGameThatLostItsSceneStartsAnew) {
  ASSERT_TRUE(ComesToCity());
  Scenes::Load("Empty");
  Pass(3);
  // For three seconds the missing scene is tolerated, since one may still be loading. After that
  // the game has to start again by itself.
  EXPECT_TRUE(IsIn(GameFSM::Instance->cityState)) << "it may be on its way";
  EXPECT_FALSE(ScreenReader::Find("missions"));
  EXPECT_TRUE(ReachesCity());
}

TEST_F(StartUpTest, ADamagedEventIsLeftOutAndTheOthersLive) {
  ASSERT_TRUE(ComesToCity());
  const std::string list =
      R"([{"id": "Torn", "m_lifeAttempts": {"no": "number"}}, {"id": "Whole", "m_titleKey": "EVENT_OLDLIONS"}])";
  // The same list is sent as plain text and packed, and both ways must lead to the same events.
  for (const std::string& kept : {list, PackedSave::Pack(list)}) {
    Publish("liveEvents2", kept);
    Log::Capture log;
    std::vector<std::string> found;
    TitleCollections::GetCollection<SerializableLiveEvent>("liveEvents2", [&](bool works, const auto& events) {
      EXPECT_TRUE(works);
      for (auto& event : events) found.push_back(event.id);
    });
    // The answer comes in a later frame, so the test waits until the callback has filled `found`.
    ASSERT_TRUE(PassUntil([&] { return !found.empty(); }));
    EXPECT_EQ(found, std::vector<std::string>{"Whole"});
    EXPECT_TRUE(log.Has("Torn of the server's liveEvents2 is damaged and left out"));
  }
}

using TellDate = std::function<void(const std::string& field, DateTime& date)>;
// Walks through a value by its type description and hands over the dates it finds, to be read or
// changed in place. Items of a list, optional, map or pointer keep the name of the field that
// holds them: the date in the optional dateToOpenFreeVipChest is told under that name. Nothing
// remembers what was visited, so the data may hold no circle of pointers.
void EachDate(const Type& type, void* value, const std::string& field, const TellDate& tell) {
  if (&type == &TypeOf<DateTime>()) return tell(field, *static_cast<DateTime*>(value));
  for (const Field& part : type.fields) EachDate(part.type(), part.In(value), part.name, tell);
  if (type.kind == Kind::List || type.kind == Kind::Optional)
    for (size_t i = 0; i < type.length(value); ++i) EachDate(type.item(), type.at(value, i), field, tell);
  if (type.kind == Kind::Map)
    type.each(value, [&](const void*, void* item) { EachDate(type.item(), item, field, tell); });
  // An empty pointer gives no target and is passed over, so dates behind it are not told.
  if (void* target = type.kind == Kind::Pointer ? type.target(value) : nullptr)
    EachDate(type.item(), target, field, tell);
}

// A new date is put right where the others are, or is one of those that may lie ahead.
TEST_F(StartUpTest, DatesOfAClockThatWasAheadHoldNothingUp) {
  constexpr double DAY = 24, ANY = 1e6;  // hours ahead
  // How far ahead a date may lie, by field name. A name that is not listed gets 0 below, so a new
  // date field fails here until it is either put right at the start or entered in this list.
  const std::map<std::string, double> LONGEST{{"nextTintOffer", DAY},
                                              {"dateToOpenFreeVipChest", DAY},
                                              {"expireDate", DAY},
                                              {"expirationDate", DAY},
                                              {"endDate", DAY},
                                              {"subscriptionExpiredDate", ANY},  // as it was paid
                                              {"clanOrbsTakenUntil", ANY},       // the server's own dates
                                              {"m_creationDate", ANY},           // only written when the time is sure
                                              {"trainingLostDate", ANY},         // he forgets nothing so long
                                              {"creationDate", ANY},             // nothing waits for these
                                              {"offerExpireDate", ANY}};
  ASSERT_TRUE(ComesToCity());
  GameData& before = *CurrentGame::gameData;
  // The dates in an empty optional or pointer would not be visited. These lines fill such places
  // first, so that the walk has something to find there.
  before.dateToOpenFreeVipChest.emplace();
  before.SetSpecialOfferInfo(std::make_shared<GameOfferProperties>());
  before.GetSpecialOfferProperties()->id = "NeverPurchase";
  BoosterManager::ActivateBooster(
      *BoosterManager::GetBoosterPrefab("EquipableItems/Consumables/BOOSTER/Boost XP High"));
  ClanBuilding::RegisterDonation(ResourceTypes::CLAN_BLUE_ORB, 1);
  // 400 days are 9600 hours, far beyond a day but well within the 1e6 hours of ANY, so fields
  // marked ANY may keep this date.
  EachDate(TypeOf<GameData>(), &before, "",
           [](auto&, DateTime& date) { date = CurrentGame::ServerTime().AddDays(400); });
  SaveSoon();
  Pass(2);
  ASSERT_TRUE(ComesToCity());
  EachDate(TypeOf<GameData>(), CurrentGame::gameData.get(), "", [&](const std::string& field, DateTime& date) {
    auto lasts = LONGEST.find(field);
    const double hours = lasts == LONGEST.end() ? 0 : lasts->second;
    EXPECT_LE(date, CurrentGame::ServerTime() + TimeSpan::Hours(hours)) << field;
    // A date with a limit of a day must have been set anew to about a day ahead, not simply to
    // now. The 0.1 hours allow for the six minutes that may pass between the start and this check.
    if (hours == DAY) EXPECT_GE(date, CurrentGame::ServerTime() + TimeSpan::Hours(hours - 0.1)) << field;
  });
}
}  // namespace
