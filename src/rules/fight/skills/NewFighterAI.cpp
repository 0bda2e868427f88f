/*
 * Decides where a computer-led fighter walks and whom or which cell he strikes, by giving weights
 * to cells and enemies. GetTargetCell gathers the reachable cells and his own, lets a Weighing
 * rate what each gains against the enemies and, when he flees or can attack, what it risks, and
 * GetCellFromWeights takes the highest sum. An enemy with priority shifts these weights, while a
 * priority position replaces the weighing altogether. The weights come from a table for attack or
 * flight, one given by the caller, or the defaults. Initialize has to come first, since the grid
 * is needed throughout.
 */
#include "rules/fight/skills/NewFighterAI.h"

#include <limits>

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/GridWays.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/hex/HexKit.h"

DESCRIBE(AIWeightsTableSO) {
  type.Base<DataAsset>();
  FIELDS(distanceToEnemy, canAttack, canBackstab, nearBackstap, enemyLife, stunned, ground, canBeAttacked,
         canBeBackstabed, notInPerfectRange, distanceToCenter, nearAWall, nearATrap);
}
DESCRIBE(NewFighterAI) {
  type.Base<Component>();
  FIELDS(attackWeightsTable, fleeWeightsTable);
}

// One choice: what it weighs, and what it has found out so far.
class NewFighterAI::Weighing {
 public:
  // The candidates and the table are held by reference and must outlive this object. The path
  // searches are kept between calls, so it serves for one choice on an unchanged grid.
  Weighing(NewFighterAI& ai, const Cells& candidates, const AIWeightsTableSO& table, bool flees)
      : ai(ai), me(*ai.myAbstractFighter_), grid(*ai.myGrid_), candidates(candidates), table(table), flees(flees) {}

  // Both flags describe the latest call of GetPositiveWeights, which clears them first.
  bool enemiesCanBeAttacked = false;
  bool pathFoundToEnemy = false;

  std::vector<float> GetPositiveWeights(const Fighters& enemies, bool passThroughFighters) {
    enemiesCanBeAttacked = pathFoundToEnemy = false;
    pass = passThroughFighters;
    Fighters weighed = InPlaceOfFarOnes(enemies);
    // One who flees, or whose attack has a radius, gains from several enemies at once, so their
    // weights add up. For the others a cell is worth its best single enemy.
    bool sums = flees || me.GetStatValue(StatType::ATTACK_RADIUS) >= 1;
    std::vector<float> weights, against(weighed.size());
    for (auto& candidate : candidates) {
      HexCoord x = candidate.Location;
      std::vector<int> lengths = PathLengths(x, weighed);
      for (size_t i = 0; i < weighed.size(); ++i) {
        // An enemy put in place of far ones occurs more than once, so its weight is copied: for A,
        // B, A the third takes the value of the first. The fighter himself weighs 0.
        size_t first = size_t(std::find(weighed.begin(), weighed.end(), weighed[i]) - weighed.begin());
        against[i] = first < i ? against[first] : weighed[i] == &me ? 0 : WeightAgainst(x, *weighed[i], lengths[i]);
      }
      // Without enemies each cell keeps the same value, 0 or the lowest float. They all tie then,
      // and GetCellFromWeights leaves him where he is.
      float best = std::numeric_limits<float>::lowest(), sum = 0;
      for (float v : against) {
        best = std::max(best, v);
        sum += v;
      }
      weights.push_back(sums ? sum : best);
    }
    return weights;
  }

  // Gives one value for each candidate, in their order. The values are added to the positive ones
  // and not subtracted, so a table entry deters only when it is below zero.
  std::vector<float> GetNegativeWeights() {
    Fighters opponents = me.MyArena->GetFighters(!me.IsPlayer());
    std::erase_if(opponents, [](AbstractFighter* o) { return o->Ignore(); });
    std::vector<float> weights;
    for (auto& candidate : candidates) {
      HexCoord x = candidate.Location;
      float weight = 0;
      for (AbstractFighter* o : opponents) weight += GetNonInPerfectRangeWeight(x, *o) + GetWeightIfAttacked(x, *o);
      weights.push_back(weight + GetDistanceFromCenterWeight(x) + GetWeightForTraps(x));
    }
    return weights;
  }

