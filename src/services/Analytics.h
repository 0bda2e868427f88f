#pragma once
#include "engine/standard.h"

// Tells what players do, as named events with named values.
class Analytics {
 public:
  using Values = std::map<std::string, std::string>;
  virtual ~Analytics() = default;
  virtual void Send(std::string event, Values values = {}) = 0;
};
