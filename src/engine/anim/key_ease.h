#pragma once
#include "engine/standard.h"

// How a value goes from one key of a clip to the next.
struct KeyEase {
  const char* name;  // in, out, line; none is smooth
  float (*shape)(float);
  static const KeyEase* Find(std::string_view name);
};