 private:
  // The nearest enemy is weighed again in place of every far one.
  Fighters InPlaceOfFarOnes(const Fighters& enemies) {
    constexpr int FAR_AWAY = 7;
    std::vector<int> lengths = PathLengths(me.GetPoint(), enemies);
    AbstractFighter* nearest = nullptr;
    int fewest = std::numeric_limits<int>::max();
    for (size_t i = 0; i < enemies.size(); ++i) {
      if (lengths[i] < 0) continue;
      // A neighbour gets its length without any search, so it doesn't prove that a path exists.
      pathFoundToEnemy |= !IsBeside(me.GetPoint(), *enemies[i]);
      if (lengths[i] >= fewest) continue;
      fewest = lengths[i];
      nearest = enemies[i];
    }
    // Lengths of 3, 9 and -1 become the first enemy twice and then the third: one that can't be
    // reached is not far, and stays. A far enemy has a length of its own, so nearest is set
    // whenever it is used.
    Fighters weighed = enemies;
    for (size_t i = 0; i < enemies.size(); ++i)
      if (lengths[i] >= FAR_AWAY && enemies[i] != &me) weighed[i] = nearest;
    return weighed;
  }

  static bool IsBeside(HexCoord x, const AbstractFighter& e) { return HexCoord::Distance(x, e.GetPoint()) == 1; }

  // 1 to whoever stands beside that cell, -1 to whoever can't be reached.
  std::vector<int> PathLengths(HexCoord from, const Fighters& to) {
    std::vector<HexCoord> far;
    for (AbstractFighter* e : to)
      if (!IsBeside(from, *e)) far.push_back(e->GetPoint());
    // Neighbours keep this 1. The others are filled in below in the same order: for one neighbour
    // and two far enemies, found lengths of 4 and -1 give 1, 4, -1.
    std::vector<int> lengths(to.size(), 1);
    if (far.empty()) return lengths;
    auto& ways = pass ? waysThrough : waysAround;
    QevGrid::PathRules rules{int(me.GetStatValue(StatType::NEAR_ENEMY_MOVEMENT_COST)), pass, pass, false, true};
    // The search is set up once for each way of passing and shared by all candidates, because only
    // the start differs between them.
    if (!ways) ways.emplace(grid, me, me.IsPlayer(), rules);
    std::vector<int> found = ways->Lengths(from, far);
    for (size_t i = 0, next = 0; i < to.size(); ++i)
      if (!IsBeside(from, *to[i])) lengths[i] = found[next++];
    return lengths;
  }

  float WeightAgainst(HexCoord x, AbstractFighter& e, int pathLength) {
    float distance = GetWeightForDistanceToEnemy(x, e, pathLength);
    float attack = ai.GetWeightsForAttackToEnemy(x, e, table);
    // A weight of 0 or less doesn't count as a chance to attack, so the table has a say in this
    // flag as well as the range.
    enemiesCanBeAttacked |= attack > 0;
    return distance + attack + GetWeightsForBackstab(x, e, attack > 0);
  }

  float GetWeightForDistanceToEnemy(HexCoord x, AbstractFighter& e, int pathLength) {
    // Being unreachable counts as the longest distance, so f runs from 1 beside the enemy down to
    // 0. With distanceToEnemy at 100, half the longest distance gives 50 + 50 * 0.5 = 75, plus
    // half of the enemy's quality.
    float L = IsBeside(x, e) ? 0 : pathLength < 0 ? MAX_PATH_DISTANCE : float(pathLength);
    float f = 1 - L / MAX_PATH_DISTANCE;
    return 50 + (table.distanceToEnemy - 50) * std::clamp(f, 0.0f, 1.0f) + f * ai.GetEnemyQualityWeight(e, table);
  }

