/*
 * Runs the live event rules against the shipped JSON, with a clock that the fixture owns. Begin
 * hands an event with dates of its own to LiveEventManager, Fight raises the signal that the end
 * of a match raises, and the tests then read mode, stages, lives and rewards from LiveEventRun.
 * Game data, save game, clock and the managers' Instance pointers are global, so the fixture fills
 * them anew before a test. Time stands still until a test assigns now, and a new day shows once
 * the event is configured again or a city or map has run some frames.
 */
#include <gtest/gtest.h>

#include "core/texts/LocalizationManager.h"
#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "engine/files/json.h"
#include "engine/world/world.h"
#include "rules/city/CityManager.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/events/LiveEventRun.h"
#include "rules/events/single_player/SinglePlayerEventsManager.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/OnlineMatches.h"
#include "rules/map/MapManager.h"
#include "rules/matches/DecidedMatches.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/definitions/ChallengeMatch.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/RewardsManager.h"
#include "rules/shop/CampaignsManager.h"

namespace {
using Mode = LiveEventRun::Mode;

// Reads one collection into records. The text is dereferenced at once, so the collection must
// exist; a fault in the JSON fails the test with the parser's words but does not stop it, and the
// caller goes on with what was read.
template <class Record>
std::vector<Record> Shipped(const std::string& collection) {
  std::vector<Record> all;
  std::string fault;
  EXPECT_TRUE(FromJson(*Assets::ReadText("backend/title/" + collection + ".json"), all, &fault)) << fault;
  return all;
}

// A player with a headquarters of level 9 and three gladiators; the event runs for three days from now.
class LiveEventTest : public testing::Test {
 protected:
  LiveEventTest() {
    // The lambda reads now through this at the time of the call, so a test moves the clock by
    // assigning the member. Members are initialised before this body runs, so the clock has a time
    // from its first call on.
    CurrentGame::serverClock = [this] { return now; };
    CurrentGame::gameData = std::make_shared<GameData>();
    CurrentGame::gameData->AddBuilding("1", std::make_shared<BuildingData>(0, 0, 0, 9, GameData::HEADQUARTER_NAME));
    CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
    CurrentGame::userSaveGame->user = std::make_shared<UserInfo>();
    CurrentGame::userSaveGame->user->userID = "me";
    for (int i = 0; i < 3; ++i)
      Game().AddFighter(
          FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::SPEAR, 0, {.value = 90}, nullptr, false));
    // The tests and the rules reach both managers through Instance, so the components must exist
    // before a test body begins.
    world.Create("Resources").Add<QevResourcesManager>();
    world.Create("LiveEventManager").Add<LiveEventManager>();
  }
  // The clock points into this fixture and has to go before its members do: now is destroyed ahead
  // of world, and whatever asked for the time while world is torn down would read a dead object.
  ~LiveEventTest() override { CurrentGame::serverClock = nullptr; }

