#pragma once
#include "engine/world/component.h"

// What a request does when no copy is free.
ENUM(ACTION_WHEN_EMPTY, int32_t, RETURN_NULL, RETURN_OLDEST, CREATE_NEW)

// A copy out of a pool, free while its object is inactive; on a template, the settings of its pool.
class Poolable : public Component {
 public:
  int poolSize = 0;  // copies made in advance
  ACTION_WHEN_EMPTY actionWhenEmpty = ACTION_WHEN_EMPTY::CREATE_NEW;

  virtual bool IsAvailable() const { return !object->IsActiveSelf(); }
  DESCRIBED_CLASS(Poolable)
};
