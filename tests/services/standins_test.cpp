#include "services/standins/StandIns.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>

#include "data/pvp_events/MultiplayerEventBoardEntry.h"
#include "data/shop/Campaign.h"
#include "engine/base/log.h"
#include "engine/base/machine_clock.h"
#include "engine/files/background.h"
#include "engine/files/database.h"
#include "engine/files/files.h"
#include "engine/files/json.h"
#include "engine/files/preferences.h"
#include "services/backend/BackendServer.h"
#include "services/backend/InventoryRequests.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/StaffRequests.h"
#include "services/backend/TitleRequests.h"

namespace {
class StandInsTest : public testing::Test {
 protected:
  StandInsTest() {
    for (const std::string& name : Files::List(Files::DataFolder())) Files::Delete(Files::DataFolder() + "/" + name);
    Start();
  }
  // The old object must be gone before the new one is made. Assigning the result of make_unique
  // directly would build the new one while the old one still lived, and both would work on the
  // same data folder.
  void Start() {
    outside.reset();
    outside = std::make_unique<StandIns>();
  }
  void Pass(double seconds = 0) {
    Background::RunAnswers();
    outside->Update(seconds);
  }
  // Turns a request with a callback into a plain call. It gives the answer up to three passes of
  // no length; if none comes, the test is marked as failed and goes on with an empty result, so
  // callers need no check for a missing one.
  template <class Request>
  BackendResult<typename Request::Answer> Ask(const Request& request) {
    std::optional<BackendResult<typename Request::Answer>> got;
    Services::Get().backend.Ask(request, [&](const auto& result) { got = result; });
    for (int i = 0; i < 3 && !got; ++i) Pass();
    EXPECT_TRUE(got);
    return got.value_or(BackendResult<typename Request::Answer>{});
  }
  std::unique_ptr<StandIns> outside;
};

TEST_F(StandInsTest, AnswersComeInALaterFrameInTheOrderOfTheRequestsOnceEach) {
  std::vector<std::string> answers;
  auto& services = Services::Get();
  // With a delay of 1 second the sign-in is asked first but answered last: after 0.5 seconds the
  // two others are there, after 1.0 the sign-in too.
  outside->signIn.delay = 1;
  services.signIn.Start(SignInKind::Games, [&](const SignInResult& r) {
    answers.push_back(r.IsSignedIn() ? "signed in" : "failed");
    // A request made from inside an answer has to wait for a later frame as well; that is why
    // "signed in" is still the last entry right after the second pass.
    services.sharing.Share("again", "", [&](bool) { answers.push_back("shared again"); });
  });
  services.sharing.Share("text", "", [&](bool shared) { answers.push_back(shared ? "shared" : "not shared"); });
  services.adverts.Show("chest", [&](bool watched) { answers.push_back(watched ? "watched" : "not watched"); });
  EXPECT_TRUE(answers.empty());
  Pass(0.5);
  EXPECT_EQ(answers, (std::vector<std::string>{"shared", "watched"}));
  Pass(0.5);
  EXPECT_EQ(answers.back(), "signed in");
  Pass(0.5);
  // One more pass than needed, to show that no answer is given a second time.
  Pass(0.5);
  EXPECT_EQ(answers, (std::vector<std::string>{"shared", "watched", "signed in", "shared again"}));
}

TEST_F(StandInsTest, AServiceCanFailOrStaySilentAndWritesDownWhatItWasAsked) {
  int answers = 0;
  bool watched = true;
  auto note = [&](bool w) {
    watched = w;
    ++answers;
  };
  outside->adverts.fails = true;
  Services::Get().adverts.Show("first", note);
  Pass();
  EXPECT_EQ(answers, 1);
  EXPECT_FALSE(watched);
  // The advert is still set to fail, yet nothing is answered even after 100 seconds: silence goes
  // before failure. The request is written down all the same, so two are counted.
  outside->adverts.staysSilent = true;
  Services::Get().adverts.Show("second", note);
  Pass(100);
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(outside->adverts.CountAsked("Show"), 2);
  EXPECT_EQ(outside->adverts.AllAsked().back().with, "second");
}

TEST_F(StandInsTest, AnAnswerToWhoeverIsGoneIsDropped) {
  int answers = 0;
  {
    // The callback is tied to this scope, which ends with the block and thus before the pass that
    // would deliver the answer.
    Scope window;
    Services::Get().sharing.Share("text", "", {&window, [&](bool) { ++answers; }});
  }
  Pass();
  EXPECT_EQ(answers, 0);
}

TEST_F(StandInsTest, ADeviceFindsItsAccountAgainAndReadsWhatItKeptThere) {
  // Nobody has signed in yet, so there is no player whose data could be read.
  EXPECT_EQ(Ask(GetUserData{}).error.code, BackendErrorCode::InvalidAuthToken);
  // The false forbids making an account for an unknown device; without it, as in the next login,
  // one is created.
  EXPECT_EQ(Ask(LoginWithCustomID{"phone", false}).error.code, BackendErrorCode::AccountNotFound);
  auto first = Ask(LoginWithCustomID{"phone"});
  ASSERT_TRUE(first.IsSuccess()) << first.error.message;
  EXPECT_TRUE(first.answer.newlyCreated);
  EXPECT_EQ(Services::Get().backend.PlayerId(), first.answer.playerId);
  // Three million characters, then quotes, a piece of SQL and a letter of two bytes: the text must
  // come back byte for byte, neither cut off nor taken for a part of a statement.
  std::string save(3'000'000, 'x');
  save += "\"'\\; DROP TABLE userData; \xC3\xB1";
  EXPECT_TRUE(Ask(UpdateUserData{{{"NGD", save}, {"UserInfo", "{}"}}, {}}).IsSuccess());

  // A new run has lost the login but not the account: the same device name leads to the same
  // player id and to the data kept there.
  Start();
  EXPECT_FALSE(Services::Get().backend.IsSignedIn());
  auto second = Ask(LoginWithCustomID{"phone"});
  EXPECT_EQ(second.answer.playerId, first.answer.playerId);
  EXPECT_FALSE(second.answer.newlyCreated);
  EXPECT_EQ(second.answer.userData["NGD"], save);
  // The second list names the keys to be removed; the other key of this player must stay.
  EXPECT_TRUE(Ask(UpdateUserData{{}, {"NGD"}}).IsSuccess());
  EXPECT_EQ(Ask(GetUserData{}).answer.data, (std::map<std::string, std::string>{{"UserInfo", "{}"}}));

  // A second device is a second player with nothing kept, but it may read a named key of the first
  // one by his id.
  Ask(LoginWithCustomID{"tablet"});
  EXPECT_TRUE(Ask(GetUserData{}).answer.data.empty());
  EXPECT_EQ(Ask(GetUserData{first.answer.playerId, {"UserInfo"}}).answer.data.size(), 1u);
}

// Both requests leave in the same frame, without waiting for the login's answer. The second one
// has to be served for the player whom the first one signs in, or it would be refused as in the
// test before.
TEST_F(StandInsTest, ARequestSentRightAfterTheLoginIsAlreadyThatPlayers) {
  auto& backend = Services::Get().backend;
  bool kept = false;
  backend.Ask(LoginWithCustomID{"phone"});
  backend.Ask(UpdateUserData{{{"key", "value"}}, {}}, [&](const auto& result) { kept = result.IsSuccess(); });
  Pass();
  EXPECT_TRUE(kept);
}

TEST_F(StandInsTest, WithoutAConnectionEveryRequestFailsAndWorksAgainAfterwards) {
  outside->network.SetUp(false);
  EXPECT_EQ(Ask(GetServerTime{}).error.code, BackendErrorCode::NoConnection);
  outside->network.SetUp(true);
  EXPECT_TRUE(Ask(GetServerTime{}).IsSuccess());
  auto& backend = Services::Get().backend;
  BackendErrorCode code = BackendErrorCode::Success;
  // The connection is there when the request is made and gone when its answer is due, which must
  // count as a failure too.
  backend.Ask(GetServerTime{}, [&](const auto& result) { code = result.error.code; });
  outside->network.SetUp(false);  // before the answer is there
  Pass();
  EXPECT_EQ(code, BackendErrorCode::NoConnection);
}

TEST_F(StandInsTest, WhatCountsOnceIsAskedAgainWhenItsAnswerGotLost) {
  // The account is made staff before it hands out currency.
  outside->backend.Server().Employ(Ask(LoginWithCustomID{"phone"}).answer.playerId);
  std::optional<bool> works;
  AddUserVirtualCurrency gift{.VirtualCurrency = "GC", .Amount = 5};
  Services::Get().backend.Ask(gift, [&](const auto& result) { works = result.IsSuccess(); });
  outside->network.SetUp(false);
  Pass();
  outside->network.SetUp(true);
  // The server may or may not have booked the gift, so neither success nor failure may be reported
  // while that is open.
  EXPECT_FALSE(works.has_value()) << "nobody knows yet";
  // Six seconds in three steps are enough for the request to be sent again and answered.
  for (int i = 0; i < 3; ++i) Pass(2);
  EXPECT_TRUE(works.value_or(false));
  // With no amount given this adds nothing and just tells the balance: 5 means that the repeated
  // gift was booked once, 10 would mean twice.
  EXPECT_EQ(Ask(AddUserVirtualCurrency{.VirtualCurrency = "GC"}).answer.Balance, 5);
}

TEST_F(StandInsTest, WhatIsAskedAgainIsStillAskedByWhoeverAskedFirst) {
  outside->backend.Server().Employ(Ask(LoginWithCustomID{"phone"}).answer.playerId);
  AddUserVirtualCurrency gift{.VirtualCurrency = "GC", .Amount = 5};
  Services::Get().backend.Ask(gift);
  outside->network.SetUp(false);
  Pass();
  outside->network.SetUp(true);
  // The account changes while the fate of the gift is still open, so the login at hand is no
  // longer the one that sent it.
  outside->backend.SignOut();
  outside->backend.Server().Employ(Ask(LoginWithCustomID{"tablet"}).answer.playerId);
  for (int i = 0; i < 3; ++i) Pass(2);
  EXPECT_EQ(Ask(AddUserVirtualCurrency{.VirtualCurrency = "GC"}).answer.Balance, 5) << "not twice";
}

// The game itself says then what is to be done.
TEST_F(StandInsTest, ADiskWithoutAnyRoomKeepsTheGameFromItsServerOnly) {
  Log::Silence silence;
  outside.reset();
  rlimit usual{};
  getrlimit(RLIMIT_FSIZE, &usual);
  // The hard limit stays as it was. A process without special rights could not raise it again, and
  // the usual limit could then not be put back.
  const rlimit none{0, usual.rlim_max};
  // Writing beyond the limit raises this signal, which ends the process by default. Ignored, it
  // lets the write fail with an error that the code can deal with.
  auto before = signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &none);
  outside = std::make_unique<StandIns>();
  bool isThere = Ask(GetServerTime{}).IsSuccess();
  // The limit is lifted before anything is checked, since the report of a failed check may itself
  // go to a file.
  setrlimit(RLIMIT_FSIZE, &usual);
  signal(SIGXFSZ, before);
  EXPECT_FALSE(isThere);
  EXPECT_TRUE(Ask(GetServerTime{}).IsSuccess()) << "there is room again";
}