  static GameData& Game() { return *CurrentGame::gameData; }
  // Joins an event with its fights, which are shipped apart and linked by m_liveMatchesId. An id
  // that is not listed leaves event null, and the loops below dereference it, so callers pass
  // shipped ids. If both lists held the same id, the random one would win, as it is read last.
  static LiveEventManager::EventPtr Find(const std::string& id) {
    LiveEventManager::EventPtr event;
    for (auto& one : Shipped<SerializableLiveEvent>("liveEvents2"))
      if (one.id == id) event = std::make_shared<SerializableLiveEvent>(one);
    for (auto& one : Shipped<SerializableLiveMatchesFixed>("liveEventsMatchesFixed"))
      if (one.id == event->m_liveMatchesId) event->m_liveMatches = std::make_shared<SerializableLiveMatchesFixed>(one);
    for (auto& one : Shipped<SerializableLiveMatchesRandom>("liveEventsMatchesRandom"))
      if (one.id == event->m_liveMatchesId) event->m_liveMatches = std::make_shared<SerializableLiveMatchesRandom>(one);
    return event;
  }
  // Dates count from the member begin, so a test that moves begin moves the next event too. A
  // second call with the same id gives the manager a fresh object, while the player's progress
  // stays in the game data.
  void Begin(const std::string& id) {
    auto event = Find(id);
    event->SetDates(begin, begin, begin.AddDays(3));
    LiveEventManager::Instance->ConfigureEvent(event);
  }
  // As the way to the arena and the end of the fight write it down.
  void Fight(bool win) {
    // A refusal leaves this helper but not the test that called it, whose later expectations would
    // then speak of a fight that did not happen.
    ASSERT_FALSE(LiveEventRun::OfferFight().refusal) << int(LiveEventRun::GetMode());
    LiveEventRun::FixHqLevel();
    // Joining belongs to the first fight of an event; a test may also have joined by itself
    // before.
    if (!LiveEventRun::Mine()->joined) Game().JoinToSinglePlayerEvent("");
    MatchResult result;
    result.matchSnapshot = std::make_shared<MatchSnapshot>();
    result.matchSnapshot->liveEventId = LiveEventRun::Mine()->eventId;
    // Stages count from 0: before a first win this is 0, after one win it is 1.
    result.matchSnapshot->stageIndex = LiveEventRun::NextStage();
    result.winner.emplace();
    // A win is told by the id alone: "me" is the userID that the constructor gave the save game,
    // and another id means a loss.
    result.winner->id = win ? "me" : "somebody";
    // The result is a local and the tests read the mode right after Fight, so the listeners have
    // to finish their work within Raise.
    MatchResults::OnMatchProcessed.Raise(result);
  }
  // The stages as one JSON text, so that two days can be compared whole with a plain string
  // comparison.
  static std::string Stages() {
    std::string all;
    for (auto& stage : LiveEventManager::Current()->m_chainedMatch->stages) all += ToJson(stage);
    return all;
  }
  World world;
  DateTime begin{2027, 1, 4, 8, 0, 0, DateKind::Utc}, now = begin;
};

TEST_F(LiveEventTest, EveryShippedEventCanBePlayedFromItsFirstStageToItsLast) {
  auto all = Shipped<SerializableLiveEvent>("liveEvents2");
  // Without this an empty list would pass, as the loop below would check nothing.
  ASSERT_GE(all.size(), 3u);
  LocalizationManager::getInstance().LoadLanguageV2("EN");
  for (auto& listed : all) {
    SCOPED_TRACE(listed.id);
    // A log for each event, opened before Begin, so that errors during configuration count too and
    // SCOPED_TRACE names the event that caused them.
    Log::Capture log;
    Begin(listed.id);
    auto event = LiveEventManager::Current();
    std::string faults;
    EXPECT_TRUE(event->IsValid(faults)) << faults;
    for (auto& key : {event->m_titleKey, event->m_descKey, event->m_infoKey})
      EXPECT_TRUE(LocalizationManager::getInstance().Find(key)) << key;
    ASSERT_TRUE(LiveEventRun::Mine());
    ASSERT_GT(event->m_chainedMatch->GetStagesCount(), 0);
    for (int i = 0; i < event->m_chainedMatch->GetStagesCount(); ++i) {
      // No generation data is given here, unlike in the test of the lost fight, so a stage must
      // yield a full match before the player has begun a run.
      auto match = event->GenerateStageMatchSnapshot(i, nullptr);
      ASSERT_TRUE(match) << i;
      EXPECT_FALSE(match->enemyInfo->fighters.empty()) << i;
      EXPECT_TRUE(match->fixedRewardsRegistry && match->fixedRewardsRegistry->HasRewards()) << i;
      EXPECT_TRUE(ChestRewardGenerator::AreValid(event->GetStage(i)->specialReward)) << i;
    }
    for (auto& line : log.Lines()) EXPECT_EQ(line.text.find("[ERROR]"), std::string::npos) << line.text;
  }
}

