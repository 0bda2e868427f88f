/*
 * Sells goods for real money and tells the player how it ended. A press goes through Buy to
 * ShopManager, whose answer comes back to a lambda; that ends the AwaitedAnswer laid over the
 * pressed object and hands the result to Tell. Goods that arrive outside a purchase gather in
 * ShopManager::lateGoods, and TellOfLateGoods reports them by name. While transactions are
 * pending, Buy refuses a new one.
 */
#include "windows/shop/StoreCheckout.h"

#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "rules/analytics/EventTracker.h"
#include "rules/matches/CombatManager.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/rewards/merchant/MerchantRewardsWindow.h"

void StoreCheckout::Buy(Object& pressed, const TarskShopItem& item, const std::string& note) {
  if (!ShopManager::Instance) return;
  if (ShopManager::Instance->PendingTransactions()) return ErrorMessageManager::Tell({"SHOP_PURCHASE_WAITS"});
  EventTracker::ProductViewed(item.inGameItemName, item.inGameItemName);
  // The item is held by reference until the answer, so it must outlive the purchase. If awaited is
  // gone by then, the player has left the place where he paid.
  auto answer = [&item, awaited = Ref(AwaitedAnswer::LieOver(pressed))](const ShopResult& result) {
    const bool hasLeft = !awaited;
    if (awaited) awaited->End();
    Tell(item, result, hasLeft);
  };
  ShopManager::Instance->Buy(item, answer, note);
}

void StoreCheckout::Tell(const TarskShopItem& item, const ShopResult& result, bool hasLeft) {
  using Outcome = ShopResult::Outcome;
  ErrorMessageManager& messages = ErrorMessageManager::Instance();
  if (result.outcome == Outcome::Failed) return messages.ShowError(VeltrinLocalization::Get("SHOP_PURCHASE_FAILED"));
  if (result.outcome == Outcome::Later) return messages.ShowSuccess(VeltrinLocalization::Get("SHOP_PURCHASE_LATER"));
  if (!result.IsGranted()) return;
  SoundManager::PlayUI("pay");
  // In an arena it waits at home, and the fight goes on. So does whatever he has turned to while the store answered.
  bool isBusy = CombatManager::Instance || (hasLeft && QevWindow::GetUppermost());
  if (result.rewards && !isBusy) return QevWindow::Of<MerchantRewardsWindow>().Open(result.rewards, item.chest);
  messages.ShowSuccess(VeltrinLocalization::Get("SHOP_THANKS"));
}

bool StoreCheckout::TellOfLateGoods() {
  std::vector<std::string> names;
  // The swap empties the shared list first, so each name is told once.
  names.swap(ShopManager::lateGoods);
  for (const std::string& name : names)
    ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get("SHOP_LATE_GOODS", {name}));
  return !names.empty();
}
