#pragma once
#include "core/trade/Offer.h"

// A press on a price, wherever it stands.
class Checkout {
 public:
  // Lets the operation of the rules that made the offer take it; or tells the player what is against it; or asks
  // whether hard coins may stand in for what is missing, and then takes it. The message is a key, or a text in the
  // player's language.
  static void Press(const Offer& offer, std::function<void()> take,
                    const std::string& missingMessage = "BUY_RESOURCES_SIMPLE_MESSAGE");
};
