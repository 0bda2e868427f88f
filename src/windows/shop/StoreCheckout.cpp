#include "windows/shop/StoreCheckout.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/world/scenes.h"
#include "rules/analytics/EventTracker.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/rewards/merchant/MerchantRewardsWindow.h"

void StoreCheckout::Buy(Object& pressed, const TarskShopItem& item, const std::string& note) {
  if (!ShopManager::Instance || ShopManager::Instance->PendingTransactions()) return;
  EventTracker::ProductViewed(item.inGameItemName, item.GetName());
  auto answer = [&item, awaited = Ref(AwaitedAnswer::LieOver(pressed))](const ShopResult& result) {
    if (awaited) awaited->End();
    Tell(item, result);
  };
  ShopManager::Instance->Buy(item, answer, note);
}

void StoreCheckout::Tell(const TarskShopItem& item, const ShopResult& result) {
  using Outcome = ShopResult::Outcome;
  ErrorMessageManager& messages = ErrorMessageManager::Instance();
  if (result.outcome == Outcome::Failed) return messages.ShowError(VeltrinLocalization::Get("SHOP_PURCHASE_FAILED"));
  if (result.outcome == Outcome::Later) return messages.ShowSuccess(VeltrinLocalization::Get("SHOP_PURCHASE_LATER"));
  if (!result.IsGranted()) return;
  bool fights = Scenes::Active().find("Battle") != std::string::npos;  // it waits at home, and the fight goes on
  if (result.rewards && !fights) return QevWindow::Of<MerchantRewardsWindow>().Open(result.rewards, item.chest);
  messages.ShowSuccess(VeltrinLocalization::Get("SHOP_THANKS"));
}
