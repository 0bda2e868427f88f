#pragma once
#include "engine/files/assets.h"
#include "rules/fight/QevGridCell.h"

// The cells of an arena, below "Arenas/". The map shows them from above, a text for each row, a blank between two
// cells, with the cell (0, 0) in its middle: . to walk on, # wall, ~ cliff.
class ArenaLayout : public DataAsset {
 public:
  std::vector<std::string> map;
  std::vector<QevGridCell> cells;  // more of them, or others
  DESCRIBED_CLASS(ArenaLayout)

 protected:
  void OnLoaded() override;
};