TEST_F(StandInsTest, TheServersClockGoesOnWhenThePlayerTurnsTheDevices) {
  // Turning moves the device's clock alone: two hours back from 12 makes 10, while the server
  // stays at 12. Advance lets time pass for both, so eight hours later the server says 20.
  outside->TurnDeviceClock(-7200);
  EXPECT_EQ(DeviceClock::UtcNow().Hour(), 10);
  EXPECT_EQ(Ask(GetServerTime{}).answer.time.Hour(), 12);
  DeviceClock::Advance(TimeSpan::Hours(8));
  EXPECT_EQ(Ask(GetServerTime{}).answer.time.Hour(), 20);
}

// Between two runs nobody sees the clock being turned; but the machine's last start can't have moved.
TEST_F(StandInsTest, AClockThatWasTurnedWhileTheGameWasClosedDoesNotMoveTheServers) {
  DeviceClock::FollowSystem();
  Start();
  DateTime begin = Ask(GetServerTime{}).answer.time;
  for (int turned : {8, -11}) {
    // The database has to be closed before the test writes to it by itself.
    outside.reset();
    DeviceClock::Advance(TimeSpan::Hours(turned));
    // The machine's start as noted in the last run is moved against the turn. Turned by 8 hours,
    // the note lies 8 hours before the start read now, and from that difference the server can
    // tell that the clock moved and not the time.
    Database(Files::DataFolder() + "/backend.db")
        .Run("UPDATE machine SET time = ?", {(MachineClock::StartTime() - TimeSpan::Hours(turned)).ticks});
    outside = std::make_unique<StandIns>();
    // 0.01 hours are 36 seconds, room for the real time that the test itself takes.
    EXPECT_NEAR((Ask(GetServerTime{}).answer.time - begin).TotalHours(), 0, 0.01) << turned;
  }
}

