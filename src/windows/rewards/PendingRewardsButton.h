#pragma once
#include "engine/ui/display.h"
#include "engine/ui/token.h"
#include "windows/common/VeltrinButton.h"

// In the city while rewards wait: how many, and the way to them.
class PendingRewardsButton : public Component {
 public:
  bool gifts = false;  // those that somebody sent
  DESCRIBED_CLASS(PendingRewardsButton)

 protected:
  void OnStart() override;

 private:
  void OnPendingRewardsModified(bool removed) { Refresh(); }
  void OnClick(Object&);
  void Refresh();
};
