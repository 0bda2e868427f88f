#pragma once
#include "data/enums/SlotType.h"
#include "engine/world/component.h"

class FighterStats;
struct FighterData;

// Seen while the armory holds something that would make a gladiator stronger.
class BetterWeaponAvailableBadge : public Component {
 public:
  DESCRIBED_CLASS(BetterWeaponAvailableBadge)
  void Initialize(const FighterData& fighter, FighterStats& stats, SlotType slot);
  // For that place, or for any of them: Generic. What lies in the overflow does not count.
  static bool IsAvailable(const FighterData& fighter, FighterStats& stats, SlotType slot);
};
