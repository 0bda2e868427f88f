/*
 * Puts a share of the moved hard coins aside in the player's purchase records. QevResourcesManager
 * reports each movement to HandleHardCoinsMoved, which passes it to AddHardCoins if that direction
 * counts, and OnSavingsChangeValue then tells the new amount. GetSavingsRegistry only describes
 * the savings as a reward; they are emptied by ConsumeTheHardCoinsSavings.
 */
#include "rules/shop/HardCoinsSavingsController.h"

#include "data/player/CurrentGame.h"
#include "data/player/PurchaseRecords.h"
#include "data/resources/QevResourcesManager.h"
#include "rules/rewards/gifts/GiftManager.h"

Event<int> HardCoinsSavingsController::OnSavingsChangeValue;
Event<bool> HardCoinsSavingsController::onDataRecivedFromDelta;

DESCRIBE(HardCoinsSavingsController) {
  type.Base<Component>();
  FIELDS(addSavingsWhenEarn, addSavingsWhenSpend, percentajeToAddToTheSavingsNormalized, fullSavings);
}

void HardCoinsSavingsController::OnCreate() {
  Instance = this;
  // The resources manager has to exist by now: there is no later attempt to listen to it.
  if (QevResourcesManager* resources = QevResourcesManager::Instance)
    resources->OnHardCoinsMoved.Add(this, &HardCoinsSavingsController::HandleHardCoinsMoved);
}

void HardCoinsSavingsController::SetSavingsState(bool activate) {
  _activatedFromDelta = activate;
  onDataRecivedFromDelta.Raise(activate);
}

int HardCoinsSavingsController::GetSavings() const {
  return CurrentGame::gameData ? CurrentGame::Purchases().GetHardCoinsSavings() : 0;
}

void HardCoinsSavingsController::HandleHardCoinsMoved(int quantity, bool earned) {
  if (earned ? addSavingsWhenEarn : addSavingsWhenSpend) AddHardCoins(quantity);
}

void HardCoinsSavingsController::AddHardCoins(int quantity) {
  if (!_activatedFromDelta || quantity <= 0 || !CurrentGame::gameData || CurrentGame::isSpectator) return;
  // Fractions are cut off, but at least one coin is put aside: at 0.5, 25 coins give 12 and a
  // single coin gives 1.
  int share = std::max(1, int(float(quantity) * percentajeToAddToTheSavingsNormalized));
  CurrentGame::Purchases().AddHardCoinsToSavings(share);
  OnSavingsChangeValue.Raise(GetSavings());
}

std::shared_ptr<RewardsRegistry> HardCoinsSavingsController::GetSavingsRegistry(bool isPayment) const {
  auto savings = std::make_shared<RewardsRegistry>();
  RewardCollection line;
  line.rewardType = AssetRef<RewardSO>(RewardsRegistry::HARD_COINS_REWARD_KEY);
  // The amount as it is now, so the registry must be made before the savings are consumed.
  line.quantity = GetSavings();
  line.rarity = Rarity::R4;
  savings->RegisterFixedRewardsHelper({line});
  savings->chestPath = GiftManager::CHEST;
  savings->analitycsId = "savings_" + std::to_string(GetSavings());
  savings->sendAnalitycs = true;
  savings->isPayment = isPayment;
  return savings;
}

void HardCoinsSavingsController::ConsumeTheHardCoinsSavings() {
  if (!CurrentGame::gameData) return;
  CurrentGame::Purchases().ConsumeHardCoinsSavings();
  OnSavingsChangeValue.Raise(0);
}
