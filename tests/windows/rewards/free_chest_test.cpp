/*
 * Tests the daily free chest for VIPs, its state after a change of city, and the rewards shown for
 * a mission. The fixture points CurrentGame::gameData at its own player, with an armory and an
 * inventory to receive things, and clears the pointer at the end. The chest tests read the
 * controller's state and the count of pending rewards, which shows whether a tap really gave
 * something.
 */
#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "engine/files/assets.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/rewards/RewardsManager.h"
#include "support/at_windows.h"
#include "windows/common/popups/YesNoWindow.h"
#include "windows/rewards/RewardsModuleWorldMapMission.h"
#include "windows/rewards/merchant/MerchantFreeChestVIPController.h"
#include "windows/rewards/merchant/MerchantRewardsWindow.h"

namespace {
class FreeChestTest : public AtWindows {
 protected:
  FreeChestTest() {
    CurrentGame::gameData = game;
    game->InitArmory(50, true);
    game->InitInventoryConsumable(50, true);
    resources.Initialize(game);
  }
  ~FreeChestTest() override { CurrentGame::gameData = nullptr; }
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  QevResourcesManager& resources = world.Create("Resources").Add<QevResourcesManager>();
};

TEST_F(FreeChestTest, OpensOnceADayForSubscribers) {
  using States = MerchantFreeChestVIPController::States;
  Object& place = world.Instantiate(*Assets::Template("MerchantChest/FreeVIPChest"));
  auto& free = *place.Get<MerchantFreeChestVIPController>();
  auto& chest = *place.GetInChildren<ChestController>(true);
  ASSERT_EQ(free.CurrentState(), States::UNLOCKED);
  Wait(0.5f);
  // Any name here means that a lesson is running, and the tap is ignored. The hook is static, so
  // it must be set back to null or the next taps would be ignored too.
  FighterSurroundings::activeTutorialStage = [] { return "MerchantTutorial"; };
  chest.Tap();
  EXPECT_FALSE(QevWindow::Of<YesNoWindow>().IsOpened()) << "nothing interrupts a lesson";
  FighterSurroundings::activeTutorialStage = nullptr;
  chest.Tap();
  EXPECT_TRUE(QevWindow::Of<YesNoWindow>().IsOpened()) << "whoever has no subscription is offered one";
  EXPECT_FALSE(chest.IsAlreadyOpen());
  Wait(0.5f);
  Press("noButton");

  game->SetImVIP(true);
  chest.Tap();
  Wait(4);
  auto& window = QevWindow::Of<MerchantRewardsWindow>();
  ASSERT_TRUE(window.IsOpened());
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 1);
  window.Close(false);
  EXPECT_EQ(free.CurrentState(), States::LOCKED);
  // The chest is locked now, so this tap adds nothing. The one reward still counted is the first,
  // which the window left pending when it was closed without a claim.
  chest.Tap();
  Wait(4);
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 1);
  DeviceClock::Advance(TimeSpan::Days(1));
  // The chest needs a moment of running time to notice that the clock has moved.
  Wait(1.5f);
  EXPECT_EQ(free.CurrentState(), States::UNLOCKED);
}

TEST_F(FreeChestTest, WhoeverComesHomeFromAVisitFindsItAsItIs) {
  for (bool isVisit : {true, false}) {
    // The chest is created under the opposite of what the scene signal will find. It must
    // therefore work out its state again on the signal: NONE on a visit, UNLOCKED at home. The
    // order of the loop also leaves isSpectator false for the next test.
    CurrentGame::isSpectator = !isVisit;
    Object& place = world.Instantiate(*Assets::Template("MerchantChest/FreeVIPChest"));
    Wait(0.1f);
    CurrentGame::isSpectator = isVisit;
    SceneSignals::SceneInitialized.Raise(UserInfo());
    using States = MerchantFreeChestVIPController::States;
    EXPECT_EQ(place.Get<MerchantFreeChestVIPController>()->CurrentState(), isVisit ? States::NONE : States::UNLOCKED);
  }
}

TEST_F(FreeChestTest, AMissionTellsWhatItBringsUntilItIsWon) {
  Object& canvas = world.Instantiate(*Assets::Template("tags/MissionRewards"));
  auto& module = *canvas.GetInChildren<RewardsModuleWorldMapMission>(true);
  CampaignMatch& mission = *CampaignMatch::All().front();
  auto match = MatchsFactory::GenerateMatchSnapshot(mission, MatchDifficulties::NORMAL, true);
  ASSERT_TRUE(match);
  module.ConfigureRewards(mission, MatchDifficulties::NORMAL, match);
  Wait(0.1f);
  // Must be above zero, or the comparison after the second call would hold for an empty module.
  size_t pairs = canvas.GetAllInChildren<QevResourceIconPair>(false).size();
  EXPECT_GT(pairs, 0u);
  // Configuring again has to replace the icons: were they added, the count would double.
  module.ConfigureRewards(mission, MatchDifficulties::NORMAL, match);
  Wait(0.1f);
  EXPECT_EQ(canvas.GetAllInChildren<QevResourceIconPair>(false).size(), pairs);
}
}  // namespace
