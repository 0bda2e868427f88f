#pragma once
#include "engine/world/object.h"

// Makes the managers that live for the whole run, once, in the order of assets/managers/order.csv, which names a
// component a row. Settings come from the template "managers/NAME" where there is one. What the game does not have, or
// what has survived from an earlier start, is passed over.
class PrefabForInstantiate {
 public:
  static void InstantiatePrefabs(Object& root);
};