// The rows belong together and their order matters: each one starts with what the server remembers
// from the row before, plus the three hours that pass at the end of the loop.
TEST_F(StandInsTest, TheServersClockNeverGoesBackWhateverTheMachineStartsWith) {
  struct {
    const char* what;
    DateTime device, server;
  } starts[] = {
      {"its battery was dead from the first", {2010, 1, 1}, {2026, 1, 1}},
      {"as it should be", {2026, 5, 4, 20}, {2026, 5, 4, 20}},
      {"its battery is dead", {2010, 1, 1}, {2026, 5, 4, 23}},
      {"it is dead again on the next day", {2010, 1, 1}, {2026, 5, 5, 2}},
      {"somebody has set the clock", {2026, 5, 7, 12}, {2026, 5, 7, 12}},
      {"somebody has set the wrong year", {2027, 5, 7, 12}, {2027, 5, 7, 12}},
      {"and put it right", {2026, 5, 8, 15}, {2027, 5, 7, 15}},
      {"a day is still a day", {2026, 5, 9, 15}, {2027, 5, 8, 15}},
  };
  // The second row ends at 20 + 3 = 23 o'clock, where the third goes on although the device says
  // 2010. The wrong year ends on 7 May 2027 at 15; put right, the device says 8 May 2026 at 15,
  // and the server keeps its own date. From then on both move alike: 21 hours later on the device
  // are 21 hours later on the server.
  for (auto& start : starts) {
    DeviceClock::Set(start.device);
    Start();
    EXPECT_EQ(Ask(GetServerTime{}).answer.time, start.server) << start.what;
    DeviceClock::Advance(TimeSpan::Hours(3));
    // Asking lets the server take note of the three hours before it is closed; the next row counts
    // on that.
    Ask(GetServerTime{});
  }
}

