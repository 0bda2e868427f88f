#include "rules/fight/GridWays.h"

#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/hex/HexKit.h"
#include "rules/fight/skills/NewFighterAI.h"

namespace {
constexpr int LONGEST_PATH = 99;
}

QevGrid::Ways::Ways(const QevGrid& grid, const AbstractFighter& who, bool isPlayer, const PathRules& rules)
    : grid_(grid),
      field_(grid),
      costOfMovingInEnemyArea_(rules.costOfMovingInEnemyArea),
      taken_(grid.TakenCells(who.IsPlayer())) {
  Fighters friends = grid.MyArena->GetFighters(isPlayer, &who, false, rules.includeBanners);
  Fighters enemies = grid.MyArena->GetFighters(!isPlayer, nullptr, false, rules.includeBanners);
  // An ignored side neither blocks cells nor makes them costly, yet its fighters remain in taken_,
  // so a target they occupy is still exchanged.
  field_ = grid.MakeField(who, rules.ignoreFriends ? nullptr : &friends, rules.ignoreEnemies ? nullptr : &enemies);
  if (!rules.limitPathToCandidatePoints || !who.MyAI || !who.MyAI->SelectTargetCandidatePoints) return;
  // Keeps only the AI's candidate cells enterable. The start need not be among them, since a step
  // is checked by the cell it goes to.
  std::vector<uint8_t> listed(field_.flags.size());
  for (auto& node : *who.MyAI->SelectTargetCandidatePoints)
    if (grid.InTable(node.Location)) listed[grid.Index(node.Location)] = 1;
  for (size_t i = 0; i < listed.size(); ++i)
    if (!listed[i]) field_.flags[i] &= ~Field::ENTER;
}

// An occupied target gives way to the nearest cell of the first ring around it that has free ones.
HexCoord QevGrid::Ways::WhereToStand(HexCoord start, HexCoord target) {
  auto isTaken = [&](HexCoord c) { return std::find(taken_.begin(), taken_.end(), c) != taken_.end(); };
  // The free cells depend on the target alone and are cached; which of them is nearest is decided
  // anew for each start.
  auto known = std::find_if(grounds_.begin(), grounds_.end(), [&](auto& ground) { return ground.target == target; });
  if (known == grounds_.end()) {
    Ground ground{target, {}};
    // Rings 1 to 3 are tried until one has a free cell. A target that is free skips the loop, and
    // it also stands for itself when all three rings are full.
    for (int radius = 1; isTaken(target) && radius <= 3 && ground.free.empty(); ++radius)
      for (HexCoord c : HexKit::Ring(target, radius, 0))
        if (QevGridCell* cell = grid_.GetCell(c); cell && cell->CanStay && !cell->IsATrap() && !isTaken(c))
          ground.free.push_back(c);
    if (ground.free.empty()) ground.free = {target};
    known = grounds_.insert(grounds_.end(), std::move(ground));
  }
  return *std::min_element(known->free.begin(), known->free.end(), [&](HexCoord a, HexCoord b) {
    return HexCoord::Distance(start, a) < HexCoord::Distance(start, b);
  });
}

std::optional<std::vector<HexPathNode>> QevGrid::Ways::Path(HexCoord start, HexCoord target) {
  if (start == target) return std::nullopt;
  return grid_.search_.Path(start, WhereToStand(start, target), [&](const HexPathNode& from, HexCoord to) {
    return field_.Cost(from, to, costOfMovingInEnemyArea_, LONGEST_PATH);
  });
}

// Backwards, so that one search serves all who want to go there. What a step costs depends on the cell that is left:
// the first way found from there is the cheapest.
const std::vector<QevGrid::Ways::Steps>& QevGrid::Ways::StepsTo(HexCoord target) {
  // A new entry holds one Steps for each place in the lookup, all at -1, meaning not reached.
  auto [known, isNew] = steps_.try_emplace(target, field_.flags.size());
  std::vector<Steps>& steps = known->second;
  if (!isNew) return steps;
  steps[grid_.Index(target)] = {0, 0, 0};
  const std::array<HexCoord, 6> around = HexCoord::NeighborVectors();
  std::vector<HexCoord> reached{target};  // the cheapest first
  for (size_t i = 0; i < reached.size(); ++i) {
    HexCoord to = reached[i];
    Steps after = steps[grid_.Index(to)];
    for (HexCoord way : around) {
      HexCoord from = to + way;
      if (!grid_.InTable(from)) continue;
      size_t cell = grid_.Index(from);
      if (!field_.CanEnter(cell)) continue;
      // Walking backwards, the cell being left is the new one. If leaving a costly cell costs 3,
      // such a cell beside the target has cost 3, and a plain one behind it 4.
      int leaving = field_.CostOfLeaving(cell, costOfMovingInEnemyArea_), cost = after.cost + leaving;
      if (leaving <= 0 || cost > LONGEST_PATH) continue;
      Steps& here = steps[cell];
      if (here.cost < 0) {
        here = {cost, after.fewest + 1, after.most + 1};
        // Keeps the list sorted by cost. The target with cost 0 stops the loop at the front, and
        // as each step costs at least 1, the new cell lands behind the one being expanded.
        auto dearer = reached.end();
        while (steps[grid_.Index(dearer[-1])].cost > cost) --dearer;
        reached.insert(dearer, from);
      } else if (here.cost == cost) {
        // Another way of equal cost leaves the cost alone and only widens the range of step
        // counts.
        here.fewest = std::min(here.fewest, after.fewest + 1);
        here.most = std::max(here.most, after.most + 1);
      }
    }
  }
  return steps;
}

std::vector<int> QevGrid::Ways::Lengths(HexCoord start, const std::vector<HexCoord>& targets) {
  std::vector<int> lengths(targets.size(), -1);
  std::vector<HexCoord> cells;
  std::vector<size_t> sought;
  for (size_t i = 0; i < targets.size(); ++i) {
    if (targets[i] == start) continue;
    HexCoord cell = WhereToStand(start, targets[i]);
    if (cell != start && !field_.CanEnter(cell)) continue;  // a search would go everywhere in vain
    // The table covers only enterable cells, so a start without that flag is left to the search.
    if (field_.CanEnter(start) && field_.CanEnter(cell)) {
      const Steps& steps = StepsTo(cell)[grid_.Index(start)];
      lengths[i] = steps.fewest;
      // Holds for unreachable starts too, where both are -1: they are settled without a search.
      if (steps.fewest == steps.most) continue;  // else the search decides between equally cheap paths
    }
    cells.push_back(cell);
    sought.push_back(i);
  }
  std::vector<int> found = grid_.search_.Lengths(start, cells, [&](const HexPathNode& from, HexCoord to) {
    return field_.Cost(from, to, costOfMovingInEnemyArea_, LONGEST_PATH);
  });
  // The search answers in the order of cells; sought leads each answer back to its target.
  for (size_t i = 0; i < sought.size(); ++i) lengths[sought[i]] = found[i];
  return lengths;
}
