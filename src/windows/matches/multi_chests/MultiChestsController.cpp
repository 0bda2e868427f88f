/*
 * Runs the state of one picking of chests. InitializeRandomRewards resets it and draws the
 * contents, SetChests connects the chests on the field, and a click spends a key and settles a
 * reward before the chest begins to open. The match's own rewards come first in their order, then
 * fillers drawn by rarity weight. After each change of keys KeepSafe stores a substitute result in
 * the saved game, until TryToClaimRewards hands out what was really won.
 */
#include "windows/matches/multi_chests/MultiChestsController.h"

#include "core/chance/DependentRandom.h"
#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/PurchaseRecords.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/matches/MatchRewards.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/rewards/RewardsManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/matches/multi_chests/MultiChestsAnchors.h"

DESCRIBE(MultiChestsController) {
  type.Base<Component>();
  FIELDS(startTable, initialKeys, buyKeysHardCoinCost, rewardsRarityWeights, leastReward);
}

namespace {
constexpr int ATTEMPTS = 5;  // to fill one chest

// Where the arena has places for them, a won match may bring a field of chests.
int CountPlaces() {
  auto* anchors = World::Get().Find<MultiChestsAnchors>();
  return anchors ? anchors->GetAnchorsCount() : 0;
}
bool HasMultiChests(const BaseMatch& match) { return CountPlaces() > 0 && match.DoMultiChestsRoll(); }

// Whose game has ended before he saw them gets something for each key.
void OfferMultiChests(const MatchResults::Result& result, const BaseMatch& match) {
  const MatchSnapshot& snapshot = *result->matchSnapshot;
  MultiChestsController& controller = MultiChestsController::Instance();
  int places = CountPlaces();
  // Without places the count is initialKeys + 1, which is 4 by default: enough for the starting
  // keys and the VIP key.
  controller.InitializeRandomRewards(
      snapshot.lootMetaLevel, match.customStartTable.empty() ? RandomReward() : match.customStartTable.front(),
      *MatchRewards::GetLoadedFixedRewards(*result),
      match.HasRandomRewards(snapshot.difficulty) ? match.GetRandomRewards(snapshot.difficulty) : nullptr,
      places > 0 ? places : controller.initialKeys + 1);
  // Must follow InitializeRandomRewards, which clears the listeners of OnChestsClaimed.
  controller.OnChestsClaimed.Add(&controller,
                                 [result](const SaveableRegistry& won) { result->randomRewardsRegistry = won; });
}
// Runs during static initialization and connects both functions to MatchResults; the final true
// merely gives the constant a value.
[[maybe_unused]] const bool plugged =
    (MatchResults::HasMultiChests = HasMultiChests, MatchResults::OfferMultiChests = OfferMultiChests, true);
}  // namespace

MultiChestsController& MultiChestsController::Instance() {
  return MatchsFactory::Instance().object->GetOrAdd<MultiChestsController>();
}

void MultiChestsController::OnCreate() { combatRewards = std::make_shared<RewardsRegistry>(); }

void MultiChestsController::InitializeRandomRewards(int level, const RandomReward& customStartTable,
                                                    const RewardsRegistry& fixedRewards,
                                                    const std::vector<RandomReward>* randomRewards, int count) {
  usedKeys = packsBought = 0;
  chestCount = count;
  lootMetalevel = level;
  chests.clear();
  opening_.clear();
  matchRewards.clear();
  pendingRewards.clear();
  OnChestsClaimed.Clear();
  combatRewards = std::make_shared<RewardsRegistry>();
  combatRewards->Merge(fixedRewards);
  // A draw that yields nothing is left out here, and the fillers below take its place. With 2
  // match rewards and 12 chests, 10 fillers are tried; with 12 or more match rewards, none.
  if (randomRewards)
    for (const RandomReward& entry : *randomRewards)
      if (Drawn drawn = entry.GetReward(level)) matchRewards.push_back(drawn);
  const RandomReward& filler = customStartTable.table ? customStartTable : startTable;
  for (int i = int(matchRewards.size()); i < chestCount; ++i)
    if (Drawn drawn = DrawFiller(filler)) pendingRewards.push_back(drawn);
  int total = int(matchRewards.size() + pendingRewards.size());
  if (total < chestCount)
    Log::Error("[ERROR] We don't have enough items to fill all chests, total: {0} expected:{1}", total, chestCount);
  VIPKeyAdded = CurrentGame::gameData && CurrentGame::Purchases().GetImVIP();
  AvailableKeys = initialKeys + (VIPKeyAdded ? 1 : 0);
  KeepSafe();
}

// Whoever never comes back to the chests still gets something for each key, as rarely as he would have found it.
void MultiChestsController::KeepSafe() {
  RewardsRegistry safe;
  safe.id = combatRewards->id;
  safe.Merge(*combatRewards);
  DrawnList closed = pendingRewards;
  for (int key = usedKeys; key < usedKeys + AvailableKeys; ++key) {
    if (key < int(matchRewards.size())) {
      safe.RegisterReward(matchRewards[size_t(key)]->reward);
    } else if (!closed.empty()) {
      // The fail counts start at zero and live only for this draw, unlike TakePending, which draws
      // under a named key.
      std::vector<int> fails(closed.size());
      auto found = closed.begin() +
                   Zuv::DependentRandom::WhatProcked(fails, GetRarityWeights(closed, key), Random::General().Value());
      safe.RegisterReward((*found)->reward);
      closed.erase(found);
    }
  }
  safe.StoreInPendingRewards(false);
  // Takes over the id that storing left in the copy, so the next KeepSafe and the final claim work
  // under the same one.
  combatRewards->id = safe.id;
}

