/*
 * Names the fields that describe an offer made to a player.
 */
#include "data/shop/GameOfferProperties.h"

DESCRIBE(GameOfferProperties) {
  FIELDS(id, allowMultiplePurchases, showDuration, expireDate, inApp1Id, inApp2Id, inApp3Id, consumeId);
}

DESCRIBE(ShopOffer) {}
