#pragma once
#include "engine/base/date.h"

class MultiplayerEvent;

// What the player can do in an event now.
struct EventStanding {
  enum class Phase {
    Hidden,             // nobody knows of it yet
    Preview,            // it begins later
    PasswordProtected,  // a word opens it
    ConfigureDefense,   // the defence for this season is missing
    ReadyToFight,
    HasError,
    Ended
  };
  Phase phase = Phase::Hidden;
  std::string reason;       // the key of what stands against a fight
  DateTime until;           // the beginning or the end; unset where there is none
  bool isDefended = false;  // for this season
  static EventStanding Of(const MultiplayerEvent& event, DateTime serverTime);
  // Also to whoever has fought as often as it allows.
  bool IsOpen() const {
    return phase == Phase::ConfigureDefense || phase == Phase::ReadyToFight || phase == Phase::HasError;
  }
};
