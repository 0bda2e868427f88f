#pragma once
#include "engine/base/type.h"

// From now on the server's messages to the caller go to this device as well.
struct RegisterForPush {
  std::string token;  // by which the device is reached; never logged
  std::string device;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(RegisterForPush)
};
