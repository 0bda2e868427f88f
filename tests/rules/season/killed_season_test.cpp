/*
 * Plays a season over and over in a game that gets killed, and checks that the books of each save
 * balance. PlaySeason pays for points by skipping a mission and claims the stages that they reach.
 * For each save found, the hard coins held and those waiting in bundles must equal the first sum,
 * less the price of the points, plus the coins of the claimed stages. This works because skipping
 * is the one thing here that costs coins or brings points.
 */
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SavedGame.h"
#include "engine/world/world.h"
#include "rules/rewards/RewardsManager.h"
#include "rules/season/SeasonPassManager.h"
#include "support/killed_saves.h"

namespace {
constexpr int AT_FIRST = 10'000;
const char* const HARD_COIN = "HARD_COIN";

// The player begins the first season with the pass and so many hard coins.
void BeginAnew(GameData& game) {
  const SeasonPassDefinitionSO& season = *SeasonPassDefinitionSO::Of(SeasonPassIds::BattlePass1);
  game.m_seasonPassData = SeasonPassData(season.m_seasonPassId, season.GetStageCount(), DateTime(2026, 5, 1));
  // With the pass a claim gives the normal and the premium reward together, which the check below
  // expects.
  game.m_seasonPassData.m_purchased = true;
  game.resources[HARD_COIN] = AT_FIRST;
  // Coins left waiting from the season before would upset the new balance.
  game.pendingRewards.clear();
}

// Skips the same mission again and again for 10 hard coins and 80 points, claims every stage that this reaches, and
// later what was in it.
void PlaySeason() {
  World world;
  GameData& game = *CurrentGame::gameData;
  // The clock stands still one day after the season's beginning, so its days never run out in the
  // loop.
  CurrentGame::serverClock = [] { return DateTime(2026, 5, 2); };
  CurrentGame::hasServerTime = [] { return true; };
  auto& saves = world.Create("Game").Add<SaveGameManager>();
  world.Create("Resources").Add<QevResourcesManager>().Initialize(CurrentGame::gameData);
  auto& season = world.Create("Season").Add<SeasonPassManager>();
  season.m_requiredUserLevel = 0;
  season.m_categoryWeights = {{SeasonPassMissionCategory::City, 1}};
  season.Initialize();
  auto pass = [&](int frames) {
    for (int i = 0; i < frames; ++i) world.Frame(1 / 60.0);
  };
  for (int i = 0;; ++i) {
    // The comma keeps both calls under the condition.
    if (SeasonPassManager::IsOver()) BeginAnew(game), season.Initialize();
    // A skipped mission is replaced by another, so the same one is put back each time to keep
    // price and points the same.
    SeasonPassMissionSystem::AssignMissionToSlot(game.m_seasonPassData, 0, *SeasonPassMission::Find("SPM_KILL"), 0);
    season.SkipMission(0);
    // The number of frames changes from round to round, so that the saves fall between different
    // steps.
    pass(i % 3);
    // A stage that is not reached or already claimed gives nothing, so all twelve can be asked
    // each time.
    for (int stage = 0; stage < 12; ++stage)
      if (season.ClaimStage(stage)) pass(i % 2);
    if (auto waiting = RewardsManager::GetFirstPendingReward()) RewardsManager::Claim(*waiting, "Test", true);
    pass(i % 4);
    while (i % 5 == 0 && saves.IsSaving()) pass(1);
  }
}

int CoinsOf(const SeasonPassStage::Recipes& rewards) {
  int coins = 0;
  for (auto& reward : rewards) coins += reward.hardCoinsContent;
  return coins;
}

TEST(KilledSeasonTest, AGameKilledAtAnyMomentPaysForWhatItHasAndHasWhatItPaidFor) {
  int claimed = 0, skipped = 0, waited = 0;
  auto look = [&](SavedGame& found) {
    GameData& game = *found.gameData;
    // A new game has no season yet and gets one before the count: 0 points and 10,000 coins.
    if (found.isNew) BeginAnew(game);
    SeasonPassData& data = game.m_seasonPassData;
    const SeasonPassDefinitionSO& season = *SeasonPassDefinitionSO::Of(data.m_seasonPassId);
    int coins = game.resources[HARD_COIN];
    for (auto& bundle : game.pendingRewards) {
      coins += RewardsRegistry::LoadRegistry(*bundle).GetNumberOfHardCoinsAndRemoveFromReward();
      ++waited;
    }
    // 10 coins buy 80 points, which is one coin for 8 points. At 800 points 100 coins are spent
    // and 9,900 expected before the claimed stages are added.
    int expected = AT_FIRST - data.m_score / 8;
    for (int stage = 0; stage < season.GetStageCount(); ++stage) {
      bool isFree = data.m_regularRewardsClaimed[size_t(stage)],
           isPremium = data.m_premiumRewardsClaimed[size_t(stage)];
      EXPECT_EQ(isFree, isPremium) << "both are given at once";
      if (!isFree) continue;
      ++claimed;
      expected += CoinsOf(season.m_seasonPassStages[size_t(stage)].m_normalReward) +
                  CoinsOf(season.m_seasonPassStages[size_t(stage)].m_premiumReward);
    }
    EXPECT_EQ(coins, expected) << "with " << data.m_score << " points";
    skipped += data.m_score;
  };
  // The counters run on over all the saves looked at. The last function tells when they have shown
  // enough: claimed stages, bought points and waiting bundles.
  KilledGame{"killed_season", PlaySeason, look, [&] { return claimed > 5 && skipped > 0 && waited > 0; }}.Run();
}
}  // namespace
