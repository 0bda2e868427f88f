#pragma once
#include <any>

#include "engine/standard.h"

// What a change of state hands to the state that it enters: one value of a type that the state declares as its `Entry`.
//
//   struct Entry { Building* building = nullptr; };                // in the state
//   fsm->ChangeState(&selected, {.building = &mine});              // whoever enters it
//   Building* building = parameters.Get<Entry>().building;         // in its Enter
class FSMParameters {
 public:
  FSMParameters() = default;
  template <class Entry>
  requires(!std::is_same_v<std::decay_t<Entry>, FSMParameters>) explicit FSMParameters(Entry entry)
      : entry_(std::move(entry)) {}

  bool IsEmpty() const { return !entry_.has_value(); }
  // With its defaults where the state was entered without one.
  template <class Entry>
  Entry Get() const {
    auto* entry = std::any_cast<Entry>(&entry_);
    return entry ? *entry : Entry();
  }

 private:
  std::any entry_;
};
