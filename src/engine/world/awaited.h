#pragma once
#include "engine/world/routine.h"

// What will be answered to a question that a routine asks: none when nobody answers in time. Whoever answers later
// still may.
template <class Answer>
class Awaited {
 public:
  auto Taker() const {
    return [kept = kept_](const Answer& answer) { *kept = answer; };
  }
  Wait Within(double seconds) const {
    return Until([kept = kept_] { return kept->has_value(); }, seconds);
  }
  const std::optional<Answer>& Get() const { return *kept_; }

 private:
  std::shared_ptr<std::optional<Answer>> kept_ = std::make_shared<std::optional<Answer>>();
};
