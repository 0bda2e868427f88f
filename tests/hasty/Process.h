#pragma once
#include <sys/mman.h>

#include "engine/standard.h"

// A life beside this one. It may crash, hang or be killed.
class Process {
 public:
  struct Ended {
    int code = 0;
    std::string death;  // how it died, if it did
  };
  // What it writes goes to the end of a file.
  Process(std::string output, const std::function<int()>& life);
  Ended Wait();

 private:
  std::string output_;
  int id_;
};

// A plain value in memory that all these lives share.
template <class T>
class Shared {
 public:
  Shared() {
    void* room = mmap(nullptr, sizeof(T), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (room == MAP_FAILED) throw std::runtime_error("no memory to share");
    value_ = new (room) T();
  }
  ~Shared() { munmap(value_, sizeof(T)); }
  Shared(const Shared&) = delete;
  T& operator*() const { return *value_; }
  T* operator->() const { return value_; }

 private:
  T* value_;
};