  float GetWeightsForBackstab(HexCoord x, AbstractFighter& e, bool iCanAttackEnemy) {
    HexCoord dir = QevGrid::GetHexForwardDirection(e.object->LocalEuler().y, 0);
    int R = int(me.GetStatValue(StatType::ATTACK_RANGE));
    bool comesNearer = iCanAttackEnemy && table.nearBackstap > 0;
    float w = 0;
    // Tries the cells straight behind the enemy, from the end of the attack range inwards. A cell
    // other than x matters only if he can already attack from x and the table rewards coming
    // nearer; then the first accessible one settles it.
    for (int k = R; k >= 1; --k) {
      HexCoord behind = dir, b = e.GetPoint() - behind.Scale(k);
      if (x != b && !comesNearer) continue;
      QevGridCell* cell = grid.GetCell(b);
      if (!cell || !cell->IsAccessible(&me)) continue;
      if (x == b) {
        // Distance pays: with a range of 3 and canBackstab at 30, two cells behind gives 20 and
        // three cells the full 30.
        w = table.canBackstab * k / R;
        break;
      }
      if (!waysBehind) waysBehind.emplace(grid, me, me.IsPlayer(), QevGrid::PathRules{1});
      int length = waysBehind->Lengths(x, {b})[0];
      // The nearer the way to that cell, the more it counts: 12 over a path of 3 gives 4. Without
      // a path it gives nothing.
      w = length > 0 ? table.nearBackstap / float(length) : 0;
      break;
    }
    AbstractFighter* p = ai.GetPriorityEnemyIfSet();
    // With a priority enemy set, a backstab of 40 counts 80 against him and 10 against anyone
    // else.
    return !p ? w : p == &e ? 2 * w : 0.25f * w;
  }

  float GetWeightIfAttacked(HexCoord x, AbstractFighter& o) const {
    int d = HexCoord::Distance(x, o.GetPoint());
    float range = o.GetStatValue(StatType::ATTACK_RANGE);
    if (d <= 0 || d > range) return 0;
    // The back matters only for the cell where he stands now, and only with the opponent straight
    // behind him at exactly the opponent's range.
    bool atMyBack = x == me.GetPoint() && o.GetPoint() == QevGrid::GetHexForwardPoint(*me.object, x, 180, range);
    return table.canBeAttacked + (atMyBack ? table.canBeBackstabed : 0);
  }
  float GetNonInPerfectRangeWeight(HexCoord x, AbstractFighter& o) const {
    int d = HexCoord::Distance(x, o.GetPoint());
    // Standing closer than his own reach is what counts here: with a range of 3 that is distance 1
    // or 2, and with a range of 1 it can't happen.
    return d > 0 && d < me.GetStatValue(StatType::ATTACK_RANGE) ? table.notInPerfectRange : 0;
  }
  float GetDistanceFromCenterWeight(HexCoord x) const {
    return x.AxialLength() / grid.GetMaxDistance() * table.distanceToCenter;
  }
  float GetWeightForTraps(HexCoord x) const {
    float weight = 0;
    for (HexCoord n : x.Neighbors()) {
      QevGridCell* cell = grid.GetCell(n);
      // Each neighbour adds its share, so two walls and a trap give twice nearAWall plus
      // nearATrap. What isn't excluded here and isn't a wall counts as a trap.
      if (!cell || cell->celltype == CellTypes::NORMAL || cell->celltype == CellTypes::TRAP_SKILL) continue;
      weight += cell->celltype == CellTypes::WALL ? table.nearAWall : table.nearATrap;
    }
    return weight;
  }

  NewFighterAI& ai;
  AbstractFighter& me;
  QevGrid& grid;
  const Cells& candidates;
  const AIWeightsTableSO& table;
  bool flees;
  bool pass = false;
  std::optional<QevGrid::Ways> waysAround, waysThrough, waysBehind;  // others, others who make room, and enemies
};

void NewFighterAI::Initialize(QevGrid& grid) {
  myAbstractFighter_ = Get<AbstractFighter>();
  myGrid_ = grid;
}

