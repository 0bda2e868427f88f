#pragma once
#include "engine/ui/display.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/ChestRewardSO.h"
#include "windows/rewards/ChestController.h"

// The chest beside the merchant that whoever has the VIP subscription opens once a day for nothing.
class MerchantFreeChestVIPController : public Component {
 public:
  enum class States { NONE, UNLOCKED, LOCKED };
  static constexpr float SECONDS_TO_OPEN_CHEST_LIVE = 86400, SECONDS_TO_OPEN_CHEST_DEV = 60;
  static constexpr const char* OPEN_CHEST_TIME_ERROR_KEY = "VIP_CHEST_TIME_OPEN_ERROR";
  std::string m_chestPath = "Chests/Vip";
  AssetRef<ChestRewardSO> m_chestRewardSO;
  DESCRIBED_CLASS(MerchantFreeChestVIPController)

  States CurrentState() const { return m_currentState; }
  // Its next date is set before the rewards are kept, so that both are saved at once.
  ChestRewardGenerator::Bundle GenerateRewardAndCollectChest();

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;

 private:
  void ChoosePropperState();
  void UnlockChest();
  void LockCheckUntilTimeEnds(float secondsLeft);
  void UpdateTimeLeft(float secondsLeft);
  void ShowState(States state);
  void OnChestClicked(ChestController&);
  void OnChestOpened(ChestController&);
  void ShowRewards();
  void OnRewardsClosed();
  void OfferVIP();

  Ref<Object> m_chestAnchor;
  Ref<Sign> m_timeLeftLabel;
  std::vector<Ref<Object>> m_activeObjectsWhenChestIsUnlocked;
  Ref<ChestController> m_chest;
  States m_currentState = States::NONE;
  float timeCounter = 0;
};
