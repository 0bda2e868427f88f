/*
 * Holds the hexagonal cells of an arena and answers what can be entered, reached, struck or pushed
 * into. Cells are found through a flat table over the bounding rectangle of their coordinates,
 * which has to be built before any query. Path and range queries first condense fighters, traps
 * and reservations into a field of flags, which the search then reads at each step. Who stands
 * where is asked of the arena anew on each call, so nothing here goes stale when fighters move.
 * Colours and clicks are a thin layer on top.
 */
#include "rules/fight/QevGrid.h"

#include <limits>

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/GridWays.h"
#include "rules/fight/TargetBanner.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/hex/HexKit.h"
#include "rules/fight/skills/NewFighterAI.h"

DESCRIBE(QevGrid) {
  type.Base<Component>();
  FIELDS(layout, width, height, defaultColor, obstacleColor, cantStayColor, showGrid);
}

void QevGrid::OnCreate() {
  // Overrides the described value: the grid starts hidden, and until this is switched on
  // StartSelectingCell colours nothing.
  showGrid = false;
  if (layout) {
    cells_ = layout->cells;
  } else {
    // Floor makes the corners uneven for odd sizes: a width of 5 gives -3 and 2.
    auto corner = [&](float sign) {
      return HexCoord::AtOffset(int(std::floor(sign * width * 0.5f)), int(std::floor(sign * height * 0.5f)));
    };
    for (HexCoord c : HexKit::WithinRect(corner(-1), corner(1), false)) cells_.emplace_back().hexCoord = c;
  }
  Initialize();
}

void QevGrid::Initialize() {
  listOfCells_.clear();
  if (cells_.empty()) return;
  HexCoord low = cells_[0].hexCoord, high = low;
  for (auto& cell : cells_) {
    low = {std::min(low.q, cell.hexCoord.q), std::min(low.r, cell.hexCoord.r)};
    high = {std::max(high.q, cell.hexCoord.q), std::max(high.r, cell.hexCoord.r)};
  }
  // Shifts the lowest coordinates to 0 so that they can serve as an index: q from -3 to 2 gives an
  // offset of 3 and a length of 6.
  qOffset_ = -low.q;
  rOffset_ = -low.r;
  qLength_ = high.q - low.q + 1;
  rLength_ = high.r - low.r + 1;
  lookup_.assign(size_t(qLength_) * rLength_, nullptr);
  search_.SetBounds(low, high);
  for (auto& cell : cells_) {
    // The first of two cells with the same coordinate wins; the second is neither listed nor
    // initialized.
    if (lookup_[Index(cell.hexCoord)]) {
      Log::Error("[ERROR] The arena lists the cell {0} twice", cell.hexCoord.ToString());
      continue;
    }
    // The table and the list point into cells_, so that container must not grow or be reordered
    // without calling Initialize again.
    lookup_[Index(cell.hexCoord)] = &cell;
    listOfCells_.push_back(&cell);
    cell.Initialize(*this);
  }
}

// Null both outside the rectangle and for gaps inside it, so callers have to check.
QevGridCell* QevGrid::GetCell(HexCoord point) const { return InTable(point) ? lookup_[Index(point)] : nullptr; }

vec3 QevGrid::GetPosition(HexCoord point) {
  vec2 p = point.Position();
  return {p.x, 0, p.y};
}

void QevGrid::Snap(Object& object) { object.SetPosition(GetPosition(GetPoint(object.Position()))); }

HexCoord QevGrid::GetHexForwardDirection(float yaw, float angleOffset) {
  float a = yaw + angleOffset;
  // Brings the angle back by one turn at most: -30 becomes 330.
  if (a > 360)
    a -= 360;
  else if (a < 0)
    a += 360;
  // Written as a negation so that NaN fails it too. The empty direction returned then makes a
  // straight line end where it starts.
  if (!(a >= 0 && a < 360)) return {};
  constexpr HexCoord steps[6] = {{0, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, 0}, {-1, 1}};
  // Each direction covers 60 degrees from its index on: a yaw of 45 gives {0, 1}, one of 90 gives
  // {1, 0}.
  return steps[int(a / 60)];
}

