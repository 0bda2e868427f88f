/*
 * Settles a press on an offer in fixed order: a refusal is told, an affordable offer is taken,
 * missing hard coins lead to the shop, and other gaps to a window that runs take once paid.
 */
#include "windows/common/prices/Checkout.h"

#include "rules/shop/ShopManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/prices/QevBuyHardWindow.h"

void Checkout::Press(const Offer& offer, std::function<void()> take, const std::string& missingMessage) {
  if (Refusal refusal = offer.WhyNot()) return ErrorMessageManager::Tell(refusal);
  if (offer.IsAffordable()) return take();
  Offer::Amounts differences = offer.GetDifferences();
  // Below zero means missing: 30 coins for a price of 50 leave -20.
  for (auto [type, left] : differences)
    if (type == ResourceTypes::HARD_COIN && left < 0)
      return ShopManager::OpenShopWindows(ShopOpenModes::GEMS, missingMessage, "SHOP_TOO_FEW");
  QevBuyHardWindow::Instance().Open(
      missingMessage,
      [take = std::move(take)](bool paid) {
        if (paid) take();
      },
      {}, std::move(differences));
}
