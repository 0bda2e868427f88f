/*
 * Runs a chest in the scene that opens for nothing once its waiting time is over, if the player
 * has VIP. ChoosePropperState() asks the game data for the time left and sets the state, and
 * OnFrame() counts a locked chest down until it unlocks. A click on an unlocked chest opens it or
 * offers VIP. The opened chest leads, after a short delay, to the rewards window, and when that
 * closes the state is chosen anew.
 */
#include "windows/rewards/merchant/MerchantFreeChestVIPController.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rules/analytics/EventTracker.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/shop/ShopManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/YesNoWindow.h"
#include "windows/rewards/merchant/MerchantRewardsWindow.h"

DESCRIBE(MerchantFreeChestVIPController) {
  type.Base<Component>();
  FIELDS(m_chestPath, m_chestAnchor, m_chestRewardSO, m_timeLeftLabel, m_activeObjectsWhenChestIsUnlocked);
}

namespace {
constexpr float TREASURES_ARE_SEEN = 0.8f;  // seconds before the window covers the open chest
}  // namespace

// If the model or its controller is missing, m_chest stays null and the scene signal is not
// subscribed. The other entry points test m_chest too, so ShowState(), which uses it unchecked,
// isn't reached without a chest.
void MerchantFreeChestVIPController::OnCreate() {
  const Object* original = Assets::Template(m_chestPath);
  m_chest = original ? World::Get().Instantiate(*original, m_chestAnchor).Get<ChestController>() : nullptr;
  if (!m_chest) return Log::Error("[ERROR] Couldn't load chest controller in {0}", m_chestPath);
  // A click has to pass the checks in OnChestClicked() before the chest may open.
  m_chest->openAutomatically = false;
  // The scene is made before it is known whose city it shows.
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { ChoosePropperState(); });
}

void MerchantFreeChestVIPController::OnEnable() {
  if (!m_chest) return;
  m_chest->OnChestCkicled.Add(this, &MerchantFreeChestVIPController::OnChestClicked);
  m_chest->OnChestOpened.Add(this, &MerchantFreeChestVIPController::OnChestOpened);
  ChoosePropperState();
}

void MerchantFreeChestVIPController::OnDisable() {
  if (!m_chest) return;
  m_chest->OnChestCkicled.Remove(this, &MerchantFreeChestVIPController::OnChestClicked);
  m_chest->OnChestOpened.Remove(this, &MerchantFreeChestVIPController::OnChestOpened);
}

void MerchantFreeChestVIPController::ChoosePropperState() {
  // For a spectator, or before the game data is there, there is no time to tell: the state is NONE
  // and the label is hidden.
  if (CurrentGame::isSpectator || !CurrentGame::gameData) {
    m_currentState = States::NONE;
    return m_timeLeftLabel->object->SetActive(false);
  }
  float secondsLeft = 0;
  // The call answers whether the chest is ready and fills in the seconds left: with 90 seconds to
  // go it is locked and the label starts from 90.
  if (CurrentGame::gameData->TimeLeftToFreeVIPChest(CurrentGame::ServerTime(), secondsLeft))
    UnlockChest();
  else
    LockCheckUntilTimeEnds(secondsLeft);
}

// Called for UNLOCKED and LOCKED only. The label and the listed objects exclude each other: the
// first is seen while locked, the others while unlocked.
void MerchantFreeChestVIPController::ShowState(States state) {
  m_currentState = state;
  m_chest->ResetChest();
  m_chest->Animator()->SetEnabled(state == States::UNLOCKED);
  m_timeLeftLabel->object->SetActive(state == States::LOCKED);
  for (auto& shown : m_activeObjectsWhenChestIsUnlocked) shown->SetActive(state == States::UNLOCKED);
}

void MerchantFreeChestVIPController::UnlockChest() { ShowState(States::UNLOCKED); }

void MerchantFreeChestVIPController::LockCheckUntilTimeEnds(float secondsLeft) {
  ShowState(States::LOCKED);
  UpdateTimeLeft(secondsLeft);
}

void MerchantFreeChestVIPController::UpdateTimeLeft(float secondsLeft) {
  m_timeLeftLabel->text = CurrentGame::TimeLeft(secondsLeft);
}

