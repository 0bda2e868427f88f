/*
 * Checks the shipped arenas and traps as plain data, without a fight: the size of each map and its
 * room to walk, a few known cells, and that no trap preset covers an obstacle inside an arena.
 */
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "rules/fight/ArenaLayout.h"
#include "rules/fight/ScenarioTrapPreset.h"

namespace {
TEST(ArenaLayoutTest, ArenasAreDrawnAsMaps) {
  // Opened before the first arena is loaded, so that faults in reading the maps count at the end.
  Log::Capture log;
  for (auto* arena : Assets::LoadAll<ArenaLayout>("Arenas")) {
    EXPECT_EQ(arena->cells.size(), 117u) << arena->name;
    int free = 0;
    for (auto& cell : arena->cells) free += cell.celltype == CellTypes::NORMAL;
    EXPECT_GE(free, 60) << arena->name;
  }
  // Gives a copy of the cell, or a default one if the arena has none there.
  auto cellAt = [](const char* arena, HexCoord at) {
    for (auto& cell : Assets::Load<ArenaLayout>(arena)->cells)
      if (cell.hexCoord == at) return cell;
    return QevGridCell();
  };
  QevGridCell corner = cellAt("Arenas/Battle_Arena_1", {-8, 4});
  EXPECT_EQ(corner.celltype, CellTypes::WALL);
  // Both this corner and the rock below are walls; the flag tells the outer border from an
  // obstacle inside.
  EXPECT_TRUE(corner.endsJustInTheBorder);
  EXPECT_EQ(cellAt("Arenas/Battle_Arena_Grass", {0, 0}).celltype, CellTypes::WALL);
  EXPECT_FALSE(cellAt("Arenas/Battle_Arena_Grass", {0, 0}).endsJustInTheBorder) << "a rock inside";
  EXPECT_EQ(cellAt("Arenas/Battle_Arena_Temple", {6, 0}).celltype, CellTypes::CLIFF);
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

// Its cell opens while it sleeps: gladiators would walk through the stone.
TEST(ArenaLayoutTest, NoTrapLiesUnderARock) {
  for (auto* arena : Assets::LoadAll<ArenaLayout>("Arenas"))
    for (auto& cell : arena->cells) {
      // What remains are obstacles within the border. Each preset is held against each arena,
      // whichever pairs the matches use.
      if (cell.celltype == CellTypes::NORMAL || cell.endsJustInTheBorder) continue;
      for (auto* preset : Assets::LoadAll<ScenarioTrapPreset>("Matches/Traps"))
        for (auto& trap : preset->scenarioTraps)
          EXPECT_NE(HexCoord::AtPosition(trap.position), cell.hexCoord) << preset->name << " in " << arena->name;
    }
}
}  // namespace
