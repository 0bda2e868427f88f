/*
 * Leads a grown player through the league and the events of the server's board: search, fight,
 * score, replay and defence. A search starts with the signal WantsOpponent, which ends in the
 * arena, or with OpponentSearch itself, which only hands over a match. Answers arrive in callbacks
 * while frames pass, so a value is read only after PassUntil has seen it. The arena is replaced
 * with each opponent, so ids are copied and CombatManager::Instance is fetched again. Changes to
 * the shared LeagueEvent are put back at the end of a test.
 */
#include <set>

#include "core/scenes/SceneSignals.h"
#include "data/player/MultiplayerRecords.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/Cheats.h"
#include "engine/files/database.h"
#include "flow/GameFSM.h"
#include "online/PlayFabCore.h"
#include "rules/achievements/AchievementsManager.h"
#include "rules/city/buildings/ClanBuilding.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/LeagueReplays.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/league/OpponentSearch.h"
#include "rules/league/SeasonLog.h"
#include "rules/league/server/LeagueRequests.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/BackendServer.h"
#include "services/backend/StatisticRequests.h"
#include "services/backend/TitleRequests.h"
#include "support/grown_game.h"
#include "windows/city/FlagBehaviour.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevBuyHardWindow.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/placing/OpponentPanel.h"
#include "windows/fight/placing/PlacementPanel.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/league/MultiplayerResultsWindow.h"

