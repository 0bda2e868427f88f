/*
 * Hands out live copies of the bundles in the saved game and takes them off it when they are
 * claimed. Each look builds a new RewardsRegistry, so two copies of one bundle know nothing of
 * each other; the id, looked up by IsGone, is what keeps the second from being given. Claim is
 * Give followed by a request to save.
 */
#include "rules/rewards/RewardsManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"

namespace {
RewardsManager::Bundle Live(const std::shared_ptr<SaveableRegistry>& saved) {
  return saved ? std::make_shared<RewardsRegistry>(RewardsRegistry::LoadRegistry(*saved)) : nullptr;
}
}  // namespace

RewardsManager::Bundle RewardsManager::GetFirstPendingReward(bool isAGift) {
  return CurrentGame::gameData ? Live(CurrentGame::gameData->GetFirstPendingReward(isAGift)) : nullptr;
}

RewardsManager::Bundle RewardsManager::GetPendingReward(const std::string& id, bool isAGift) {
  int place;
  return CurrentGame::gameData ? Live(CurrentGame::gameData->GetPendingReward(id, isAGift, place)) : nullptr;
}

int RewardsManager::CountPendingRewards(bool isAGift) {
  if (!CurrentGame::gameData) return 0;
  auto& game = *CurrentGame::gameData;
  return int((isAGift ? game.pendingRewardsFromGifts : game.pendingRewards).size());
}

// A bundle with an empty id doesn't wait in the saved game, so it can't be gone from there.
bool RewardsManager::IsGone(const RewardsRegistry& rewards) {
  return !rewards.id.empty() && CurrentGame::gameData &&
         !CurrentGame::gameData->IsRewardRegistryAlreadyStored(rewards.id, rewards.isAGift);
}

// True also when no line had room: the whole bundle is then stored again.
bool RewardsManager::Give(RewardsRegistry& rewards, const std::string& context, bool force, Object* source) {
  if (!CurrentGame::gameData) return false;
  GameData& game = *CurrentGame::gameData;
  bool waits = !rewards.id.empty();
  if (IsGone(rewards)) {
    Log::Error("[ERROR] The rewards {0} are claimed already", rewards.id);
    return false;
  }
  // What is given and what waits on change together: no save comes between.
  rewards.TryToClaimAllRewards(context, force, source);
  if (waits) game.RemoveRewardsReigstry(rewards.id, rewards.isAGift);
  if (rewards.IsClaimed()) return true;
  // Save takes each line that is still unclaimed, also those that TryToClaimAllRewards returned;
  // storing its result too would give them twice.
  rewards.id.clear();  // what has no room waits behind all others, so that they can be opened
  rewards.StoreInPendingRewards(true);
  return true;
}

bool RewardsManager::Claim(RewardsRegistry& rewards, const std::string& context, bool force, Object* source) {
  if (!Give(rewards, context, force, source)) return false;
  SaveSoon("Pending Reward Claimed");
  return true;
}
