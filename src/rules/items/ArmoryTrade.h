#pragma once
#include "core/trade/Offer.h"
#include "data/items/EquipableItemData.h"

// Equipment is sold for gold; until the armory is left it can be had back for as much.
namespace ArmoryTrade {
using Item = std::shared_ptr<EquipableItemData>;
int GetPrice(const Item& item);
bool CanSell(const Item& item);  // neither what the player keeps safe nor a wildcard
// For what fits: gold that the stores can't hold is lost.
Offer OfferSale(const Item& item, bool forWhatFits = false);
Offer OfferRecovery(const Item& item);
// False when nothing was traded.
bool Sell(const Item& item, bool forWhatFits = false);
bool Recover(const Item& item);
}  // namespace ArmoryTrade