namespace {
class LeagueRoadTest : public GrownGame {
 protected:
  int LeagueScoreOnServer() {
    // Stands for no answer yet, as a player who hasn't scored has 0. If none comes, -1 is returned
    // and fails the comparisons of the callers.
    int score = -1;
    Services::Get().backend.Ask(GetLeague{}, [&](const auto& result) { score = result.answer.score; });
    PassUntil([&] { return score >= 0; });
    return score;
  }
  // Who stands in the arena after a search.
  const MatchPlayerInfo* Seek(MatchDifficulties difficulty) {
    SceneSignals::WantsOpponent.Raise({"League", difficulty, "", "", true});
    // Null if the arena wasn't reached. The pointer is borrowed from the match of that arena and
    // must not be used once another arena has replaced it.
    return StandsInArena() ? CombatManager::Instance->Arena.MatchSnapshot->enemyInfo.get() : nullptr;
  }
};

TEST_F(LeagueRoadTest, AnOpponentOfLikeStrengthIsFoughtAndTheLeagueCountsIt) {
  ASSERT_TRUE(ComesToCityGrown());
  const GameData& mine = *CurrentGame::gameData;
  int gold = CurrentGame::gameData->resources["GOLD"];
  SceneSignals::WantsOpponent.Raise({"League", MatchDifficulties::NORMAL, "", "", true});
  ASSERT_TRUE(StandsInArena());
  // A copy, since this match goes away with its arena when the next enemy is sought.
  std::string first = CombatManager::Instance->Arena.MatchSnapshot->enemyInfo->id;
  EXPECT_EQ(CurrentGame::gameData->resources["GOLD"], gold) << "looking is free";
  CombatManager::Instance->ExitAndFindNextMultiplayerEnemy();
  ASSERT_TRUE(PassUntil([&] {
    // Fetched anew for each try: while the arenas change, there may be none, or one that isn't
    // ready yet.
    CombatManager* combat = CombatManager::Instance;
    return combat && combat->Arena.Initialized && combat->Arena.MatchSnapshot->enemyInfo->id != first &&
           StandsInArena();
  }));
  EXPECT_LT(CurrentGame::gameData->resources["GOLD"], gold) << "another one has a price";
  CombatManager& combat = *CombatManager::Instance;
  const MatchPlayerInfo& enemy = *combat.Arena.MatchSnapshot->enemyInfo;
  EXPECT_EQ(enemy.fighters.size(), 3u);
  // The sums may differ by 30 percent: against 1000 of his own, an enemy has between 700 and 1300.
  EXPECT_NEAR(float(enemy.bestThreeFightersPowerSum) / float(mine.GetBestFightersPower(false)), 1, 0.3f);

  BeginFight();
  // Read before the surrender, so that the loss can be compared with it.
  int fame = CurrentGame::User()->GetFame();
  EXPECT_EQ(MultiplayerRecords::GetFamePenalty(), -45) << "what closing the game costs";
  // An unusual number, so that finding it below proves that the fight was booked under the season
  // the player was in.
  CurrentGame::User()->seasonIndex = 7;
  combat.Surrender();
  ASSERT_TRUE(PassUntil([&] { return !mine.matchResultsLog.empty(); }));
  EXPECT_LT(CurrentGame::User()->GetFame(), fame);
  Pass(1);
  EXPECT_GE(MultiplayerManager::Instance->Score(), MultiplayerEvent::MIN_SCORE);
  // The score on the server is asked for only when the shortest time of a match has surely gone by
  // since the fight began.
  Pass(BeginMatch::SHORTEST + 10);
  EXPECT_GE(LeagueScoreOnServer(), MultiplayerEvent::MIN_SCORE);
  EXPECT_EQ(CurrentGame::User()->multiplayerAttackSeasonIndex, 7);
  auto summary = mine.GetMatchResultsLog().front();
  EXPECT_FALSE(summary->IAmTheWinner());
  EXPECT_FALSE(summary->uploadId.empty()) << "it can be watched again";

  PlayFabCore::Instance->enableAnalyticsFirebase = true;
  // The first call closes the season of the fight just lost, the second an empty one, and the
  // third names the same season again and must tell nothing. That makes two reports.
  for (int season : {1000000, 1000001, 1000001}) SeasonLog::OnSeason(season);
  std::vector<std::string> told;
  for (auto& event : game->Outside().analytics.AllAsked())
    if (event.what == "Season Ended") told.push_back(event.with);
  ASSERT_EQ(told.size(), 2u);
  // He looked once, went on to a second enemy and surrendered to that one. So one search, one next
  // search, no first enemy accepted, and the one battle is both abandoned and lost.
  for (const char* count : {"TotalSearches=1", "TotalNextSearch=1", "TotalBattlesFirstAccepted=0", "TotalAbandons=1",
                            "TotalDefeats=1", "TotalBattlesThisSeason=1"})
    EXPECT_NE(told[0].find(count), std::string::npos) << count << " in " << told[0];
  EXPECT_NE(told[1].find("TotalDefeats=0"), std::string::npos) << "each season begins with nothing";
}

TEST_F(LeagueRoadTest, AFightCountsThatTheServerCouldNotWriteDownWhenItBegan) {
  ASSERT_TRUE(ComesToCityGrown());
  // Opens the server's own database a second time. The trigger makes each insert into begunMatches
  // fail, so the beginning of the fight can't be stored.
  Database server(folder + "/backend.db");
  server.Run("CREATE TRIGGER full BEFORE INSERT ON begunMatches BEGIN SELECT RAISE(ABORT, 'the disk is full'); END");
  ASSERT_TRUE(Seek(MatchDifficulties::NORMAL));
  BeginFight();
  CombatManager::Instance->Surrender();
  ASSERT_TRUE(PassUntil([] { return !CurrentGame::gameData->matchResultsLog.empty(); }));
  Pass(10);
  // Still 0 although the fight is over, because the server knows of no beginning.
  EXPECT_EQ(LeagueScoreOnServer(), 0);
  server.Run("DROP TRIGGER full");
  // No second fight takes place, so the score below can come only from the one that couldn't be
  // written down at first.
  Pass(BeginMatch::SHORTEST + 20);
  EXPECT_GE(LeagueScoreOnServer(), MultiplayerEvent::MIN_SCORE);
}

TEST_F(LeagueRoadTest, AHarderOpponentIsStrongerAndEachSearchBringsAnother) {
  ASSERT_TRUE(ComesToCityGrown());
  std::set<std::string> met;
  for (MatchDifficulties difficulty : {MatchDifficulties::NORMAL, MatchDifficulties::HARD, MatchDifficulties::EPIC}) {
    const MatchPlayerInfo* enemy = Seek(difficulty);
    ASSERT_TRUE(enemy);
    EXPECT_TRUE(met.insert(enemy->id).second) << "met before";
    auto reach = OpponentSearch::Reach::Of(LeagueEvent::Get(), difficulty);
    // A little slack on both sides of the reach: with 1000 as least and 2000 as most, 970 to 2100
    // would do.
    EXPECT_GE(enemy->bestThreeFightersPowerSum, reach.least * 0.97f) << EnumName(difficulty);
    EXPECT_LE(enemy->bestThreeFightersPowerSum, reach.most * 1.05f) << EnumName(difficulty);
    // He goes home after the checks, since the enemy belongs to the arena he leaves.
    ASSERT_TRUE(ComesToCity());
  }
}

TEST_F(LeagueRoadTest, WhoeverHasFoughtSomebodyMeetsTheOthersFirst) {
  ASSERT_TRUE(ComesToCityGrown());
  std::vector<std::string> met;
  for (int fight = 0; fight < 10; ++fight) {
    std::shared_ptr<MatchSnapshot> match;
    OpponentSearch::Instance().ResetCandidates(true);  // as the end of a fight does
    OpponentSearch::Instance().Find(LeagueEvent::Get(),
                                    {.difficulty = MatchDifficulties::NORMAL, .firstCandidate = true},
                                    [&](auto found) { match = found; });
    ASSERT_TRUE(PassUntil([&] { return match != nullptr; }));
    const std::string& enemy = match->enemyInfo->id;
    // Looks at the last three met, or at fewer in the beginning. In the first round the range is
    // empty, and in the sixth it holds the enemies of the third, fourth and fifth.
    EXPECT_EQ(std::find(met.end() - std::min(fight, 3), met.end(), enemy), met.end())
        << match->enemyInfo->name << " again";
    met.push_back(enemy);
    // Tells the server of a fight without fighting it, so that the next search has something to
    // take into account.
    Services::Get().backend.Ask(BeginMatch{enemy});
  }
}

// Looking is free: he goes home and looks again.
TEST_F(LeagueRoadTest, WhoeverHasSeenAllOfHisStrengthMeetsSomebodyInvented) {
  ASSERT_TRUE(ComesToCityGrown());
  std::set<std::string> met;
  for (bool isInvented = false; !isInvented;) {
    std::shared_ptr<MatchSnapshot> match;
    OpponentSearch::Instance().Find(LeagueEvent::Get(),
                                    {.difficulty = MatchDifficulties::NORMAL, .firstCandidate = true},
                                    [&](auto found) { match = found; });
    ASSERT_TRUE(PassUntil([&] { return match != nullptr; }));
    // Real players have ids of the same length as his own; an id of another length belongs to
    // somebody invented.
    isInvented = match->enemyInfo->id.size() != CurrentGame::UserId().size();
    // A real one must be new each time. As their number is limited, the loop comes to its end with
    // the first invented one or with a repetition.
    ASSERT_TRUE(isInvented || met.insert(match->enemyInfo->id).second) << match->enemyInfo->name << " again";
  }
  EXPECT_GT(met.size(), 2u);
}

TEST_F(LeagueRoadTest, EachLookThatIsAllowedShowsSomebodyThoughNobodyIsFound) {
  ASSERT_TRUE(ComesToCityGrown());
  // A reference into the shared settings of the league, which is why the usual curves are copied
  // before they are replaced.
  std::vector<Curve>& asked = LeagueEvent::Get().difficultyMultipliers;
  auto usual = asked;
  asked.assign(asked.size(), Curve::Through({{0, 100}}));  // nobody is so strong
  // The first look and two more after it, since both kinds have to end with somebody.
  for (bool isFirst : {true, false, false}) {
    // The optional tells whether the search has answered, the pointer within it whether somebody
    // was found. A bare pointer couldn't tell a search that still runs from one without a result.
    std::optional<std::shared_ptr<MatchSnapshot>> shown;
    OpponentSearch::Instance().Find(LeagueEvent::Get(),
                                    {.difficulty = MatchDifficulties::HARD, .firstCandidate = isFirst},
                                    [&](auto match) { shown = match; });
    ASSERT_TRUE(PassUntil([&] { return shown.has_value(); }));
    EXPECT_TRUE(*shown);
  }
  asked = usual;
}

TEST_F(LeagueRoadTest, WhoeverLooksRightAfterAnAbsenceIsLedToHisOpponent) {
  ASSERT_TRUE(ComesToCityGrown());
  // Answers take longer than the 0.3 that pass after the sleep, so the game is caught while it
  // still starts up.
  game->Outside().backend.delay = 0.4;
  game->Sleep(60);
  Pass(0.3);
  ASSERT_TRUE(CurrentGame::isStartingUp);
  // Raised in the middle of the start; the wish has to outlast it instead of getting lost.
  SceneSignals::WantsOpponent.Raise({"League", MatchDifficulties::NORMAL, "", "", true});
  EXPECT_TRUE(StandsInArena());
}

TEST_F(LeagueRoadTest, WhoeverComesBackFindsTheArenaOpenAtOnce) {
  ASSERT_TRUE(ComesToCityGrown());
  Pass(2);
  // What the start has opened would lie over the button of the arena.
  QevWindow::CloseAll();
  Pass(1);
  game->Outside().backend.delay = 0.4;
  game->Sleep(60);
  // Here the start is over before he presses, unlike in the test above.
  ASSERT_TRUE(PassUntil([] { return !CurrentGame::isStartingUp; }));
  Pass(0.5);
  Press("arena");
  Pass(2);
  EXPECT_TRUE(ScreenReader::Find("placeDefenceButton")) << ScreenReader::Describe();
}

// Away for too long is too late; but the fight runs on until the server has greeted the player again.
TEST_F(LeagueRoadTest, WhoeverWinsRightAfterALongAbsenceHasWon) {
  ASSERT_TRUE(ComesToCityGrown());
  ASSERT_TRUE(Seek(MatchDifficulties::NORMAL));
  BeginFight();
  game->Outside().backend.delay = 0.4;
  game->Sleep(3600);
  // Shorter than the delay of the server, so the win falls into the time before the greeting.
  Pass(0.3);
  ASSERT_TRUE(CurrentGame::isStartingUp);
  EXPECT_EQ(Cheats::Do("Win"), "");
  ASSERT_TRUE(PassUntil([] { return !CurrentGame::isStartingUp; }));
  Pass(5);
  ASSERT_TRUE(CombatManager::Instance && CombatManager::Instance->MatchResults);
  // The hour away was long enough to lose by, so this shows that the win was taken first.
  EXPECT_FALSE(MultiplayerRecords::LastMultiplayerOverTimeOut());
}

TEST_F(LeagueRoadTest, WhoseEventLeavesTheBoardDuringTheSearchIsSentHome) {
  ASSERT_TRUE(ComesToCityGrown());
  auto& events = *MultiplayerEventsController::Instance;
  // A reference to the controller's own list: it fills when the board arrives and is seen to be
  // empty at the end.
  const auto& ofServer = events.GetCachedEventsFromServer();
  ASSERT_TRUE(PassUntil([&] { return !ofServer.empty(); }));
  auto& backend = game->Outside().backend;
  // The player is made one of the staff, because he is about to change the title data himself.
  backend.Server().Employ(backend.PlayerId());
  Services::Get().backend.Ask(SetTitleData{events.MULTIPLAYER_EVENTS_BOARD_COLLECTION_NAME, "[]"});
  bool isOver = false;
  // The search is over without a match when it hands over null.
  OpponentSearch::Instance().Find(*ofServer[0], {.firstCandidate = true}, [&](const auto& match) { isOver = !match; });
  // The game knows its cached board until it asks again. Asking only now lets the event vanish
  // while the search is under way.
  events.RetrieveMultiplayerEventsBoardEntries();
  EXPECT_TRUE(PassUntil([&] { return isOver; }));
  EXPECT_TRUE(ofServer.empty());
}

// Also in an event of the server's board, which knows it later than the city is there.
TEST_F(LeagueRoadTest, AFightWonWhenTheGameEndsCanBeWatchedAgain) {
  // The id of the second event contains a day, so the clock is set before the game starts, to a
  // time when the board has that event.
  DeviceClock::Set(DateTime(2026, 4, 29));
  ASSERT_TRUE(ComesToCityGrown());
  size_t won = 0;
  for (const char* id : {"League", "Duel Days_SERVER_DUEL-2026-04-28"}) {
    auto& events = *MultiplayerEventsController::Instance;
    ASSERT_TRUE(PassUntil([&] { return !events.GetCachedEventsFromServer().empty(); }));
    GameData& mine = *CurrentGame::gameData;
    // He gets a defence of his own in the event before he looks for an opponent there.
    mine.multiplayerEvents.push_back(std::make_shared<MultiplayerEventData>(GrownPlayer::DefenceOf(mine, id)));
    SceneSignals::WantsOpponent.Raise({id, MatchDifficulties::NORMAL, "", "", true});
    ASSERT_TRUE(StandsInArena()) << id;
    BeginFight();
    CombatManager::Instance->ToggleAutoMode(true);
    Pass(1);
    EXPECT_EQ(Cheats::Do("Win"), "");
    // Hardly any time is left to the end of the fight: going home so soon must not cost the result
    // or the film.
    Pass(0.2);
    ASSERT_TRUE(ComesToCity());
    ++won;
    // One more result than in the round before. Windows are closed on each try, so that none of
    // them stays in the way.
    ASSERT_TRUE(PassUntil([&] {
      QevWindow::CloseAll();
      return CurrentGame::gameData->matchResultsLog.size() == won;
    })) << id;
    auto summary = CurrentGame::gameData->GetMatchResultsLog().front();
    EXPECT_TRUE(summary->IAmTheWinner());
    auto film = LeagueReplays::Load(summary->uploadId);
    ASSERT_TRUE(film);
    // The stored film is changed under its own id: it gets other rules and a fighter whose id
    // exists nowhere else. The first must stop the replay, the second shows where the window takes
    // its fighters from.
    ++film->matchSnapshot->rules;
    film->matchSnapshot->enemyInfo->fighters.begin()->second->id = "gone since";
    LeagueReplays::Keep(*film, summary->uploadId);
    // Makes the game newer than the recorded fight, which is enough to disable the button. It is
    // lowered again below, so that the check of the rules gets its turn.
    ++CurrentGame::compatibilityVersion;
    QevWindow::Of<MultiplayerResultsWindow>().Open();
    Pass(1);
    EXPECT_FALSE(ScreenReader::Find("replayButton")->enabled) << "a fight of an earlier version";
    QevWindow::CloseAll();
    --CurrentGame::compatibilityVersion;
    auto& log = QevWindow::Of<MultiplayerResultsWindow>();
    // Opened a second time, because the rows seen before were made under the raised version.
    log.Open();
    Pass(1);
    // Only the changed film knows this id, so the list shows the fighter from there.
    EXPECT_EQ(log.object->GetInChildren<MultiplayerResultEnemyInfo>()->Fighter->id, "gone since");
    Press("replayButton");
    EXPECT_TRUE(ScreenReader::Find("The rules of combat have changed since: this fight can’t be shown."));
  }
  bool isListed = false;
  EXPECT_TRUE(PassUntil([&] {
    // Asked again on each try, until his own entry is on the board.
    Services::Get().backend.Ask(GetLeaderboard{DUEL_SCORES, 0},
                                [&](const auto& result) { isListed = result.answer.own.has_value(); });
    return isListed;
  })) << "others see his points before he looks for them himself";
}

TEST_F(LeagueRoadTest, ADefenceForTheDuelsIsAttackedWhileTheyGoOn) {
  DeviceClock::Set(DateTime(2026, 4, 29));
  ASSERT_TRUE(ComesToCityGrown());
  auto& events = *MultiplayerEventsController::Instance;
  ASSERT_TRUE(PassUntil([&] { return !events.GetCachedEventsFromServer().empty(); }));
  // Built by hand instead of being placed in an arena: the event, one round and his three best
  // gladiators, all on the same spot.
  MatchSnapshot placed;
  placed.match = events.Find("Duel Days_SERVER_DUEL-2026-04-28");
  placed.playerInfo = std::make_shared<MatchPlayerInfo>();
  placed.playerInfo->rounds.resize(1);
  for (auto& fighter : CurrentGame::gameData->GetBest3Fighters(false))
    placed.playerInfo->rounds[0].Place(fighter->id, vec3(0), {}, 0);
  bool isPlaced = false;
  GameFSM::Instance->records.SaveAndUploadMultiplayerEventData(placed, [&](bool success) { isPlaced = success; });
  // The clock may move only after the upload has succeeded, as the day that follows is the time in
  // which others can attack.
  ASSERT_TRUE(PassUntil([&] { return isPlaced; }));
  Pass(1);  // the server hears of it
  DeviceClock::Advance(TimeSpan::Days(1));
  size_t attacks = 0;
  // Asked only once, so the attacks must have happened by the time this request is answered.
  Services::Get().backend.Ask(GetAttacks{}, [&](const auto& result) { attacks = result.answer.attacks.size(); });
  EXPECT_TRUE(PassUntil([&] { return attacks > 0; }));
}

TEST_F(LeagueRoadTest, AnOpponentWhoseArenaIsMissingCostsNothing) {
  ASSERT_TRUE(ComesToCityGrown());
  SceneSignals::WantsOpponent.Raise({"League", MatchDifficulties::NORMAL, "", "", true});
  ASSERT_TRUE(StandsInArena());
  // A full copy, taken before each season of each division gets an arena that doesn't exist.
  auto divisions = LeagueEvent::Get().divisions;
  for (DivisionInfo& division : LeagueEvent::Get().divisions)
    for (auto& season : division.seasonsConfigs) season.levelName = "Nowhere";
  // Read after the first search, so that only the price of the next opponent could make a
  // difference.
  int gold = CurrentGame::gameData->resources["GOLD"];
  CombatManager::Instance->ExitAndFindNextMultiplayerEnemy();
  EXPECT_TRUE(ReachesCity());
  EXPECT_EQ(CurrentGame::gameData->resources["GOLD"], gold);
  LeagueEvent::Get().divisions = divisions;
}

// Before the game itself has noticed: nobody is invented for a fight that could not be fought.
TEST_F(LeagueRoadTest, WithoutAConnectionTheArenaSaysSoAndSendsHome) {
  ASSERT_TRUE(ComesToCityGrown());
  game->Outside().network.SetUp(false);
  // The connection is gone, but the game still takes itself to be online. Without this moment the
  // search would be stopped for another reason.
  ASSERT_TRUE(QevOnlineManager::Instance->IsReady());
  SceneSignals::WantsOpponent.Raise({"League", MatchDifficulties::NORMAL, "", "", true});
  EXPECT_TRUE(
      PassUntil([] { return ScreenReader::Find("This needs the internet. Check your connection.").has_value(); }));
  EXPECT_TRUE(IsInCity());
}

TEST_F(LeagueRoadTest, WithoutAConnectionTheWayToAnotherOpponentLeadsHome) {
  ASSERT_TRUE(ComesToCityGrown());
  ASSERT_TRUE(Seek(MatchDifficulties::NORMAL));
  Pass(2);
  game->Outside().network.SetUp(false);
  // Here the game has noticed the loss before he presses, unlike in the test above.
  ASSERT_TRUE(PassUntil([] { return !QevOnlineManager::Instance->IsReady(); }));
  int gold = CurrentGame::gameData->resources["GOLD"];
  Press("nextButton");
  EXPECT_TRUE(ReachesCity());
  EXPECT_EQ(CurrentGame::gameData->resources["GOLD"], gold);
}

TEST_F(LeagueRoadTest, TheWayToAnotherOpponentLeavesTheTeamsBonusesInSight) {
  ASSERT_TRUE(ComesToCityGrown());
  // Donated before the search, so that there are bonuses to show when the fighters are placed.
  for (auto orb : {ResourceTypes::CLAN_ORANGE_ORB, ResourceTypes::CLAN_GREEN_ORB})
    ClanBuilding::RegisterDonation(orb, 4);
  ASSERT_TRUE(Seek(MatchDifficulties::NORMAL));
  Pass(2);
  NewCombatHud& hud = *NewCombatHud::Instance;
  Area bonuses = hud.placing->Get<PlacementPanel>()->limitsAndBonuses->OnCanvas();
  // The y of the canvas grows downwards, so the button begins below the lower edge of the bonuses
  // and can't cover them.
  EXPECT_GT(hud.multiplayerParent->nextButton->Get<Rect>()->OnCanvas().y, bonuses.Bottom());
}

TEST_F(LeagueRoadTest, ASearchNeedsNoMoreThanItsPrice) {
  ASSERT_TRUE(ComesToCityGrown());
  for (MatchDifficulties difficulty : {MatchDifficulties::NORMAL, MatchDifficulties::HARD}) {
    ASSERT_TRUE(Seek(difficulty));
    Pass(2);
    QevResourcesManager& resources = *QevResourcesManager::Instance;
    // Another opponent costs what NORMAL costs in both rounds, also after a search for a HARD one.
    int price = LeagueEvent::Get().GetCosts(MatchDifficulties::NORMAL).front().quantity;
    std::string first = CombatManager::Instance->Arena.MatchSnapshot->enemyInfo->id;
    // With a price of 100 he would have 99: the game must offer to sell him the rest and take
    // nothing when he declines.
    resources.SetResource(ResourceTypes::GOLD, price - 1);
    Press("nextButton");
    Pass(1);
    ASSERT_TRUE(QevBuyHardWindow::Instance().IsSeen()) << "one piece of gold is missing";
    QevBuyHardWindow::Instance().Close(false);
    EXPECT_EQ(resources.GetResource(ResourceTypes::GOLD), price - 1);
    // Exactly the price has to do, and it leaves 0.
    resources.SetResource(ResourceTypes::GOLD, price);
    Press("nextButton");
    ASSERT_TRUE(PassUntil([&] {
      CombatManager* combat = CombatManager::Instance;
      return combat && combat->Arena.Initialized && combat->Arena.MatchSnapshot->enemyInfo->id != first &&
             StandsInArena();
    }));
    EXPECT_EQ(resources.GetResource(ResourceTypes::GOLD), 0);
    // The gold is spent by now, so the fight itself can be paid for only with hard coins.
    resources.SetResource(ResourceTypes::HARD_COIN, 500);
    Cheats::Must("Send the best");
    Pass(2);
    Press("toCombatButton");
    Pass(1);
    Press("hardButton");
    EXPECT_TRUE(PassUntil([] { return CombatManager::Instance->IsInCombat(); })) << "hard coins pay for the fight";
    ASSERT_TRUE(ComesToCity());
  }
}

TEST_F(LeagueRoadTest, WhoeverHasNoGoldReadsNothingOfAPresent) {
  ASSERT_TRUE(ComesToCityGrown());
  QevResourcesManager::Instance->SetResource(ResourceTypes::GOLD, 0);
  ASSERT_TRUE(Seek(MatchDifficulties::NORMAL));
  Pass(2);
  EXPECT_FALSE(ScreenReader::Find("Free"));
  // The amount changes while the arena is open, so the text has to follow without a new search.
  QevResourcesManager::Instance->SetResource(ResourceTypes::GOLD, 4321);  // from the shop
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("4,321"));
}

