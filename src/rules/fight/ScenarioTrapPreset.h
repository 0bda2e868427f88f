#pragma once
#include "data/matches/TrapConfig.h"
#include "engine/files/assets.h"

class Random;

// The traps of an arena's layout, and the cells on which fighters may be placed beside them.
class ScenarioTrapPreset : public DataAsset {
 public:
  struct TrapSafeCell {
    vec3 position{0};
    float rotationY = 0;
    quat GetRotation() const;
    DESCRIBED(TrapSafeCell)
  };
  static constexpr float SECURITY_RANGE = 0.5f;
  std::string trapPresetNumber;  // told after the name of the arena: "II"
  std::vector<TrapConfig> scenarioTraps;
  std::vector<TrapSafeCell> safeCellList;
  DESCRIBED_CLASS(ScenarioTrapPreset)

  static void LoadPreset(const std::vector<TrapConfig>& trapsConfigs);
  bool IsSafeCell(vec3 position) const;
  // Drawn from the general source; none when fewer are free than asked for.
  std::vector<TrapSafeCell> GetSafeCells(int numberOfSafeCells, const std::vector<vec3>& occupiedPositions) const;
};
