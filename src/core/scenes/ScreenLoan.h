#pragma once
#include "engine/base/event.h"

// The store and adverts may take the whole screen. Whoever raises this before he hands it over lets the player come
// back to a game that does not start up anew.
struct ScreenLoan {
  static Event<> OnLent;
};
