#pragma once
#include "engine/world/world.h"

// As long as one of them lives, the stage stands still; then it goes on as fast as before, or as was wished meanwhile.
class StageRest {
 public:
  StageRest() {
    if (resting_++ == 0) after_ = std::exchange(World::Get().stageSpeed, 0.0f);
  }
  ~StageRest() {
    if (--resting_ == 0) World::Get().stageSpeed = after_;
  }
  StageRest(const StageRest&) = delete;
  StageRest& operator=(const StageRest&) = delete;
  // At which it goes, or will after its rest.
  static float& Speed() { return resting_ > 0 ? after_ : World::Get().stageSpeed; }

 private:
  static inline int resting_ = 0;
  static inline float after_ = 1;
};
