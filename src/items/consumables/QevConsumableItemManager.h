#pragma once
#include "data/items/ConsumableItemData.h"
#include "items/consumables/ConsumableItemPrefab.h"

// Every consumable there is, by path and by name.
class QevConsumableItemManager {
 public:
  using Items = std::vector<const ConsumableItemPrefab*>;
  using Owned = std::shared_ptr<ConsumableItemData>;
  static QevConsumableItemManager& Instance();

  const Items& ConsumableList() const;
  // By its path or its name; none, with an error.
  const ConsumableItemPrefab* GetItemPrefabObjectData(const std::string& item) const;
  template <class T>
  const T* GetConsumablePrefab(const std::string& item) const {
    return dynamic_cast<const T*>(GetItemPrefabObjectData(item));
  }
  int GetCosumablePrice(const std::string& item) const;  // in hard coins

  // Takes it out of the storehouse and uses it, on a gladiator or, without one, for the whole city. Else the key of
  // what to tell the player, and nothing is used.
  std::string UseConsumable(const Owned& item, FighterData* fighter) const;
};