TEST_F(LiveEventTest, FightsFitTheSchoolsBestHoweverManyRecruitsItHasAndAWayGetsHarder) {
  // The strength of each stage's fighters as a share of the school's best: 1 means an even fight,
  // 0.5 half his strength. Begin comes first because LookAhead reads the current event.
  auto powers = [this](const char* id) {
    Begin(id);
    std::vector<float> all;
    float best = float(Game().GetBestFightersPower(false));
    for (int i = 0; i < LiveEventManager::Current()->m_chainedMatch->GetStagesCount(); ++i)
      all.push_back(float(LiveEventRun::LookAhead(i)->totalPower) / best);
    return all;
  };
  auto recruit = [](int power) {
    auto fighter =
        FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::SPEAR, 0, {.value = power}, nullptr, false);
    // The power is written over after the generation, so that the figures below do not depend on
    // what the generator made of the wish.
    fighter->power = power;
    Game().AddFighter(fighter);
  };
  // These three outshine the fixture's gladiators of 90 and become the best. The recruits of 40
  // that come later pull down the average of the school but leave the best where it is.
  for (int i = 0; i < 3; ++i) recruit(400);
  struct School {
    int recruits, hqLevel;
    float atTheEnd;
  };
  // The school is not rebuilt between the cases: the five recruits of the second one are still
  // there in the third, which changes the level alone. An end of 1.1 with a tolerance of 0.1
  // allows a last fight between 1.0 and 1.2 times the best.
  for (auto [recruits, hqLevel, atTheEnd] : {School{0, 6, 1.1f}, {5, 6, 1.1f}, {0, 15, 1.1f}}) {
    for (int i = 0; i < recruits; ++i) recruit(40);
    Game().buildings["1"]->level = hqLevel;
    for (const char* way : {"LongRoad", "OldLions"}) {
      auto all = powers(way);
      EXPECT_TRUE(std::is_sorted(all.begin(), all.end())) << way;
      // is_sorted lets neighbours be equal, so a flat way would pass it; this asks for a real
      // climb. With a last stage of 1.1 the first must lie below 0.935.
      EXPECT_LT(all.front(), 0.85f * all.back()) << way;
      EXPECT_NEAR(all.back(), atTheEnd, 0.1f) << way;
    }
    for (float power : powers("WinterFeast")) EXPECT_LT(power, 0.9f) << "it follows the whole school";
  }
}

TEST_F(LiveEventTest, TheDailyFightIsTheSameAllDayAndMostlyAnotherOneTheNext) {
  std::set<std::string> days;
  for (int day = 0; day < 3; ++day) {
    now = begin.AddDays(day);
    Begin("DailyFight");
    std::string morning = Stages();
    days.insert(morning);
    // The event began at 08:00, so 23.9 hours later it is 07:54 on the next date and still the
    // same event day: days count from the start of the event and not from midnight.
    now = now + TimeSpan::Hours(23.9);
    Begin("DailyFight");
    EXPECT_EQ(Stages(), morning);
  }
  // Two different fights in three days are enough, since a draw may repeat itself.
  EXPECT_GT(days.size(), 1u);
}

TEST_F(LiveEventTest, ANewDayBeginsTheDailyFightAnew) {
  Begin("DailyFight");
  Fight(true);
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::Completed);
  // The won fight stays completed until a full day after the start of the event, which is when the
  // next one is due.
  EXPECT_EQ(LiveEventRun::NextFights(), begin.AddDays(1));
  now = begin.AddDays(1);
  Begin("DailyFight");
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::InProgress);
  Fight(false);
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::InProgress) << "who has no lives to lose may try again";
  // From one second less than a whole day down to the last fraction of a second there is no
  // further fight to wait for. The odd fractions would show a rounding that finds one more day.
  for (double left : {86399.0, 7051.3, 60.1, 0.7}) {
    now = LiveEventManager::Current()->EndDateTime - TimeSpan::Seconds(left);
    EXPECT_FALSE(LiveEventRun::NextFights().IsSet()) << "the last day ends with the event, " << left;
  }
}

