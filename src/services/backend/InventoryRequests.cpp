/*
 * Keeps what players own and what they can spend, and answers the requests to list, buy, use up,
 * grant and change it. The kinds of items come from the catalogue, while the database holds the
 * single instances and the purses. A purchase and a grant by the staff both look the kind up with
 * Find and end in Grant, which writes the row. Of reads the rows back and joins them to the
 * catalogue again, and FindItem builds on it for the requests that name an instance.
 */
#include "services/backend/InventoryRequests.h"

#include "engine/files/assets.h"
#include "services/backend/BackendServer.h"

DESCRIBE(CatalogItem) { FIELDS(CatalogVersion, ItemId, ItemClass, VirtualCurrency, Price, Uses, CustomData); }
DESCRIBE(InventoryItem) {
  FIELDS(ItemInstanceId, ItemId, ItemClass, CatalogVersion, CustomData, RemainingUses, PurchaseDate);
}
DESCRIBE(GetInventory) {}
DESCRIBE(GetInventory::Answer) { FIELDS(Inventory, VirtualCurrency); }
DESCRIBE(GetCatalogItems) { FIELDS(CatalogVersion); }
DESCRIBE(GetCatalogItems::Answer) { FIELDS(Catalog); }
DESCRIBE(PurchaseItem) { FIELDS(requestId, ItemId, VirtualCurrency, Price, CatalogVersion); }
DESCRIBE(PurchaseItem::Answer) { FIELDS(Items); }
DESCRIBE(ConsumeInventoryItem) { FIELDS(requestId, ItemInstanceId, ConsumeCount); }
DESCRIBE(ConsumeInventoryItem::Answer) { FIELDS(RemainingUses); }
DESCRIBE(GrandItem) { FIELDS(requestId, playerID, items, catalogID, Data); }
DESCRIBE(GrandItem::Answer) { FIELDS(ItemGrantResults); }
DESCRIBE(UpdateCustomDataItem) { FIELDS(playerID, ItemInstanceId, Data); }
DESCRIBE(UpdateCustomDataItem::Answer) {}
DESCRIBE(AddUserVirtualCurrency) { FIELDS(requestId, playerID, VirtualCurrency, Amount); }
DESCRIBE(AddUserVirtualCurrency::Answer) { FIELDS(Balance); }

namespace {
constexpr size_t MOST_GRANTED_AT_ONCE = 100;
// A row is one instance in one player's hands. Uses of 0 mean here that it can't be used up, not
// that it is spent; time is in ticks.
const BackendTable inventory(
    "CREATE TABLE IF NOT EXISTS inventory (instance TEXT PRIMARY KEY, player TEXT NOT NULL, item TEXT NOT NULL, "
    "catalog TEXT NOT NULL, data TEXT NOT NULL, uses INTEGER NOT NULL, time INTEGER NOT NULL)");
const BackendIndex inventoryByPlayer("CREATE INDEX IF NOT EXISTS inventoryByPlayer ON inventory (player, time)");
// A missing row counts as a balance of 0. SetBalance relies on the primary key to replace a row
// instead of adding a second.
const BackendTable purses(
    "CREATE TABLE IF NOT EXISTS purses (player TEXT NOT NULL, currency TEXT NOT NULL, amount INTEGER NOT NULL, "
    "PRIMARY KEY (player, currency)) WITHOUT ROWID");

// Loaded at the first call and kept until the process ends, so a changed table is seen only after
// a restart.
const std::vector<CatalogItem>& Catalog() {
  static const auto all = Assets::LoadTable<CatalogItem>("backend/Catalog");
  return all;
}

// Searches only what this player owns, so the id of somebody else's item fails like an unknown
// one. The statements in consumeItem and updateItem name the instance alone and depend on this.
InventoryItem FindItem(BackendCall& call, const std::string& player, const std::string& instance) {
  for (InventoryItem& item : InventoryItem::Of(call.data, player))
    if (item.ItemInstanceId == instance) return std::move(item);
  throw BackendFailure{BackendErrorCode::ItemNotFound, "He has no such item"};
}

int64_t Balance(BackendCall& call, const std::string& player, const std::string& currency) {
  int64_t amount = 0;
  call.data.Each("SELECT amount FROM purses WHERE player = ? AND currency = ?", {player, currency},
                 [&](const Database::Row& row) { amount = row.Integer(0); });
  return amount;
}
int64_t SetBalance(BackendCall& call, const std::string& player, const std::string& currency, int64_t amount) {
  call.data.Run("INSERT OR REPLACE INTO purses VALUES (?, ?, ?)", {player, currency, amount});
  return amount;
}

const BackendRow<GetInventory> getInventory([](BackendCall& call, const GetInventory&) {
  GetInventory::Answer answer{InventoryItem::Of(call.data, call.playerId), {}};
  call.data.Each("SELECT currency, amount FROM purses WHERE player = ?", {call.playerId},
                 [&](const Database::Row& row) { answer.VirtualCurrency[row.Text(0)] = row.Integer(1); });
  return answer;
});

const BackendRow<GetCatalogItems> getCatalog([](BackendCall&, const GetCatalogItems& request) {
  GetCatalogItems::Answer answer;
  // A version that nothing matches gives an empty list, whereas Find fails.
  for (const CatalogItem& item : Catalog())
    if (item.CatalogVersion == request.CatalogVersion) answer.Catalog.push_back(item);
  return answer;
});

const BackendRow<PurchaseItem> purchase([](BackendCall& call, const PurchaseItem& request) {
  CatalogItem item = InventoryItem::Find(request.CatalogVersion, request.ItemId);
  // The catalogue's price decides, and the request has to agree with it. Without the test for an
  // empty currency, a request that names none could match an item that is not for sale.
  if (item.VirtualCurrency.empty() || item.VirtualCurrency != request.VirtualCurrency || item.Price != request.Price)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "It is not sold at that price"};
  // With 50 in the purse and a price of 30, 20 are left. With 20 in it the result is -10, and the
  // purchase fails before anything is written.
  int64_t left = Balance(call, call.playerId, item.VirtualCurrency) - item.Price;
  if (left < 0) throw BackendFailure{BackendErrorCode::InvalidRequest, "He has not enough to pay for it"};
  SetBalance(call, call.playerId, item.VirtualCurrency, left);
  return PurchaseItem::Answer{
      {InventoryItem::Grant(call.data, call.server.Now(), call.playerId, item, item.CustomData)}};
});

