#pragma once
#include "engine/standard.h"

// Keeps what was used lately: when the young half is full it becomes the old one, and what nobody asked for meanwhile
// goes.
template <class V>
class Recent {
 public:
  explicit Recent(size_t half) : half_(half) {}
  const V* Find(std::string_view key) {
    if (auto found = young_.find(key); found != young_.end()) return &found->second;
    auto found = old_.find(key);
    if (found == old_.end()) return nullptr;
    V value = std::move(found->second);
    old_.erase(found);
    return &Add(std::string(key), std::move(value));
  }
  const V& Add(std::string key, V value) {
    if (young_.size() >= half_) {
      old_ = std::move(young_);
      young_.clear();
    }
    return young_.insert_or_assign(std::move(key), std::move(value)).first->second;
  }
  void Clear() {
    young_.clear();
    old_.clear();
  }

 private:
  struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view key) const { return std::hash<std::string_view>()(key); }
  };
  using Table = std::unordered_map<std::string, V, Hash, std::equal_to<>>;
  size_t half_;
  Table young_, old_;
};
