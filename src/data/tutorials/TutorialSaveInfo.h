#pragma once
#include "engine/base/type.h"

// How far one tutorial stage has come.
struct TutorialSaveInfo {
  bool consumed = false;           // ended: it never runs again
  bool hasAddedResources = false;  // its one-time resources were granted
  DESCRIBED(TutorialSaveInfo)
};