void MerchantFreeChestVIPController::OnFrame() {
  if (!m_chest || !CurrentGame::gameData) return;
  // Set on each frame, because the subscription can change while the chest stands there.
  m_chest->SetChestOnMute(!CurrentGame::gameData->GetImVIP());
  // The counter grows only while the chest is locked, as the state is tested first. With steps of
  // 0.4 it reaches 0.4, 0.8 and 1.2, so the third frame refreshes the label. The 0.2 left over is
  // dropped without harm, since the time left is always worked out from the server's clock.
  if (m_currentState != States::LOCKED || (timeCounter += Step()) < 1) return;
  timeCounter = 0;
  float secondsLeft = 0;
  bool isAvailable = CurrentGame::gameData->TimeLeftToFreeVIPChest(CurrentGame::ServerTime(), secondsLeft);
  UpdateTimeLeft(secondsLeft);
  if (isAvailable) UnlockChest();
}

void MerchantFreeChestVIPController::OnChestClicked(ChestController&) {
  if (CurrentGame::isSpectator || !CurrentGame::gameData || FighterSurroundings::IsTutorialActive()) return;
  // A locked chest answers with a message; in any other state the time is asked again below, since
  // the state is only as fresh as its last choice.
  if (m_currentState == States::LOCKED) return ErrorMessageManager::Tell({OPEN_CHEST_TIME_ERROR_KEY});
  float secondsLeft = 0;
  if (!CurrentGame::gameData->TimeLeftToFreeVIPChest(CurrentGame::ServerTime(), secondsLeft))
    return Log::Error(
        "[ERROR] The chest isn't locked: {0} but it can'nt be opened yet. Something is wrong in the state "
        "initialization. Seconds Left: {1}",
        int(m_currentState), secondsLeft);
  CurrentGame::gameData->GetImVIP() ? m_chest->Open() : OfferVIP();
}

void MerchantFreeChestVIPController::OfferVIP() {
  // Captures nothing, so the answer may come even after this component is gone.
  auto answer = [](bool yes) {
    if (yes) ShopManager::OpenShopWindows(ShopOpenModes::VIP, "Free Merchant Chest VIP");
  };
  QevWindow::Of<YesNoWindow>().Open(answer, "VIP_CHEST_TITLE", "VIP_CHEST_ADVERT", true);
}

void MerchantFreeChestVIPController::OnChestOpened(ChestController&) {
  EventTracker::VIPChestOpened();
  After(TREASURES_ARE_SEEN, [this] { ShowRewards(); });
}

void MerchantFreeChestVIPController::ShowRewards() {
  // The rewards are made, and the next date set, before the window opens, so leaving the window
  // early doesn't make the chest available again.
  auto rewards = GenerateRewardAndCollectChest();
  auto& window = QevWindow::Of<MerchantRewardsWindow>();
  window.Open(rewards, m_chestPath);
  window.OnClose.Add(this, &MerchantFreeChestVIPController::OnRewardsClosed);
}

void MerchantFreeChestVIPController::OnRewardsClosed() {
  // The rewards window is shared with the bought chests, so the handler must go, or closing the
  // window after a purchase would call it too.
  QevWindow::Of<MerchantRewardsWindow>().OnClose.Remove(this, &MerchantFreeChestVIPController::OnRewardsClosed);
  ChoosePropperState();
}

ChestRewardGenerator::Bundle MerchantFreeChestVIPController::GenerateRewardAndCollectChest() {
  GameData& game = *CurrentGame::gameData;
  // The wait is 86400 seconds, a full day, or 60 with the developer menu. It is added to the
  // server's time, so the player's own clock has no say.
  float wait = DeveloperMode::DeveloperMenuEnabled() ? SECONDS_TO_OPEN_CHEST_DEV : SECONDS_TO_OPEN_CHEST_LIVE;
  game.SetTimeLeftToFreeVIPChest(CurrentGame::ServerTime().AddSeconds(wait));
  return ChestRewardGenerator::GenerateReward(m_chestRewardSO->GetChestReward(), game.GetFightersAverageMetalevel(),
                                              m_chestPath, true, true);
}
