#pragma once
#include "Fate.h"
#include "Trial.h"

// The lives of a game in one folder, from a city on. Each is a process of its own.
class Lives : public Trial {
 public:
  enum class Whose { Experienced, Taught, Newcomer };
  // `city`: a folder with its save; none: a new player.
  Lives(std::string city, std::string folder, Whose whose, uint32_t seed)
      : Trial(std::move(folder)), city_(std::move(city)), whose_(whose), seed_(seed) {}

  std::string Play() override;
  std::string PlayAgain(const Steps& steps) override { return Play(&steps, steps.size(), 1); }

 private:
  static constexpr size_t STEPS = 400;  // of one seed
  std::string Play(const Steps* steps, size_t count, uint32_t seed);

  std::string city_;
  Whose whose_;
  uint32_t seed_;
  Shared<Fate> fate_;
};
