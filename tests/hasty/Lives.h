#pragma once
#include "Fate.h"

using Steps = std::vector<std::string>;

// The lives of a game in one folder, from a city on. Each is a process of its own.
class Lives {
 public:
  // `city`: a folder with its save; none: a new player.
  Lives(std::string city, std::string folder, bool isTaught);
  ~Lives();
  Lives(const Lives&) = delete;

  std::string Play(size_t count, uint32_t seed);  // what went wrong, or nothing
  std::string PlayAgain(const Steps& steps) { return Play(&steps, steps.size(), 1); }
  // Leaves out steps while the same fault remains.
  Steps Reduce(Steps steps, const std::string& fault, double seconds);

  Steps Done() const { return ReadSteps(folder_ + "/steps"); }
  size_t Count() const { return fate_->next; }
  const std::string& Folder() const { return folder_; }
  static Steps ReadSteps(const std::string& file);
  static bool AreAlike(const std::string& fault, const std::string& other);  // but for numbers and ids

 private:
  std::string Play(const Steps* steps, size_t count, uint32_t seed);
  int Live(const Steps* steps, size_t count);
  std::string WhereItCrashed() const;

  std::string city_, folder_;
  bool isTaught_;
  Fate* fate_;
};
