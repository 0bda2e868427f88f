#pragma once
#include "engine/standard.h"

// A seeded source of chance. Integers exclude the upper bound, floats include both ends.
class Random {
 public:
  using State = std::array<uint32_t, 4>;
  explicit Random(uint32_t seed = 1) { Seed(seed); }
  void Seed(uint32_t seed);
  const State& GetState() const { return state_; }
  void SetState(const State& state) { state_ = state; }

  uint32_t Next();
  float Value();
  int Range(int from, int before);
  float Range(float from, float to);
  bool Chance(float probability) { return Value() < probability; }
  vec2 InUnitCircle();
  template <class List>
  auto& Pick(List& list) {
    return list[Range(0, int(std::size(list)))];
  }

  // What generation draws from; seeded by whoever must repeat a result.
  static Random& General();
  // For looks, sounds and other draws that no rule may depend on.
  static Random& Looks();

 private:
  State state_;
};

// While it lives, general draws come from a seed. Afterwards they go on as if it had never been.
class SeededDraws {
 public:
  explicit SeededDraws(uint32_t seed) : before_(Random::General().GetState()) { Random::General().Seed(seed); }
  ~SeededDraws() { Random::General().SetState(before_); }
  SeededDraws(const SeededDraws&) = delete;

 private:
  Random::State before_;
};

// General draws may be seeded while it lives. Afterwards they go on as if they had not been, one draw later.
class UnseededAfterwards {
 public:
  UnseededAfterwards() : after_(Random::General()) { after_.Next(); }
  ~UnseededAfterwards() { Random::General() = after_; }
  UnseededAfterwards(const UnseededAfterwards&) = delete;

 private:
  Random after_;
};
