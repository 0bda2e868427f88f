/*
 * Converts a sum into dollars with a table of ratios, which is loaded at the first currency other
 * than USD and then kept.
 */
#include "rules/shop/DollarsExchangeRatio.h"

#include "engine/files/assets.h"

DESCRIBE(ISOCodeAndExchangeRatio) { FIELDS(IsoCode, ExchangeRatio); }

std::optional<double> DollarsExchangeRatio::GetCurrencyInDollars(const std::string& iso, double quantity) {
  if (iso == "USD") return quantity;
  static const auto Currecies = Assets::LoadTable<ISOCodeAndExchangeRatio>("Shop/ExchangeRatios");
  auto found =
      std::find_if(Currecies.begin(), Currecies.end(), [&](const auto& known) { return known.IsoCode == iso; });
  // With a ratio of 0.5, a quantity of 10 makes 5.
  return found == Currecies.end() ? std::nullopt : std::optional(quantity * found->ExchangeRatio);
}
