#pragma once
#include "data/enums/ResourceTypes.h"

// So much of one resource: the form of every cost and reward in resources.
struct QevResourcesCollection {
  ResourceTypes type = ResourceTypes::GOLD;
  int quantity = 0;

  bool operator==(const QevResourcesCollection&) const = default;
  DESCRIBED(QevResourcesCollection)
};
