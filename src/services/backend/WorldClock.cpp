/*
 * Lets each registered feature catch up with the clock, step by step, and writes down how far it
 * came. Step numbers follow from the time alone, so the table can tell after a restart what was
 * missed.
 */
#include "services/backend/WorldClock.h"

#include "engine/base/log.h"
#include "services/backend/BackendServer.h"

namespace {
constexpr int64_t A_DAY = 24 * 60 / WorldStep::MINUTES;
const BackendTable worldClock("CREATE TABLE IF NOT EXISTS clock (feature TEXT PRIMARY KEY, step INTEGER NOT NULL)");

// The same on every machine.
uint32_t SeedOf(const std::string& feature, int64_t step) {
  uint32_t seed = 2166136261u;
  for (unsigned char c : feature + std::to_string(step)) seed = (seed ^ c) * 16777619u;
  return seed;
}
}  // namespace

std::map<std::string, BackendStep::Live>& BackendStep::All() {
  static std::map<std::string, Live> all;
  return all;
}

void WorldClock::LiveUntil(DateTime now) {
  int64_t step = now.ticks / TimeSpan::Minutes(WorldStep::MINUTES).ticks;
  // Within the same ten minutes there is nothing to do, and the table is not asked.
  if (step == last_) return;
  for (auto& [feature, live] : BackendStep::All()) Live(feature, live, step);
  last_ = step;
}

void WorldClock::Live(const std::string& feature, BackendStep::Live live, int64_t until) {
  int64_t from = until - 1;  // a new feature begins now
  data_.Each("SELECT step FROM clock WHERE feature = ?", {feature},
             [&](const Database::Row& row) { from = std::max(row.Integer(0), until - MOST_STEPS); });
  // A lead of up to 144 steps is waited out. With 1000 kept, step 900 does nothing, while step 800
  // begins anew from 799 and lives one step.
  if (from > until + A_DAY) from = until - 1;  // the clock was wrong then
  if (from >= until) return;
  try {
    data_.Together([&] {
      for (int64_t i = from + 1; i <= until; ++i) {
        WorldStep step{data_, i, WorldStep::TimeOf(i), i == until, Random(SeedOf(feature, i))};
        live(step);
      }
      Keep(feature, until);
    });
  } catch (const std::exception& e) {
    Log::Error("[ERROR] The world's {0} stood still: {1}", feature, e.what());
    // Otherwise the same steps would be tried again, and could fail again, at every new step.
    Keep(feature, until);
  }
}

void WorldClock::Keep(const std::string& feature, int64_t step) {
  data_.Run("INSERT OR REPLACE INTO clock VALUES (?, ?)", {feature, step});
}