// The people of a real server would go on filling its lists.
TEST_F(StandInsTest, WhatComesAgainAndAgainIsOnTheServersListsInEveryYear) {
  for (int year : {2026, 2028, 2033}) {
    SCOPED_TRACE(year);
    int daysOfDuels = 0, daysOfLions = 0, daysOfWinter = 0;
    // Noon of 28 days in a row, from 30 November to 27 December.
    for (int day = 0; day < 28; ++day) {
      DateTime now = DateTime(year, 11, 30, 12).AddDays(day);
      DeviceClock::Set(now);
      auto lists = Ask(GetTitleData{{"multiPlayerEventsBoard", "Campaigns"}}).answer.data;
      std::vector<MultiplayerEventBoardEntry> board;
      CampaignCollection campaigns;
      ASSERT_TRUE(FromJson(lists["multiPlayerEventsBoard"], board) && FromJson(lists["Campaigns"], campaigns));
      // New for each day and shared by duels and campaigns, so an id may stand once on a day's
      // lists but again on the next day's.
      std::set<std::string> ids;
      for (auto& duel : board) {
        EXPECT_TRUE(ids.insert(duel.id).second) << duel.id << " has been played already";
        EXPECT_GE(DateTime::FromIso(duel.endDate)->AddDays(1), now) << "what is over would fill the Arena's window";
        // The start belongs to a duel and the end doesn't, so one that ends as the next begins is
        // not counted twice at that moment.
        daysOfDuels += DateTime::FromIso(duel.startDate) <= now && now < DateTime::FromIso(duel.endDate);
      }
      for (auto& campaign : campaigns.m_campaigns) {
        EXPECT_TRUE(ids.insert(campaign.m_id).second) << campaign.m_id;
        daysOfLions += campaign.m_id.starts_with("old-lions") && campaign.IsActive(now);
        daysOfWinter += campaign.m_id.starts_with("winterfeast") && campaign.IsActive(now);
      }
    }
    EXPECT_EQ(daysOfDuels, 2 * 4);
    EXPECT_EQ(daysOfLions, 2 * 3);
    // Of the days looked at, 15 to 27 December are 13.
    EXPECT_EQ(daysOfWinter, 13) << "from 15 December on";
  }
}