const BackendRow<ConsumeInventoryItem> consumeItem([](BackendCall& call, const ConsumeInventoryItem& request) {
  // An item that can't be used up has no count and is taken as 0, so the check below refuses every
  // ConsumeCount for it. A count below 1 is refused too, as subtracting it would add uses.
  int uses = FindItem(call, call.playerId, request.ItemInstanceId).RemainingUses.value_or(0);
  if (request.ConsumeCount < 1 || request.ConsumeCount > uses)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "It has not as many uses left"};
  int left = uses - request.ConsumeCount;
  // The row has to go at 0, because a stored 0 would read as an item that can't be used up. Of 3
  // uses, taking 2 stores 1 and taking 3 deletes the row.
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
      // An id that stands twice in the list is granted twice, as two instances. They carry the
      // request's Data, not the catalogue's CustomData as after a purchase.
      for (const std::string& id : ids)
        answer.ItemGrantResults.push_back(InventoryItem::Grant(
            call.data, call.server.Now(), request.playerID, InventoryItem::Find(request.catalogID, id), request.Data));
      return answer;
    },
    BackendRow<GrandItem>::StaffOnly);

const BackendRow<UpdateCustomDataItem> updateItem(
    [](BackendCall& call, const UpdateCustomDataItem& request) {
      // Called only for its failure when the player doesn't own the instance; the item itself
      // isn't needed.
      FindItem(call, request.playerID, request.ItemInstanceId);
      call.data.Run("UPDATE inventory SET data = ? WHERE instance = ?", {request.Data, request.ItemInstanceId});
      return UpdateCustomDataItem::Answer{};
    },
    BackendRow<UpdateCustomDataItem>::StaffOnly);

const BackendRow<AddUserVirtualCurrency> addCurrency(
    [](BackendCall& call, const AddUserVirtualCurrency& request) {
      // From a balance of 30, an Amount of -50 gives 0 and one of 20 gives 50.
      int64_t before = Balance(call, request.playerID, request.VirtualCurrency);
      return AddUserVirtualCurrency::Answer{
          SetBalance(call, request.playerID, request.VirtualCurrency, std::max<int64_t>(0, before + request.Amount))};
    },
    BackendRow<AddUserVirtualCurrency>::StaffOnly);
}  // namespace

CatalogItem InventoryItem::Find(const std::string& catalog, const std::string& itemId) {
  for (const CatalogItem& item : Catalog())
    if (item.CatalogVersion == catalog && item.ItemId == itemId) return item;
  throw BackendFailure{BackendErrorCode::ItemNotFound, "The catalogue has no such item"};
}

std::vector<InventoryItem> InventoryItem::Of(Database& data, const std::string& player, const std::string& itemClass) {
  std::vector<InventoryItem> items;
  data.Each("SELECT instance, item, catalog, data, uses, time FROM inventory WHERE player = ? ORDER BY time, instance",
            {player}, [&](const Database::Row& row) {
              InventoryItem item{.ItemInstanceId = row.Text(0),
                                 .ItemId = row.Text(1),
                                 .CatalogVersion = row.Text(2),
                                 .CustomData = row.Text(3),
                                 .PurchaseDate = DateTime(row.Integer(5), DateKind::Utc)};
              if (row.Integer(4) > 0) item.RemainingUses = int(row.Integer(4));
              // The class isn't stored but looked up at each reading, so a change in the catalogue
              // also reaches items granted before. If the catalogue no longer has the kind, the
              // class stays empty and only a call without a class filter returns the item.
              for (const CatalogItem& kind : Catalog())
                if (kind.CatalogVersion == item.CatalogVersion && kind.ItemId == item.ItemId)
                  item.ItemClass = kind.ItemClass;
              if (itemClass.empty() || item.ItemClass == itemClass) items.push_back(std::move(item));
            });
  return items;
}

InventoryItem InventoryItem::Grant(Database& data, DateTime now, const std::string& player, const CatalogItem& item,
                                   const std::string& customData) {
  InventoryItem made{.ItemInstanceId = NewGuid(),
                     .ItemId = item.ItemId,
                     .ItemClass = item.ItemClass,
                     .CatalogVersion = item.CatalogVersion,
                     .CustomData = customData,
                     .PurchaseDate = now};
  if (item.Uses > 0) made.RemainingUses = item.Uses;
  // The values go in by position and must follow the columns of the table. An item without a limit
  // is stored with 0 uses, which Of turns back into no count.
  data.Run("INSERT INTO inventory VALUES (?, ?, ?, ?, ?, ?, ?)",
           {made.ItemInstanceId, player, made.ItemId, made.CatalogVersion, customData, int64_t(item.Uses), now.ticks});
  return made;
}
