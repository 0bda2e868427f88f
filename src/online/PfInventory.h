#pragma once
#include "services/Backend.h"
#include "services/backend/InventoryRequests.h"

struct ClanRankEntryPoints;

// What the server keeps for players beside their games. Each operation answers once, failure included.
namespace PfInventory {
using ConsumeItemResult = BackendResult<ConsumeInventoryItem::Answer>;

// All uses that are left. An item that can't be used up fails at once.
void ConsumeItem(const InventoryItem& item, Reply<const ConsumeItemResult&> answer);

// What there is to buy, and buying it.
void GetCatalogItems(const std::string& catalog, Reply<const BackendResult<::GetCatalogItems::Answer>&> answer);
void PurchaseItem(const CatalogItem& item, Reply<const BackendResult<::PurchaseItem::Answer>&> answer);

// Whether it worked, and the server's answer. Only the staff may do these two; a war's prizes come by themselves.
void GrantItemToUser(const std::string& playerId, const ClanRankEntryPoints& won, const std::string& itemId,
                     Reply<bool, const std::string&> answer);
void UpdateCustomDataItem(const std::string& playerId, const std::string& itemInstanceId, const std::string& data,
                          Reply<bool, const std::string&> answer);
}  // namespace PfInventory