TEST_F(StandInsTest, TitleDataFromTheServerGoesBeforeTheGamesOwnAndUnknownKeysAreMissing) {
  Ask(LoginWithCustomID{"staff"});
  // Neither an unknown key nor one that looks like a path to another file may bring anything back.
  EXPECT_TRUE(Ask(GetTitleData{{"NoSuchKey", "../../sounds/mixer"}}).answer.data.empty());
  EXPECT_EQ(Ask(SetTitleData{"minVersion", "\"v.9\""}).error.code, BackendErrorCode::InvalidRequest)
      << "players don't speak for the makers";
  outside->backend.Server().Employ(outside->backend.PlayerId());
  EXPECT_TRUE(Ask(SetTitleData{"minVersion", "\"v.9\""}).IsSuccess());
  // The third value is what the writer believes to be there. The server has v.9 and he expects
  // v.7, so his change is refused.
  EXPECT_FALSE(Ask(SetTitleData{"minVersion", "\"v.8\"", {"\"v.7\""}}).IsSuccess()) << "somebody was faster";
  EXPECT_FALSE(Ask(SetTitleData{"minVersion", "\"v.8\"", {""}}).IsSuccess()) << "nobody had written it when he began";
  // What he wants is already there, so it counts as done although his expectation is wrong. A
  // request that is sent twice thus doesn't fail the second time.
  EXPECT_TRUE(Ask(SetTitleData{"minVersion", "\"v.9\"", {"\"v.7\""}}).IsSuccess()) << "the same again";
  EXPECT_EQ(Ask(GetTitleData{{"minVersion"}}).answer.data["minVersion"], "\"v.9\"");
}

TEST_F(StandInsTest, TheStaffBansWhilePlayersCant) {
  std::string player = Ask(LoginWithCustomID{"player"}).answer.playerId;
  PlayerStanding banned{.maintenance = true, .ban = "{}"};
  // Even an empty standing for himself is refused to a player.
  EXPECT_FALSE(Ask(SetPlayerStanding{player, {}}).IsSuccess());
  Ask(LoginWithCustomID{"staff"});
  // Logging in has changed the current player, so the one employed here is the staff's account and
  // not the player's.
  outside->backend.Server().Employ(outside->backend.PlayerId());
  EXPECT_TRUE(Ask(SetPlayerStanding{player, banned}).IsSuccess());
  EXPECT_EQ(Ask(SetPlayerStanding{"nobody", banned}).error.code, BackendErrorCode::AccountNotFound);
  EXPECT_EQ(Ask(GetPlayerAccount{player}).answer.standing.ban, "{}");
  // The standing comes with the login's answer, so the game knows of it without asking further.
  auto login = Ask(LoginWithCustomID{"player"}).answer;
  EXPECT_TRUE(login.standing.maintenance);
}

TEST_F(StandInsTest, TheOtherServerKnowsNobodyOfThisOne) {
  std::string player = Ask(LoginWithCustomID{"phone"}).answer.playerId;
  outside->backend.UsePreview(true);
  EXPECT_FALSE(outside->backend.IsSignedIn());
  // Without leave to make an account, this login can succeed only if the preview server knows the
  // device. Back on the first server the same question finds the old id.
  EXPECT_FALSE(Ask(LoginWithCustomID{"phone", false}).IsSuccess());
  outside->backend.UsePreview(false);
  EXPECT_EQ(Ask(LoginWithCustomID{"phone", false}).answer.playerId, player);
}

