#pragma once
#include "engine/base/event.h"
#include "rules/items/GenericItemPrefab.h"
#include "rules/items/consumables/ConsumableItemDefinition.h"

struct FighterData;

// A consumable as a designer writes it, below "EquipableItems/Consumables/".
class ConsumableItemPrefab : public GenericItemPrefab {
 public:
  std::string consumableIcon;
  // One was used on a gladiator.
  static Event<ConsumableType, FighterData&> OnConsumableUsed;

  virtual const ConsumableItemDefinition& GetConsumableItemDefinition() const = 0;
  // Empty when it would do something for the gladiator now, else the key of what to tell the player.
  virtual std::string CanBeUsed(FighterData& fighter) const { return ""; }
  // The item itself is gone already: see QevConsumableItemManager. None for what works for the whole city.
  virtual void UseConsumable(FighterData* fighter) const = 0;

  const GenericItemDefinition& GetItemDefinition() const override { return GetConsumableItemDefinition(); }
  Rarity GetRarity() const override { return GetConsumableItemDefinition().rarity; }
  int GetLootMetalevel() const override { return GetConsumableItemDefinition().lootMetalevel; }
  static const Type& StaticType();
  static void Describe(TypeBuilder<ConsumableItemPrefab>& type);

 protected:
  void TriggerUsedEvent(FighterData& fighter) const { OnConsumableUsed(GetConsumableItemDefinition().type, fighter); }
};

class ConsumableBoosterPrefab : public ConsumableItemPrefab {
 public:
  ConsumableBooster consumableDef;
  const ConsumableItemDefinition& GetConsumableItemDefinition() const override { return consumableDef; }
  const ConsumableBooster& GetBoosterItemDefinition() const { return consumableDef; }
  void UseConsumable(FighterData* fighter) const override;
  DESCRIBED_CLASS(ConsumableBoosterPrefab)
};