HexCoord QevGrid::GetHexForwardPoint(float yaw, HexCoord point, float angleOffset, float scale) {
  return point + GetHexForwardDirection(yaw, angleOffset).Scale(scale);
}
HexCoord QevGrid::GetHexForwardPoint(const Object& object, HexCoord point, float angleOffset, float scale) {
  return GetHexForwardPoint(object.LocalEuler().y, point, angleOffset, scale);
}

std::vector<HexCoord> QevGrid::TakenCells(bool isPlayer) const {
  std::vector<HexCoord> taken;
  // Both sides count, the asking fighter included, so his own cell is taken as well. Of the
  // banners only those of the side opposite to isPlayer are added.
  for (bool side : {true, false})
    for (AbstractFighter* f : MyArena->GetFighters(side, nullptr, false, false))
      if (!f->IsDead()) taken.push_back(f->GetPoint());
  for (TargetBanner* banner : TargetBanner::GetBanners(!isPlayer)) taken.push_back(banner->GetPoint());
  return taken;
}

bool QevGrid::IsAccesibleForFighter(HexCoord point, bool isPlayer) const {
  auto taken = TakenCells(isPlayer);
  return std::find(taken.begin(), taken.end(), point) == taken.end();
}

bool QevGrid::TakesIn(const AbstractFighter& who, HexCoord point) const {
  QevGridCell* cell = GetCell(point);
  return cell && cell->CanStay && cell->IsAccessible(&who);
}

HexCoord QevGrid::GetRestingPoint(const AbstractFighter& who, HexCoord point, HexCoord from) const {
  // The wanted cell comes first, then its neighbours, then the neighbours of those. Within a round
  // the cell nearest to from wins, and the first found wins a tie. If nothing takes the fighter
  // in, he gets the wanted point all the same.
  if (TakesIn(who, point)) return point;
  std::optional<HexCoord> best;
  auto look = [&](HexCoord around) {
    for (HexCoord c : around.Neighbors())
      if (TakesIn(who, c) && (!best || HexCoord::Distance(c, from) < HexCoord::Distance(*best, from))) best = c;
  };
  look(point);
  if (!best)
    for (HexCoord c : point.Neighbors()) look(c);
  return best.value_or(point);
}

QevGrid::Field QevGrid::MakeField(const AbstractFighter& who, const Fighters* friends, const Fighters* enemies) const {
  Field field(*this);
  bool dodges = who.DodgeTrap();
  auto isAwaited = [&](QevGridCell* cell) {  // somebody else is on the way there
    return friends && cell->WhoHasReserved() && cell->WhoHasReserved() != &who;
  };
  // Flags start at 0, so gaps in the table, cells where nobody can stay and traps for those who do
  // not dodge them remain closed. Without a list of friends, reservations are ignored too.
  for (QevGridCell* cell : listOfCells_)
    if (cell->CanStay && (dodges || !cell->IsATrap()) && !isAwaited(cell))
      field.flags[Index(cell->hexCoord)] = Field::ENTER;
  if (friends)
    for (AbstractFighter* f : *friends)
      if (!f->m_isBanner) field.Block(f->GetPoint());
  if (enemies)
    for (AbstractFighter* e : *enemies) {
      field.Block(e->GetPoint());
      // An enemy who has to skip his turn still blocks his own cell, but passing beside him costs
      // nothing extra.
      if (e->SkipMyTurn()) continue;
      for (HexCoord n : e->GetNeighbours()) field.MakeCostly(n);
    }
  return field;
}

std::optional<std::vector<HexPathNode>> QevGrid::GetAStarPath(const AbstractFighter& who, HexCoord startPoint,
                                                              HexCoord targetPoint, bool isPlayer,
                                                              const PathRules& rules) const {
  return Ways(*this, who, isPlayer, rules).Path(startPoint, targetPoint);
}

