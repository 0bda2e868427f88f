/*
 * Keeps a running reward line of one kind: rewards of that kind are merged into it, and it is then
 * applied, repeatedly if need be, until everything is given. What didn't fit stays as its quantity
 * for the next try. LoadAndIni restores the kind of a stored reward from a type name and a path.
 */
#include "rules/rewards/RewardLine.h"

#include "engine/base/log.h"
#include "rules/rewards/ItemReward.h"

RewardLine::RewardLine(const RewardCollection& reward, RewardSO& kind) : RewardCollection(reward), kind(&kind) {
  // Starts empty although it copies the reward; MergeReward brings in the amount.
  quantity = 0;
  alreadyClaimed = false;
}

void RewardLine::ApplyReward(const std::string& context, bool isPayment, Object* source) {
  if (alreadyClaimed) return Log::Error("The reward {0} is already claimed. You can't claim it twice.", kind->name);
  int given = kind->ApplyReward(*this, isPayment, source);
  Log::Info("{0}: {1} of {2} {3}", context, given, quantity, kind->name);
  alreadyClaimed = given >= quantity;
  // Of 5 with 3 given, 2 remain; a fully given line keeps its last quantity.
  if (!alreadyClaimed) quantity -= given;
}

std::string RewardLine::CanApplyReward(bool force) const {
  return alreadyClaimed ? "" : kind->CanApplyReward(*this, force);
}

void RewardLine::MergeReward(const RewardCollection& other) {
  if (RewardSO* theirs = RewardSO::Of(other); theirs != kind)
    return Log::Error("[ERROR] You are trying to merge rewards of different types: {0} != {1}", kind->name,
                      theirs ? theirs->name : "");
  // Summed in 64 bits, so that the cap at INT32_MAX applies before the narrowing.
  quantity = int(std::min<int64_t>(int64_t(quantity) + other.quantity, INT32_MAX));
  // The higher rarity stays, and NONE yields to whatever the other has.
  if (rarity == Rarity::NONE || (other.rarity != Rarity::NONE && other.rarity > rarity)) rarity = other.rarity;
}

std::string RewardLine::ToString() const {
  return Log::Fill("[Reward] Type:{0} Quantity:{1} Rarity:{2} Claimed:{3}",
                   {kind->name, std::to_string(quantity), EnumName(rarity), Log::ToText(alreadyClaimed)});
}

RewardCollection RewardLine::LoadAndIni(const std::string& type, const std::string& path,
                                        const RewardCollection& stored) {
  RewardCollection line = stored;
  // Item kinds have no asset of their own, so they are made anew from the prefab's path.
  if (type == TypeOf<EquipableReward>().name) {
    auto made = std::make_shared<EquipableReward>(path);
    if (made->itemPrefab) line.madeType = made;
  } else if (type == TypeOf<ConsumableReward>().name) {
    auto made = std::make_shared<ConsumableReward>(path);
    if (made->itemPrefab) line.madeType = made;
  } else if (RewardSO::Load(path)) {
    line.rewardType = AssetRef<RewardSO>(path);
  } else {
    Log::Error("[ERROR] Reward in path: {0} couldn't be loaded.", path);
  }
  return line;
}
