#pragma once
#include "data/enums/Rarity.h"
#include "engine/files/assets.h"

class RewardSO;

// One reward line: so many of one kind of reward.
struct RewardCollection {
  AssetRef<RewardSO> rewardType;       // left out of saved lines, whose key carries it
  std::shared_ptr<RewardSO> madeType;  // a kind made while the game runs lives as long as its lines
  int quantity = 0;
  Rarity rarity = Rarity::R1;
  bool alreadyClaimed = false;

  bool IsAlreadyClaimed() const { return alreadyClaimed; }
  // Where the definition of a kind is; resources are known by their name alone.
  static std::string PathOfKind(const std::string& name);
  DESCRIBED(RewardCollection)
};

// For places that store lines as one value.
struct FixedRewardArray {
  std::vector<RewardCollection> array;
  DESCRIBED(FixedRewardArray)
};

namespace type_detail {
// See AmountText; without a rarity, the kind's own.
template <>
struct TextForm<RewardCollection> {
  static bool From(RewardCollection& reward, std::string_view text);
};
// "Gold Reward 160; Wood Reward 160"
template <>
struct TextForm<FixedRewardArray> {
  static bool From(FixedRewardArray& rewards, std::string_view text);
};
}  // namespace type_detail
