#pragma once
#include "rules/fight/QevGrid.h"

// The cost rule as two flags a cell, so that a search need not ask every fighter at every step.
class QevGrid::Field {
 public:
  enum : uint8_t { ENTER = 1, COSTLY = 2 };
  std::vector<uint8_t> flags;
  const QevGrid* grid;

  explicit Field(const QevGrid& grid) : flags(grid.lookup_.size()), grid(&grid) {}
  bool CanEnter(HexCoord p) const { return grid->InTable(p) && flags[grid->Index(p)] & ENTER; }
  uint32_t Cost(const HexPathNode& from, HexCoord target, int nearEnemies, int maxRange) const {
    if (!CanEnter(target)) return 0;
    int cost = flags[grid->Index(from.Location)] & COSTLY ? nearEnemies : 1;
    return from.PathCost + cost > maxRange ? 0 : uint32_t(cost);
  }
  void Block(HexCoord p) {
    if (grid->InTable(p)) flags[grid->Index(p)] &= ~ENTER;
  }
  void MakeCostly(HexCoord p) {
    if (grid->InTable(p)) flags[grid->Index(p)] |= COSTLY;
  }
};

// The paths of one fighter for as long as nobody moves: what stands in their way is found out once.
class QevGrid::Ways {
 public:
  Ways(const QevGrid& grid, const AbstractFighter& who, bool isPlayer, const PathRules& rules);
  std::optional<std::vector<HexPathNode>> Path(HexCoord start, HexCoord target);
  std::vector<int> Lengths(HexCoord start, const std::vector<HexCoord>& targets);  // of the paths; -1 without one

 private:
  struct Ground {
    HexCoord target;
    std::vector<HexCoord> free;  // where one can stand instead of there; itself when it is free
  };
  HexCoord WhereToStand(HexCoord start, HexCoord target);

  const QevGrid& grid_;
  Field field_;
  int costOfMovingInEnemyArea_;
  std::vector<HexCoord> taken_;
  std::vector<Ground> grounds_;
};
