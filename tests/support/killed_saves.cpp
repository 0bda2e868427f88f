/*
 * Forks a child that plays or saves without end, kills it after a random time and loads what it
 * left on the disk. KillSaves numbers the saves and has each finished one reported through a pipe,
 * so that the number loaded can be held against the last one reported. KilledGame leaves both the
 * playing and the judging to its caller's functions. What was loaded becomes the current game,
 * which the next child inherits through the fork.
 */
#include "support/killed_saves.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>
#include <thread>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SavedGame.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/files/background.h"
#include "engine/files/files.h"
#include "engine/world/world.h"
#include "support/old_player.h"

namespace {
// The same number stands in both records, and the amounts follow from it.
void Mark(GameData& game, UserInfo& user, int number) {
  game.numOfPayments = user.xp = number;
  for (auto& [name, amount] : game.resources) amount = number;
}

// Looks for the one number that Mark wrote everywhere: a user from save 8 beside a game from save
// 7 gives 8 against 7 and isn't whole.
bool IsWhole(const SavedGame& found) {
  const GameData& game = *found.gameData;
  return !found.isNew && found.userSaveGame->user->xp == game.numOfPayments && game.fighters.size() == 60 &&
         std::all_of(game.resources.begin(), game.resources.end(),
                     [&](const auto& entry) { return entry.second == game.numOfPayments; });
}

void SaveForEver(int reports) {
  World world;
  auto& manager = world.Create("Game").Add<SaveGameManager>();
  for (int number = CurrentGame::gameData->numOfPayments + 1;; ++number) {
    Mark(*CurrentGame::gameData, *CurrentGame::User(), number);
    manager.ForceLocalSave();
    while (manager.IsSaving()) world.Frame(1 / 60.0);
    // Sent only when the manager has stopped saving, and straight into the pipe without a buffer,
    // so the number outlives the kill.
    if (write(reports, &number, sizeof number) != sizeof number) _exit(1);
  }
}

// In a process of its own.
void RunAndKill(const std::function<void()>& play, int microseconds) {
  pid_t child = fork();
  if (child == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // it would play for ever when somebody breaks off the tests
    std::thread(play).join();          // whose ids are new ones in every process
    _exit(0);
  }
  usleep(useconds_t(microseconds));
  kill(child, SIGKILL);
  // The child must be gone before the caller loads, or it could still be writing.
  waitpid(child, nullptr, 0);
}

constexpr int LONGEST_LIFE = 2'000'000;  // microseconds, on the busiest machine
}  // namespace

void KilledGame::Run() const {
  constexpr int DEATHS = 40, MOST_DEATHS = 100;
  std::string before = Files::DataFolder();
  Log::Silence silence;
  Files::SetDataFolder(before + "/" + folder);
  std::mt19937 random(7);
  int longestLife = 150'000;
  for (int i = 0; i < DEATHS || (!hasSeenEnough() && i < MOST_DEATHS); ++i) {
    SavedGame found = SavedGame::Load();
    look(found);
    CurrentGame::gameData = found.gameData;
    CurrentGame::userSaveGame = found.userSaveGame;
    // After the first 40 lives the limit doubles from 0.15 s to 0.3, 0.6 and 1.2 s and then stays
    // at 2 s.
    if (i >= DEATHS) longestLife = std::min(longestLife * 2, LONGEST_LIFE);
    Random::General().Seed(uint32_t(i + 1));
    RunAndKill(play, std::uniform_int_distribution(2000, longestLife)(random));
  }
  CurrentGame::gameData = nullptr;
  CurrentGame::userSaveGame = nullptr;
  Files::SetDataFolder(before);
  EXPECT_TRUE(hasSeenEnough()) << "no life came far enough";
}

KilledSaves KillSaves(int times, const std::string& folder) {
  KilledSaves result;
  std::mt19937 random(7);
  Log::Silence silence;
  Background::SetThreaded(false);  // a fork has no second thread
  Files::SetDataFolder(folder);
  CurrentGame::gameData = MakeOldPlayer();
  CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  int last = CurrentGame::gameData->numOfPayments = 0;
  int longestLife = 150000;  // microseconds; more on a busy machine, until some saves come through
  for (int i = 0; i < times; ++i) {
    int pipes[2];
    if (pipe(pipes) != 0) break;
    RunAndKill([&] { SaveForEver(pipes[1]); }, std::uniform_int_distribution(1000, longestLife)(random));
    // The parent's copy of the writing end has to close first: read sees the end of the pipe only
    // when no writer is left, and would wait for ever.
    close(pipes[1]);
    for (int number; read(pipes[0], &number, sizeof number) == sizeof number; last = number) ++result.saves;
    close(pipes[0]);
    if (result.saves <= i / 4) longestLife = std::min(longestLife * 2, LONGEST_LIFE);

    Files::SetDataFolder(folder);
    SavedGame found = SavedGame::Load();
    ++result.kills;
    if (last == 0 && found.isNew) continue;  // killed before the first save
    // With 7 as the last report, 7 is what should be found and 6 means a lost save. 8 is sound
    // too: that save was complete, but the kill came before its report.
    if (!IsWhole(found))
      ++result.damaged;
    else if (found.gameData->numOfPayments < last)
      ++result.lost;
    else
      result.betweenTwo += found.gameData->numOfPayments > last;
    CurrentGame::gameData = found.gameData;
    CurrentGame::userSaveGame = found.userSaveGame;
    last = found.gameData->numOfPayments;
  }
  return result;
}
