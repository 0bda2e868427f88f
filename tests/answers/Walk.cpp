/*
 * Sends a player along a road while answers of the server go wrong, then checks that nothing was
 * lost or doubled. Walk::Along copies a city and forks one process after another; they share only
 * the folder, where the state of the walk is kept as JSON. One life walks the road, uploads the
 * city and compares game and server, and a later one compares what the game loads at its next
 * start. The exit code tells the parent whether another life follows.
 */
#include "Walk.h"

#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <filesystem>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/serialization/QevSerializator.h"
#include "data/storage/SaveGameManager.h"
#include "engine/files/files.h"
#include "engine/files/json.h"
#include "online/PackedSave.h"
#include "online/QevOnlineManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/league/server/LeagueRequests.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/StatisticRequests.h"

DESCRIBE(Walk) { FIELDS(answers, has, faults, now, seconds, hasDied, hasArrived); }

namespace {
namespace fs = std::filesystem;
using Lines = std::vector<std::string>;

// What no lost answer may change. The mines go on while he waits for it.
Lines Belongings(const GameData& game) {
  Lines all = WhatMustHold::Belongings(game);
  // The blank after each name belongs to the match: "GOLD 120" is dropped, while a line that
  // merely begins with the same letters stays.
  std::erase_if(all, [](const std::string& line) {
    return std::ranges::any_of(std::array{"GOLD ", "WOOD ", "STONE ", "IRON "},
                               [&](const char* mined) { return line.starts_with(mined); });
  });
  all.push_back("presents " + std::to_string(game.pendingRewardsFromGifts.size()));
  all.push_back("purchases " + std::to_string(game.grantedTransactions.size()));
  if (game.GetImVIP()) all.push_back("a patron's time");
  return all;
}

// Its lines must be worded exactly like those of OnServer, since Compare knows them only as text.
Lines InGame() {
  Lines all = Belongings(*CurrentGame::gameData);
  all.push_back("the name " + CurrentGame::User()->GetUserName());
  all.push_back("the clan " + (Clan::HasClan() ? Clan::Current()->teamName : "none"));
  all.push_back("points in the league " + std::to_string(MultiplayerManager::Instance->Score()));
  return all;
}

Lines OnServer(PatientPlayer& player) {
  auto data = player.AskServer(GetUserData{"", {QevOnlineManager::SAVE_KEY}}).data;
  auto game = QevSerializator<GameData>::Deserialize(PackedSave::Unpack(data[QevOnlineManager::SAVE_KEY]));
  if (!game) return {"no city"};
  Lines all = Belongings(*game);
  all.push_back("the name " + player.AskServer(GetPlayerProfile{CurrentGame::UserId()}).player.name);
  auto clan = player.AskServer(GetMyClan{}).clan;
  all.push_back("the clan " + (clan ? clan->teamName : "none"));
  all.push_back("points in the league " + std::to_string(player.AskServer(GetLeague{}).score));
  return all;
}

bool Upload(PatientPlayer& player) {
  std::optional<bool> works;
  Scope scope;
  // The handler is added before the upload starts, so an early result isn't missed. An empty
  // `works` means no answer yet, and running out of time counts as failure.
  SaveGameManager::Instance->UploadCompleteHandler.Add(&scope, [&](bool success) { works = success; });
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
  return player.Until([&] { return works.has_value(); }) && *works;
}

// One of the processes in which he lives, so that a death is a real one.
class Life {
 public:
  // The values are exit codes of the process: 0 for DONE, 1 for GOES_ON.
  enum End { DONE, GOES_ON };  // in another one

  Life(const Road& road, const Trouble& trouble, std::string folder)
      : road_(road), trouble_(trouble), folder_(std::move(folder)), walk_(Read(folder_)) {}

  static Walk Read(const std::string& folder) {
    Walk walk;
    if (auto text = Files::Read(folder + "/walk")) FromJson(*text, walk);
    return walk;
  }

  End Live() {
    Log::Silence silence;
    // The clock is set before the game exists, so that it starts at the hour when the last life
    // ended.
    DeviceClock::Set(walk_.now);
    Options options;
    options.headless = options.experienced = true;
    options.dataFolder = folder_ + "/data";
    Game game(options);
    game.Begin();
    Fate fate;
    fate.serverDelay = trouble_.serverDelay;
    PatientPlayer player(game, fate, folder_, [&] {
      LookAwayInTime(game, player);
      DieInTime(game);
    });
    End end = DONE;
    try {
      player.Need("his city", WhatMustHold::IsHome);
      player.GoHome();
      end = walk_.hasArrived ? LookAgain() : Go(game, player);
    } catch (const PatientPlayer::Stuck& stuck) {
      // `end` is still DONE here, so getting stuck ends the walk and no further life follows.
      walk_.faults.push_back(stuck.what());
      Files::Write(folder_ + "/screen", WhatMustHold::Where() + "\n" + ScreenReader::Describe());
    }
    walk_.faults.insert(walk_.faults.end(), player.faults.begin(), player.faults.end());
    Write();
    return end;
  }

