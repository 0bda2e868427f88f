/*
 * Keeps pairs in a vector in order of insertion and finds a key by a scan or, beyond 16 entries,
 * by binary search over positions sorted by key. Lookups go through Position, which builds that
 * index when it is empty; operator[] keeps a filled one up to date, while erase and clear drop it.
 * Even a const lookup may therefore write, so threads that share a map need a lock.
 */
#pragma once
#include "engine/standard.h"

// Sorts positions of a map's entries by what stands there; no template, since every kind of map would compile it anew.
void SortPositions(std::vector<uint32_t>& positions, const void* entries, bool (*isLess)(const void*, size_t, size_t));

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

  // The key can be written through this iterator but must not be: a filled index would no longer
  // be in order.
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
      // The index must be searched while it still matches the entries, so this comes before the
      // new pair is added; `i` is the position that pair will get.
      if (!index_.empty()) index_.insert(index_.begin() + PlaceInIndex(key), uint32_t(i));
      items_.emplace_back(key, V());
    }
    return items_[i].second;
  }
  // A missing key gives the position size(), for which the vector's at throws std::out_of_range.
  const V& at(const K& key) const { return items_.at(Position(key)).second; }
  V& at(const K& key) { return items_.at(Position(key)).second; }
  size_t erase(const K& key) {
    size_t i = Position(key);
    if (i == items_.size()) return 0;
    items_.erase(items_.begin() + i);
    // Entries behind the erased one move down by one, so the stored positions no longer fit.
    index_.clear();
    return 1;
  }
  iterator erase(const_iterator where) {
    index_.clear();
    return items_.erase(where);
  }
  // Order counts: the same pairs inserted in another order are not equal.
  bool operator==(const OrderedMap& other) const { return items_ == other.items_; }

 private:
  size_t Position(const K& key) const {
    if (items_.size() <= 16) {
      for (size_t i = 0; i < items_.size(); ++i)
        if (items_[i].first == key) return i;
      return items_.size();
    }
    if (index_.empty()) {
      index_.resize(items_.size());
      for (size_t i = 0; i < items_.size(); ++i) index_[i] = uint32_t(i);
      SortPositions(index_, items_.data(), [](const void* entries, size_t a, size_t b) {
        auto* items = static_cast<const value_type*>(entries);
        return items[a].first < items[b].first;
      });
    }
    size_t place = PlaceInIndex(key);
    // The place found may hold a larger key or lie past the end, hence both checks.
    return place < index_.size() && items_[index_[place]].first == key ? index_[place] : items_.size();
  }
  // The first place whose key is not smaller.
  ptrdiff_t PlaceInIndex(const K& key) const {
    size_t from = 0, to = index_.size();
    while (from < to) {
      size_t middle = (from + to) / 2;
      // Looking for d among a, c, e: c is smaller, so from = 2; e is not, so to = 2, the place of
      // e.
      items_[index_[middle]].first < key ? void(from = middle + 1) : void(to = middle);
    }
    return ptrdiff_t(from);
  }
  std::vector<value_type> items_;
  mutable std::vector<uint32_t> index_;  // positions, sorted by key; empty until it is needed
};