TEST_F(LiveEventTest, WhoStaysThroughTheNightFightsTodaysFight) {
  Begin("DailyFight");
  // He joins but leaves the first day's fight alone, so that the night finds him inside the event
  // with nothing won.
  Game().JoinToSinglePlayerEvent("");
  for (int night : {1, 2}) {  // in his city, and then on the map
    Object& place = world.Create("Place");
    if (night == 1)
      place.Add<CityManager>();
    else
      place.Add<MapManager>();
    // No Begin follows the change of day: the city, and in the second round the map, has to notice
    // it in its own frames. Otherwise Fight would be written down for yesterday, and the Begin
    // after it would open a new fight instead of finding a completed one.
    now = begin.AddDays(night);
    for (int i = 0; i < 90; ++i) world.Frame(STAGE_STEP);
    Fight(true);
    Begin("DailyFight");  // as on the way to the map
    EXPECT_EQ(LiveEventRun::GetMode(), Mode::Completed);
    // The place goes before the next night, so that the map has to notice the day without the
    // city's help.
    place.Destroy();
  }
}

TEST_F(LiveEventTest, LivesAreLostAndBoughtAndTheEndIsPaidOnce) {
  Begin("OldLions");
  // One win comes first, so that there is something to claim when the lives are gone; the mode
  // after three losses therefore offers both ways on.
  Fight(true);
  for (int i = 0; i < 3; ++i) Fight(false);
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::NeedToContinueAndClaimReward);
  EXPECT_TRUE(LiveEventRun::OfferFight().refusal);
  EXPECT_FALSE(LiveEventRun::RestoreLives()) << "without a coin";
  int price = LiveEventRun::OfferLives().cost.at(0).quantity;
  // He gets exactly the price. That the second purchase fails and no coin is left shows that one
  // payment was taken and none on credit.
  QevResourcesManager::Instance->TryAdd(ResourceTypes::HARD_COIN, price, nullptr, true, false);
  EXPECT_TRUE(LiveEventRun::RestoreLives());
  EXPECT_FALSE(LiveEventRun::RestoreLives());
  EXPECT_EQ(QevResourcesManager::Instance->GetResource(ResourceTypes::HARD_COIN), 0);
  EXPECT_EQ(LiveEventRun::Mine()->livesLeft, 3);
  while (LiveEventRun::GetMode() == Mode::InProgress) Fight(true);
  EXPECT_EQ(LiveEventRun::StagesPassed(), 8);
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::ClaimReward);
  // The first claim hands over the reward and leaves it pending once; the second gives nothing and
  // adds nothing, and the event is then completed.
  auto won = LiveEventRun::ClaimReward();
  ASSERT_TRUE(won);
  EXPECT_GE(won->GetAllRewards().size(), 5u);
  EXPECT_EQ(RewardsManager::CountPendingRewards(true), 1);
  EXPECT_FALSE(LiveEventRun::ClaimReward());
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::Completed);
}

