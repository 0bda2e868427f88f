#pragma once
#include "devtools/Panel.h"
#include "rules/shop/ShopOffersManager.h"

// The offers of a campaign, as the staff writes them.
namespace OfferEditor {
using Offers = std::shared_ptr<std::vector<ShopOfferRule>>;
std::vector<Panel::Row> Rows(const Offers& offers);
std::vector<TarskShopItem> ContentsOf(const ShopOfferRule& offer);  // a product each, as this offer sells it
std::vector<std::string> FindFaults(const std::vector<ShopOfferRule>& offers);
// A line for each product: what is in it.
std::string CreateCsv(const ShopOfferRule& offer);
}  // namespace OfferEditor
