#include "services/backend/InventoryRequests.h"

#include "services/backend/BackendServer.h"

DESCRIBE(InventoryItem) { FIELDS(ItemInstanceId, ItemId, CatalogVersion, CustomData, RemainingUses, PurchaseDate); }
DESCRIBE(GetInventory) {}
DESCRIBE(GetInventory::Answer) { FIELDS(Inventory); }
DESCRIBE(ConsumeInventoryItem) { FIELDS(requestId, ItemInstanceId, ConsumeCount); }
DESCRIBE(ConsumeInventoryItem::Answer) { FIELDS(RemainingUses); }
DESCRIBE(GrandItem) { FIELDS(requestId, playerID, items, catalogID, Data); }
DESCRIBE(GrandItem::Answer) { FIELDS(ItemGrantResults); }
DESCRIBE(UpdateCustomDataItem) { FIELDS(playerID, ItemInstanceId, Data); }
DESCRIBE(UpdateCustomDataItem::Answer) {}

namespace {
constexpr size_t MOST_GRANTED_AT_ONCE = 100;
const BackendTable inventory(
    "CREATE TABLE IF NOT EXISTS inventory (instance TEXT PRIMARY KEY, player TEXT NOT NULL, item TEXT NOT NULL, "
    "catalog TEXT NOT NULL, data TEXT NOT NULL, uses INTEGER NOT NULL, time INTEGER NOT NULL)");

std::vector<InventoryItem> ReadItems(BackendCall& call, const std::string& player, const std::string& instance = "") {
  std::vector<InventoryItem> items;
  call.data.Each(
      "SELECT instance, item, catalog, data, uses, time FROM inventory WHERE player = ? AND (? = '' OR instance = ?) "
      "ORDER BY time, instance",
      {player, instance, instance}, [&](const Database::Row& row) {
        items.push_back({row.Text(0), row.Text(1), row.Text(2), row.Text(3), int(row.Integer(4)),
                         DateTime(row.Integer(5), DateKind::Utc)});
      });
  return items;
}

InventoryItem FindItem(BackendCall& call, const std::string& player, const std::string& instance) {
  auto found = instance.empty() ? std::vector<InventoryItem>() : ReadItems(call, player, instance);
  if (found.empty()) throw BackendFailure{BackendErrorCode::ItemNotFound, "He has no such item"};
  return found.front();
}

const BackendRow<GetInventory> getInventory([](BackendCall& call, const GetInventory&) {
  return GetInventory::Answer{ReadItems(call, call.playerId)};
});

const BackendRow<ConsumeInventoryItem> consumeItem([](BackendCall& call, const ConsumeInventoryItem& request) {
  int left = *FindItem(call, call.playerId, request.ItemInstanceId).RemainingUses - request.ConsumeCount;
  if (request.ConsumeCount < 1 || left < 0)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "It has not as many uses left"};
  if (left == 0)
    call.data.Run("DELETE FROM inventory WHERE instance = ?", {request.ItemInstanceId});
  else
    call.data.Run("UPDATE inventory SET uses = ? WHERE instance = ?", {int64_t(left), request.ItemInstanceId});
  return ConsumeInventoryItem::Answer{left};
});

const BackendRow<GrandItem> grantItem(
    [](BackendCall& call, const GrandItem& request) {
      std::vector<std::string> ids;
      std::string fault;
      if (!FromJson(request.items, ids, &fault) || ids.empty() || ids.size() > MOST_GRANTED_AT_ONCE)
        throw BackendFailure{BackendErrorCode::InvalidRequest, "No list of items: " + fault};
      GrandItem::Answer answer;
      for (const std::string& id : ids) {
        InventoryItem item{NewGuid(), id, request.catalogID, request.Data, 1, call.server.Now()};
        call.data.Run("INSERT INTO inventory VALUES (?, ?, ?, ?, ?, ?, ?)",
                      {item.ItemInstanceId, request.playerID, id, request.catalogID, request.Data, int64_t(1),
                       item.PurchaseDate.ticks});
        answer.ItemGrantResults.push_back(item);
      }
      return answer;
    },
    BackendRow<GrandItem>::StaffOnly);

const BackendRow<UpdateCustomDataItem> updateItem(
    [](BackendCall& call, const UpdateCustomDataItem& request) {
      FindItem(call, request.playerID, request.ItemInstanceId);
      call.data.Run("UPDATE inventory SET data = ? WHERE instance = ?", {request.Data, request.ItemInstanceId});
      return UpdateCustomDataItem::Answer{};
    },
    BackendRow<UpdateCustomDataItem>::StaffOnly);
}  // namespace
