#pragma once
#include "engine/base/type.h"

// Reminders on the player's desktop, through the notification service of his session. Those that are left in the data
// folder are shown by a small process of their own (--remind), which outlives the game and ends with the last of them,
// or as soon as the folder has others or none.
namespace DesktopReminders {
struct Reminder {
  int64_t at = 0;  // seconds since the machine's start, which no clock moves
  std::string title, body;
  DESCRIBED(Reminder)
};

bool IsThere();       // whether the session shows notifications; may take two seconds
bool OpenSettings();  // where the player allows them; false on a desktop without a known page for it
bool Show(const Reminder& reminder, const std::string& icon);  // a picture's path, or none
void CloseShown();                                             // in this session, by whatever run of the game
std::string IconIn(const std::string& folder);                 // where the game leaves its own
void Leave(const std::string& folder, std::vector<Reminder> reminders);
void TakeBack(const std::string& folder);
int Keep(const std::string& folder);  // the process's own work
}  // namespace DesktopReminders
