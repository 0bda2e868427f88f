#pragma once
#include "engine/base/date.h"
#include "rules/events/SerializableCarnival.h"

// The carnival that the player can go to now, whatever event brings it.
struct Carnival {
  std::shared_ptr<const SerializableCarnival> record;  // none: no carnival
  DateTime end;

  static Carnival Get();
  explicit operator bool() const { return record != nullptr; }
  double GetSecondsLeft() const;  // never below 0
};
