#pragma once
#include "rules/items/AbstractLootItem.h"
#include "rules/items/GenericItemDefinition.h"
#include "rules/items/loot/GenericLootInfo.h"

// What the automatic loot tables weigh an item by.
struct AutoDynamicLootItem : GenericLootInfo {
  float baseLootWeight = 1;
  DESCRIBED(AutoDynamicLootItem)
};

// An item as a designer writes it. Its path stands in the saved data of every such item.
class GenericItemPrefab : public AbstractLootItem {
 public:
  AutoDynamicLootItem loot;
  const std::string& InfoPrefabPath() const { return path; }
  virtual const GenericItemDefinition& GetItemDefinition() const = 0;
  virtual int GetLootMetalevel() const = 0;
  // A thing of the scene with its model, or another one, in other colours than its own: "steel:gold".
  Object& InstantiateModel(const std::string& model = "", const std::string& material = "") const;
  static const Type& StaticType();
  static void Describe(TypeBuilder<GenericItemPrefab>& type);

 protected:
  void OnLoaded() override;
};
