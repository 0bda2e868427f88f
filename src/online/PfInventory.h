#pragma once
#include "services/Backend.h"
#include "services/backend/InventoryRequests.h"

// What the server keeps for players beside their games. Each operation answers once, failure included.
namespace PfInventory {
using ConsumeItemResult = BackendResult<ConsumeInventoryItem::Answer>;

// All uses that are left. An item that can't be used up fails at once.
void ConsumeItem(const InventoryItem& item, Reply<const ConsumeItemResult&> answer);

// A clan's fighter in a war, and what his points have earned him.
struct RankedMember {
  std::string playerId;
  int points = 0, reward1 = 0, reward2 = 0, reward3 = 0;
};
// Whether it worked, and the server's answer. Only the staff may do these two.
void GrantItemToUser(const RankedMember& member, const std::string& itemId, Reply<bool, const std::string&> answer);
void UpdateCustomDataItem(const std::string& playerId, const std::string& itemInstanceId, const std::string& data,
                          Reply<bool, const std::string&> answer);
}  // namespace PfInventory
