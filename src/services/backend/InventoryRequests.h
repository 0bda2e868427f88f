#pragma once
#include "engine/base/date.h"
#include "engine/base/guid.h"

// What the server keeps for players beside their games, such as prizes. The staff grants it, its owner uses it up.
struct InventoryItem {
  std::string ItemInstanceId;
  std::string ItemId;
  std::string CatalogVersion;
  std::string CustomData;
  std::optional<int> RemainingUses;  // none: it can't be used up
  DateTime PurchaseDate;
  DESCRIBED(InventoryItem)
};

struct GetInventory {
  struct Answer {
    std::vector<InventoryItem> Inventory;
    DESCRIBED(Answer)
  };
  DESCRIBED(GetInventory)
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
