/*
 * Times the world's machinery without any drawing: a frame of many components, an event with many
 * handlers, and a frame in which routines only wait. What is measured is set up once, and the
 * worlds run one frame before the timing starts.
 */
#include <benchmark/benchmark.h>

#include "engine/world/world.h"

namespace {
struct Walker : Component {
  float walked = 0;
  DESCRIBED_CLASS(Walker)
  void OnFrame() override { walked += Step(); }
};
DESCRIBE(Walker) {
  type.Base<Component>();
  FIELDS(walked);
}

struct Hearer : Mortal {
  int heard = 0;
  void Hear(int by) { heard += by; }
};

// A billion seconds are more than 31 years: neither routine ends during a measurement.
Routine Patient() { co_await Seconds(1e9); }
Routine Asking(const bool* met) {
  co_await Until([met] { return *met; }, 1e9);
}

void FrameOf2000Components(benchmark::State& state) {
  World world;
  for (int i = 0; i < 2000; ++i) world.Create("walker").Add<Walker>();
  world.Frame(STAGE_STEP);
  for (auto _ : state) world.Frame(STAGE_STEP);
}
BENCHMARK(FrameOf2000Components)->Unit(benchmark::kMillisecond);

void Raise10000Handlers(benchmark::State& state) {
  std::vector<Hearer> hearers(10000);
  Event<int> event;
  for (Hearer& h : hearers) event.Add(&h, &Hearer::Hear);
  for (auto _ : state) event.Raise(1);
}
BENCHMARK(Raise10000Handlers)->Unit(benchmark::kMillisecond);

void FrameOf1000WaitingRoutines(benchmark::State& state) {
  World world;
  bool met = false;
  for (int i = 0; i < 1000; ++i) {
    auto& owner = world.Create("owner").Add<Walker>();
    // Half of them wait for a time, the others for a condition that stays false.
    owner.StartRoutine(i % 2 ? Patient() : Asking(&met));
    owner.SetEnabled(false);
  }
  world.Frame(STAGE_STEP);
  for (auto _ : state) world.Frame(STAGE_STEP);
}
BENCHMARK(FrameOf1000WaitingRoutines)->Unit(benchmark::kMillisecond);
}  // namespace