TEST_F(LeagueRoadTest, WhoeverDefendsTheCityIsNotSold) {
  ASSERT_TRUE(ComesToCityGrown());
  GameData& mine = *CurrentGame::gameData;
  const FighterData& fighter = *mine.fighters.back();
  // Checked first without a defence, so that the refusal below can come only from the entry added
  // in between.
  EXPECT_FALSE(GladiatorCity::OfferSale(fighter).refusal);
  auto defence = std::make_shared<MultiplayerEventData>();
  defence->eventId = "League";
  // The id of the gladiator in an entry for the league is enough to bind him; no upload is needed.
  defence->fightersConfig.emplace_back().fighterId = fighter.id;
  mine.multiplayerEvents.push_back(defence);
  EXPECT_EQ(GladiatorCity::OfferSale(fighter).refusal.key, "FIGHTER_SELL_ERROR_BECAUSE_MULTIPLAYER");
  const auto& ofServer = MultiplayerEventsController::Instance->GetCachedEventsFromServer();
  EXPECT_TRUE(PassUntil([&] { return !ofServer.empty(); })) << "he may defend in one of them";
}

TEST_F(LeagueRoadTest, TheMenuOfTheCityIsFoldedUntilItIsPressedOrARewardWaitsInIt) {
  ASSERT_TRUE(ComesToCityGrown());
  Pass(2);
  QevWindow::CloseAll();
  Pass(1);
  const auto* menu = World::Get().Find<FlagBehaviour>();
  ASSERT_TRUE(menu);
  // It depends on the grown player whether a reward already waits, so the expectation is worked
  // out and not fixed.
  EXPECT_EQ(menu->HasFoldedAway("options"), AchievementsManager::ChekforPendingToClaimAchievements() == 0);
  // A press on an open menu would fold it, so it is pressed only when folded.
  if (menu->HasFoldedAway("options")) Press("xBtn");
  Pass(1);
  auto isUnfolded = [] { return ScreenReader::Find("options") && ScreenReader::Find("merchant"); };
  EXPECT_TRUE(isUnfolded());
  Press("achievements");
  QevWindow::CloseAll();
  Pass(1);
  // After another window has been used, the menu is folded again, though merchant stays within
  // reach.
  EXPECT_FALSE(ScreenReader::Find("options"));
  EXPECT_TRUE(ScreenReader::Find("merchant"));
  // Enough progress to earn a reward, which must unfold the menu without a press.
  ASSERT_TRUE(AchievementsManager::IncreaseValue("INFIRMARY_ACHIEVEMENT", 1000));
  Pass(1);
  EXPECT_TRUE(isUnfolded());
  Press("xBtn");
  Pass(1);
  // The reward is still unclaimed, so the menu must be open once more when he comes to the city,
  // although he pressed the button before.
  ASSERT_TRUE(ComesToCity());
  Pass(1);
  EXPECT_TRUE(isUnfolded());
}
}  // namespace
