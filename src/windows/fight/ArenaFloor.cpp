/*
 * Gives each cell that isn't a wall an index shared with FloorMarks, so that a colour given by hex
 * coordinate finds its mark; coordinates without one are ignored.
 */
#include "windows/fight/ArenaFloor.h"

#include "engine/world/world.h"
#include "rules/matches/CombatManager.h"

DESCRIBE(ArenaFloor) { type.Base<Component>(); }

void ArenaFloor::OnCreate() {
  Instance = *this;
  marks_ = object->GetOrAdd<FloorMarks>();
  const QevGrid* grid = World::Get().Find<QevGrid>();
  if (!grid) return;
  for (const QevGridCell* cell : grid->Cells()) {
    if (cell->celltype == CellTypes::WALL) continue;
    // Taken before the push, so it is the place that the middle is about to get.
    cells_[cell->hexCoord] = int(middles_.size());
    middles_.push_back(object->PointToLocal(cell->Position()));
  }
  marks_->SetCells(middles_);
}

void ArenaFloor::Paint(HexCoord cell, Colour colour) {
  if (auto found = cells_.find(cell); found != cells_.end()) marks_->Paint(found->second, colour);
}
void ArenaFloor::Wipe() { marks_->Wipe(); }
