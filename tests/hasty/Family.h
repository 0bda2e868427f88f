#pragma once
#include "Trial.h"

// One family with three devices, on all of which the game may run at once, and one server. Whatever they do and
// whatever befalls them, nothing gets lost that was promised.
class Family : public Trial {
 public:
  Family(uint32_t seed, std::string folder) : Trial(std::move(folder)), seed_(seed) {}
  std::string Play() override { return Play(nullptr); }
  std::string PlayAgain(const Steps& steps) override { return Play(&steps); }

 private:
  static constexpr size_t STEPS = 200;  // of one seed
  std::string Play(const Steps* steps);
  uint32_t seed_;
};