TEST_F(StandInsTest, ADamagedServerFileIsPutAsideAndTheGameGoesOn) {
  std::string path = Files::DataFolder() + "/backend.db";
  ASSERT_TRUE(Ask(LoginWithCustomID{"phone"}).IsSuccess());
  outside.reset();
  std::string sound = Files::Read(path).value_or("");
  // The stretch overwritten below ends at byte 8192 and has to lie inside the file.
  ASSERT_GT(sound.size(), 9000u);
  std::string otherFormat = sound, tornInside = sound;
  otherFormat[47] = 99;
  std::fill(tornInside.begin() + 4096, tornInside.begin() + 8192, '#');
  // Three kinds of damage: no database at all, a single changed byte near the front, and a good
  // beginning with a ruined stretch behind it.
  for (const std::string& damaged : {std::string(5000, '#'), otherFormat, tornInside}) {
    outside.reset();
    // A log left from the round before could be applied to the file put here, and an old .damaged
    // would satisfy the check without anything having been put aside.
    for (const char* ending : {"-wal", "-shm", ".damaged"}) Files::Delete(path + ending);
    Files::Write(path, damaged);
    Start();
    EXPECT_TRUE(Ask(LoginWithCustomID{"phone"}).IsSuccess());
    EXPECT_TRUE(Files::Exists(path + ".damaged"));
  }
  // Each of these 48 bytes is inverted by itself. Not every such change need make the file
  // unusable, so the login has to work but nothing is said about a file put aside.
  for (size_t at = 16; at < 64; ++at) {  // of what the file says about itself
    std::string damaged = sound;
    damaged[at] = char(~damaged[at]);
    outside.reset();
    for (const char* ending : {"-wal", "-shm"}) Files::Delete(path + ending);
    Files::Write(path, damaged);
    Start();
    EXPECT_TRUE(Ask(LoginWithCustomID{"phone"}).IsSuccess()) << "byte " << at;
  }
  // In the second round the name .damaged is already taken by the folder of the first, and a
  // folder with its content must be found under the other name too.
  for (const char* aside : {".damaged", ".damaged-before"}) {
    outside.reset();
    Files::Delete(path);
    // A folder with something in it stands where the file belongs; it can be neither opened as a
    // database nor removed like a single file.
    std::filesystem::create_directories(path + "/somebody's");
    Start();
    EXPECT_TRUE(Ask(LoginWithCustomID{"phone"}).IsSuccess()) << "a folder in its place";
    EXPECT_TRUE(std::filesystem::exists(path + aside + "/somebody's"));
  }
}

TEST_F(StandInsTest, WhatWasPaidIsHandedOutAgainUntilItIsConfirmed) {
  Purchase bought;
  Services::Get().purchases.Buy("hardCoinPack1", "", [&](const Purchase& p) { bought = p; });
  Pass();
  ASSERT_TRUE(bought.IsBought());
  // The game is closed after paying and before confirming; the purchase must be offered again in
  // the next run.
  Start();
  std::vector<Purchase> open;
  auto ask = [&] {
    Services::Get().purchases.GetUnconfirmed([&](bool, const std::vector<Purchase>& all) { open = all; });
    Pass();
    return open.size();
  };
  ASSERT_EQ(ask(), 1u);
  EXPECT_EQ(open[0].product, "hardCoinPack1");
  Services::Get().purchases.Confirm(open[0].transaction);
  EXPECT_EQ(ask(), 0u);
}

TEST_F(StandInsTest, WhoeverHasSignedOutStaysSoThoughTheGameIsKilledThen) {
  SignIn& accounts = Services::Get().signIn;
  accounts.Start(SignInKind::Identity, {});
  Pass();
  // The sign-in is surely on the disk now. Signing out is not followed by a flush, so it has to
  // reach the disk by itself, or reading the file again would bring the account back.
  Preferences::Flush();
  ASSERT_TRUE(accounts.IsSignedIn(SignInKind::Identity));
  accounts.End(SignInKind::Identity);
  Preferences::Reload();
  EXPECT_FALSE(accounts.IsSignedIn(SignInKind::Identity));
}

