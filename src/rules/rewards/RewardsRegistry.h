#pragma once
#include "data/items/SaveableRegistry.h"
#include "rules/rewards/RandomReward.h"
#include "rules/rewards/RewardLine.h"

// Rewards that the player receives together: of a match, a chest, a present. One line for each kind; lines of one class
// of kinds stand together.
class RewardsRegistry : public RewardsBundle {
 public:
  using Line = std::shared_ptr<RewardLine>;
  using Lines = std::vector<Line>;
  static constexpr const char* HARD_COINS_REWARD_KEY = "Hard Reward";
  bool rewardExist = false;  // a chest held more than coins and wildcards

  void RegisterReward(const RewardCollection& reward);
  void RegisterReward(std::shared_ptr<RewardSO> madeType, int quantity, Rarity rarity);
  void RegisterFixedRewardsHelper(const std::vector<RewardCollection>& fixedRewards);
  void RegisterRandomRewardsHelper(const std::vector<RandomReward>& randomRewards, int lootMetaLevel);
  void Merge(const RewardsRegistry& other);

  bool HasRewards() const { return !lines_.empty(); }
  bool IsClaimed() const;  // nothing is left to give
  const Lines& GetAllRewards() const { return lines_; }
  Lines GetAllRewardsInOrder() const;                        // the rarest last
  Rarity GetBestRarity() const;                              // NONE of an empty bundle
  int GetTotalNumberOfRewards(bool ignoreQuantities) const;  // lines registered, or lines there are
  int GetNumberOfRewards(const RewardSO& kind) const;        // registered into that kind's line
  // Exactly that class of kinds, none derived from it.
  template <class M>
  std::vector<std::pair<M*, Line>> GetRegisteredRewardIfExist() const {
    std::vector<std::pair<M*, Line>> found;
    for (const Line& line : lines_)
      if (&line->kind->GetType() == &TypeOf<M>()) found.emplace_back(static_cast<M*>(line->kind), line);
    return found;
  }
  int GetNumberOfHardCoinsAndRemoveFromReward();
  std::string ToString() const;

  // What the player must be told before claiming: lines for which there is no room, counted together.
  std::vector<std::string> CheckApplyRewardErrors() const;
  std::vector<std::string> StoresInNeed() const;  // buildings that would make room for them
  // Gives all that can be given, the rarest first. What can't stays in this bundle; lines that ask to be kept for later
  // come back as one as well. Whoever claims a bundle that waits in the saved game uses RewardsManager.
  RewardsRegistry TryToClaimAllRewards(const std::string& context, bool force, Object* source = nullptr);

  SaveableRegistry Save() const;  // what is not claimed yet
  static RewardsRegistry LoadRegistry(const SaveableRegistry& saved);
  // Among those that wait in the saved game; the bundle has an id from then on, and replaces itself there.
  void StoreInPendingRewards(bool limitMaxRewards);

 private:
  template <class Tell>
  void TellOfNoRoom(Tell tell) const;
  Lines lines_;
};
