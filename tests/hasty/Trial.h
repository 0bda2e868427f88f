#pragma once
#include <chrono>

#include "Process.h"

using Steps = std::vector<std::string>;

// What chance does in a folder, in processes of its own. Its steps are noted there, and can be done again.
class Trial {
 public:
  explicit Trial(std::string folder) : folder_(std::move(folder)) {}
  virtual ~Trial() = default;
  Trial(const Trial&) = delete;

  virtual std::string Play() = 0;  // what went wrong, or nothing
  virtual std::string PlayAgain(const Steps& steps) = 0;
  static inline auto ends = std::chrono::steady_clock::time_point::max();  // whoever plays by chance stops then
  static double SecondsLeft() { return std::chrono::duration<double>(ends - std::chrono::steady_clock::now()).count(); }
  // Leaves out steps while the same fault remains.
  Steps Reduce(Steps steps, const std::string& fault, double seconds);

  Steps Done() const { return ReadSteps(folder_ + "/steps"); }
  static Steps ReadSteps(const std::string& file);
  static bool AreAlike(const std::string& fault, const std::string& other);  // but for numbers and ids

 protected:
  void Clear() const;
  Process::Ended Live(const std::function<int()>& life) const { return Process(folder_ + "/output", life).Wait(); }
  const std::string folder_;
};
