/*
 * Reads the machine's uptime, the id of its current start and the moment of that start, in ticks
 * of 100 nanoseconds.
 */
#include "engine/base/machine_clock.h"

#include <chrono>
#include <ctime>
#include <fstream>

TimeSpan MachineClock::SinceStart() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return TimeSpan{int64_t(time.tv_sec) * TimeSpan::PER_SECOND + time.tv_nsec / 100};
}

std::string MachineClock::StartId() {
  std::string id;
  std::ifstream("/proc/sys/kernel/random/boot_id") >> id;
  return id;
}

DateTime MachineClock::StartTime() {
  static const DateTime start = [] {
    auto now = std::chrono::system_clock::now().time_since_epoch();
    int64_t ticks = std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100;
    // Now less the uptime: 1000 s after 1970 with 300 s of uptime gives 700 s.
    return DateTime(1970, 1, 1) + TimeSpan{ticks} - SinceStart();
  }();
  return start;
}
