/*
 * Checks how single player events are read, sorted by time and turned into fights and rewards.
 * Make sets dates as distances from now, and the tests then move now; the manager takes note of it
 * in its frames, while the season configurator looks when it is asked. The manager joins the
 * fixture's world after the InCity base has built it.
 */
#include "engine/base/log.h"
#include "rules/events/single_player/SeasonEventConfigurator.h"
#include "rules/events/single_player/SinglePlayerEventsManager.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "support/in_city.h"

namespace {
using EventPtr = SinglePlayerEventsManager::EventPtr;

class SinglePlayerEventsTest : public InCity {
 protected:
  // Announced, begun and over after so many days from now.
  EventPtr Make(const char* id, double preview, double start, double end) {
    auto event = std::make_shared<SerializableSinglePlayerEvent>();
    event->id = id;
    // The dates pass through text and ConfigureDates, so that the events here take the same way as
    // loaded ones.
    event->previewDateString = now.AddDays(preview).ToIso();
    event->startDateString = now.AddDays(start).ToIso();
    event->endDateString = now.AddDays(end).ToIso();
    EXPECT_TRUE(event->ConfigureDates());
    return event;
  }
  static std::string IdsOf(const SinglePlayerEventsManager::Events& events) {
    std::string ids;
    for (auto& event : events) ids += event->id + " ";
    return ids;
  }
  SinglePlayerEventsManager& manager = world.Create("Events").Add<SinglePlayerEventsManager>();
};

TEST_F(SinglePlayerEventsTest, DatesAreReadTheSameInEveryLanguage) {
  SerializableSinglePlayerEvent event;
  event.previewDateString = "2024-02-20T12:00:00Z";
  // One date written day first is refused and makes ConfigureDates fail, but the other two are
  // still read.
  event.startDateString = "20/02/2024";
  event.endDateString = "2024-03-01T00:00:00Z";
  Log::Silence silence;
  EXPECT_FALSE(event.ConfigureDates());
  EXPECT_EQ(event.previewDate, 1708430400000);
  // Milliseconds since 1970: the event ends on the first of March and expires fifteen days later,
  // on the sixteenth.
  EXPECT_EQ(event.expiredDate, 1710547200000);
  EXPECT_FALSE(event.StartDateTime.IsSet());
}

TEST_F(SinglePlayerEventsTest, EventsMoveOnWithTime) {
  // An event noted as inactive is not taken in. Nor is "later", whose preview has yet to begin,
  // and the second "now" is dropped as a duplicate.
  game->inactiveEvents["never"] = now;
  manager.RegisterEvent(Make("never", -1, -1, 5), false);
  manager.RegisterEvent(Make("later", 1, 2, 3), false);
  manager.RegisterEvent(Make("soon", -1, 1, 2), false);
  manager.RegisterEvent(Make("now", -2, -1, 1.5), false);
  manager.RegisterEvent(Make("now", -2, -1, 1.5), false);
  EXPECT_EQ(IdsOf(manager.GetAllEvents()), "now soon ");
  EXPECT_EQ(IdsOf(manager.previewEvents), "soon ");
  auto passDays = [&](double days) {
    now = now.AddDays(days);
    // Ninety frames make 1.5 seconds, in which the manager has to look at the clock again.
    for (int i = 0; i < 90; ++i) world.Frame(1 / 60.0);
  };
  // At 1.2 days "soon" has begun and "now" still has 0.3 days to go. At 6.2 days both are over,
  // and they stay in the list as finished.
  passDays(1.2);
  EXPECT_EQ(IdsOf(manager.activeEvents), "now soon ");
  passDays(5);
  EXPECT_EQ(IdsOf(manager.finishedEvents), "now soon ");
  EXPECT_EQ(manager.GetAllEvents().size(), 2);
}

TEST_F(SinglePlayerEventsTest, TokensThatAHeroDoesNotNeedBecomeHardCoins) {
  const QevResourcesCollection cost =
      HeroFightersUnlocks::Get().GetHeroByName("ASTORAN_NAME")->costToUnlockByResources.front();
  // Five tokens are missing. The first stage gives three of them, so the second needs two and
  // turns its third into hard coins, once the rate of conversion.
  Give(cost.type, cost.quantity - 5);
  SinglePlayerEventsManager::Recipe stage;
  stage.guaranteeResources = {{3, "Astoran Token"}};
  // Carries the tokens already promised from one stage to the next; with a new one for each call,
  // both stages would give three.
  SinglePlayerEventsManager::HeroTokens counted;
  EXPECT_EQ(manager.FixRewardForHeroTokens(stage, counted).hardCoinsContent, 0);
  auto second = manager.FixRewardForHeroTokens(stage, counted);
  EXPECT_EQ(second.guaranteeResources[0].quantity, 2) << "both stages together give the five that are missing";
  EXPECT_EQ(second.hardCoinsContent, manager.heroTokensToHardCoinsConversion);
  EXPECT_EQ(stage.guaranteeResources[0].quantity, 3) << "the event keeps what it promises";
}

TEST_F(SinglePlayerEventsTest, AThemedEventHasTheSameFightsAllDayAndOthersTomorrow) {
  SerializableSeasonEvent season;
  season.id = "Feast";
  season.fixedSeed = 1000;
  season.previewDateString = season.startDateString = now.ToIso();
  season.endDateString = now.AddDays(60).ToIso();
  season.seasonCombatCollectionPath = "LiveEvents/DailyFights";
  season.scenario = "Battle_Arena_1";
  season.startTablePath = "LootTables/InitialTable/StartTable";
  season.spinConfiguratorPath = "Carnival/Wheel";
  season.dailyCombats = 4;
  SeasonEventConfigurator configurator;
  auto fights = [&] {
    EXPECT_TRUE(configurator.ConfigureEvent(season));
    std::string all;
    const auto& event = *configurator.generatedSinglePlayerEvent;
    for (const auto& stage : event.chainedMatches.stages)
      all += std::to_string(int(stage.matchMode)) + stage.trapPreset + std::to_string(stage.combats.size()) + " ";
    EXPECT_TRUE(event.GetStageBaseMatch(0));
    return all;
  };
  std::string today = fights();
  EXPECT_FALSE(today.empty());
  // One hour before the change of day the fights must still be the same. The loop then goes on in
  // whole days from this hour.
  now = now.AddSeconds(23 * 3600);
  EXPECT_EQ(fights(), today);
  int others = 0;
  for (int day = 1; day <= 8; ++day) {
    now = now.AddDays(1);
    others += fights() != today;
  }
  EXPECT_GT(others, 0);
  // The seed grows by 999999 a day: after eight days it is 1000 + 7999992 = 8000992.
  EXPECT_EQ(configurator.generatedSinglePlayerEvent->fixedSeed, 1000 + 8 * 999999);
  // The clock stands 23 hours into the event day, so one hour is left.
  EXPECT_EQ(season.GetCurrentTimeLeftToResetDailyCombats(), 3600);
}
}  // namespace
