#pragma once
#include <ctime>

// The processor's time since it was made: how busy others keep the machine says nothing about the code.
class SpentTime {
 public:
  double Seconds() const { return double(std::clock() - begin_) / CLOCKS_PER_SEC; }

 private:
  std::clock_t begin_ = std::clock();
};
