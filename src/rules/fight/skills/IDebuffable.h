#pragma once

// An effect that an enemy can shorten.
class IDebuffable {
 public:
  virtual ~IDebuffable() = default;
  virtual void ReductionCounter(int quantity) = 0;
};
