#pragma once
#include "engine/world/component.h"

class CombatManager;

// Leads the player from the end of a match to the way home: results, then the chest. Part of the
// fight's HUD.
class MatchEnding : public Component {
 public:
  DESCRIBED_CLASS(MatchEnding)

 protected:
  void OnCreate() override;

 private:
  void OnShowingResults();
  void OnShowingChest();
};
