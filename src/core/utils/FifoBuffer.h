/*
 * Keeps recent items in a deque with the newest at index 0. Add puts an item in front and drops
 * one from the back when there are more than Size: with a size of 3, adding 1, 2, 3, 4 leaves 4,
 * 3, 2.
 */
#pragma once
#include <deque>

#include "engine/standard.h"

// The last few of what was added, newest first; the oldest makes room.
template <class T>
class FifoBuffer {
 public:
  explicit FifoBuffer(size_t size) : Size(size) {}
  size_t Size;

  T& Add(T item) {
    list_.push_front(std::move(item));
    if (list_.size() > Size) list_.pop_back();
    return list_.front();
  }
  const T& operator[](size_t index) const { return list_.at(index); }  // throws outside
  size_t Count() const { return list_.size(); }
  void Clear() { list_.clear(); }
  bool Contains(const T& item) const { return std::find(list_.begin(), list_.end(), item) != list_.end(); }
  bool Remove(const T& item) {
    // The search starts at the newest, so of equal items only the latest added goes.
    auto found = std::find(list_.begin(), list_.end(), item);
    if (found == list_.end()) return false;
    list_.erase(found);
    return true;
  }
  auto begin() const { return list_.begin(); }
  auto end() const { return list_.end(); }

 private:
  std::deque<T> list_;
};
