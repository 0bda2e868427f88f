/*
 * Measures how fast a large described structure is turned into JSON text and back. Both benchmarks
 * start from the same generated game of 13000 items and 2000 resources, made before the timing
 * begins. Writing counts the bytes it produced, and reading counts the length of its text once per
 * pass, so both report a throughput.
 */
#include <benchmark/benchmark.h>

#include "engine/base/date.h"
#include "engine/base/random.h"
#include "engine/files/json.h"

// A record of the size and make-up of a long game's: identifiers, counts, stats, dates, nested lists and maps.
namespace {
struct BenchSkill {
  std::string id;
  int level = 0;
  float value = 0;
  DESCRIBED(BenchSkill)
};
DESCRIBE(BenchSkill) { FIELDS(id, level, value); }

struct BenchItem {
  std::string infoPath;
  int64_t uid = 0;
  int rarity = 0;
  bool isNew = false;
  double progress = 0;
  DateTime creationDate;
  std::vector<BenchSkill> skills;
  DESCRIBED(BenchItem)
};
DESCRIBE(BenchItem) { FIELDS(infoPath, uid, rarity, isNew, progress, creationDate, skills); }

struct BenchGame {
  std::vector<BenchItem> items;
  std::map<std::string, int> resources;
  DESCRIBED(BenchGame)
};
DESCRIBE(BenchGame) { FIELDS(items, resources); }

BenchGame MakeGame() {
  // The fixed seed gives the same game at each call, so writing and reading work on equal data and
  // runs can be compared.
  Random random(3);
  BenchGame game;
  game.items.resize(13000);
  for (BenchItem& item : game.items) {
    item.infoPath = "EquipableItems/ONEHAND/Sword Rust RK" + std::to_string(random.Range(1, 9));
    // The cast comes before the shift, so that the upper bits have room in 64 bits.
    item.uid = int64_t(random.Next()) << 20;
    item.rarity = random.Range(0, 5);
    item.progress = random.Value();
    item.creationDate = DateTime(2026, 1, 1, 0, 0, 0, DateKind::Utc).AddSeconds(random.Range(0, 1 << 25));
    for (int i = random.Range(1, 6); i > 0; --i)
      item.skills.push_back({"BackstabMasterPassiveSkill", random.Range(0, 4), random.Range(0.0f, 2.0f)});
  }
  for (int i = 0; i < 2000; ++i) game.resources["RESOURCE_" + std::to_string(i)] = random.Range(0, 100000);
  return game;
}

void JsonWrite(benchmark::State& state) {
  BenchGame game = MakeGame();
  size_t bytes = 0;
  // Adding up the sizes also puts each result to use.
  for (auto _ : state) bytes += ToJson(game).size();
  state.SetBytesProcessed(int64_t(bytes));
}
BENCHMARK(JsonWrite)->Unit(benchmark::kMillisecond);

void JsonRead(benchmark::State& state) {
  std::string text = ToJson(MakeGame());
  state.counters["MB"] = double(text.size()) / 1e6;
  for (auto _ : state) {
    // A new game each time, so reading fills empty containers. Building and destroying it is part
    // of the measured time.
    BenchGame game;
    // A failed read marks the benchmark as an error, so that its time is not taken for a result.
    if (!FromJson(text, game)) state.SkipWithError("does not read");
  }
  state.SetBytesProcessed(int64_t(text.size()) * state.iterations());
}
BENCHMARK(JsonRead)->Unit(benchmark::kMillisecond);
}  // namespace
