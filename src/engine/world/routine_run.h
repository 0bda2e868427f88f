#pragma once
#include "engine/world/component.h"

// A started routine as the world keeps it.
struct RoutineRun {
  Component* owner;
  bool isTask;
  Routine routine;
  std::coroutine_handle<> leaf;  // where it waits, perhaps in a routine that it runs
  Wait* wait = nullptr;
  uint64_t earliest = 0;  // step of its clock before which it does not go on
  bool running = false;
  bool stopped = false;
  bool finished = false;

  RoutineRun(Component* owner, bool isTask, Routine routine)
      : owner(owner), isTask(isTask), routine(std::move(routine)), leaf(this->routine.handle_) {
    this->routine.handle_.promise().run = this;
  }
  void Resume();
  void Stop();
};
