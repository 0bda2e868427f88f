#pragma once
#include "items/consumables/ConsumableItemPrefab.h"

// Every consumable there is, by path and by name.
class QevConsumableItemManager {
 public:
  using Items = std::vector<const ConsumableItemPrefab*>;
  static QevConsumableItemManager& Instance();

  const Items& ConsumableList() const;
  // By its path or its name; none, with an error.
  const ConsumableItemPrefab* GetItemPrefabObjectData(const std::string& item) const;
  template <class T>
  const T* GetConsumablePrefab(const std::string& item) const {
    return dynamic_cast<const T*>(GetItemPrefabObjectData(item));
  }
  int GetCosumablePrice(const std::string& item) const;  // in hard coins
};
