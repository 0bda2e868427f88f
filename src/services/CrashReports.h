#pragma once
#include "engine/standard.h"

// Failures that the makers should hear of.
class CrashReports {
 public:
  virtual ~CrashReports() = default;
  virtual void Report(std::string what) = 0;
  virtual void SetPlayer(std::string id) = 0;
};
