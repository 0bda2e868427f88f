#pragma once
#include "data/enums/SlotType.h"

// What all items of one kind have in common, whether worn or used up.
struct GenericItemDefinition {
  std::string model;  // path of what is shown
  bool is2D = false;  // it is a picture
  std::string itemName;
  std::string itemDescriptionKey;
  std::string itemKey;
  SlotType slotType = SlotType::Generic;
  DESCRIBED(GenericItemDefinition)
};
