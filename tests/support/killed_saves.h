#pragma once
#include <functional>
#include <string>

struct SavedGame;

// A game that plays in a folder of its own, is killed at a random moment, and goes on with what it has saved, again and
// again. A busy machine comes less far in each life: there it lives longer, and more often, until enough was seen.
struct KilledGame {
  std::string folder;
  std::function<void()> play;            // without an end
  std::function<void(SavedGame&)> look;  // at what each start finds
  std::function<bool()> hasSeenEnough;
  void Run() const;
};

// Starts a process that saves without pause, kills it at a random moment, and looks at what the next start finds; again
// and again in one folder.
struct KilledSaves {
  int kills = 0;
  int saves = 0;       // that were reported as done
  int lost = 0;        // the next start found an older save than the last one reported
  int damaged = 0;     // or none, or records that were never together
  int betweenTwo = 0;  // kills that hit a save on its way
};
KilledSaves KillSaves(int times, const std::string& folder);
