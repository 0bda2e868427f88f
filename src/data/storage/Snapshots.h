#pragma once
#include "engine/base/date.h"
#include "engine/base/ref.h"

// The whole game as a short text, handed to the online layer every few hours.
class Snapshots : public Mortal {
 public:
  static constexpr double HOURS_BETWEEN_SNAPSHOTS = 6;
  static constexpr const char* NEXT_SNAPSHOT_KEY = "NEXT_SNAPSHOT";

  void Load();
  void SetNextSnapshot(bool addDelta);
  void SendSnapshot(bool sendNow = false);

 private:
  DateTime nextSnapshot_;
};
