#pragma once
#include "engine/base/date.h"
#include "engine/base/guid.h"

class Database;

// What the server keeps for players beside their games, such as prizes. The server or its staff grants it, or its owner
// buys it with the server's own currencies; he uses it up. What there is stands in assets/backend/Catalog.csv.
struct CatalogItem {
  std::string CatalogVersion;
  std::string ItemId;
  std::string ItemClass;
  std::string VirtualCurrency;  // none: not for sale
  int Price = 0;
  int Uses = 1;  // 0: it can't be used up
  std::string CustomData;
  DESCRIBED(CatalogItem)
};

struct InventoryItem {
  static constexpr const char* REWARD = "Reward";  // the class of what its owner has won and still has to take
  std::string ItemInstanceId;
  std::string ItemId;
  std::string ItemClass;
  std::string CatalogVersion;
  std::string CustomData;
  std::optional<int> RemainingUses;  // none: it can't be used up
  DateTime PurchaseDate;
  DESCRIBED(InventoryItem)

  // For the server's own rooms. The oldest come first.
  static std::vector<InventoryItem> Of(Database& data, const std::string& player, const std::string& itemClass = "");
  static InventoryItem Grant(Database& data, DateTime now, const std::string& player, const CatalogItem& item,
                             const std::string& customData);
  static CatalogItem Find(const std::string& catalog, const std::string& itemId);  // fails when there is none
};

struct GetInventory {
  struct Answer {
    std::vector<InventoryItem> Inventory;
    std::map<std::string, int64_t> VirtualCurrency;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetInventory)
};

struct GetCatalogItems {
  std::string CatalogVersion;
  struct Answer {
    std::vector<CatalogItem> Catalog;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetCatalogItems)
};

// The price is the one that the buyer was shown; at any other nothing is sold.
struct PurchaseItem {
  std::string requestId = NewGuid();
  std::string ItemId;
  std::string VirtualCurrency;
  int Price = 0;
  std::string CatalogVersion;
  struct Answer {
    std::vector<InventoryItem> Items;
    DESCRIBED(Answer)
  };
  DESCRIBED(PurchaseItem)
};

// An item without a use left is gone.
struct ConsumeInventoryItem {
  std::string requestId = NewGuid();
  std::string ItemInstanceId;
  int ConsumeCount = 1;
  struct Answer {
    int RemainingUses = 0;
    DESCRIBED(Answer)
  };
  DESCRIBED(ConsumeInventoryItem)
};

// The staff's.
struct GrandItem {
  std::string requestId = NewGuid();
  std::string playerID;
  std::string items;  // a list of item ids, as JSON
  std::string catalogID;
  std::string Data;
  struct Answer {
    std::vector<InventoryItem> ItemGrantResults;
    DESCRIBED(Answer)
  };
  DESCRIBED(GrandItem)
};

struct UpdateCustomDataItem {
  std::string playerID;
  std::string ItemInstanceId;
  std::string Data;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(UpdateCustomDataItem)
};

struct AddUserVirtualCurrency {
  std::string requestId = NewGuid();
  std::string playerID;
  std::string VirtualCurrency;
  int Amount = 0;  // less than 0 takes away, at most all
  struct Answer {
    int64_t Balance = 0;
    DESCRIBED(Answer)
  };
  DESCRIBED(AddUserVirtualCurrency)
};
