#pragma once
#include "devtools/Panel.h"
#include "rules/shop/ShopOffersManager.h"

// What a campaign offers: which products, to whom and for how long. What is in them, the server's list of offers says.
namespace OfferContentWindow {
using Offers = std::shared_ptr<std::vector<ShopOfferRule>>;
using Contents = std::vector<GameOfferContent>;
std::vector<Panel::Row> Rows(const Offers& offers, const Contents& contents);
std::vector<std::string> FindFaults(const std::vector<ShopOfferRule>& offers, const Contents& contents);
// In the game's own window, as the player will see it. It is not made to anybody.
void Visualize(ShopOfferRule offer, const Contents& contents, const std::string& title = "");
}  // namespace OfferContentWindow
