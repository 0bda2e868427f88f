#include <benchmark/benchmark.h>

#include <filesystem>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/serialization/CompactSave.h"
#include "data/storage/GameFile.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SavedGame.h"
#include "engine/files/background.h"
#include "engine/files/files.h"
#include "engine/world/world.h"
#include "support/killed_saves.h"
#include "support/old_player.h"

namespace {
// A folder of its own, with the save of someone who has played for ten months.
struct OldSave {
  OldSave() {
    Files::SetDataFolder(folder);
    CurrentGame::gameData = MakeOldPlayer();
    CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
    manager.ForceLocalSave();
    Finish();
  }
  ~OldSave() { std::filesystem::remove_all(folder); }
  // Waits before each frame: in an empty world, 100 seconds of them, for which the manager is patient, go by before the
  // disk has answered.
  void Finish() {
    while (manager.IsSaving()) {
      Background::WaitForAll();
      world.Frame(1 / 60.0);
    }
  }
  std::string folder = std::filesystem::temp_directory_path() / "carvalon-save-bench";
  World world;
  SaveGameManager& manager = world.Create("Game").Add<SaveGameManager>();
};

// What a save takes of the main thread. Target: under 4 ms.
void SaveOnTheMainThread(benchmark::State& state) {
  OldSave save;
  for (auto _ : state) {
    save.manager.ForceLocalSave();
    save.world.Frame(1 / 60.0);  // takes the text of the records at its end
    state.PauseTiming();
    save.Finish();
    state.ResumeTiming();
  }
  state.counters["bytes"] = double(std::filesystem::file_size(GameFile::Path()));
}
BENCHMARK(SaveOnTheMainThread)->Unit(benchmark::kMillisecond)->Iterations(100);

// What a start takes to load and check the save, from the first file and from the encrypted ones. Target: under 60 ms.
void LoadAtTheStart(benchmark::State& state) {
  OldSave save;
  if (state.range(0)) Files::Delete(GameFile::Path());
  for (auto _ : state)
    if (SavedGame::Load().isNew) state.SkipWithError("nothing was found");
}
BENCHMARK(LoadAtTheStart)->ArgName("encrypted")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

// The same game as the short text that travels in messages, written and read.
void ShortText(benchmark::State& state) {
  auto game = MakeOldPlayer();
  std::string text;
  for (auto _ : state) {
    text = CompactSave::Serialize(*game);
    GameData read;
    if (!CompactSave::Deserialize(text, read)) state.SkipWithError("the text can't be read");
  }
  state.counters["bytes"] = double(text.size());
}
BENCHMARK(ShortText)->Unit(benchmark::kMillisecond);

// 500 saving processes killed at random moments.
void KilledWhileSaving(benchmark::State& state) {
  std::string folder = std::filesystem::temp_directory_path() / "carvalon-kill-bench";
  KilledSaves result;
  for (auto _ : state) result = KillSaves(500, folder);
  Background::SetThreaded(true);
  std::filesystem::remove_all(folder);
  state.counters["saves"] = result.saves;
  state.counters["hitOnTheWay"] = result.betweenTwo;
  state.counters["lost"] = result.lost;
  state.counters["damaged"] = result.damaged;
  if (result.kills != 500 || result.lost || result.damaged) state.SkipWithError("a save was lost");
}
BENCHMARK(KilledWhileSaving)->Iterations(1)->Unit(benchmark::kSecond);
}  // namespace
