/*
 * Checks how live events are made known: by the announcement that opens by itself, by the tile in
 * the city and by the window with the fights. Begin hands a made-up event to the LiveEventManager,
 * and the tests then write the player's progress into liveEventData of the shared game data. After
 * the clock or that progress was changed by hand, ConfigureEvent is called without an event, which
 * keeps the present one and brings the tile up to date. Windows are opened afterwards, so that
 * they show the state just written.
 */
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/PlayersOwn.h"
#include "engine/ui/button.h"
#include "engine/ui/check.h"
#include "engine/ui/display.h"
#include "engine/ui/text.h"
#include "rules/events/LiveEventManager.h"
#include "support/at_windows.h"
#include "windows/events/CombatWindowFrames.h"
#include "windows/events/SeasonCombatWindowFrame.h"
#include "windows/events/SinglePlayerEventInfoWindow.h"
#include "windows/events/SinglePlayerEventWindow.h"

namespace {
class EventAnnouncementTest : public AtWindows {
 protected:
  EventAnnouncementTest() {
    CurrentGame::gameData = std::make_shared<GameData>();
    // The second of May lies within the event that Begin makes, from 1 May to 1 June.
    CurrentGame::serverClock = [] { return DateTime(2026, 5, 2); };
    world.Create("Events").Add<LiveEventManager>();
  }
  ~EventAnnouncementTest() override {
    CurrentGame::gameData = nullptr;
    CurrentGame::serverClock = nullptr;
  }
  // The id serves the event and its matches alike, and a new id makes a new event to be announced.
  static void Begin(const char* id, size_t stages = 1, ChainedType kind = ChainedType::CHAINED) {
    auto event = std::make_shared<SerializableLiveEvent>();
    event->id = id;
    event->SetDates(DateTime(2026, 5, 1), DateTime(2026, 5, 1), DateTime(2026, 6, 1));
    auto matches = std::make_shared<SerializableLiveMatchesFixed>();
    matches->id = id;
    matches->m_chainedMatch = std::make_shared<SerializableChainedMatch>();
    matches->m_chainedMatch->chainedType = kind;
    // The new stages have their defaults and get nothing but a scene. The test of the missing
    // prize row relies on their having no prizes.
    matches->m_chainedMatch->stages.resize(stages);
    for (auto& stage : matches->m_chainedMatch->stages) stage.scene = "Battle_Arena_1";
    event->m_liveMatches = matches;
    LiveEventManager::Instance->ConfigureEvent(event);
  }
};

TEST_F(EventAnnouncementTest, EachEventIsAnnouncedOnceInEveryRunOfTheGame) {
  Begin("Spring");
  EXPECT_TRUE(SinglePlayerEventInfoWindow::OpenAutomaticallyIfNeeded());
  EXPECT_FALSE(SinglePlayerEventInfoWindow::OpenAutomaticallyIfNeeded());
  // Held here over EndAll, which ends the run of the game, and put back afterwards as the same
  // player's data. His progress survives in it, while the memory of what was announced is gone.
  std::shared_ptr<GameData> game = CurrentGame::gameData;
  game->liveEventData->joined = game->liveEventData->isCompleted = game->liveEventData->isClaimed = true;
  EndsWithPlayer::EndAll();
  CurrentGame::gameData = game;
  Begin("Spring");
  EXPECT_TRUE(SinglePlayerEventInfoWindow::OpenAutomaticallyIfNeeded()) << "also to whoever is through with it";
  Begin("Summer");
  EXPECT_TRUE(SinglePlayerEventInfoWindow::OpenAutomaticallyIfNeeded());
}

TEST_F(EventAnnouncementTest, WhoReadsOfAnEventWhenTheNextOneBeginsIsNotToldTheTimeOfThat) {
  Begin("Spring");
  auto& window = QevWindow::Of<SinglePlayerEventInfoWindow>();
  window.Open();
  Wait(1.5f);
  EXPECT_TRUE(window.IsOpened());
  // Another event takes the place of the one being read about. The window must close instead of
  // counting down to the wrong date, and the new event is still announced after it.
  Begin("Summer");
  Wait(1.5f);
  EXPECT_FALSE(window.IsOpened());
  EXPECT_TRUE(SinglePlayerEventInfoWindow::OpenAutomaticallyIfNeeded());
}

TEST_F(EventAnnouncementTest, ACarnivalWithoutFightsHasItsTileToo) {
  DateTime now(2026, 5, 2);
  // The clock reads the local variable, so assigning to now moves the time. It is valid only until
  // the test's body ends, and the destructor drops it.
  CurrentGame::serverClock = [&] { return now; };
  auto event = std::make_shared<SerializableLiveEvent>();
  event->id = "Fair";
  // Known at once, begun on 3 May and over on 4 May. Adding 36 hours leads to noon of the third,
  // between the two, and one more day leads past the end.
  event->SetDates(now, now.AddDays(1), now.AddDays(2));
  event->m_carnival = std::make_shared<SerializableCarnival>();
  event->m_carnival->id = "FairCarnival";
  // The tile is hidden until there is an event, so the search has to include what is inactive.
  auto& door = *world.Instantiate(*Assets::Template("layouts/CityHud")).GetInChildren<LiveEventDoor>(true);
  EXPECT_FALSE(door.object->IsActiveSelf());
  LiveEventManager::Instance->ConfigureEvent(event);
  ASSERT_TRUE(door.object->IsActiveSelf());
  const Text& text = *door.object->Find("caption")->Get<Text>();
  auto caption = [&] {
    // On the way every language is tried, since none may have its caption cut on a single line.
    // What is returned is the key, not the words, so it doesn't depend on the language loaded
    // last.
    for (const std::string& language : LocalizationManager::GetAllAvailableLanguages()) {
      LocalizationManager::getInstance().LoadLanguageV2(LocalizationManager::GetLanguageCode(language));
      TextLayout fits(text.Shown(), text.Style(), {.width = text.size.x, .lines = 1, .smallest = 0.8f});
      EXPECT_FALSE(fits.WasCut()) << text.Shown();
    }
    return text.text.Source();
  };
  EXPECT_EQ(caption(), "EVENT_BEGINS_IN");
  EXPECT_FALSE(door.object->Find("timeLeft")->Get<Chip>()->text.empty());
  EXPECT_TRUE(SinglePlayerEventInfoWindow::OpenAutomaticallyIfNeeded());
  EXPECT_FALSE(SinglePlayerEventInfoWindow::OpenAutomaticallyIfNeeded());
  now = now + TimeSpan::Hours(36);
  LiveEventManager::Instance->ConfigureEvent(nullptr);  // the calendar has nothing new
  EXPECT_EQ(caption(), "EVENT_ENDS_IN");
  now = now.AddDays(1);
  LiveEventManager::Instance->ConfigureEvent(nullptr);
  EXPECT_FALSE(door.object->IsActiveSelf());
}

TEST_F(EventAnnouncementTest, FightsThatChangeEveryDayCallEveryDay) {
  auto& door = *world.Instantiate(*Assets::Template("layouts/CityHud")).GetInChildren<LiveEventDoor>(true);
  // The stage is the last one won, so -1 means none yet. A player who has joined is called again
  // once it is back at -1.
  auto calls = [&](int stage, bool joined) {
    LiveEventData& run = *CurrentGame::gameData->liveEventData;
    run.joined = joined;
    run.stageIndex = stage;
    LiveEventManager::Instance->ConfigureEvent(nullptr);
    return !door.object->Find("waits")->Get<Badge>()->text.empty();
  };
  Begin("Feast", 2, ChainedType::SEASON);
  EXPECT_TRUE(calls(-1, false));
  EXPECT_FALSE(calls(0, true)) << "he is at it";
  EXPECT_TRUE(calls(-1, true)) << "the next morning";
}

TEST_F(EventAnnouncementTest, WhereNoFightHasAPrizeTheirRowLeavesNoGap) {
  Begin("Feast", 2, ChainedType::SEASON);
  SinglePlayerEventWindow::OpenForCurrentEvent();
  Wait(0.5f);
  Object& window = *QevWindow::Of<SinglePlayerEventWindow>().object;
  Rect& below = *window.GetInChildren<SeasonCombatWindowFrame>(true)->Get<Rect>();
  float bottom = window.Find("eventBackground")->Get<Rect>()->OnCanvas().Bottom();
  // The row of prizes would stand between the two. If it still took its place while empty, the
  // distance would be greater than the one gap of the parent.
  EXPECT_NEAR(below.OnCanvas().y - bottom, below.Parent()->gap, 1);
}

TEST_F(EventAnnouncementTest, EachKindOfEventIsPresentedInItsOwnFrame) {
  for (ChainedType kind : {ChainedType::CHAINED, ChainedType::SEASON, ChainedType::SURVIVAL}) {
    Begin(EnumName(kind).c_str(), 2, kind);
    SinglePlayerEventWindow::OpenForCurrentEvent();
    Wait(0.5f);
    Object& window = *QevWindow::Of<SinglePlayerEventWindow>().object;
    // A frame that doesn't exist and one that is hidden count alike, so exactly one of the three
    // has to be active for each kind.
    auto has = [&](const Component* frame) { return frame && frame->object->IsActive(); };
    EXPECT_EQ(has(window.GetInChildren<ChainedCombatWindowFrame>(true)), kind == ChainedType::CHAINED);
    EXPECT_EQ(has(window.GetInChildren<SeasonCombatWindowFrame>(true)), kind == ChainedType::SEASON);
    EXPECT_EQ(has(window.GetInChildren<CombatmWindowFrame>(true)), kind == ChainedType::SURVIVAL);
    for (const std::string& fault : CheckLayout(*window.Parent()->Get<Canvas>()))
      ADD_FAILURE() << EnumName(kind) << ": " << fault;
    QevWindow::CloseAll();
    Wait(0.5f);
  }
}

TEST_F(EventAnnouncementTest, HoweverLongTheWayIsTheNextFightIsInSight) {
  // Pairs of the length and the fights won, for the start, the middle and the end of the way. With
  // 9 of 20 won the last index is 8, and the tenth fight has to be in sight.
  for (auto [stages, won] : {std::pair(1, 0), std::pair(20, 0), std::pair(20, 9), std::pair(20, 19)}) {
    Begin(("Pilgrimage" + std::to_string(stages)).c_str(), size_t(stages));
    LiveEventData& run = *CurrentGame::gameData->liveEventData;
    run.joined = true;
    run.stageIndex = won - 1;
    SinglePlayerEventWindow::OpenForCurrentEvent();
    Wait(0.5f);
    EXPECT_TRUE(ScreenReader::Find("nextNumber")) << won << "\n" << ScreenReader::Describe();
    QevWindow::CloseAll();
    Wait(0.5f);
  }
}
}  // namespace
