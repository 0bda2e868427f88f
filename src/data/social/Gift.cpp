/*
 * Describes gifts for serialization and gives a short text for one.
 */
#include "data/social/Gift.h"

#include "engine/base/log.h"

DESCRIBE(Gift) {
  // Sets the type's name apart from that of the struct.
  type.Name("GiftManager.Gift");
  FIELDS(type, name, quantity, chestPath);
}
DESCRIBE(GiftContent) { FIELDS(concreteGifts, chestReward, chestModelPath); }

std::string Gift::ToString() const {
  return Log::Fill("[Gift] Type: {0} Name:{1} Quantity:{2}", {type, name, std::to_string(quantity)});
}