std::optional<std::vector<HexPathNode>> QevGrid::GetAStarPath(const AbstractFighter& who, HexCoord targetCell,
                                                              int costOfMovingInEnemyArea) const {
  return GetAStarPath(who, who.GetPoint(), targetCell, who.IsPlayer(), {costOfMovingInEnemyArea});
}

uint32_t QevGrid::GetCellCost(int costOfMovingInEnemyArea, const HexPathNode& from, HexCoord target,
                              const AbstractFighter& who, int maxRange) const {
  Fighters friends = MyArena->GetFighters(who.IsPlayer(), &who, false, false);
  Fighters enemies = MyArena->GetFighters(!who.IsPlayer(), nullptr, false, false);
  // Builds a whole field to price one step; for many steps a single field or Ways should be kept
  // instead.
  return MakeField(who, &friends, &enemies).Cost(from, target, costOfMovingInEnemyArea, maxRange);
}

std::vector<HexPathNode> QevGrid::GetReachableCells(const AbstractFighter& who, int range, int costOfMovingInEnemyArea,
                                                    bool forceAccesible) const {
  // The fallen block their cells as well.
  Fighters friends = MyArena->GetFighters(who.IsPlayer(), &who, true, false);
  Fighters enemies = MyArena->GetFighters(!who.IsPlayer(), nullptr, true, false);
  Field field = MakeField(who, forceAccesible ? nullptr : &friends, forceAccesible ? nullptr : &enemies);
  // Forced, neither the budget nor anybody's area counts, only the ground.
  int most = forceAccesible ? std::numeric_limits<int>::max() - 1 : range;
  return search_.Spread(
      who.GetPoint(), range,
      [&](const HexPathNode& from, HexCoord to) { return field.Cost(from, to, costOfMovingInEnemyArea, most); }, false,
      true);
}

std::vector<HexPathNode> QevGrid::StartSelectingCell(const AbstractFighter& who, int range, Colour colour,
                                                     int costOfMovingInEnemyArea, bool forceAccesible) {
  // Remembered even while the grid is hidden, since the selection does not depend on the colours.
  currentListOfPoints = GetReachableCells(who, range, costOfMovingInEnemyArea, forceAccesible);
  if (showGrid) {
    for (auto& node : currentListOfPoints) GetCell(node.Location)->SetColor(colour);
    // Done last, so that the fighter's own cell keeps its blue even if the range contains it.
    if (QevGridCell* own = GetCell(who.GetPoint())) own->SetColor({0, 0, 1, 1});
  }
  return currentListOfPoints;
}

QevGrid::Fighters QevGrid::InAttackRange(const AbstractFighter& origin, int range, bool isPlayer,
                                         bool includeBanners) const {
  return InAttackRange(origin.GetPoint(), range, isPlayer, includeBanners, &origin);
}

QevGrid::Fighters QevGrid::InAttackRange(HexCoord origin, int range, bool isPlayer, bool includeBanners,
                                         const AbstractFighter* ignoreFighter) const {
  Arena& arena = *MyArena;
  // With a fighter given, the arena decides whom he can attack, and isPlayer and includeBanners
  // have no effect; they count only for a bare point.
  Fighters found = ignoreFighter ? arena.GetFightersThatCanBeAttacked(*ignoreFighter)
                                 : arena.GetFighters(!isPlayer, nullptr, false, includeBanners);
  std::erase_if(found, [&](AbstractFighter* f) {
    return f->IsDead() || f == ignoreFighter || HexCoord::Distance(origin, f->GetPoint()) > range;
  });
  return found;
}

bool QevGrid::CheapInAttackRange(const AbstractFighter& origin, const AbstractFighter& target, int range) const {
  return HexCoord::Distance(origin.GetPoint(), target.GetPoint()) <= range;
}

