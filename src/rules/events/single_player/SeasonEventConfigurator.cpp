/*
 * Builds the event of the day from a themed one: a seed made of the day's index picks the chain of
 * fights, and SinglePlayerEventConfigurator then makes its stages playable. The result is left in
 * generatedSinglePlayerEvent, where the caller fetches it. The season's dates and assets have to
 * be configured first, because both the seed and the draw depend on them.
 */
#include "rules/events/single_player/SeasonEventConfigurator.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/events/LiveMatchesRandomConfigurator.h"

DESCRIBE(SeasonEventConfigurator) {
  type.Base<DataAsset>();
  FIELDS(seasonEventTemplate, tutorialToBeCompletedBeforeSeasonEvents, fromHeadquartersLevel);
}

// A fixedSeed of 5 gives 5 on day 0 and 2000003 on day 2. The sum is made unsigned, so that a
// large seed or the index -1 wraps around instead of overflowing a signed number.
int SeasonEventConfigurator::GetSeed(const SerializableSeasonEvent& season) {
  constexpr uint32_t A_DAY = 999999;
  return int(uint32_t(season.fixedSeed) + uint32_t(season.GetCurrentDayIndex()) * A_DAY);
}

std::shared_ptr<SerializableSinglePlayerEvent> SeasonEventConfigurator::GenerateSinglePlayerEvent(
    const SerializableSeasonEvent& season) const {
  auto event = std::make_shared<SerializableSinglePlayerEvent>();
  // Copies only the part that both kinds share, with its dates already parsed. It brings the
  // season's own seed along, so the day's seed has to be set after it.
  static_cast<AnnouncedEvent&>(*event) = season;
  event->fixedSeed = GetSeed(season);
  event->cityButtonPrefabPath = season.themeCityButtonPrefabPath;
  event->worldMapPrefabPath = season.themeWorldMapPrefabPath;
  if (!tutorialToBeCompletedBeforeSeasonEvents.empty())
    event->privatePreRequeriemtns = {
        {PreRequirementsTypes::TUTORIAL_COMPLETED, 0, tutorialToBeCompletedBeforeSeasonEvents}};
  if (fromHeadquartersLevel > 0)
    event->privatePreRequeriemtns.push_back({PreRequirementsTypes::HQ_LEVEL, fromHeadquartersLevel, ""});
  return event;
}

bool SeasonEventConfigurator::ConfigureEvent(SerializableSeasonEvent& season) {
  constexpr int WITHOUT_A_GAME = 19;
  bool hasDates = season.ConfigureDates(), hasAssets = season.ConfigureAssets();
  if (!hasDates || !hasAssets) {
    Log::Error("[ERROR] The event: {0} couldn't be configured. See the console for more details", season.id);
    return false;
  }
  // True here doesn't mean that an event was made: generatedSinglePlayerEvent is still what it
  // was. A caller who needs one also checks that the day's index isn't negative.
  if (!season.CanBePreviewed() && !season.HasStarted()) return true;
  auto event = GenerateSinglePlayerEvent(season);
  // Stays in scope until the method returns, over the draw of the chain and the configuring of its
  // stages.
  SeededDraws today{uint32_t(event->fixedSeed)};
  using Daily = LiveMatchesRandomConfigurator;
  event->chainedMatches =
      *Daily::GetRandomChainedMatch(Daily::GetDailyCombatsRaffle(season.DailyMatches), season.DailyMatches);
  const GameData* game = CurrentGame::gameData.get();
  // Whoever has joined keeps the level he joined with, so an upgrade of his headquarters doesn't
  // change the fights halfway through.
  int hqLevel = !game                                  ? WITHOUT_A_GAME
                : game->IsEventAlreadyAdded(event->id) ? game->liveEventData->playerHqLevelWhenJoined
                                                       : game->GetHqLevel();
  generatedSinglePlayerEvent = event;
  if (!SinglePlayerEventConfigurator::ConfigureEvent(*event, hqLevel)) return false;
  for (auto& match : event->chainedMatches.configuredBaseMatches)
    if (match) match->useCombatFighterScales = true;
  return true;
}
