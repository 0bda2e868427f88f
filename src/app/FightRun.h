#pragma once
#include "app/Options.h"

// --fight and --from: one fight without a window, and a log of what happened in it.
class FightRun {
 public:
  explicit FightRun(const Options& options) : options_(options) {}
  int Run();

 private:
  Options options_;
};
