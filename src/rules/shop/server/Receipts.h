#pragma once
#include "engine/base/date.h"

// Whether a purchase was really paid, by whoever asks first. It may be asked again and answers the same.
struct ValidatePurchase {
  std::string transaction, product;
  std::string note, contents;  // what the order was for; they stay with the receipt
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

// What the player has paid for. A city that he goes on with lacks what he bought in the one that he gave up.
struct GetReceipts {
  static constexpr int MOST = 50;  // the newest: a city remembers more, so nothing comes to it twice
  struct Answer {
    DateTime created;  // the player's account, with the city that it began with
    std::vector<ValidatePurchase> newest;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetReceipts)
};
