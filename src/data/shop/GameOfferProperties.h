#pragma once
#include "engine/base/date.h"

// An offer that the player has been made.
struct GameOfferProperties {
  std::string id;
  bool allowMultiplePurchases = false;
  bool showDuration = false;
  DateTime expireDate;
  std::string inApp1Id;  // store products
  std::string inApp2Id;
  std::string inApp3Id;
  std::string consumeId;
  DESCRIBED(GameOfferProperties)
};

// Only carried along.
struct ShopOffer {
  DESCRIBED(ShopOffer)
};
