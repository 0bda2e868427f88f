#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/Game.h"
#include "data/player/CurrentGame.h"
#include "engine/files/background.h"
#include "engine/files/files.h"
#include "engine/ui/reader.h"
#include "rules/clans/server/ClanRequests.h"
#include "services/backend/BackendServer.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/StatisticRequests.h"

namespace {
// The server of somebody who leads a clan and stands in the league.
struct InhabitedServer {
  InhabitedServer() {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    DeviceClock::Set(DateTime(2026, 5, 4, 12, 0, 0, DateKind::Utc));
    server = std::make_unique<BackendServer>(folder + "/server");
    player = Ask(LoginWithCustomID{"bench"}).signedInAs;
    Ask(UpdateStatistics{{{"Power", 900}, {"Fame", 5000}}, "IT"});
    Ask(CreateClan{{.teamName = "Bench", .isOpen = true}});
  }
  ~InhabitedServer() {
    server.reset();
    std::filesystem::remove_all(folder);
    DeviceClock::FollowSystem();
  }
  template <class Request>
  BackendServer::Response Ask(const Request& request) {
    return server->Serve(player, TypeOf<Request>().name, ToJson(request));
  }
  std::string folder = std::filesystem::temp_directory_path() / "carvalon-server-bench";
  std::unique_ptr<BackendServer> server;
  std::string player;
};

// The first request after two weeks, during which rivals, clans, wars and seasons went on. Target: under 200 ms.
void TwoWeeksOfCatchingUp(benchmark::State& state) {
  InhabitedServer inhabited;
  for (auto _ : state) {
    state.PauseTiming();
    DeviceClock::Advance(TimeSpan::Days(14));
    state.ResumeTiming();
    if (inhabited.Ask(GetPlayerProfile{}).error) state.SkipWithError("the server failed");
  }
}
BENCHMARK(TwoWeeksOfCatchingUp)->Unit(benchmark::kMillisecond);

// A whole ranking, as the window asks for it and reads it, when most have won some points. Target: under 2 ms.
void RankingOf100(benchmark::State& state) {
  InhabitedServer inhabited;
  DeviceClock::Advance(TimeSpan::Days(5));
  for (auto _ : state) {
    GetLeaderboard::Answer board;
    if (!FromJson(inhabited.Ask(GetLeaderboard{LEAGUE_SCORES, 100, "", false}).answer, board) ||
        board.entries.size() != 100)
      state.SkipWithError(("only " + std::to_string(board.entries.size()) + " are there").c_str());
  }
}
BENCHMARK(RankingOf100)->Unit(benchmark::kMillisecond);

// From the first scene to the city, without a connection and with one: the difference is what signing in takes. Target:
// under 50 ms.
void StartOfTheGame(benchmark::State& state) {
  std::string folder = std::filesystem::temp_directory_path() / "carvalon-start-bench";
  std::filesystem::remove_all(folder);
  auto start = [&](bool online) {
    Options options;
    options.headless = options.experienced = true;
    options.dataFolder = folder;
    auto game = std::make_unique<Game>(options);
    game->Outside().network.SetUp(online);
    game->Begin();
    for (int i = 0; i < 2000 && (CurrentGame::isStartingUp || !ScreenReader::Find("missions")); ++i) game->Frame();
    if (!ScreenReader::Find("missions")) state.SkipWithError("the city was not reached");
    return game;
  };
  start(true);
  for (auto _ : state) {
    auto game = start(state.range(0) != 0);
    state.PauseTiming();
    game.reset();
    state.ResumeTiming();
  }
  std::filesystem::remove_all(folder);
}
BENCHMARK(StartOfTheGame)->ArgName("online")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
}  // namespace
