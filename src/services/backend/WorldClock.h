#pragma once
#include "engine/base/date.h"
#include "engine/base/random.h"
#include "engine/files/database.h"

// Ten minutes of the world, as one feature lives through them.
struct WorldStep {
  static constexpr int MINUTES = 10;
  static DateTime TimeOf(int64_t number) { return DateTime(number * TimeSpan::Minutes(MINUTES).ticks, DateKind::Utc); }
  Database& data;
  int64_t number;  // since the year 1
  DateTime time;   // at its end
  bool isLast;     // time has been caught up with: what follows from the time alone is written only now
  Random chance;   // from the step's number and the feature's name
};

// What goes on in the world without any player, registered where its feature is:
//
//   const BackendStep chat("chat", [](WorldStep& step) { if (step.chance.Chance(0.05f)) ... });
//
// A feature lives through its steps in order before the next request is served, at most two weeks back.
struct BackendStep {
  using Live = void (*)(WorldStep&);
  BackendStep(const std::string& feature, Live live) { All()[feature] = live; }
  static std::map<std::string, Live>& All();
};

// Keeps how far each feature has lived. One that fails loses that time and leaves the others alone.
class WorldClock {
 public:
  static constexpr int64_t MOST_STEPS = 14 * 24 * 60 / WorldStep::MINUTES;
  static inline const DateTime BEGINNING{2026, 1, 1, 0, 0, 0, DateKind::Utc};
  explicit WorldClock(Database& data) : data_(data) {}
  void LiveUntil(DateTime now);

 private:
  void Live(const std::string& feature, BackendStep::Live live, int64_t until);
  void Keep(const std::string& feature, int64_t step);
  Database& data_;
  int64_t last_ = -1;
};
