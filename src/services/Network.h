#pragma once
#include "engine/base/event.h"

// Whether anything outside can be reached.
class Network {
 public:
  virtual ~Network() = default;
  virtual bool IsUp() const = 0;
  Event<bool> onChange;
};