QevGrid::Fighters QevGrid::GetFightersForSkillInArea(const AbstractFighter& fighterToIgnore, int range, bool isPlayer,
                                                     bool includeBanners) const {
  // Unlike InAttackRange, this takes the whole side opposite to isPlayer without asking whom the
  // fighter can attack.
  Fighters found = MyArena->GetFighters(!isPlayer, nullptr, false, includeBanners);
  std::erase_if(found, [&](AbstractFighter* f) {
    return f->IsDead() || f == &fighterToIgnore || !CheapInAttackRange(fighterToIgnore, *f, range);
  });
  return found;
}

AbstractFighter* QevGrid::GetNearestEnemy(const AbstractFighter& from) const {
  return GetNearestEnemy(from, MyArena->GetFightersThatCanBeAttacked(from));
}
AbstractFighter* QevGrid::GetNearestEnemy(const AbstractFighter& from, const Fighters& enemies) const {
  return GetNearestFighter(from.GetPoint(), enemies);
}

AbstractFighter* QevGrid::GetNearestFighter(HexCoord from, const Fighters& list) {
  AbstractFighter* nearest = nullptr;
  int best = std::numeric_limits<int>::max();
  for (AbstractFighter* f : list) {
    // A null entry gets the best distance so far and thus cannot win. The strict comparison below
    // keeps the first of equally near fighters; an empty list gives null.
    int distance = f ? HexCoord::Distance(from, f->GetPoint()) : best;
    if (distance < best) {
      best = distance;
      nearest = f;
    }
  }
  return nearest;
}

HexCoord QevGrid::GetValidTargetPointInStraightLine(HexCoord startPoint, int length, HexCoord lineDirection) const {
  HexCoord end = startPoint;
  if (lineDirection == HexCoord()) return end;
  for (int k = 1; k <= length; ++k) {
    HexCoord direction = lineDirection, next = startPoint + direction.Scale(k);
    QevGridCell* cell = GetCell(next);
    // An inaccessible cell stops the line before it. One that is accessible but where nobody can
    // stay is still entered and ends the line: if it is the second of three, the result is the
    // second cell.
    if (!cell || !cell->IsAccessible(nullptr)) break;
    end = next;
    if (!cell->CanStay) break;
  }
  return end;
}

HexCoord QevGrid::GetValidTargetPointInStraightOrPerpendicularLine(HexCoord who, const AbstractFighter& attacker,
                                                                   HexCoord startPoint, int length,
                                                                   float degrees) const {
  HexCoord direction;
  vec3 v = GetPosition(who) - attacker.object->Position();
  if (degrees == 0) {
    // Two cells off an axis the heading lies on the border of two directions: the cells decide then, always alike.
    HexCoord steps = who - attacker.GetPoint();
    if (steps.AxialLength() > 0 && steps.AxialSkew() * 2 == steps.AxialLength()) {
      direction = HexCoord::NeighborVector(steps.HalfSextant() / 2);
    } else {
      // The arguments are x and z because yaw 0 looks along z. The result runs from -180 to 180,
      // so -90 is turned into 270 before the direction is looked up.
      float heading = glm::degrees(std::atan2(v.x, v.z));
      direction = GetHexForwardDirection(heading < 0 ? heading + 360 : heading, 0);
    }
  } else {
    // Positive when the target stands to the attacker's right, so the push goes to the side where
    // it already is. Chance is asked only when the product is exactly 0, with the target straight
    // ahead or behind.
    float side = glm::cross(attacker.object->Forward(), v).y;
    float sign = side > 0 ? 1 : side < 0 ? -1 : CombatRandom::Range("AbstractFighter", 0, 2, "PushSide") ? 1 : -1;
    direction = GetHexForwardPoint(*attacker.object, who, sign * degrees, 1) - who;
  }
  // The direction comes from who and the attacker, but the line is walked from startPoint, which
  // may be another cell.
  return GetValidTargetPointInStraightLine(startPoint, length, direction);
}

