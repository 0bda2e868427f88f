#pragma once
#include "rules/shop/ShopManager.h"

// Where more hard coins are to be had.
class HardCoinStore {
 public:
  // The context: what they are for.
  static void Open(const std::string& context) { ShopManager::OpenShopWindows(ShopOpenModes::GEMS, context); }
};
