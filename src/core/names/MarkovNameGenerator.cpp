/*
 * Builds a table of which letters follow each run of order_ letters in the samples, then grows new
 * names from it letter by letter. The constructor prepares samples_ and chains_ once; NextName
 * repeats Grow until a name is long enough and not yet in used_.
 */
#include "core/names/MarkovNameGenerator.h"

#include "engine/base/letters.h"
#include "engine/base/plain_text.h"

namespace Wuz::General {
namespace {
constexpr int MOST_TRIES = 1000;

// The first letter of each word large, the rest small.
std::u32string Capitalised(std::u32string name) {
  std::u32string result;
  bool starts = true;
  for (char32_t letter : name) {
    if (letter == U' ') {
      starts = true;
      // The space is written only before the next word, so leading, trailing and doubled ones
      // vanish.
      continue;
    }
    if (starts && !result.empty()) result += U' ';
    result += starts ? letter : ToLower(letter);
    starts = false;
  }
  return result;
}
}  // namespace

MarkovNameGenerator::MarkovNameGenerator(const std::vector<std::string>& sampleNames, int order, int minLength)
    : random_(Random::Looks().Next()), order_(size_t(std::max(order, 1))), minLength_(size_t(std::max(minLength, 1))) {
  for (std::string_view list : sampleNames) {
    while (!list.empty()) {
      // Without a further comma the rest of the list is the sample, and the list ends up empty.
      size_t comma = std::min(list.find(','), list.size());
      std::u32string sample = ToLetters(Trim(list.substr(0, comma)));
      list.remove_prefix(std::min(comma + 1, list.size()));
      std::transform(sample.begin(), sample.end(), sample.begin(), ToUpper);
      // A sample needs one letter beyond the first run; Grow also relies on this when it picks a
      // starting place.
      if (sample.size() > order_) samples_.push_back(std::move(sample));
    }
  }
  // With order 3, ROMA stores A under ROM. Repeated followers stay in the string, so a frequent
  // one is picked more often.
  for (const std::u32string& sample : samples_)
    for (size_t i = 0; i + order_ < sample.size(); ++i) chains_[sample.substr(i, order_)] += sample[i + order_];
}

std::u32string MarkovNameGenerator::Grow() {
  const std::u32string& sample = random_.Pick(samples_);
  std::u32string name = sample.substr(size_t(random_.Range(0, int(sample.size() - order_))), order_);
  // The chosen sample's length is the upper limit; a run that nothing follows ends the name
  // sooner.
  while (name.size() < sample.size()) {
    auto next = chains_.find(name.substr(name.size() - order_));
    if (next == chains_.end()) break;
    name += random_.Pick(next->second);
  }
  return Capitalised(name);
}

std::string MarkovNameGenerator::NextName() {
  if (samples_.empty()) return "";
  for (int i = 0; i < MOST_TRIES; ++i) {
    std::u32string letters = Grow();
    std::string name = ToUtf8(letters);
    // Length is measured after Capitalised, which may have removed spaces.
    if (letters.size() < minLength_ || std::find(used_.begin(), used_.end(), name) != used_.end()) continue;
    used_.push_back(name);
    return name;
  }
  // This one may repeat and may be shorter than minLength_; it is not entered in used_.
  return ToUtf8(Capitalised(random_.Pick(samples_)));
}
}  // namespace Wuz::General
