/*
 * Fills in the two steps that ShopManager leaves open: Grant for a payment that is new, and
 * RefreshSubscription as Init ends.
 */
#pragma once
#include "rules/shop/ShopManager.h"

// What this game gives for its products.
class QevShopManager : public ShopManager {
 public:
  DESCRIBED_CLASS(QevShopManager)

 protected:
  std::shared_ptr<RewardsRegistry> Grant(const TarskShopItem& item, const std::string& note,
                                         DateTime subscriptionEnd) override;
  void RefreshSubscription() override;

 private:
  static void DoSpecialSeasonPurchaseActions();
};
