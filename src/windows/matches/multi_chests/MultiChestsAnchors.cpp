/*
 * Gathers the places for chests when the component is created, row by row from two levels of child
 * objects, and counts them across rows of unequal length.
 */
#include "windows/matches/multi_chests/MultiChestsAnchors.h"

DESCRIBE(MultiChestsAnchors) { type.Base<Component>(); }

void MultiChestsAnchors::OnCreate() {
  for (Object* row : object->Children()) {
    auto& columns = rows.emplace_back().columns;
    for (Object* place : row->Children()) columns.emplace_back(place);
  }
}

int MultiChestsAnchors::GetAnchorsCount() const {
  size_t count = 0;
  for (const Row& row : rows) count += row.columns.size();
  return int(count);
}
