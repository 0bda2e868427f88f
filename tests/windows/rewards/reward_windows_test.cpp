/*
 * Follows a reward from its chest to the player's hands. A bundle is opened in the rewards window,
 * a tap on the screen opens its chest, and then one button puts the bundle among the pending
 * rewards while the other claims it. The last two tests watch that list in the player's data,
 * since a reward must neither be given twice nor vanish while its window is open.
 */
#include <gtest/gtest.h>

#include "core/texts/LocalizationManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/input/input.h"
#include "engine/ui/check.h"
#include "engine/ui/reader.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "rules/rewards/RewardsManager.h"
#include "support/at_windows.h"
#include "windows/matches/finished_match.h"
#include "windows/rewards/ChestController.h"
#include "windows/rewards/PendingRewardsWindow.h"

namespace {
class RewardWindowsTest : public AtWindows {
 protected:
  FinishedMatch game;  // for its player
  static std::shared_ptr<RewardsRegistry> Bundle() {
    auto rewards = std::make_shared<RewardsRegistry>();
    // One bundle holds two lines of two pieces each. The statue line is the one counted later on,
    // so each stored bundle adds 2 to that sum.
    for (const char* kind : {"Orbs/Blue Big Orb Reward", "Statues/Fighter_Statue_Wood"}) {
      RewardCollection line;
      line.rewardType = AssetRef<RewardSO>(std::string(kind));
      line.quantity = 2;
      rewards->RegisterReward(line);
    }
    return rewards;
  }
};

TEST_F(RewardWindowsTest, AChestOpensOnceItHasLanded) {
  auto& chest = *world.Instantiate(*Assets::Template("Chests/Wood")).Get<ChestController>();
  int refused = 0, opened = 0, clicked = 0;
  chest.OnChestCantBeOpened.Add(&chest, [&](ChestController&) { ++refused; });
  chest.OnChestCkicled.Add(&chest, [&](ChestController&) { ++clicked; });
  chest.OnChestOpened.Add(&chest, [&](ChestController&) { ++opened; });
  chest.Shake();
  // A tenth of a second after the shake the chest still refuses a tap; a second later it accepts
  // one.
  Wait(0.1f);
  chest.Tap();
  EXPECT_EQ(refused, 1);
  EXPECT_FALSE(chest.IsAlreadyOpen());
  Wait(1);
  // Two taps in a row count as one: the second meets a chest that is already opening, so clicked
  // and opened both stop at 1.
  chest.Tap();
  chest.Tap();
  EXPECT_TRUE(chest.IsOpening());
  Wait(1);
  EXPECT_EQ(clicked, 1);
  EXPECT_EQ(opened, 1);
  chest.OpenAgain();
  Wait(1);
  EXPECT_EQ(opened, 2);
}

TEST_F(RewardWindowsTest, WhatIsNotTakenNowWaitsAndIsGivenOnce) {
  auto& window = QevWindow::Of<PendingRewardsWindow>();
  window.Open(Bundle());
  Wait(1.5f);
  Tap({640, 300});
  Wait(1);
  EXPECT_EQ(window.object->GetInChildren<RewardsWindowLoadAndRenderChestHelper>()->ChestImage().alpha, 0)
      << "the chest makes room";
  Press("notNowBtn");
  EXPECT_FALSE(window.IsOpened());
  ASSERT_EQ(RewardsManager::CountPendingRewards(), 1);

  window.Open(RewardsManager::GetFirstPendingReward());
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 1) << "killed now, it is still there";
  Wait(1.5f);
  Tap({640, 300});
  Wait(1);
  Press("claimBtn");
  EXPECT_FALSE(window.IsOpened());
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 0);
}

TEST_F(RewardWindowsTest, WhatGoesWhileItIsLookedAtIsNotGiven) {
  auto count = [] {
    int statues = 0;
    for (auto& waiting : CurrentGame::gameData->pendingRewards)
      for (auto& [path, line] : waiting->saveableRewards["StatueSO"]) statues += line->quantity;
    return statues;
  };
  constexpr int MOST = GameData::MAX_PENDING_REWARDS;
  for (int i = 0; i < MOST; ++i) Bundle()->StoreInPendingRewards(true);
  auto& window = QevWindow::Of<PendingRewardsWindow>();
  window.Open(RewardsManager::GetFirstPendingReward());
  // The list stays at its maximum, so one bundle has to go, and it is the one on display. If the
  // claim then took away another, MOST - 1 bundles and 2 * MOST - 2 statues would be left.
  Bundle()->StoreInPendingRewards(true);  // one too many
  Wait(1.5f);
  Tap({640, 300});
  Wait(1);
  Press("claimBtn");
  EXPECT_EQ(count(), 2 * MOST);
  EXPECT_EQ(RewardsManager::CountPendingRewards(), MOST);
}
}  // namespace
