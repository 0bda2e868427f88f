#include <benchmark/benchmark.h>

#include "engine/base/log.h"

// The table stands alone: what the measured players and worlds would say goes nowhere.
int main(int count, char** arguments) {
  Log::Silence silence;
  benchmark::Initialize(&count, arguments);
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
  benchmark::RunSpecifiedBenchmarks();
  benchmark::Shutdown();
}