std::optional<NewFighterAI::Choice> NewFighterAI::GetTargetCell(int movementPoints, int nearEnemyMovementCost,
                                                                bool flee, bool forceFlee,
                                                                const AIWeightsTableSO* customWeightsTable) {
  if (!myGrid_) {
    Log::Error("You must call Initialize before using this mehtod");
    return std::nullopt;
  }
  AbstractFighter& me = *myAbstractFighter_;
  Arena& arena = *me.MyArena;
  Choice choice;
  // The position is taken as given, without a check that the movement points suffice for it.
  if (priorityPosition_) {
    choice.selectedPoint = *priorityPosition_;
    choice.perfectLocation = me.GetPoint() == *priorityPosition_;
  } else {
    // The cache is on for the weighing only, so each way out from here on has to switch it off
    // again.
    arena.ToggleCachePlayerAndEnemyFighters(true);
    Cells candidates = myGrid_->GetReachableCells(me, movementPoints, nearEnemyMovementCost, false);
    SelectTargetCandidatePoints = candidates;
    // This has to be asked before his own cell joins the list, which could never be empty
    // afterwards. That cell is added so that staying put can win.
    if (candidates.empty()) {
      arena.ToggleCachePlayerAndEnemyFighters(false);
      return std::nullopt;
    }
    candidates.push_back({me.GetPoint(), 0, 0});
    SelectTargetCandidatePoints = candidates;

    // A custom table rules out flight, even a forced one. A mere wish to flee counts only on his
    // own turn, with no attack points left and when he isn't the next to act.
    bool flees =
        !customWeightsTable && (forceFlee || (flee && me.GetConsumableStatPoints(StatType::ATTACK_POINTS) == 0 &&
                                              me.IsMyTurn() && !arena.TurnsManager->IAmTheNext(&me)));
    const AIWeightsTableSO* table = customWeightsTable ? customWeightsTable
                                    : flees            ? fleeWeightsTable.Get()
                                                       : attackWeightsTable.Get();
    static const AIWeightsTableSO defaults;
    Weighing weighing(*this, candidates, table ? *table : defaults, flees);
    Fighters enemies, ignored;
    for (AbstractFighter* e : arena.GetFightersThatCanBeAttacked(me)) (e->Ignore() ? ignored : enemies).push_back(e);

    std::vector<float> positive = weighing.GetPositiveWeights(enemies, false);
    // Each call replaces the weights of the one before. If no path leads to an enemy, passing
    // through other fighters is tried, and the ignored ones get their turn only when nobody else
    // can be attacked.
    if (!weighing.pathFoundToEnemy && !enemies.empty()) positive = weighing.GetPositiveWeights(enemies, true);
    if (!weighing.enemiesCanBeAttacked && !ignored.empty())
      positive = weighing.GetPositiveWeights(ignored, !weighing.pathFoundToEnemy);
    std::vector<float> negative;
    // While he can't attack yet, danger is left out, so it doesn't keep him from coming nearer.
    if (flees || weighing.enemiesCanBeAttacked) negative = weighing.GetNegativeWeights();
    choice.selectedPoint = GetCellFromWeights(candidates, positive, negative, choice.perfectLocation);
    arena.ToggleCachePlayerAndEnemyFighters(false);
  }
  choice.favouriteEnemy = GetFavouriteEnemy(choice.selectedPoint, me.IsPlayer());
  return choice;
}

std::optional<NewFighterAI::Choice> NewFighterAI::GetTargetCellDespiteDanger(int movementPoints,
                                                                             int nearEnemyMovementCost) {
  AIWeightsTableSO brave;
  // The changes are made to a copy, so the shared table keeps its values.
  if (attackWeightsTable) brave = *attackWeightsTable;
  // These two lines clear every weight that GetNegativeWeights reads, so all cells are equally
  // harmless; what remains is the gain. Passing a custom table also keeps him from fleeing.
  brave.canBeAttacked = brave.canBeBackstabed = brave.notInPerfectRange = 0;
  brave.distanceToCenter = brave.nearAWall = brave.nearATrap = 0;
  return GetTargetCell(movementPoints, nearEnemyMovementCost, false, false, &brave);
}

