/*
 * Checks that each won fight is paid once, whenever the game is killed. KilledGame is given
 * PlayEvent, which has no end of its own, and look, which examines the saves that are found.
 * EndFight counts the wins inside the event's own data, so a save carries both the coins and the
 * number they must match.
 */
#include <gtest/gtest.h>

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SavedGame.h"
#include "engine/world/world.h"
#include "rules/events/LiveEventRun.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/rewards/RewardSO.h"
#include "support/killed_saves.h"

namespace {
constexpr int STAGES = 3, LIVES = 2, PRICE = 5, COINS = 50'000;
const char* const WINS = "WINS";

// Three fights, each for one hard coin at the end. Whoever has taken them may begin again.
LiveEventManager::EventPtr CoinEvent() {
  auto event = std::make_shared<SerializableLiveEvent>();
  event->id = "Coins";
  event->m_canBeReplayed = true;
  event->m_lifeAttempts = LIVES;
  event->m_constForContinue = {{ResourceTypes::HARD_COIN, PRICE}};
  event->SetDates(DateTime(2026, 5, 1), DateTime(2026, 5, 1), DateTime(2026, 6, 1));
  auto matches = std::make_shared<SerializableLiveMatchesFixed>();
  matches->id = "Coins";
  matches->m_chainedMatch = std::make_shared<SerializableChainedMatch>();
  for (int i = 0; i < STAGES; ++i) {
    auto& stage = matches->m_chainedMatch->stages.emplace_back();
    stage.scene = "Battle_Arena_1";
    stage.isCheckpoint = stage.hasSpecialReward = true;
    stage.specialReward.hardCoinsContent = 1;
  }
  event->m_liveMatches = matches;
  return event;
}

void EndFight(bool win) {
  MatchResult result;
  result.matchSnapshot = std::make_shared<MatchSnapshot>();
  result.matchSnapshot->liveEventId = LiveEventRun::Mine()->eventId;
  result.matchSnapshot->stageIndex = LiveEventRun::NextStage();
  result.winner.emplace();
  result.winner->id = win ? CurrentGame::UserId() : "somebody";
  // Processing the result comes first and must add the coin for a win. The count follows before
  // SaveGame, with no frame between, so that one save holds both.
  MatchResults::OnMatchProcessed.Raise(result);
  LiveEventData& run = *LiveEventRun::Mine();
  if (win) run.RegisterExtraData(WINS, std::to_string(std::stoi(run.GetExtraData(WINS).value_or("0")) + 1));
  SaveGameManager::Instance->SaveGame();
}

void PlayEvent() {
  World world;
  // The clock stands still within the event's dates, so the event does not run out however long
  // the test plays.
  CurrentGame::serverClock = [] { return DateTime(2026, 5, 2); };
  world.Create("Game").Add<SaveGameManager>();
  world.Create("Resources").Add<QevResourcesManager>().Initialize(CurrentGame::gameData);
  world.Create("Events").Add<LiveEventManager>().ConfigureEvent(CoinEvent());
  for (int i = 0;; ++i) {
    using Mode = LiveEventRun::Mode;
    Mode mode = LiveEventRun::GetMode();
    if (mode == Mode::PreJoin) CurrentGame::gameData->JoinToSinglePlayerEvent("Coins");
    // A fight met on a turn divisible by 5 is lost, so that lives run out and have to be bought.
    if (mode == Mode::InProgress) EndFight(i % 5 != 0);
    if (mode == Mode::NeedToContinue || mode == Mode::NeedToContinueAndClaimReward) LiveEventRun::RestoreLives();
    if (mode == Mode::ClaimReward) LiveEventRun::ClaimReward();
    for (int f = 0; f < i % 4; ++f) world.Frame(1 / 60.0);
  }
}

// The coins are taken out of a registry loaded from the bundle, which is const, so counting leaves
// the save as it was.
int CoinsIn(const SaveableRegistry& bundle) {
  return RewardsRegistry::LoadRegistry(bundle).GetNumberOfHardCoinsAndRemoveFromReward();
}

TEST(KilledEventTest, EveryWinIsPaidOnceWheneverTheGameDies) {
  // The switch is shared by the whole program, so the test sets it back at its end.
  GameData::m_limitRewards = false;
  int wins = 0;
  Assets::LoadAll<RewardSO>("Rewards");  // once for all starts
  auto look = [&](SavedGame& found) {
    GameData& game = *found.gameData;
    if (found.isNew) game.resources["HARD_COIN"] = COINS;
    if (!game.liveEventData) return;
    int won = std::stoi(game.liveEventData->GetExtraData(WINS).value_or("0"));
    // Coins may lie in the event's reward or among the gifts. Counting both shows one that was
    // lost or doubled on the way between them.
    int paid = game.liveEventData->eventReward ? CoinsIn(*game.liveEventData->eventReward) : 0;
    for (auto& bundle : game.pendingRewardsFromGifts) paid += CoinsIn(*bundle);
    EXPECT_EQ(paid, won);
    EXPECT_GE(won, wins);
    // After two continues 49,990 coins are left, and 10 % 5 is 0. Prizes still lie in their
    // bundles and do not disturb the sum.
    EXPECT_EQ((COINS - game.resources["HARD_COIN"]) % PRICE, 0) << "lives are paid for whole";
    wins = won;
  };
  KilledGame{"killed_event", PlayEvent, look, [&] { return wins > 0; }}.Run();
  GameData::m_limitRewards = true;
}
}  // namespace
