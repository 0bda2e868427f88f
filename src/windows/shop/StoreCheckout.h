#pragma once
#include "rules/shop/ShopManager.h"

// A press on something that costs real money, wherever it stands: pays, and tells the player what came of it.
class StoreCheckout {
 public:
  // The note: which class to unlock.
  static void Buy(Object& pressed, const TarskShopItem& item, const std::string& note = "");

 private:
  static void Tell(const TarskShopItem& item, const ShopResult& result);
};
