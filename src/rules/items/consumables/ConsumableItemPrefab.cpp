/*
 * Defines the event for consumables used on a gladiator, describes the prefab fields and passes
 * the use of a booster to BoosterManager.
 */
#include "rules/items/consumables/ConsumableItemPrefab.h"

#include "rules/items/consumables/BoosterManager.h"

Event<ConsumableType, FighterData&> ConsumableItemPrefab::OnConsumableUsed;

DESCRIBE(ConsumableItemPrefab) {
  type.Base<GenericItemPrefab>();
  FIELDS(consumableIcon);
}
DESCRIBE(ConsumableBoosterPrefab) {
  type.Base<ConsumableItemPrefab>();
  FIELDS(consumableDef);
}

// The fighter is ignored and may be null.
void ConsumableBoosterPrefab::UseConsumable(FighterData*) const { BoosterManager::ActivateBooster(*this); }