TEST_F(StandInsTest, TheSystemsLocaleTellsLanguageAndCountry) {
  constexpr const char* NAMES[] = {"LC_ALL", "LANG"};
  // The keys are compared by address, which works because the entries of NAMES are used for
  // storing and for looking up alike.
  std::map<const char*, std::string> before;
  for (const char* name : NAMES)
    if (const char* value = getenv(name)) before[name] = value;
  // Codes of three letters must not be cut to two: kok is not ko, so it falls back to English but
  // keeps its country. A language without a country gets one, as ko gets KR.
  constexpr struct {
    const char *locale, *language, *country;
  } CASES[] = {{"de_AT.UTF-8", "de", "AT"}, {"ko", "ko", "KR"}, {"kok_IN", "en", "IN"}, {"fil_PH", "en", "PH"}};
  for (const auto& each : CASES) {
    for (const char* name : NAMES) setenv(name, each.locale, 1);
    EXPECT_EQ(DeviceStandIn::SystemLanguage(), each.language) << each.locale;
    EXPECT_EQ(DeviceStandIn::SystemCountry(), each.country) << each.locale;
  }
  // The environment belongs to the whole process, so later tests would see what is left here. A
  // variable that was not set before is removed, not emptied.
  for (const char* name : NAMES) before.contains(name) ? setenv(name, before[name].c_str(), 1) : unsetenv(name);
}

TEST_F(StandInsTest, OnlyWebAndMailAddressesAreOpened) {
  std::vector<std::string> opened;
  Scope scope;
  auto& sharing = Services::Get().sharing;
  sharing.onOpen.Add(&scope, [&](const std::string& address) { opened.push_back(address); });
  EXPECT_TRUE(sharing.OpenLink("https://carvalon.example/news"));
  EXPECT_FALSE(sharing.OpenLink("file:///etc/passwd"));
  EXPECT_FALSE(sharing.OpenLink("-help"));
  // Blanks, apostrophes, line ends and the & must be encoded; a bare & would end the body after
  // "Hi ".
  sharing.Mail("help@carvalon.example", "It's late", "Hi & bye\n");
  EXPECT_EQ(opened,
            (std::vector<std::string>{"https://carvalon.example/news",
                                      "mailto:help@carvalon.example?subject=It%27s%20late&body=Hi%20%26%20bye%0A"}));
}

TEST_F(StandInsTest, ALetterToTheSupportIsAnsweredAfterAWhileAndOnceReadNoLongerCounted) {
  auto write = [&](const char* text) {
    std::optional<bool> isSent;
    Services::Get().support.Write(text, [&](bool sent) { isSent = sent; });
    Pass();
    return isSent.value_or(false);
  };
  // A letter that could not be sent is not kept: the conversation further down begins with
  // "Hello!".
  outside->network.SetUp(false);
  EXPECT_FALSE(write("Lost"));
  outside->network.SetUp(true);
  EXPECT_TRUE(write("Hello!"));
  EXPECT_EQ(Services::Get().support.CountUnread(), 0);
  DeviceClock::Advance(TimeSpan::Hours(1));
  Start();  // he has closed the game meanwhile
  Support& support = Services::Get().support;
  support.DescribePlayer({{"Player", "Ana"}});  // whom the server did not know yet when he wrote
  EXPECT_EQ(support.CountUnread(), 1);
  support.DescribePlayer({{"Player", "Bruno"}});
  EXPECT_EQ(support.CountUnread(), 0) << "nobody else reads his letters";
  support.DescribePlayer({{"Player", "Ana"}});
  support.ShowConversation();
  EXPECT_EQ(support.CountUnread(), 0);
  auto letters = support.GetConversation();
  ASSERT_EQ(letters.size(), 2u);
  EXPECT_EQ(letters[0].text, "Hello!");
  EXPECT_TRUE(letters[1].isAnswer);
  // The next letter is written while no player is described, and goes to the one described
  // afterwards.
  support.DescribePlayer({});
  EXPECT_TRUE(write("One thing more."));
  support.DescribePlayer({{"Player", "Ana"}});
  EXPECT_EQ(support.GetConversation().size(), 3u) << "it joins his other letters";
  // The answer to that letter is there although the clock now stands 30 days before the writing.
  // Otherwise he would wait a month for it.
  DeviceClock::Advance(TimeSpan::Days(-30));
  EXPECT_EQ(support.GetConversation().size(), 4u) << "the clock was wrong when he wrote";
  // One letter an hour, as many as may be kept, on top of the four already there: the limit is
  // surely passed, and the count has to stop at it.
  for (size_t i = 0; i < SupportStandIn::MOST_KEPT; ++i) {
    DeviceClock::Advance(TimeSpan::Hours(1));
    ASSERT_TRUE(write("And another."));
  }
  EXPECT_EQ(support.GetConversation().size(), SupportStandIn::MOST_KEPT) << "the oldest make room";
}
}  // namespace