HexCoord NewFighterAI::GetCellFromWeights(const Cells& candidates, const std::vector<float>& positive,
                                          const std::vector<float>& negative, bool& perfectLocation) {
  if (positive.size() != candidates.size() || (!negative.empty() && negative.size() != candidates.size()))
    Log::Error("[ERROR] Error in AI, points to evaluate and weights collections must have the same size");
  auto total = [&](size_t i) { return positive[i] + (negative.empty() ? 0 : negative[i]); };
  float best = std::numeric_limits<float>::lowest();
  for (size_t i = 0; i < positive.size(); ++i) best = std::max(best, total(i));
  HexCoord own = myAbstractFighter_->GetPoint();
  std::vector<HexCoord> ties;
  int nearest = std::numeric_limits<int>::max();
  for (size_t i = 0; i < positive.size(); ++i) {
    if (total(i) != best) continue;
    HexCoord x = candidates[i].Location;
    // On a tie his own cell wins at once, so he doesn't walk for nothing. The flag is only ever
    // set here, so the caller has to start with false.
    if (x == own) {
      perfectLocation = true;
      return x;
    }
    ties.push_back(x);
    nearest = std::min(nearest, HexCoord::Distance(x, own));
  }
  if (myGrid_->showGrid)
    for (size_t i = 0; i < positive.size(); ++i) myGrid_->GetCell(candidates[i].Location)->DrawWeight(total(i));
  // Of the other ties the closest in a straight count of cells remain: at 2, 2 and 4 the draw is
  // between the first two. With no candidates he stays.
  std::erase_if(ties, [&](HexCoord x) { return HexCoord::Distance(x, own) != nearest; });
  if (ties.empty()) return own;
  return ties[CombatRandom::Range(seedID, 0, int(ties.size()), object->name + " GetCellFromWeights")];
}

float NewFighterAI::GetWeightsForAttackToEnemy(HexCoord x, AbstractFighter& e, const AIWeightsTableSO& table) {
  int d = HexCoord::Distance(x, e.GetPoint());
  // Callers take 0 as out of reach, so this value means more than a low weight.
  if (d == 0 || d > myAbstractFighter_->GetStatValue(StatType::ATTACK_RANGE)) return 0;
  AbstractFighter* p = GetPriorityEnemyIfSet();
  // Beside a priority enemy the others keep a quarter: 40 becomes 10.
  return !p ? table.canAttack : p == &e ? table.canBackstab : 0.25f * table.canAttack;
}

float NewFighterAI::GetEnemyQualityWeight(AbstractFighter& e, const AIWeightsTableSO& table) {
  AbstractFighter* p = GetPriorityEnemyIfSet();
  if (p == &e) return table.canBackstab;
  // The more life is lost, the better the target: at 30 percent left and enemyLife at 50 this
  // gives 35. While someone has priority, the others get nothing beyond it.
  float quality = (1 - e.MyLifeModule->GetPercentage()) * table.enemyLife;
  if (p) return quality;
  // An enemy who skips his turn is worth more only if there is another one to choose from.
  if (e.SkipMyTurn() && myAbstractFighter_->MyArena->GetFightersThatCanBeAttacked(*myAbstractFighter_).size() >= 2)
    quality += table.stunned;
  if (e.IsGrounded()) quality += table.ground;
  return quality;
}

AbstractFighter* NewFighterAI::GetFavouriteEnemy(HexCoord bestPoint, bool isPlayer) {
  Fighters opponents = myAbstractFighter_->MyArena->GetFighters(!isPlayer);
  static const AIWeightsTableSO defaults;
  const AIWeightsTableSO& table = attackWeightsTable ? *attackWeightsTable : defaults;
  AbstractFighter* favourite = nullptr;
  float best = std::numeric_limits<float>::lowest();
  for (AbstractFighter* o : opponents) {
    if (o->Ignore()) continue;
    float attack = GetWeightsForAttackToEnemy(bestPoint, *o, table);
    if (attack == 0) continue;
    float score = attack + GetEnemyQualityWeight(*o, table);
    // Equal scores leave the earlier opponent in place. If none can be attacked from that cell,
    // the nearest one who isn't ignored is taken.
    if (score > best) {
      best = score;
      favourite = o;
    }
  }
  return favourite ? favourite : GetNearestEnemyExcludingIgnoredOnes(opponents);
}

AbstractFighter* NewFighterAI::GetNearestEnemyExcludingIgnoredOnes(const Fighters& enemies) const {
  Fighters candidates = enemies;
  std::erase_if(candidates, [](AbstractFighter* e) { return !e || e->Ignore(); });
  return myGrid_->GetNearestEnemy(*myAbstractFighter_, candidates);
}