QevGrid::Fighters QevGrid::GetEnemiesInAttackArea(int radius, int distance, HexCoord pointToAttack,
                                                  const AbstractFighter& attacker) const {
  Fighters struck;
  auto strike = [&](HexCoord where) {
    QevGridCell* cell = GetCell(where);
    if (!cell) return;
    AbstractFighter* banner = nullptr;
    // One cell can yield an enemy and, through the second argument, a banner; both are struck.
    AbstractFighter* enemy = cell->GetEnemiesAndTargetBannerIfAny(attacker, banner);
    if (enemy && !enemy->IsDead()) struck.push_back(enemy);
    if (banner) struck.push_back(banner);
  };
  // Without a radius only the chosen cell is struck, and distance plays no part.
  if (radius == 0) {
    strike(pointToAttack);
    return struck;
  }
  HexCoord own = attacker.GetPoint(), dir = pointToAttack - own;
  int length = dir.AxialLength();
  // The half-width of the arc around the aim: with radius 1 it is 60 degrees to either side when
  // the skew is below 1, otherwise 30.
  float maxAngle = float(radius * (dir.AxialSkew() < 1 ? 60 : 30));
  // Angles are measured in the plane, since q and r are not perpendicular axes.
  vec2 aim = HexCoord::VectorQRtoXY(vec2(dir.q, dir.r));
  auto angleTo = [&](HexCoord to) {
    vec2 ray = HexCoord::VectorQRtoXY(vec2(to.q, to.r));
    float lengths = glm::length(aim) * glm::length(ray);
    // A ray without length counts as straight ahead, which avoids a division by 0; the clamp keeps
    // rounding from pushing acos out of its range.
    return lengths > 0 ? glm::degrees(std::acos(std::clamp(glm::dot(aim, ray) / lengths, -1.0f, 1.0f))) : 0;
  };
  // Starts at the ring of the chosen cell and takes distance rings outwards: length 2 and distance
  // 2 cover rings 2 and 3. Ring 2 is walked by the 12 indexes from -6 to 5, and ring 0 has none.
  // Floor lets an angle a hair above the limit through, so rounding does not drop the cells at the
  // edge.
  for (int ring = length; ring < length + distance; ++ring)
    for (int index = -3 * ring; index < 3 * ring; ++index)
      if (HexCoord to = HexCoord::AtPolar(ring, index); std::floor(angleTo(to)) <= maxAngle) strike(own + to);
  return struck;
}

void QevGrid::SelectCell(HexCoord point, Colour colour) {
  // The earlier selection gets its colour back first. A point outside the grid then leaves nothing
  // selected.
  if (latestCellSelected_) latestCellSelected_->SetColor(defaultColor);
  latestCellSelected_ = GetCell(point);
  if (latestCellSelected_) latestCellSelected_->SetColor(colour);
}

void QevGrid::Click(HexCoord point) {
  if (OnCellClicked.HasHandlers()) {
    OnCellClicked.Raise(point);
    // Coloured after the handlers have run, so one that clears the colours does not wipe the new
    // selection.
    if (IsInsideGrid(point)) SelectCell(point, {1, 1, 0, 1});
  }
  if (!OnEnemyCellClicked.HasHandlers() || !IsInsideGrid(point)) return;
  // Read after the first event, whose handlers may have changed whose step it is; null when the
  // step does not belong to a fighter.
  auto* acting = dynamic_cast<AbstractFighter*>(MyArena->TurnsManager->StepTarget);
  if (!acting || HexCoord::Distance(acting->GetPoint(), point) != int(acting->GetStatValue(StatType::ATTACK_RANGE)))
    return;
  // Here the colour comes before the event, so the handlers can still replace it.
  SelectCell(point, {1, 0, 0, 1});
  OnEnemyCellClicked.Raise(point);
}

void QevGrid::StartSelectingEnemies(const Fighters& enemies) {
  for (AbstractFighter* e : enemies)
    if (QevGridCell* cell = GetCell(e->GetPoint())) cell->SetColor({1, 0, 0, 1});
}

void QevGrid::ClearColor() {
  // Resets the colours only: the latest selected cell stays remembered, and SelectCell will reset
  // it once more.
  for (QevGridCell* cell : listOfCells_) cell->SetColor(defaultColor);
}
