/*
 * Times a whole arena fight of a placed team of four in a campaign match, and reports the average
 * stage time of a fight beside the real time.
 */
#include <benchmark/benchmark.h>

#include "engine/base/random.h"
#include "engine/world/world.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/CampaignMatch.h"

namespace {
// Headless, with clips and AI on both sides. What assets cost once a run is paid before.
void WholeFight(benchmark::State& state) {
  auto* mission = Assets::Load<CampaignMatch>("Matches/CampaignMatches/Campaign_DEFAULT-1_6/Campaign_DEFAULT-1_6");
  double seconds = 0;
  uint32_t seed = 0;
  auto fight = [&] {
    World world;
    // The seed counts up from 1 in each call of the benchmark, so fights differ from one another
    // but their sequence repeats.
    Random::General().Seed(++seed);
    auto match = ArenaFight::Prepare(*mission, MatchDifficulties::NORMAL, seed);
    match->playerInfo->rounds[0] = {};
    match->playerInfo->fighters.clear();
    ArenaFight::PlaceTeam(
        *match, {FighterTypes::SWORD_SHIELD, FighterTypes::DUAL_WEAPON, FighterTypes::SPEAR, FighterTypes::TWO_HANDED},
        match->totalPower / 4, match->lootMetaLevel);
    ArenaFight fought(match);
    fought.Run();
    seconds += fought.Seconds();
  };
  for (int i = 0; i < 5; ++i) fight();
  // The five fights before were only a warm-up, and their stage time must not enter the average.
  seconds = 0;
  for (auto _ : state) fight();
  state.counters["stage_seconds"] = benchmark::Counter(seconds, benchmark::Counter::kAvgIterations);
}
BENCHMARK(WholeFight)->Unit(benchmark::kMillisecond);
}  // namespace