TEST_F(LiveEventTest, AFightThatIsLostAfterItsFirstRoundPaysForThatRoundOnce) {
  LiveEventManager::EventPtr event;
  // Configures the event anew from the shipped record and keeps it in the captured variable, so
  // that isPaid works on the object that the manager holds now.
  auto begins = [&] {
    event = Find("SummerGames");
    event->SetDates(begin, begin, begin.AddDays(30));
    LiveEventManager::Instance->ConfigureEvent(event);
  };
  // Plays one lost fight of two rounds, the first won by the player and the second by the enemy,
  // and tells whether it brought a fixed reward. Keep stores the result before the event is
  // configured again and WriteDown settles it after that, so what was won has to outlast the event
  // object.
  auto isPaid = [&] {
    EXPECT_TRUE(LiveEventRun::Fight());
    auto result = std::make_shared<MatchResult>();
    result->matchSnapshot = event->GenerateStageMatchSnapshot(0, &*LiveEventRun::Mine()->generationDataForSnapshots);
    result->winner = MatchResult::UserInfo(*result->matchSnapshot->enemyInfo);
    result->roundResults.resize(2);
    result->roundResults[0].winner = MatchResult::UserInfo(*result->matchSnapshot->playerInfo);
    result->roundResults[1].winner = result->winner;
    DecidedMatches::Keep(result);
    begins();  // as after a start, if the game had died
    DecidedMatches::WriteDown();
    return MatchResults::LastMatchResult->fixedRewardsRegistry.HasRewards();
  };
  int days = 0;
  for (; now < begin.AddDays(30); now = now.AddDays(1)) {
    begins();
    // The kind of fight changes from day to day, and just one fought in rounds can be won in part.
    if (event->GetStage(0)->matchMode != MatchMode::ROUNDS) continue;
    ++days;
    // The same day is asked twice: the won round pays at first and not again. The next such day
    // must pay anew, and this is why more than one is needed at the end.
    EXPECT_TRUE(isPaid()) << now.ToIso();
    EXPECT_FALSE(isPaid()) << now.ToIso();
  }
  EXPECT_GT(days, 1);
}

TEST_F(LiveEventTest, BetweenCheckpointsNothingIsSafe) {
  Begin("LongRoad");
  auto& stages = LiveEventManager::Current()->m_chainedMatch->stages;
  Fight(true);
  Fight(true);
  ASSERT_FALSE(stages[2].isCheckpoint);
  // Kept as text, because a reward that changed in place would still equal a pointer or reference
  // to itself.
  auto reward = ToJson(*LiveEventRun::Mine()->eventReward);
  Fight(true);
  // The third win, on a stage that is no checkpoint, changes neither the count of stages passed
  // nor the reward; both wait for the next checkpoint.
  EXPECT_EQ(LiveEventRun::StagesPassed(), 2);
  EXPECT_EQ(ToJson(*LiveEventRun::Mine()->eventReward), reward);
  EXPECT_TRUE(LiveEventRun::ThereIsAnotherStage(2)) << "the way goes on from the arena";
}

TEST_F(LiveEventTest, WhoMissesTheEndOfAnEventGetsWhatHeHasWon) {
  Begin("LongRoad");
  Fight(true);
  // Four days on, the road of three days is over. Moving begin along lets the daily fight start
  // now and take its place, and this change must turn the road's reward into a pending one.
  begin = now = begin.AddDays(4);
  Begin("DailyFight");
  EXPECT_EQ(RewardsManager::CountPendingRewards(true), 1);
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::PreJoin);
}

TEST_F(LiveEventTest, AFightThatIsNotWrittenDownYetWaitsForItsEventButNotWhenAnotherHasTakenItsPlace) {
  Begin("DailyFight");
  MatchSnapshot match;
  match.liveEventId = LiveEventRun::Mine()->eventId;
  LiveEventManager::Instance->currentEvent = nullptr;  // the server has not answered yet
  // Without a current event StageOf has no answer and the fight has to wait. Once another event is
  // current it gives one, though the match still names the daily fight, so the wait comes to an
  // end.
  EXPECT_FALSE(LiveEventRun::StageOf(match));
  Begin("WinterFeast");
  EXPECT_TRUE(LiveEventRun::StageOf(match));
}

