#pragma once
#include "engine/base/type.h"

// What a currency is worth, roughly: for sums over what a player has paid, never for a price that he sees.
struct ISOCodeAndExchangeRatio {
  std::string IsoCode;
  double ExchangeRatio = 0;  // dollars for one
  DESCRIBED(ISOCodeAndExchangeRatio)
};

namespace DollarsExchangeRatio {
// None for a currency that is not in assets/Shop/ExchangeRatios.csv.
std::optional<double> GetCurrencyInDollars(const std::string& iso, double quantity);
}  // namespace DollarsExchangeRatio
