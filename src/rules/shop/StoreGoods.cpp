/*
 * Turns rows of a loaded table into things the player can buy for hard coins. Consumable looks up
 * the row's item; GetName and GetOffer both branch on it, and an empty item stands for forge
 * stones. Buy builds a fresh offer each time, so the checks for availability and space see the
 * belongings of that moment.
 */
#include "rules/shop/StoreGoods.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "engine/files/assets.h"
#include "rules/items/consumables/QevConsumableItemManager.h"

DESCRIBE(StoreGoods) { FIELDS(item, quantity, hardCoins); }

const std::vector<StoreGoods>& StoreGoods::All() {
  static const auto all = Assets::LoadTable<StoreGoods>("Shop/StoreGoods");
  return all;
}

const ConsumableItemPrefab* StoreGoods::Consumable() const {
  return item.empty() ? nullptr : QevConsumableItemManager::Instance().GetItemPrefabObjectData(item);
}

std::string StoreGoods::GetName() const {
  const ConsumableItemPrefab* kind = Consumable();
  std::string name =
      kind ? kind->GetConsumableItemDefinition().GetLocalizedName() : VeltrinLocalization::Get("_FORGESTONE");
  return quantity > 1 ? name + " x" + std::to_string(quantity) : name;
}

Offer StoreGoods::GetOffer() const {
  Offer offer{.cost = {{ResourceTypes::HARD_COIN, hardCoins}}};
  if (item.empty())
    offer.gain = {{ResourceTypes::FORGESTONE, quantity}};
  else if (!Consumable())
    offer.refusal = {"NO_LONGER_AVAILABLE"};
  else if (!CurrentGame::Belongings().inventoryConsumable.HasEnoughSpace(SlotType::Generic, quantity))
    offer.refusal = {"STOREHOUSE_FULL_ERROR", {GetName()}};
  return offer;
}

bool StoreGoods::Buy() const {
  return GetOffer().Take("Store Goods", [this] {
    // Forge stones skip the loop because the offer's gain already carries them. Consumables are
    // added one object per unit, so a quantity of 3 makes three.
    for (int i = 0; !item.empty() && i < quantity; ++i)
      CurrentGame::Belongings().AddConsumableItem(std::make_shared<ConsumableItemData>(Consumable()->InfoPrefabPath()),
                                                  true);
  });
}