TEST_F(LiveEventTest, WhatAnEventAddsToEveryMatchIsPromisedOnce) {
  // How many of one kind the match promises, or 0 without such a line. The rewards are grouped by
  // type first and then by the name of the line, which is why a kind is given as text.
  auto keys = [](const std::shared_ptr<MatchSnapshot>& match, const char* kind = "Weekend Generic Regular Key Reward") {
    auto& lines = match->fixedRewardsRegistry->saveableRewards["ResourceReward"];
    auto found = lines.find(kind);
    return found == lines.end() ? 0 : found->second->quantity;
  };
  const CampaignMatch& mission = *CampaignMatch::All().front();
  Begin("LongRoad");
  auto event = LiveEventManager::Current();
  EXPECT_EQ(keys(MatchsFactory::GenerateMatchSnapshot(mission, MatchDifficulties::NORMAL, true)), 0);
  event->m_extraFixedRewardsAllMatches = {{ResourceTypes::WEEKEND_REGULAR_KEY, 2}};
  auto match = MatchsFactory::GenerateMatchSnapshot(mission, MatchDifficulties::NORMAL, true);
  // Completing a snapshot goes over the promises again and must not add the event's two keys a
  // second time.
  MatchsFactory::CompleteSnapshotWithCombatMode(mission, *match, true);
  EXPECT_EQ(keys(match), 2);
  const CampaignMatch& waves = *CampaignMatch::All()[14];
  auto inRounds = MatchsFactory::GenerateMatchSnapshot(waves, MatchDifficulties::NORMAL, true);
  // Two keys for each of two rounds make four.
  EXPECT_EQ(inRounds->maxRounds, 2);
  EXPECT_EQ(keys(inRounds), 4) << "with each round";
  EXPECT_EQ(keys(OnlineMatches::GenerateOnlineMatchWithDummyEnemy(LeagueEvent::Get(), now, MatchDifficulties::NORMAL)),
            2);
  const auto& challenge = *Assets::Load<ChallengeMatch>("Matches/RandomMatches/Heavy Weather");
  EXPECT_EQ(keys(MatchsFactory::GenerateMatchSnapshot(challenge, MatchDifficulties::NORMAL, true)), 2);
  // The challenge pays this token itself, so the event's seven are left out and its own single one
  // stays.
  event->m_extraFixedRewardsAllMatches = {{ResourceTypes::TOKEN_CHALLENGE_WOOD, 7}};
  EXPECT_EQ(keys(MatchsFactory::GenerateMatchSnapshot(challenge, MatchDifficulties::NORMAL, true),
                 "Challenge Wood Token Reward"),
            1)
      << "it brings these itself";
  // The event lasted three days, so after four a new match promises nothing. Completing the older
  // snapshot must also take back the four keys that were promised while the event still ran.
  now = now.AddDays(4);
  EXPECT_EQ(keys(MatchsFactory::GenerateMatchSnapshot(mission, MatchDifficulties::NORMAL, true)), 0) << "it is over";
  MatchsFactory::CompleteSnapshotWithCombatMode(waves, *inRounds, true);
  EXPECT_EQ(keys(inRounds), 0);
}

TEST_F(LiveEventTest, AnEventWithAFaultIsAnnouncedButNotPlayed) {
  auto event = Find("LongRoad");
  // The cast holds because LongRoad takes its matches from the fixed list. Find reads the files
  // anew, so the damage stays within this copy.
  auto& fixed = static_cast<SerializableLiveMatchesFixed&>(*event->m_liveMatches);
  fixed.m_chainedMatch->stages[3].combats[0].stageFighters[0].fighterPreset = "Nobody";
  event->SetDates(begin, begin, begin.AddDays(3));
  Log::Capture log;
  LiveEventManager::Instance->ConfigureEvent(event);
  // One unknown fighter in the fourth stage is enough to refuse the whole event: no mode, no data
  // for the player, and a line in the log that names it.
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::None);
  EXPECT_FALSE(Game().liveEventData);
  std::string all;
  for (auto& line : log.Lines()) all += line.text + "\n";
  EXPECT_NE(all.find("LongRoad couldn't be configured"), std::string::npos) << all;
}

