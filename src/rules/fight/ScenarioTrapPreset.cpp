/*
 * Builds an arena's traps from their configurations and picks cells where fighters can be placed.
 * LoadPreset instantiates each trap, snaps it to the grid, ties it to its cell and hands over its
 * timing. The safe cell queries work on positions alone and do not consult the grid.
 */
#include "rules/fight/ScenarioTrapPreset.h"

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/world/world.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/TrapController.h"

DESCRIBE(ScenarioTrapPreset::TrapSafeCell) { FIELDS(position, rotationY); }
DESCRIBE(ScenarioTrapPreset) {
  type.Base<DataAsset>();
  FIELDS(trapPresetNumber, scenarioTraps, safeCellList);
}

// The stored angle is turned round and shifted by a quarter turn: 0 gives a yaw of 90, and 90
// gives 0.
quat ScenarioTrapPreset::TrapSafeCell::GetRotation() const { return FromEuler({0, 90 - rotationY, 0}); }

void ScenarioTrapPreset::LoadPreset(const std::vector<TrapConfig>& trapsConfigs) {
  QevGrid* grid = World::Get().Find<QevGrid>();
  for (const TrapConfig& config : trapsConfigs) {
    Object* original = Assets::Template("Traps/" + config.trap);
    if (!original || !grid) continue;
    quat rotation = config.useRotation ? config.rotation : original->LocalRotation();
    Object& made = World::Get().Instantiate(*original, config.position, rotation);
    made.name = config.trap;
    QevGrid::Snap(made);
    auto* trap = made.Get<TrapController>();
    // Looked up after snapping but before the shift towards the border, so the shift cannot lead
    // to a neighbouring cell.
    QevGridCell* cell = grid->GetCell(made.Position());
    if (!trap || !cell) continue;
    cell->AssignedTrap = trap;
    if (cell->endsJustInTheBorder && trap->useEndInBorderForPositioning)
      made.SetPosition(made.Position() + made.Forward() * (AbstractFighter::SNAP_OFFSET_WHEN_WALL_BORDER / 2));
    trap->timeOn = config.timeOn;
    trap->timeOff = config.timeOff;
    trap->startDelay = config.startDelay;
  }
}

bool ScenarioTrapPreset::IsSafeCell(vec3 position) const {
  return std::any_of(safeCellList.begin(), safeCellList.end(),
                     [&](auto& safe) { return glm::distance(safe.position, position) < SECURITY_RANGE; });
}

std::vector<ScenarioTrapPreset::TrapSafeCell> ScenarioTrapPreset::GetSafeCells(
    int numberOfSafeCells, const std::vector<vec3>& occupiedPositions) const {
  if (numberOfSafeCells < 1) {
    Log::Error("[ERROR] You are asking for NONE safe cell positions");
    return {};
  }
  auto isFree = [&](const TrapSafeCell& safe) {
    return std::none_of(occupiedPositions.begin(), occupiedPositions.end(), [&](vec3 p) {
      vec3 d = p - safe.position;
      // This compares the squared distance, so a position closer than about 0.71 takes the cell.
      return glm::dot(d, d) < 0.5f;
    });
  };
  // The drawing loop below relies on this check: it ends only because enough different free cells
  // exist.
  if (std::count_if(safeCellList.begin(), safeCellList.end(), isFree) < numberOfSafeCells) {
    Log::Error("[ERROR] You are asking for more safe cells that available free possitions");
    return {};
  }
  std::vector<int> chosen;
  while (int(chosen.size()) < numberOfSafeCells) {
    int index = Random::General().Range(0, int(safeCellList.size()));
    // Duplicates and taken cells are drawn again. If index 2 comes up twice, the second draw adds
    // nothing.
    if (std::find(chosen.begin(), chosen.end(), index) == chosen.end() && isFree(safeCellList[index]))
      chosen.push_back(index);
  }
  std::vector<TrapSafeCell> cells;
  for (int index : chosen) cells.push_back(safeCellList[index]);
  return cells;
}
