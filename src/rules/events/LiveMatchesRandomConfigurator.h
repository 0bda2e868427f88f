#pragma once
#include "rules/events/SerializableLiveEvent.h"

// Draws the stages of an event that has others every day: the same all day, whoever asks and however often.
class LiveMatchesRandomConfigurator {
 public:
  static constexpr float ROUND_EFFORT_MULTIPLIER = 0.5f, RANDOM_MATCH_EFFORT_MULTIPLIER = 1;
  static constexpr int MOST_DRAWS = 300;
  using Modes = std::vector<const CombatModeSO*>;

  // None, with the reasons in the log, when an asset is missing. On a new day the player's run begins anew.
  static std::shared_ptr<SerializableChainedMatch> ConfigureEvent(SerializableLiveMatchesRandom& matches,
                                                                  const SerializableLiveEvent& event);
  static uint32_t GetSeed(const SerializableLiveMatchesRandom& matches, const SerializableLiveEvent& event);
  // From the general source: as many as the day's effort takes.
  static Modes GetDailyCombatsRaffle(const SerializableLiveMatchesRandom& matches);
  static float GetCombatEffort(const CombatModeSO& mode);
  static std::shared_ptr<SerializableChainedMatch> GetRandomChainedMatch(const Modes& modes,
                                                                         const SerializableLiveMatchesRandom& matches);
};
