#pragma once
#include "engine/standard.h"

// A map that is walked in order of insertion. Small maps are searched in place, larger ones through an index.
template <class K, class V>
class OrderedMap {
 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = std::pair<K, V>;
  using iterator = typename std::vector<value_type>::iterator;
  using const_iterator = typename std::vector<value_type>::const_iterator;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> items) : items_(items) {}

  iterator begin() { return items_.begin(); }
  iterator end() { return items_.end(); }
  const_iterator begin() const { return items_.begin(); }
  const_iterator end() const { return items_.end(); }
  size_t size() const { return items_.size(); }
  bool empty() const { return items_.empty(); }
  void clear() { items_.clear(), index_.clear(); }

  iterator find(const K& key) { return items_.begin() + Position(key); }
  const_iterator find(const K& key) const { return items_.begin() + Position(key); }
  bool contains(const K& key) const { return Position(key) != items_.size(); }
  size_t count(const K& key) const { return contains(key); }
  V& operator[](const K& key) {
    size_t i = Position(key);
    if (i == items_.size()) {
      items_.emplace_back(key, V());
      if (!index_.empty()) index_.emplace(key, i);
    }
    return items_[i].second;
  }
  const V& at(const K& key) const { return items_.at(Position(key)).second; }
  V& at(const K& key) { return items_.at(Position(key)).second; }
  size_t erase(const K& key) {
    size_t i = Position(key);
    if (i == items_.size()) return 0;
    items_.erase(items_.begin() + i);
    index_.clear();
    return 1;
  }
  iterator erase(const_iterator where) {
    index_.clear();
    return items_.erase(where);
  }
  bool operator==(const OrderedMap& other) const { return items_ == other.items_; }

 private:
  size_t Position(const K& key) const {
    if (items_.size() <= 16) {
      for (size_t i = 0; i < items_.size(); ++i)
        if (items_[i].first == key) return i;
      return items_.size();
    }
    if (index_.empty())
      for (size_t i = 0; i < items_.size(); ++i) index_.emplace(items_[i].first, i);
    auto found = index_.find(key);
    return found == index_.end() ? items_.size() : found->second;
  }
  std::vector<value_type> items_;
  mutable std::map<K, size_t> index_;
};
