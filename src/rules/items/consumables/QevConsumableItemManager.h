#pragma once
#include "core/trade/Offer.h"
#include "rules/items/consumables/ConsumableItem.h"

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
  ConsumableItem* CreateItem(Owned itemData) const;      // as a thing of the scene; none, with an error
  int GetCosumablePrice(const std::string& item) const;  // in hard coins

  // Takes it out of the storehouse and uses it, on a gladiator or, without one, for the whole city. Else the key of
  // what to tell the player, and nothing is used.
  std::string UseConsumable(const Owned& item, FighterData* fighter) const;
  // For hard coins; until the storehouse is left it can be bought back for as many. False when nothing was traded.
  Offer OfferSale(const Owned& item) const;
  Offer OfferRecovery(const Owned& item) const;
  bool Sell(const Owned& item) const;
  bool Recover(const Owned& item) const;
};
