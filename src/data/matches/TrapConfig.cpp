/*
 * Describes one trap under the nested name ScenarioTrapPreset.TrapConfig.
 */
#include "data/matches/TrapConfig.h"

DESCRIBE(TrapConfig) {
  type.Name("ScenarioTrapPreset.TrapConfig");
  FIELDS(trap, position, timeOn, timeOff, startDelay, useRotation, rotation);
}
