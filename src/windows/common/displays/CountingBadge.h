#pragma once
#include "engine/world/component.h"

// In the <Badge> of a door: how much waits behind it, counted anew each second. Derive it and say what counts.
class CountingBadge : public Component {
 public:
  DESCRIBED_CLASS(CountingBadge)

 protected:
  virtual int Count() const = 0;  // with 0 there is no badge
  void OnEnable() override;
};
