/*
 * Lets clan tests talk to a BackendServer inside their own process. Ask turns a request into JSON,
 * has it served for the person in me and reads the answer back; SignIn, Refused, Mine and Found
 * are built on it. Time is moved with Pass instead of being waited for.
 */
#pragma once
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "rules/clans/server/ClanRequests.h"
#include "services/backend/BackendServer.h"
#include "services/backend/NameRequests.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/StatisticRequests.h"

// The server as it runs in the game, on a thread of its own, and several people who play on it.
class ClansOnServer : public testing::Test {
 protected:
  ClansOnServer() {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    server = std::make_unique<BackendServer>(folder + "/server");
  }
  ~ClansOnServer() override {
    // The server must be gone before the folder it was given is removed.
    server.reset();
    std::filesystem::remove_all(folder);
  }
  template <class Request>
  BackendResult<typename Request::Answer> Ask(const Request& request) {
    BackendServer::Response response;
    // The thread is joined at once, so response is complete before it is read and one test's
    // requests never overlap.
    std::thread([&] { response = server->Serve(me, TypeOf<Request>().name, ToJson(request)); }).join();
    BackendResult<typename Request::Answer> result{response.error, {}};
    // An Unknown error fails the test; other errors go back to the caller, which is how Refused
    // can read them.
    if (response.error.code == BackendErrorCode::Unknown) ADD_FAILURE() << response.error.message;
    if (!response.error) EXPECT_TRUE(FromJson(response.answer, result.answer));
    if (!response.signedInAs.empty()) me = response.signedInAs;
    return result;
  }
  // Whoever asks from now on.
  std::string SignIn(const std::string& name, int power = 500, int fame = 0) {
    // Logging in comes first because it sets me, for whom the name and the statistics are then
    // sent.
    Ask(LoginWithCustomID{name});
    Ask(ChangeUserName{name});
    Ask(UpdateStatistics{{{"Power", power}, {"Fame", fame}}, "IT"});
    return me;
  }
  template <class Request>
  std::string Refused(const Request& request) {
    return Ask(request).error.message;
  }
  ClanInfoData Mine() { return Ask(GetMyClan{}).answer.clan.value_or(ClanInfoData{}); }
  std::string Found(const std::string& name, bool isOpen = true) {
    auto made = Ask(CreateClan{{.teamName = name, .isOpen = isOpen}});
    EXPECT_TRUE(made.answer.clan) << made.error.message;
    return made.answer.clan ? made.answer.clan->teamId : "";
  }
  void Pass(double hours) { DeviceClock::Advance(TimeSpan::Hours(hours)); }

  // The process id keeps test programs that run at the same time out of each other's folder.
  std::string folder = std::filesystem::temp_directory_path() / ("carvalon-clans-" + std::to_string(getpid()));
  std::unique_ptr<BackendServer> server;
  std::string me;
};
