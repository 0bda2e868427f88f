#pragma once
#include "engine/base/date.h"

// Whether a purchase was really paid, by whoever asks first. It may be asked again and answers the same.
struct ValidatePurchase {
  std::string transaction, product;
  struct Answer {
    bool isValid = false;
    bool isAnothers = false;   // who signs in here from time to time, and will ask for it
    DateTime subscriptionEnd;  // of a subscription
    double dollars = 0;
    DESCRIBED(Answer)
  };
  DESCRIBED(ValidatePurchase)
};

// Until when the player's subscription runs; nothing when he never had one.
struct GetSubscription {
  struct Answer {
    DateTime subscriptionEnd;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetSubscription)
};
