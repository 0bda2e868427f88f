#pragma once
#include "engine/world/component.h"

// Shows one item in the scene. Its record is there to look at; the item itself is in an inventory, worn or waiting.
template <class Data, class Prefab>
class CodeItem : public Component {
 public:
  using ItemPtr = std::shared_ptr<Data>;
  void Initialize(const std::string& objPath) { Initialize(std::make_shared<Data>(objPath)); }  // a new one
  void Initialize(ItemPtr item) {
    itemPrefab = Find(item->objPath);
    itemData = std::move(item);
  }
  const ItemPtr& GetItemData() const { return itemData; }
  const Prefab* GetItemSO() const { return itemPrefab; }  // none of an item that no longer exists

 protected:
  virtual const Prefab* Find(const std::string& objPath) const = 0;

 private:
  ItemPtr itemData;
  const Prefab* itemPrefab = nullptr;
};
