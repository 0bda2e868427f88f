/*
 * Draws a day's fights from a weighted pool and passes them on as a chain of stages.
 * ConfigureEvent checks the assets and the tag, begins a joined run anew when the day has changed,
 * and seeds the draws from event and day. Then the raffle picks modes until the day's effort is
 * covered, and GetRandomChainedMatch writes each as a stage with its enemies spelled out one by
 * one. LiveMatchesFixedConfigurator makes the matches from that. The seeding must come before the
 * raffle, or the fights would change from call to call.
 */
#include "rules/events/LiveMatchesRandomConfigurator.h"

#include "core/chance/DependentRandom.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/events/LiveMatchesFixedConfigurator.h"
#include "rules/gladiators/models/SkinManager.h"

using Stage = SerializableChainedMatch::Stage;
using StageCombat = SerializableChainedMatch::StageCombat;

// With an event seed of 5, day 0 gives 5 and day 2 gives 5 + 2 * 999999 = 2000003. The sum is
// unsigned, so large values and negative days wrap around instead of overflowing.
uint32_t LiveMatchesRandomConfigurator::GetSeed(const SerializableLiveMatchesRandom& matches,
                                                const SerializableLiveEvent& event) {
  constexpr uint32_t A_DAY = 999999;
  return uint32_t(event.GetEventSeed()) + uint32_t(matches.GetCurrentDayIndex(event)) * A_DAY;
}

// Three rounds weigh 3 * 0.5 = 1.5, a random match 1. A mode of another type is logged and weighs
// 1 too.
float LiveMatchesRandomConfigurator::GetCombatEffort(const CombatModeSO& mode) {
  if (auto* rounds = dynamic_cast<const RoundsCombatMode*>(&mode))
    return float(rounds->rounds.size()) * ROUND_EFFORT_MULTIPLIER;
  if (!dynamic_cast<const RandomCombatMode*>(&mode))
    Log::Error("[ERROR] Unrecognized CombatMode type: {0}", mode.GetType().name);
  return RANDOM_MATCH_EFFORT_MULTIPLIER;
}

LiveMatchesRandomConfigurator::Modes LiveMatchesRandomConfigurator::GetDailyCombatsRaffle(
    const SerializableLiveMatchesRandom& matches) {
  const auto& pool = matches.SeasonCombats->availableCombats;
  float effort = 0, wanted = float(matches.m_dailyCombats);
  std::vector<float> weights;
  for (const auto& entry : pool) weights.push_back(std::max(0.0f, entry.weight));
  bool isEmpty = std::ranges::none_of(weights, [](float weight) { return weight > 0; });
  std::vector<int> fails(pool.size());
  Modes drawn;
  // Rejected draws count as well, so the limit also ends a raffle in which nothing fits any more.
  // What was drawn until then is still returned.
  for (int draws = 0; effort < wanted; ++draws) {
    if (draws == MOST_DRAWS || isEmpty) {
      Log::Error("[ERROR] GetDailyCombatsRaffle fails, the dailyEffort:{0} wasn't covered.", effort);
      break;
    }
    int index = Zuv::DependentRandom::WhatProcked(fails, weights, Random::General().Value());
    const CombatModeSO* mode = pool[size_t(index)].combatMode.Get();
    // An entry without a mode gets a sum above the limit in the next line, so it is always passed
    // over. The day may be exceeded by 1 at most: with 3 wanted and 2.5 reached, a random match
    // makes 3.5 and ends the raffle, while four rounds would make 4.5 and are drawn again.
    float more = mode ? effort + GetCombatEffort(*mode) : wanted + 2;
    if (more > wanted + 1) continue;
    drawn.push_back(mode);
    effort = more;
  }
  return drawn;
}

namespace {
// The mode's own enemies, with names and the stage's colours; none where they are up to chance.
StageCombat MakeCombat(const CombatLevelPreset* preset, const SerializableLiveMatchesRandom& matches) {
  // combatPreset stays empty on purpose of the path it takes later:
  // LoadAndConfigureCombatLevelPreset then builds a new preset with one position per fighter
  // listed here. Without a preset the fighters stay empty too, and it returns null with success.
  StageCombat combat;
  if (preset)
    for (const auto& position : preset->fighterPositions) {
      auto& fighter = combat.stageFighters.emplace_back();
      // Without the first flag the fixed configurator would pass over the fighter; each of the
      // others lets Override take one of the values below.
      fighter.useThisAndNotFromPreset = fighter.overrideFighterPreset = fighter.overrideName =
          fighter.overrideFighterType = fighter.overrideIsABoss = fighter.overrideScale = true;
      fighter.fighterPreset = matches.m_fighterPresetsPath + position.fighterPreset->name;
      fighter.nameOverride = matches.GetRandomFighterName();
      fighter.fighterTypeOverride = position.type;
      fighter.isBoss = position.isBoss;
      fighter.scaleOverride = position.fighterScale;
    }
  return combat;
}
}  // namespace

