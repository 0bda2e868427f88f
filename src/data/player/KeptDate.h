#pragma once
#include "engine/base/date.h"

// A date of the saved game: since when something counts, or until when it lasts. Written by a clock that was ahead, it
// would hold the player up until that day.
struct KeptDate {
  DateTime& date;
  TimeSpan longest{};  // that it can still last; none for what has begun
  void PutRight(DateTime now) const { date = std::min(date, now + longest); }
};
