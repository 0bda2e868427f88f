#pragma once
#include "rules/fight/QevGrid.h"

// The cost rule as two flags a cell, so that a search need not ask every fighter at every step.
class QevGrid::Field {
 public:
  enum : uint8_t { ENTER = 1, COSTLY = 2 };
  std::vector<uint8_t> flags;
  const QevGrid* grid;

  explicit Field(const QevGrid& grid) : flags(grid.lookup_.size()), grid(&grid) {}
  bool CanEnter(size_t cell) const { return flags[cell] & ENTER; }
  bool CanEnter(HexCoord p) const { return grid->InTable(p) && CanEnter(grid->Index(p)); }
  int CostOfLeaving(size_t cell, int nearEnemies) const { return flags[cell] & COSTLY ? nearEnemies : 1; }
  uint32_t Cost(const HexPathNode& from, HexCoord target, int nearEnemies, int maxRange) const {
    if (!CanEnter(target)) return 0;
    int cost = CostOfLeaving(grid->Index(from.Location), nearEnemies);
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
  // How many steps the cheapest paths from a cell have; -1 without one.
  struct Steps {
    int cost = -1, fewest = -1, most = -1;
  };
  HexCoord WhereToStand(HexCoord start, HexCoord target);
  const std::vector<Steps>& StepsTo(HexCoord target);  // from every cell that can be entered

  const QevGrid& grid_;
  Field field_;
  int costOfMovingInEnemyArea_;
  std::vector<HexCoord> taken_;
  std::vector<Ground> grounds_;
  std::map<HexCoord, std::vector<Steps>> steps_;
};
