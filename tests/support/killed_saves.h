#pragma once
#include <functional>
#include <string>

// Runs it in a process of its own, for as long as it lives, and kills that after so many microseconds.
void RunAndKill(const std::function<void()>& play, int microseconds);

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
