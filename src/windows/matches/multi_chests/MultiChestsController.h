#pragma once
#include "core/trade/Offer.h"
#include "rules/rewards/RewardsRegistry.h"
#include "windows/matches/multi_chests/RewardsRarityWeightsSO.h"
#include "windows/rewards/ChestController.h"

// After some won matches the player chooses from a field of chests and opens as many as there are keys. What the chests
// hold is drawn beforehand; which of it comes next is settled when one is opened. Everything won so far waits in the
// saved game until the end.
class MultiChestsController : public Component {
 public:
  using Drawn = RandomReward::Drawn;
  using DrawnList = std::vector<Drawn>;
  RandomReward startTable;  // fills the chests that the match leaves empty
  int initialKeys = 3;      // also the size of every further pack
  std::vector<int> buyKeysHardCoinCost{15, 20};
  AssetRef<RewardsRarityWeightsSO> rewardsRarityWeights;
  RewardCollection leastReward;  // of a chest for which nothing could be drawn
  DESCRIBED_CLASS(MultiChestsController)
  static MultiChestsController& Instance();

  Event<ChestController&, const RewardCollection&, int> OnChestOpened;  // keys left
  Event<const SaveableRegistry&> OnChestsClaimed;                       // of this picking; before anything is given

  // Starts a picking.
  void InitializeRandomRewards(int level, const RandomReward& customStartTable, const RewardsRegistry& fixedRewards,
                               const std::vector<RandomReward>* randomRewards, int count);
  void SetChests(std::vector<Ref<ChestController>> placed);
  void HandleOnChestClicked(ChestController& chest);
  std::optional<RewardCollection> GetNextChestReward();  // none without a key
  DrawnList GetRewards() const;                          // that no chest has given yet, and those of the match
  void AddKeysPack() { AddKeys(initialKeys); }
  Offer OfferKeys() const;  // such a pack; the next one may cost more
  bool BuyKeys();
  bool AddKeys(int quantity);  // false when there are fewer closed chests than keys
  bool ThereAreMoreChests() const { return usedKeys < chestCount; }
  void ToggleCanOpenChests(bool on);
  void TryToClaimRewards();  // ends the picking

  int AvailableKeys = 0;
  int UsedKeys() const { return usedKeys; }
  int ChestCount() const { return chestCount; }
  bool VIPKeyAdded = false;
  int GetKeysPrice(int packsBought) const;

 protected:
  void OnCreate() override;

 private:
  Drawn DrawFiller(const RandomReward& table) const;
  std::vector<float> GetRarityWeights(const DrawnList& closed, int key) const;  // the first key is 0
  RewardCollection TakePending();
  void KeepSafe();
  void HandleOnOpened(ChestController& chest);

  int usedKeys = 0, chestCount = 0, lootMetalevel = 0, packsBought = 0;
  DrawnList matchRewards, pendingRewards;
  std::shared_ptr<RewardsRegistry> combatRewards;
  std::vector<Ref<ChestController>> chests;
  std::map<ChestController*, RewardCollection> opening_;
};
