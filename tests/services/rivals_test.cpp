/*
 * Asks a real BackendServer through Serve, with requests and answers as JSON, and checks rankings,
 * world steps, repeated requests, quarantine and refused statistics. The fixture keeps the
 * server's folder across Start, so a test can restart the server and see what was stored. Time
 * comes from DeviceClock, which tests set or advance by hand. A login has to come first, since its
 * answer decides in whose name later requests are sent.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "rules/messages/server/MessageRequests.h"
#include "rules/messages/server/StaffMessages.h"
#include "services/backend/BackendServer.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/StaffRequests.h"
#include "services/backend/StatisticRequests.h"
#include "services/backend/Statistics.h"
#include "services/backend/WorldClock.h"

namespace {
// A request that must not count twice, and a feature that leaves a row for each step that it lived through.
struct GiveApple {
  std::string to;
  // Made once per object: asking twice with the same object repeats the id, while a second object
  // is a new request.
  std::string requestId = NewGuid();
  struct Answer {
    int apples = 0;
    DESCRIBED(Answer)
  };
  DESCRIBED(GiveApple)
};
DESCRIBE(GiveApple) { FIELDS(to, requestId); }
DESCRIBE(GiveApple::Answer) { FIELDS(apples); }
// Returns the total after adding, so a handler that ran twice for one id would show up as a higher
// number.
const BackendRow<GiveApple> giveApple([](BackendCall& call, const GiveApple& request) {
  Statistics numbers(call.data, call.server.Now());
  numbers.Add(request.to, "Apples", 1);
  return GiveApple::Answer{int(numbers.Get(request.to, "Apples"))};
});

// The step number is the primary key, so a step run a second time could not add another row.
const BackendTable lived("CREATE TABLE IF NOT EXISTS lived (step INTEGER PRIMARY KEY, drawn INTEGER, last INTEGER)");
const BackendStep live("test", [](WorldStep& step) {
  step.data.Run("INSERT INTO lived VALUES (?, ?, ?)", {step.number, int64_t(step.chance.Next()), int64_t(step.isLast)});
});
// Throws at steps 100, 200 and so on. The rows expected in lived include those steps, so one
// failing part must not hold up another.
const BackendStep broken("test that fails", [](WorldStep& step) {
  if (step.number % 100 == 0) throw std::runtime_error("broken");
});

// The server as it runs in the game: on a thread of its own, without assets, world or managers.
class ServersWorldTest : public testing::Test {
 protected:
  ServersWorldTest() {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    DeviceClock::Set(DateTime(2026, 5, 8, 12, 0, 0, DateKind::Utc));
    Start();
  }
  ~ServersWorldTest() override {
    server.reset();
    std::filesystem::remove_all(folder);
  }
  void Start() {
    // The old server has to be gone before the new one opens the same folder; the assignment alone
    // would build the new one first.
    server.reset();
    server = std::make_unique<BackendServer>(folder + "/server");
  }
  // Serves the request on a fresh thread and joins it, so the response is complete before it is
  // read. An Unknown error counts as a failure of the test; other errors go back to the caller,
  // which may expect them.
  template <class Request>
  BackendResult<typename Request::Answer> Ask(const Request& request) {
    BackendServer::Response response;
    std::thread([&] { response = server->Serve(me, TypeOf<Request>().name, ToJson(request)); }).join();
    BackendResult<typename Request::Answer> result{response.error, {}};
    if (response.error && response.error.code == BackendErrorCode::Unknown) ADD_FAILURE() << response.error.message;
    if (!response.error) EXPECT_TRUE(FromJson(response.answer, result.answer));
    if (!response.signedInAs.empty()) me = response.signedInAs;
    return result;
  }
  std::string folder = std::filesystem::temp_directory_path() / ("carvalon-world-" + std::to_string(getpid()));
  std::unique_ptr<BackendServer> server;
  std::string me;
};

std::vector<std::string> Names(const GetLeaderboard::Answer& board) {
  std::vector<std::string> names;
  for (auto& entry : board.entries) names.push_back(entry.player.name);
  return names;
}

TEST_F(ServersWorldTest, OthersMoveInTheRankingWhileNobodyPlaysAndThePlayerFindsHisPlace) {
  Ask(LoginWithCustomID{"phone"});
  auto before = Ask(GetLeaderboard{"UpdateLeagueScores"}).answer;
  ASSERT_EQ(before.entries.size(), 100u);
  EXPECT_FALSE(before.own);
  EXPECT_TRUE(
      std::is_sorted(before.entries.begin(), before.entries.end(), [](auto& a, auto& b) { return a.value > b.value; }));
  for (auto& entry : before.entries) {
    EXPECT_FALSE(entry.player.name.empty());
    EXPECT_EQ(entry.player.country.size(), 2u);
    EXPECT_GE(entry.player.cityLevel, 6) << "he can't enter the Arena";
  }

  Ask(UpdateStatistics{{{"Power", 80}}});
  auto newcomer = Ask(GetLeaderboard{"UpdateLeagueScores", 0}).answer.own;
  ASSERT_TRUE(newcomer) << "whoever plays has a place";
  // Places count from 0: if 500 others hold 0 to 499, the newcomer has 500.
  EXPECT_EQ(newcomer->place, before.players) << "behind all who have points";
  EXPECT_TRUE(Ask(UpdateStatistics{{{"Power", 90}}, "ES"}).IsSuccess());
  auto around = Ask(GetLeaderboard{"UpdateLeagueScores", 25, "", true}).answer;
  ASSERT_TRUE(around.own);
  EXPECT_EQ(around.players, before.players + 1);
  EXPECT_TRUE(std::any_of(around.entries.begin(), around.entries.end(), [&](auto& entry) {
    return entry.player.playerId == me && entry.place == around.own->place;
  }));
  auto home = Ask(GetLeaderboard{"UpdateLeagueScores", 100, "ES"}).answer;
  EXPECT_LT(home.players, 100);
  EXPECT_EQ(home.entries.back().player.playerId, me);

  DeviceClock::Advance(TimeSpan::Hours(24));
  // The list narrows the ranking to one player, whose place is counted anew: index 4 in the
  // earlier board, 0 here.
  auto friends = Ask(GetLeaderboard{"UpdateLeagueScores", 100, "", false, {before.entries[4].player.playerId}}).answer;
  ASSERT_EQ(friends.entries.size(), 1u);
  EXPECT_EQ(friends.entries[0].place, 0) << "among them";
  EXPECT_EQ(friends.entries[0].player.playerId, before.entries[4].player.playerId);
  auto after = Ask(GetLeaderboard{"UpdateLeagueScores"}).answer;
  EXPECT_GT(after.entries[0].value, before.entries[0].value);
  EXPECT_NE(Names(after), Names(before)) << "places change";
  DeviceClock::Advance(TimeSpan::Days(7));
  after = Ask(GetLeaderboard{"UpdateLeagueScores"}).answer;
  EXPECT_EQ(after.season, before.season + 1);
  EXPECT_FALSE(after.own) << "a new season begins with nothing";
  Start();
  EXPECT_EQ(Names(Ask(GetLeaderboard{"UpdateLeagueScores"}).answer), Names(after));
  DeviceClock::Set(after.nextSeason + TimeSpan::Minutes(1));
  EXPECT_EQ(Ask(GetLeaderboard{"UpdateLeagueScores"}).answer.entries.size(), 100u) << "as soon as the week begins";
}

TEST_F(ServersWorldTest, TheWorldLivesThroughTheTimeThatPassedOnceAndAtMostTwoWeeksBack) {
  // Logs in so that the server has served a request at the present time, then counts the rows
  // through a second connection to its database.
  auto steps = [&] {
    Ask(LoginWithCustomID{"phone"});
    Database data(folder + "/server");
    int count = 0;
    data.Each("SELECT count(*) FROM lived", {}, [&](const Database::Row& row) { count = int(row.Integer(0)); });
    return count;
  };
  EXPECT_EQ(steps(), 1);
  EXPECT_EQ(steps(), 1);
  // The expected counts fit steps of ten minutes: from 12:00 to 13:05 those of 12:10 to 13:00 are
  // added, 1 + 6 = 7.
  DeviceClock::Advance(TimeSpan::Minutes(65));
  EXPECT_EQ(steps(), 7);
  Start();
  EXPECT_EQ(steps(), 7);
  // At that pace 100 days would be 14,400 steps; the limit cuts them down to MOST_STEPS.
  DeviceClock::Advance(TimeSpan::Days(100));
  EXPECT_EQ(steps(), 7 + WorldClock::MOST_STEPS);
  DeviceClock::Advance(-TimeSpan::Days(50));
  // Whatever the jump back leaves is taken as the new base, from which 20 minutes must bring two
  // more steps.
  int back = steps();
  DeviceClock::Advance(TimeSpan::Minutes(20));
  EXPECT_EQ(steps(), back + 2) << "a clock that was far ahead must not stop the world";
}

TEST_F(ServersWorldTest, ARequestThatComesTwiceCountsOnce) {
  Ask(LoginWithCustomID{"phone"});
  GiveApple first{"somebody"}, second{"somebody"};
  EXPECT_EQ(Ask(first).answer.apples, 1);
  EXPECT_EQ(Ask(first).answer.apples, 1);
  EXPECT_EQ(Ask(second).answer.apples, 2);
  Start();
  // The answer is the one stored for this id, 1, although the total is 2 by now.
  EXPECT_EQ(Ask(first).answer.apples, 1);
  Ask(LoginWithCustomID{"tablet"});
  EXPECT_EQ(Ask(first).answer.apples, 3) << "another player's request is another one";
}

TEST_F(ServersWorldTest, WhoHasCheatedStandsApartInRankings) {
  auto signIn = [&](const char* device, int fame) {
    Ask(LoginWithCustomID{device});
    Ask(UpdateStatistics{{{"Fame", fame}}, ""});
    return me;
  };
  std::string cheat = signIn("phone", 9'000'000);
  int all = Ask(GetLeaderboard{"Fame"}).answer.players;
  server->Employ(signIn("staff's phone", 5));
  Ask(SetPlayerStanding{cheat, {.quarantine = true}});
  GetLeaderboard::Answer board = Ask(GetLeaderboard{"Fame"}).answer;
  EXPECT_EQ(board.players, all) << "one has come and one is gone";
  EXPECT_NE(board.entries.at(0).player.playerId, cheat);
  OnlineMessage letter;
  letter.id = "to cheats";
  letter.messageType = OnlineMessageType::TYPE_ADMIN_CHANGES;
  letter.dateOfExpiry = server->Now().AddDays(1);
  Ask(SendOnlineMessage{letter, ""});
  // Counts the letter in the mail of whoever is signed in at the time: staff finds 0, the
  // quarantined player 1.
  auto letters = [&] {
    return std::ranges::count(Ask(GetOnlineMessages{}).answer.messages, letter.id, &OnlineMessage::id);
  };
  EXPECT_EQ(letters(), 0);
  EXPECT_TRUE(Ask(LoginWithCustomID{"phone"}).answer.standing.quarantine);
  EXPECT_EQ(letters(), 1);
  // Still signed in as the cheat, who sees a ranking of the quarantined alone and leads it.
  board = Ask(GetLeaderboard{"Fame"}).answer;
  EXPECT_EQ(board.players, 1);
  ASSERT_EQ(board.entries.size(), 1u);
  EXPECT_EQ(board.own->place, 0);
}

TEST_F(ServersWorldTest, NobodyCanClaimMoreThanAGameCanGive) {
  Ask(LoginWithCustomID{"phone"});
  // Each request pairs an XP of 5 with one value to be refused, so that the check below can tell
  // whether a part of it was stored.
  for (auto& [name, value] :
       std::map<std::string, int64_t>{{"Power", 1'000'000}, {"Fame", -1}, {"UpdateLeagueScores", 50}, {"Apples", 1}})
    EXPECT_EQ(Ask(UpdateStatistics{{{"XP", 5}, {name, value}}}).error.code, BackendErrorCode::InvalidRequest) << name;
  EXPECT_FALSE(Ask(GetLeaderboard{"XP"}).answer.own) << "a refused request changes nothing";
}
}  // namespace
