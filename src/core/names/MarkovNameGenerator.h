#pragma once
#include "engine/base/random.h"

namespace Wuz::General {
// Invents names that sound like the samples: each letter follows the last few as it does there.
class MarkovNameGenerator {
 public:
  // The order is the number of letters that predict the next. A sample may hold several names, parted by commas.
  MarkovNameGenerator(const std::vector<std::string>& sampleNames, int order, int minLength);

  // One that it has not given yet. When the samples yield no more, one of them.
  std::string NextName();
  void Reset() { used_.clear(); }

 private:
  std::u32string Grow();

  std::map<std::u32string, std::u32string> chains_;  // what followed each run of letters, once per occurrence
  std::vector<std::u32string> samples_;
  std::vector<std::string> used_;
  Random random_;
  size_t order_, minLength_;
};
}  // namespace Wuz::General