MultiChestsController::Drawn MultiChestsController::DrawFiller(const RandomReward& table) const {
  for (int i = 0; i < ATTEMPTS; ++i)
    if (Drawn drawn = table.GetReward(lootMetalevel)) return drawn;
  return nullptr;
}

void MultiChestsController::SetChests(std::vector<Ref<ChestController>> placed) {
  chests = std::move(placed);
  for (auto& chest : chests) chest->OnChestCkicled.Add(this, &MultiChestsController::HandleOnChestClicked);
}

void MultiChestsController::HandleOnChestClicked(ChestController& chest) {
  auto reward = GetNextChestReward();
  if (!reward) return;
  // The reward is fixed and the key spent at the click, so a second chest clicked while this one
  // is opening gets a different reward.
  opening_[&chest] = *reward;
  chest.OnChestOpened.Add(this, &MultiChestsController::HandleOnOpened);
  chest.Open();
}

void MultiChestsController::HandleOnOpened(ChestController& chest) {
  chest.OnChestOpened.Remove(this, &MultiChestsController::HandleOnOpened);
  // Reports the keys left now, not at the click. With 3 keys and two chests clicked in quick
  // succession, the first to open already reports 1.
  if (auto found = opening_.extract(&chest)) OnChestOpened.Raise(chest, found.mapped(), AvailableKeys);
}

std::optional<RewardCollection> MultiChestsController::GetNextChestReward() {
  if (AvailableKeys < 1) {
    ErrorMessageManager::Tell({"BUY_MORE_KEYS_ERROR"});
    return {};
  }
  size_t next = size_t(usedKeys);
  RewardCollection reward = next < matchRewards.size() ? matchRewards[next]->reward : TakePending();
  combatRewards->RegisterReward(reward);
  // The counters move after TakePending has used the old key number, and before KeepSafe, which
  // counts the remaining keys from them.
  ++usedKeys;
  --AvailableKeys;
  KeepSafe();
  return reward;
}

std::vector<float> MultiChestsController::GetRarityWeights(const DrawnList& closed, int key) const {
  std::vector<float> weights;
  for (const Drawn& drawn : closed)
    weights.push_back(rewardsRarityWeights ? rewardsRarityWeights->GetWeight(drawn->reward.rarity, key) : 1);
  return weights;
}

RewardCollection MultiChestsController::TakePending() {
  std::string key = "Multichest_" + std::to_string(usedKeys);
  // An empty list gives index 0, which fails the range check below and leads to the substitute
  // reward.
  int index =
      pendingRewards.empty() ? 0 : Zuv::DependentRandom::WhatProcked(key, GetRarityWeights(pendingRewards, usedKeys));
  if (index >= 0 && index < int(pendingRewards.size())) {
    RewardCollection reward = pendingRewards[size_t(index)]->reward;
    pendingRewards.erase(pendingRewards.begin() + index);
    return reward;
  }
  Log::Error(
      "[ERROR] The index generated by DependentRandom {0}  is greater than pending rewards count {1} with the key {2}. "
      "Generate a Random Reward from the pending ones",
      index, pendingRewards.size(), usedKeys);
  Drawn drawn = startTable.GetReward(lootMetalevel);
  return drawn ? drawn->reward : leastReward;  // no key is spent for nothing
}

MultiChestsController::DrawnList MultiChestsController::GetRewards() const {
  DrawnList all = matchRewards;
  all.insert(all.end(), pendingRewards.begin(), pendingRewards.end());
  return all;
}

bool MultiChestsController::AddKeys(int quantity) {
  int wanted = AvailableKeys + quantity;
  // Keys never outnumber closed chests. With 12 chests, 10 used, no keys and a pack of 3, two keys
  // are added and the result is false, so false doesn't mean that nothing was added.
  AvailableKeys = std::min(wanted, chestCount - usedKeys);
  KeepSafe();
  return AvailableKeys == wanted;
}

int MultiChestsController::GetKeysPrice(int packsBought) const {
  if (buyKeysHardCoinCost.empty()) return 0;
  // The last price repeats: with 15 and 20, the first pack costs 15 and later ones 20.
  return buyKeysHardCoinCost[std::min(size_t(packsBought), buyKeysHardCoinCost.size() - 1)];
}

Offer MultiChestsController::OfferKeys() const {
  if (!ThereAreMoreChests()) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  return {.cost = {{ResourceTypes::HARD_COIN, GetKeysPrice(packsBought)}}};
}
bool MultiChestsController::BuyKeys() {
  return OfferKeys().Take("MultiChests Buy More Keys", [this] {
    ++packsBought;
    AddKeysPack();
  });
}

void MultiChestsController::ToggleCanOpenChests(bool on) {
  for (auto& chest : chests)
    if (chest) chest->ToggleCanBeOpened(on);
}

void MultiChestsController::TryToClaimRewards() {
  // Listeners get the result before the claim, and are cleared so that a second call can't tell
  // them again.
  OnChestsClaimed.Raise(combatRewards->Save());
  OnChestsClaimed.Clear();
  RewardsManager::Claim(*combatRewards, "Combat Reward", false);
  if (!CurrentGame::gameData) return;
  // Fillers left in closed chests give back the picks noted when they were drawn. The exchange
  // empties the list, so this happens once per filler.
  for (const Drawn& drawn : std::exchange(pendingRewards, {}))
    for (auto& [table, picks] : drawn->reductionRegistry)
      for (auto& [item, count] : picks) CurrentGame::Belongings().RemoveItemChosen(table, item, count);
}
