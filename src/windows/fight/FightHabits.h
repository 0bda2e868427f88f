#pragma once
#include "engine/files/preferences.h"

// How the player likes to watch fights: as he has left it in one, it is in all that follow.
namespace FightHabits {
constexpr const char *FAST = "FIGHT_IS_FAST", *AUTO = "FIGHT_IS_AUTOMATIC";
inline bool Has(const char* habit) { return Preferences::GetInt(habit) != 0; }
inline void Keep(const char* habit, bool on) { Preferences::SetInt(habit, on); }
}  // namespace FightHabits
