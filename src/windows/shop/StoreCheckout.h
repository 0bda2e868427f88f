#pragma once
#include "rules/shop/ShopManager.h"

// A press on something that costs real money, wherever it stands: pays, and tells the player what came of it.
class StoreCheckout {
 public:
  // The note: which class to unlock.
  static void Buy(Object& pressed, const TarskShopItem& item, const std::string& note = "");

  // Of what came after a broken connection, or the end of the game. False when there is nothing to tell.
  static bool TellOfLateGoods();

 private:
  static void Tell(const TarskShopItem& item, const ShopResult& result, bool hasLeft);  // the place where he paid
};