TEST_F(LiveEventTest, AnEventWhoseFightsGotLostOnTheWayGoesOn) {
  Begin("LongRoad");
  Fight(true);
  auto again = Find("LongRoad");
  // The id of the matches is still there, so the fights count as not delivered, and the run goes
  // on with the stages it already knows.
  again->m_liveMatches = nullptr;
  again->SetDates(begin, begin, begin.AddDays(3));
  LiveEventManager::Instance->ConfigureEvent(again);
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::InProgress);
  EXPECT_EQ(LiveEventRun::NextStage(), 1);
  again = Find("LongRoad");
  // This time the id goes too: the event really has no fights, and the run ends.
  again->m_liveMatchesId = "";
  again->m_liveMatches = nullptr;
  again->SetDates(begin, begin, begin.AddDays(3));
  LiveEventManager::Instance->ConfigureEvent(again);
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::None) << "it has none any more";
}

TEST_F(LiveEventTest, AnEventThatTheServerTakesBackEndsAtOnceButForWhatWasWon) {
  Begin("LongRoad");
  Fight(true);
  world.Create("Content").Add<LiveEventContentDownloader>();
  // No calendar has arrived, and silence must not end a running event. Further down a calendar
  // that is there but empty does end it.
  LiveEventManager::Instance->Initialize(nullptr);
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::InProgress) << "the server may just be silent";
  auto& calendar = world.Create("Campaigns").Add<CampaignsManager>();
  calendar.m_userSegmentationData.emplace();
  Campaign weekend = Campaign::Make(begin.AddDays(-1));
  weekend.m_type = CampaignTypes::LiveEvent;
  weekend.m_isRunning = weekend.m_weeklyCampaign = true;
  weekend.m_groups.emplace_back();
  weekend.m_weekStartDay = 5, weekend.m_weekEndDay = 0;
  weekend.m_weekStartHour = weekend.m_weekEndHour = "18:00";
  calendar.Collection.emplace().m_campaigns = {weekend};
  LiveEventManager::Instance->Initialize(nullptr);
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::InProgress) << "until the weekly one comes";
  calendar.Collection->m_campaigns.clear();
  LiveEventManager::Instance->Initialize(nullptr);
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::None);
  // The won stage is still owed to him after the event has gone.
  EXPECT_TRUE(LiveEventRun::HasRewardToBeClaimed());
}

TEST_F(LiveEventTest, WhileTheServerIsSilentTheGamePutsUpAFightADay) {
  world.Create("Content").Add<LiveEventContentDownloader>();
  world.Create("Own").Add<SinglePlayerEventsManager>().ownEvents = std::string("LiveEvents/OwnEvents");
  // Asks for an event as the start of the game does. The downloader has nothing to offer here, so
  // the game's own events have to step in.
  auto ask = [] { LiveEventManager::Instance->Initialize(nullptr); };
  ask();
  ASSERT_EQ(LiveEventRun::GetMode(), Mode::PreJoin);
  Fight(true);
  ask();
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::Completed);
  // Taken before the current event is cleared below, as NextFights needs one. The same fight must
  // then come back as completed until this very moment, and a new one from it on.
  const DateTime tomorrow = LiveEventRun::NextFights();
  now = tomorrow - TimeSpan::Seconds(0.2);
  LiveEventManager::Instance->currentEvent = nullptr;
  ask();
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::Completed) << "to the last moment of the day";
  now = tomorrow;
  ask();
  EXPECT_EQ(LiveEventRun::GetMode(), Mode::PreJoin);

  begin = now;
  Begin("LongRoad");
  Fight(true);
  LiveEventManager::Instance->currentEvent = nullptr;  // as after a start without a connection
  ask();
  // The game's own daily fight must not push itself in front of a road already begun: there is no
  // current event, but the player's data for the road stays.
  EXPECT_FALSE(LiveEventManager::Current()) << "the road that he is on stays open to him";
  EXPECT_EQ(Game().liveEventData->stageIndex, 0);
}
}  // namespace
