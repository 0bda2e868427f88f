#pragma once
#include "engine/base/type.h"

// The name that all others see. The answer has it as the server keeps it.
struct ChangeUserName {
  std::string name;
  struct Answer {
    std::string name;
    DESCRIBED(Answer)
  };
  DESCRIBED(ChangeUserName)
};
