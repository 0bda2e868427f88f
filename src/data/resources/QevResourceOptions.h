#pragma once
#include "data/enums/ResourceTypes.h"
#include "data/resources/ResourcesHCStepEquation.h"

// What a designer says of one resource.
struct QevResourceOptions {
  ResourceTypes type = ResourceTypes::GOLD;
  int initialCapacity = 0;  // before any storage building; 0 is unlimited
  ResourcesHCStepEquation hardCoinConversion;
  std::string sound;           // when some of it is collected
  bool isConvertible = false;  // what is missing may be paid with hard coins
  std::string rewardPath;
  std::string storeKey;  // the name of the building that keeps it; none for what needs no room
  DESCRIBED(QevResourceOptions)
};
