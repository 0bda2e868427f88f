#pragma once
#include "engine/files/assets.h"

// Something worked out of files once, and again when the files are read anew:
//
//   static FromFiles<std::map<...>> prices(LoadPrices);
//   prices->find(...)
template <class T>
class FromFiles {
 public:
  explicit FromFiles(T (*load)()) : load_(load) {}
  const T& operator*() {
    if (!value_ || generation_ != Assets::Generation()) {
      value_ = load_();
      generation_ = Assets::Generation();
    }
    return *value_;
  }
  const T* operator->() { return &**this; }

 private:
  T (*load_)();
  std::optional<T> value_;
  int generation_ = -1;
};
