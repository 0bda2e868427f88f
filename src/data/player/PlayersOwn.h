#pragma once
#include <functional>
#include <map>
#include <type_traits>

// A value that ends with the player whose it is, wherever it stands: whoever plays next in the same run finds it as it
// was at first.
//
//   static inline PlayersOwn<std::shared_ptr<MatchResult>> LastMatchResult;
class EndsWithPlayer {
 public:
  EndsWithPlayer(const EndsWithPlayer&) = delete;
  static void EndAll() {
    for (auto& [value, end] : All()) end();
  }

 protected:
  explicit EndsWithPlayer(std::function<void()> end) { All()[this] = std::move(end); }
  ~EndsWithPlayer() { All().erase(this); }

 private:
  static std::map<EndsWithPlayer*, std::function<void()>>& All() {
    static std::map<EndsWithPlayer*, std::function<void()>> all;
    return all;
  }
};

// Is used like the value itself.
template <class T>
class PlayersOwn : public T, EndsWithPlayer {
 public:
  PlayersOwn() : EndsWithPlayer([this] { *this = T(); }) {}
  using T::operator=;
};

template <class T>
requires(!std::is_class_v<T>) class PlayersOwn<T> : EndsWithPlayer {
 public:
  PlayersOwn(T first = {}) : EndsWithPlayer([this, first] { value_ = first; }), value_(first) {}
  T operator=(T value) { return value_ = value; }
  operator T&() { return value_; }
  operator const T&() const { return value_; }

 private:
  T value_;
};
