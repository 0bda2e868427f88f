#pragma once
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/xml.h"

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

// What files of one kind hold, each read once, by its path without the ending. A file with a fault is logged and reads
// as none. What was handed out stays valid after files changed; the next to ask gets the new.
template <class T>
class FileShelf {
 public:
  template <class ReadFunction>  // (const XmlFile&, T&, const std::string& path); may throw a FileFault
  const T* Get(std::string_view path, ReadFunction read) {
    if (std::exchange(generation_, Assets::Generation()) != Assets::Generation()) {
      for (auto& [name, made] : made_) old_.push_back(std::move(made));
      made_.clear();
    }
    if (auto known = made_.find(path); known != made_.end()) return known->second.get();
    std::string name(path);
    auto made = std::make_unique<T>();
    try {
      read(XmlFile::Load(name + ".xml"), *made, name);
    } catch (const FileFault& fault) {
      Log::Error("{0}", fault.what());
      made.reset();
    }
    return made_.insert_or_assign(std::move(name), std::move(made)).first->second.get();
  }

 private:
  std::map<std::string, std::unique_ptr<T>, std::less<>> made_;
  std::vector<std::unique_ptr<T>> old_;
  int generation_ = Assets::Generation();
};
