#pragma once
#include "data/enums/SlotType.h"

// A place for one item in an inventory.
template <class T>
struct ItemSlot {
  SlotType type = SlotType::Generic;
  std::shared_ptr<T> itemData;  // none when empty

  ItemSlot() = default;
  explicit ItemSlot(SlotType type, std::shared_ptr<T> item = nullptr) : type(type), itemData(std::move(item)) {}
  bool Accepts(SlotType wanted) const { return type == wanted || type == SlotType::Generic; }
  DESCRIBED(ItemSlot)
};
