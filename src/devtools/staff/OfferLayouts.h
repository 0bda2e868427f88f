#pragma once
#include "devtools/Panel.h"
#include "rules/shop/ShopOffersManager.h"

// What the layouts of offers ask of their contents: "Staff/OfferLayouts.csv".
namespace OfferLayouts {
std::vector<std::string> FindFaults(const ShopOfferRule& offer, const std::vector<TarskShopItem>& contents);
bool Takes(GameOffersWindowLayout layout, const std::string& kind);  // by the column's name
// Each with its picture.
void Choose(std::function<void(GameOffersWindowLayout)> take);
void ChoosePoster(std::function<void(const std::string& picture)> take);
}  // namespace OfferLayouts