 private:
  End Go(Game& game, PatientPlayer& player) {
    constexpr double TO_COME_IN = 60;  // seconds, for what was under way when he died
    // After a death neither the preparation nor the mishaps are repeated; he only waits, goes home
    // and walks again.
    if (walk_.hasDied) {
      player.Pass(TO_COME_IN);
      player.GoHome();
    } else {
      if (road_.prepare) road_.prepare(player);
      player.GoHome();
      // Set only now, so that the preparation runs without mishaps.
      game.Outside().Expect(trouble_.mishaps);
    }
    // From here on LookAwayInTime can act, which does nothing while this is empty.
    begunAt_ = game.Age();
    road_.walk(player);
    player.Pass(1);
    walk_.seconds = game.Age() - *begunAt_;
    // If he died, the answers were already written down at his death, and this process has a count
    // of its own.
    if (!walk_.hasDied) walk_.answers = game.Outside().Counted();
    game.Outside().Expect({});
    player.Check();
    player.Pass(PatientPlayer::LONGEST_ANSWER);  // nothing says any longer that it waits
    player.Check();
    player.GoHome();
    if (!Upload(player) && !Upload(player)) throw PatientPlayer::Stuck("his city does not reach the server");
    walk_.has = InGame();
    Compare("the game", walk_.has, "the server", OnServer(player));
    walk_.hasArrived = true;
    return GOES_ON;
  }

  End LookAgain() {
    Compare("he", walk_.has, "his next start", InGame());
    return DONE;
  }

  void Compare(const std::string& one, const Lines& its, const std::string& other, const Lines& others) {
    // Both directions are needed to find what is missing and what is too much. With 3 points in
    // the game and 0 on the server, two faults are noted, one for each side's line.
    for (auto& [who, all, rest] : {std::tuple(one, its, others), std::tuple(other, others, its)})
      for (const std::string& line : all)
        if (std::ranges::count(rest, line) == 0) walk_.faults.push_back("only " + who + " has " + line);
  }

  void LookAwayInTime(Game& game, PatientPlayer& player) {
    if (!trouble_.away || walk_.hasDied || hasBeenAway_ || !begunAt_ || game.Age() < *begunAt_ + trouble_.away->at)
      return;
    // Set before the wait below, because that wait calls onFrame_ and so comes back into this
    // method; otherwise he would sleep again and again.
    hasBeenAway_ = true;
    game.Sleep(trouble_.away->lasts);
    player.Until([] { return !CurrentGame::isStartingUp; });  // he sees that the game finds its server again
  }

  void DieInTime(Game& game) {
    constexpr double A_MOMENT = 1;  // seconds; what is repeated by itself has not been yet
    if (!trouble_.isDeadly || walk_.hasDied) return;
    // With `away` he dies after his absence, otherwise once as many answers are counted as the
    // first mishap names. A deadly trouble without `away` therefore needs at least one mishap.
    if (trouble_.away ? !hasBeenAway_ : game.Outside().Counted().size() < trouble_.mishaps[0].answer) return;
    if (!diesAt_) diesAt_ = game.Age() + A_MOMENT;
    if (game.Age() < *diesAt_) return;
    walk_.hasDied = true;
    walk_.answers = game.Outside().Counted();
    // The state has to be on disk before _exit, which ends the process without running
    // destructors, so the game gets no chance to save in an orderly way.
    Write();
    _exit(GOES_ON);
  }

  void Write() {
    walk_.now = DeviceClock::UtcNow();
    Files::Write(folder_ + "/walk", ToJson(walk_));
  }

  const Road& road_;
  const Trouble& trouble_;
  const std::string folder_;
  Walk walk_;
  std::optional<double> begunAt_, diesAt_;  // by the game's age
  bool hasBeenAway_ = false;
};
}  // namespace

Walk Walk::Along(const Road& road, const Trouble& trouble, const std::string& city, const std::string& folder) {
  constexpr unsigned LONGEST_LIFE = 300;  // seconds of real time; then the game hangs
  fs::remove_all(folder);
  fs::create_directories(folder);
  fs::copy(city, folder + "/data", fs::copy_options::recursive);
  Files::Write(folder + "/walk", ToJson(Walk{.now = DateTime(Fate().now, DateKind::Utc)}));
  int status = Life::GOES_ON;
  do {
    pid_t child = fork();
    if (child == 0) {
      // The alarm's signal kills a game that hangs. Then WIFEXITED is false, the loop ends and the
      // death is noted as a fault.
      alarm(LONGEST_LIFE);
      _exit(Life(road, trouble, folder).Live());
    }
    waitpid(child, &status, 0);
  } while (WIFEXITED(status) && WEXITSTATUS(status) == Life::GOES_ON);
  // The child changed only its own memory, so the parent reads the result from the folder.
  Walk walk = Life::Read(folder);
  if (!WIFEXITED(status) || WEXITSTATUS(status) != Life::DONE)
    walk.faults.push_back("the game died with " + std::to_string(status));
  return walk;
}
