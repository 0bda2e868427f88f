/*
 * Hands over what a bought item holds, and keeps the end of the subscription up to date. Grant
 * works on a copy of the item's contents: what it gives directly is taken out, and the rest goes
 * through ChestRewardGenerator into the pending rewards.
 */
#include "rules/shop/QevShopManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "rules/shop/HardCoinsSavingsController.h"
#include "rules/shop/ShopOffersManager.h"
#include "rules/shop/server/Receipts.h"
#include "services/Backend.h"
#include "services/Services.h"

DESCRIBE(QevShopManager) { type.Base<ShopManager>(); }

std::shared_ptr<RewardsRegistry> QevShopManager::Grant(const TarskShopItem& item, const std::string& note,
                                                       DateTime subscriptionEnd) {
  // A game must be loaded; this isn't checked here.
  GameData& game = *CurrentGame::gameData;
  ChestReward::ChestRewardInfo others = item;
  ShopOffersManager::ExchangeKeys(others);
  // Taken out of the copy, or the generator below would give them a second time.
  int hardCoins = std::exchange(others.hardCoinsContent, 0);
  if (item.isSubcription) game.UpdateSubscriptionExpirationDate(subscriptionEnd);
  if (item.deed == ShopItemDeed::OpensSeasonPass) DoSpecialSeasonPurchaseActions();
  if (item.deed == ShopItemDeed::EmptiesSavings) {
    // Read before the savings are emptied. The larger amount counts: with 600 in the item, savings
    // of 750 give 750 and savings of 400 give 600.
    hardCoins = std::max(hardCoins, game.GetHardCoinsSavings());
    if (auto* savings = HardCoinsSavingsController::Instance.Get()) savings->ConsumeTheHardCoinsSavings();
  }
  if (item.deed == ShopItemDeed::UnlocksClass) {
    // The note has to be the name of an UnlockGroup; with another one the class stays locked and
    // the rest is still given.
    if (auto group = EnumValue<UnlockGroup>(note))
      FighterManager::UnlockGladiatorTypeByInApp(*group);
    else
      Log::Error("[ERROR] Which class was bought? {0}", note);
    // The window of the class opens it at once.
    for (const auto& statue : std::exchange(others.guaranteeStatues, {}))
      RewardSO::Load(statue.itemOrPath)->ApplyReward({.quantity = statue.quantityOrRolls}, true, nullptr);
  }
  if (hardCoins > 0) QevResourcesManager::Instance->TryAdd(ResourceTypes::HARD_COIN, hardCoins, nullptr, true, false);
  auto rewards =
      ChestRewardGenerator::GenerateReward(others, game.GetFightersTweakedMetalevel(), item.chest, false, false);
  // Null means that nothing was left for a chest, not that nothing was given.
  if (!rewards->HasRewards()) return nullptr;
  rewards->StoreInPendingRewards(false);
  return rewards;
}

// The season's own record: it counts whether or not the season has begun in this run.
void QevShopManager::DoSpecialSeasonPurchaseActions() { CurrentGame::gameData->m_seasonPassData.m_purchased = true; }

void QevShopManager::RefreshSubscription() {
  auto refresh = [](const BackendResult<GetSubscription::Answer>& result) {
    DateTime end = result.answer.subscriptionEnd;
    // Checked when the answer comes, since the game may have been closed or changed for a
    // spectator's since the question.
    if (result.IsSuccess() && end.IsSet() && CurrentGame::gameData && !CurrentGame::isSpectator)
      CurrentGame::gameData->UpdateSubscriptionExpirationDate(end);
  };
  Services::Get().backend.Ask(GetSubscription{}, {this, refresh});
}
