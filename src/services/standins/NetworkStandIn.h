#pragma once
#include "services/Network.h"

// A connection that a script or a test takes down and up.
class NetworkStandIn final : public Network {
 public:
  bool IsUp() const override { return up_; }
  void SetUp(bool up) {
    if (std::exchange(up_, up) != up) onChange.Raise(up);
  }

 private:
  bool up_ = true;
};
