#pragma once
#include "app/Options.h"
#include "rules/matches/ArenaFight.h"

// --fight and --from: one fight without a window, and a log of what happened in it.
class FightRun {
 public:
  explicit FightRun(const Options& options) : options_(options) {}
  int Run();  // 0 when it came to its end, and as recorded

 private:
  ArenaFight Begin(std::vector<std::string>& diary) const;
  Options options_;
};