HexCoord NewFighterAI::SelectBestPointToAttack(int attackRadius, int attackDistance, int attackRange,
                                               const Fighters& enemiesInRange, bool canIgnoreSomeEnemies) {
  AbstractFighter& me = *myAbstractFighter_;
  // The ring passes over whoever stands nearer. The player's word holds for them, too.
  AbstractFighter* first = GetPriorityEnemyIfSet();
  if (first && orderedEnemy_ == first && std::ranges::count(enemiesInRange, first) &&
      HexCoord::Distance(me.GetPoint(), first->GetPoint()) < attackRange)
    return first->GetPoint();
  static const AIWeightsTableSO defaults;
  const AIWeightsTableSO& table = attackWeightsTable ? *attackWeightsTable : defaults;
  HexCoord result = me.GetPoint();
  // A cell has to score above 0 to replace his own, so getting his own cell back means that
  // nothing was found.
  float best = 0;
  int ignoredCount = 0;
  for (HexCoord y : HexKit::Ring(me.GetPoint(), attackRange, 0)) {
    if (!myGrid_->IsInsideGrid(y)) continue;
    float score = 0;
    for (AbstractFighter* e : myGrid_->GetEnemiesInAttackArea(attackRadius, attackDistance, y, me)) {
      if (!e || e == &me) continue;
      bool isPriority = e == GetPriorityEnemyIfSet();
      if (canIgnoreSomeEnemies && !isPriority && e->Ignore()) {
        ++ignoredCount;
        continue;
      }
      score +=
          50 + (isPriority ? 9999 : 0) + (!e->m_isBanner && e->IsBack(me) ? 100 : 0) + GetEnemyQualityWeight(*e, table);
    }
    if (score > best) {
      best = score;
      result = y;
    }
  }
  if (result != me.GetPoint()) return result;
  // The second round ignores nobody, so its count stays 0 and it can't call itself again.
  if (ignoredCount > 0)
    return SelectBestPointToAttack(attackRadius, attackDistance, attackRange, enemiesInRange, false);
  AbstractFighter* nearest = GetNearestEnemyExcludingIgnoredOnes(enemiesInRange);
  return nearest ? nearest->GetPoint() : me.GetPoint();
}

// The cells are weighed as they come, so staying put is a choice only if the caller lists his own
// cell.
HexCoord NewFighterAI::GetBestCellAgainst(AbstractFighter& enemy, const Cells& candidates) {
  static const AIWeightsTableSO defaults;
  Weighing weighing(*this, candidates, attackWeightsTable ? *attackWeightsTable : defaults, false);
  bool perfect = false;
  return GetCellFromWeights(candidates, weighing.GetPositiveWeights({&enemy}, false), weighing.GetNegativeWeights(),
                            perfect);
}

void NewFighterAI::SetPriorityEnemy(AbstractFighter& enemy, bool isSkill) {
  // Removing first keeps an enemy from being listed twice, and a skill that names him again makes
  // him the latest.
  RemoveEnemyPriority(enemy, isSkill);
  if (isSkill)
    m_priorityEnemies.push_back(enemy);
  else
    orderedEnemy_ = enemy;
}

void NewFighterAI::RemoveEnemyPriority(const AbstractFighter& enemy, bool isSkill) {
  if (isSkill)
    std::erase_if(m_priorityEnemies, [&](auto& e) { return e.GetEvenIfEnded() == &enemy; });
  else if (orderedEnemy_.GetEvenIfEnded() == &enemy)
    orderedEnemy_ = nullptr;
}

AbstractFighter* NewFighterAI::GetPriorityEnemyIfSet() {
  // Skills come before the player's order, and among them the latest one counts. The call may
  // change the list: a dead or ended entry at its end is dropped and the answer is null this time.
  AbstractFighter* last = m_priorityEnemies.empty() ? orderedEnemy_.Get() : m_priorityEnemies.back().Get();
  if (last && !last->IsDead()) return last;
  if (!m_priorityEnemies.empty()) m_priorityEnemies.pop_back();
  return nullptr;
}
