/*
 * Describes reward lines and reads them from text, turning the kind's name into an asset path.
 */
#include "data/items/RewardCollection.h"

#include "data/items/AmountText.h"

DESCRIBE(RewardCollection) {
  type.Transient("rewardType", &RewardCollection::rewardType);
  FIELDS(quantity, rarity, alreadyClaimed);
}

DESCRIBE(FixedRewardArray) { FIELDS(array); }

// "Gold Reward" becomes "Rewards/Gold Reward"; a name with a slash is already a path.
std::string RewardCollection::PathOfKind(const std::string& name) {
  return name.find('/') == std::string::npos ? "Rewards/" + name : name;
}

bool type_detail::TextForm<RewardCollection>::From(RewardCollection& reward, std::string_view text) {
  auto amount = AmountText::Read(text);
  if (!amount) return false;
  reward.rewardType = AssetRef<RewardSO>(RewardCollection::PathOfKind(amount->what));
  reward.quantity = amount->quantity;
  // Without a rarity in the text, NONE replaces the default R1.
  reward.rarity = amount->rarity;
  return true;
}

// The vector's own text form splits the lines.
bool type_detail::TextForm<FixedRewardArray>::From(FixedRewardArray& rewards, std::string_view text) {
  return ValueFromText(rewards.array, text);
}