std::shared_ptr<SerializableChainedMatch> LiveMatchesRandomConfigurator::GetRandomChainedMatch(
    const Modes& modes, const SerializableLiveMatchesRandom& matches) {
  auto chain = std::make_shared<SerializableChainedMatch>();
  chain->chainedType = ChainedType::SEASON;
  for (const CombatModeSO* mode : modes) {
    Stage& stage = chain->stages.emplace_back();
    ScenarioTrapPreset* traps = nullptr;
    int index = -1;
    if (auto* random = dynamic_cast<const RandomCombatMode*>(mode)) {
      stage.matchMode = MatchMode::RANDOM;
      stage.combats = {MakeCombat(random->enemiesPreset.Get(), matches)};
      traps = random->GetRandomTrapPreset(index);
    } else if (auto* rounds = dynamic_cast<const RoundsCombatMode*>(mode)) {
      stage.matchMode = MatchMode::ROUNDS;
      for (const RoundParameters& round : rounds->rounds)
        stage.combats.push_back(MakeCombat(round.enemiesPreset.Get(), matches));
      traps = rounds->GetRandomTrapPreset(index);
    }
    if (traps) stage.trapPreset = traps->name;
    stage.scene = matches.m_scenario;
    stage.isCheckpoint = true;
    stage.customLootTables = {matches.m_startTablePath};
    stage.extraFixedRewards = matches.m_extraFixedRewardsRandomMatches;
    if (auto* skin = matches.GetRandomSkinConfig())
      stage.stageSkinConfigColorOverride = matches.m_fighterSkinsPath + skin->name;
  }
  return chain;
}

namespace {
// What was won stays, and so do lives; only the stages begin anew.
void BeginDay(LiveEventData& run, int day, int hqLevel) {
  std::string today = std::to_string(day);
  auto played = run.GetExtraData(LiveEventData::LAST_PLAYED_DAY);
  // The old day is fetched above, before this writes today over it.
  run.RegisterExtraData(LiveEventData::LAST_PLAYED_DAY, today);
  // A run with no day on record has just begun and is only marked. One marked "3" begins anew on
  // day 4, but a second call on day 4 changes nothing.
  if (!played || *played == today) return;
  run.playerHqLevelWhenJoined = hqLevel;
  run.generationDataForSnapshots.reset();
  run.isCompleted = false;
  run.stageIndex = -1;
}
}  // namespace

std::shared_ptr<SerializableChainedMatch> LiveMatchesRandomConfigurator::ConfigureEvent(
    SerializableLiveMatchesRandom& matches, const SerializableLiveEvent& event) {
  // The assets and the tag are both checked before giving up, so the log can name both troubles at
  // once.
  bool works = matches.ConfigureAssets();
  if (event.m_tag.empty()) Log::Error("[ERROR] The live event tag is empty ");
  if (!works || event.m_tag.empty()) {
    Log::Error("[ERROR] The event: {0} couldn't be configured. See the console for more details", event.id);
    return nullptr;
  }
  GameData& game = *CurrentGame::gameData;
  int hqLevel = game.GetHqLevel();
  // The run's data is touched only once this event is known to be in the saved game.
  if (game.IsEventAlreadyAdded(event.GetEventDataID())) {
    int joinedAt = game.liveEventData->playerHqLevelWhenJoined;
    // A negative day leaves the run as it is.
    if (int day = matches.GetCurrentDayIndex(event); day >= 0) BeginDay(*game.liveEventData, day, hqLevel);
    // A recorded level of 0 counts as none, and the current one stands.
    if (joinedAt) hqLevel = joinedAt;
  }
  SeededDraws today(GetSeed(matches, event));
  auto chain = GetRandomChainedMatch(GetDailyCombatsRaffle(matches), matches);
  // The skin and the restrictions stay empty and the rating modifier stays 1, so colours can come
  // only from the stages.
  LiveMatchesFixedConfigurator::Source source{event.GetEventDataID(), event.m_titleKey};
  return LiveMatchesFixedConfigurator::Get().ConfigureEvent(*chain, source, hqLevel) ? chain : nullptr;
}
