/*
 * Keeps one standing order per fighter and makes him act on it. SoftOrderSystem stores the orders
 * and announces changes through static events; FighterOrder listens, adjusts the enemy's priority
 * in his fighter's AI and, where the step allows it, interrupts him so that he chooses again.
 * Tapped orders find their follower first and then take the same way through RegisterOrder and
 * AddOrder as the others. Attacks between the two opponents are counted in the order itself, and
 * that count can end it when the fighter's step ends. Enter must come before orders are given,
 * because it sets the arena they are looked up in.
 */
#include "rules/fight/SoftOrderSystem.h"

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/NewFighterAI.h"

Event<AbstractFighter&, const OrderPtr&> SoftOrderSystem::RegisterNewOrder;
Event<AbstractFighter&, const OrderPtr&> SoftOrderSystem::NewOrderRegistered;
Event<const OrderPtr&, bool> SoftOrderSystem::OrderRemoved;
Event<AbstractFighter&> SoftOrderSystem::OrderCancelled;
Event<AbstractFighter&, AbstractFighter&, bool> FighterOrder::OrderReceived;

DESCRIBE(SoftOrderSystem) {
  type.Base<Component>();
  FIELDS(allowPositionOrders, chooseNearestPlayerFighterOnTap, m_orderEndMode,
         m_timeInSecondsBetweenOrdersInSameFighter);
}
DESCRIBE(FighterOrder) { type.Base<Component>(); }

HexCoord OrderData::GetLocation() const {
  // An enemy order follows its target about; the cell noted when it was given serves only once the
  // enemy reference is empty.
  if (OrderType == OrderTargetType::Enemy) return Enemy ? Enemy->GetPoint() : Location;
  return OrderType == OrderTargetType::Position ? Location : HexCoord();
}

AttackResultPtr OrderData::CountAttack(AttackResultPtr result) {
  // Blows in both directions count, so an order is also fulfilled when the enemy strikes the
  // fighter. Attacks of the kinds listed first below are left out, even between these two.
  bool between = (result->attacker == Fighter && result->target == Enemy) ||
                 (result->attacker == Enemy && result->target == Fighter);
  switch (result->attackType) {
    case AttackTypes::SKILL:
    case AttackTypes::TRAP:
    case AttackTypes::WALL:
    case AttackTypes::DAMAGE_CONDITION:
    case AttackTypes::CLIFF:
      break;
    default:
      FulfilledCount += between;
  }
  return result;
}

bool SoftOrderSystem::IsEnabled(OrderSystemMode mode) const {
  // DragAndTap admits both ways of ordering, and None refuses even a query for None.
  return mode_ != OrderSystemMode::None && (mode_ == OrderSystemMode::DragAndTap || mode_ == mode);
}

OrderPtr SoftOrderSystem::GetOrder(const AbstractFighter& fighter) const {
  for (auto& o : orders_)
    if (o->Fighter.GetEvenIfEnded() == &fighter) return o;
  return nullptr;
}
bool SoftOrderSystem::EnemyHasOrder(const AbstractFighter& enemy) const {
  return std::any_of(orders_.begin(), orders_.end(), [&](auto& o) { return o->Enemy == &enemy; });
}

bool SoftOrderSystem::RegisterTapOrder(OrderTargetType type, HexCoord targetLocation) {
  if (type != OrderTargetType::Enemy || !IsEnabled(OrderSystemMode::Tap)) return false;
  TurnsManager& turns = *MyArena->TurnsManager;
  auto* candidate = dynamic_cast<AbstractFighter*>(turns.StepTarget);
  // The fighter whose step it is comes first. The cast gives null when the step belongs to
  // something other than a fighter. With chooseNearestPlayerFighterOnTap, one who already has an
  // order is passed over too, and the nearest suitable one takes his place; without it the tap
  // fails.
  bool taken = !candidate || candidate->IsDead() || !candidate->IsPlayer() ||
               (chooseNearestPlayerFighterOnTap && HasOrder(*candidate));
  if (taken) candidate = chooseNearestPlayerFighterOnTap ? GetClosestPlayerFighter(targetLocation) : nullptr;
  return candidate && RegisterOrder(type, *candidate, targetLocation, turns.StepCount, true);
}

// The nearest one that has not been sent against that enemy already.
AbstractFighter* SoftOrderSystem::GetClosestPlayerFighter(HexCoord enemyLocation) const {
  Arena& arena = *MyArena;
  QevGridCell* cell = arena.Grid->GetCell(enemyLocation);
  AbstractFighter* enemy = cell ? cell->GetFighterIfAny(false, nullptr, false) : nullptr;
  vec3 place = QevGrid::GetPosition(enemyLocation);
  AbstractFighter* nearest = nullptr;
  float best = 2147483648.0f;
  for (AbstractFighter* f : arena.GetFighters(true)) {
    OrderPtr order = GetOrder(*f);
    if (order && order->OrderType == OrderTargetType::Enemy && order->Enemy == enemy) continue;
    vec3 way = f->object->Position() - place;
    // Squared distances rank the fighters just as real ones would. On a tie the first in the list
    // stays.
    if (glm::dot(way, way) < best) {
      best = glm::dot(way, way);
      nearest = f;
    }
  }
  return nearest;
}

bool SoftOrderSystem::RegisterOrder(OrderTargetType type, AbstractFighter& follower, HexCoord targetLocation,
                                    int stepCount, bool tapOrder) {
  if (mode_ == OrderSystemMode::None || (type == OrderTargetType::Position && !allowPositionOrders)) return false;
  // Counted only after success. ClearAll makes AddOrder return false although it has removed the
  // orders, so it leaves the counters alone.
  if (!AddOrder(type, follower, targetLocation, stepCount)) return false;
  if (increaseCounters_) ++(tapOrder ? TapOrders : DragOrders);
  return true;
}

bool SoftOrderSystem::AddOrder(OrderTargetType type, AbstractFighter& fighter, HexCoord location, int stepCount) {
  if (type == OrderTargetType::ClearAll) {
    RemoveAllOrders(fighter);
    return false;
  }
  if (fighter.IsDead()) return false;  // just now, and his step is not over yet
  OrderPtr previous = GetOrder(fighter);
  double now = GetClock().time;
  // The limit itself is still too early: with an interval of 1 second, an order given at 10.0
  // blocks another at 11.0 but not at 11.1. The refused one leaves the previous order in place.
  if (previous && now - previous->TimeStampInSecondsWhenAdded <= m_timeInSecondsBetweenOrdersInSameFighter)
    return false;
  auto order = std::make_shared<OrderData>();
  order->Fighter = fighter;
  order->OrderType = type;
  order->StepCount = stepCount;
  order->TimeStampInSecondsWhenAdded = now;
  order->Location = location;
  if (type == OrderTargetType::Enemy) {
    QevGridCell* cell = MyArena->Grid->GetCell(location);
    // The enemy is sought on the side opposite to the follower's, so the same code serves both
    // sides.
    AbstractFighter* enemy = cell ? cell->GetFighterIfAny(!fighter.IsPlayer(), nullptr, false) : nullptr;
    if (!enemy || enemy->IsDead()) return false;
    order->Enemy = *enemy;
    // The handler is bound to the bare address of the order, which is why RemoveOrder has to
    // detach it before the order goes.
    fighter.OnAttack.Add(order.get(), &OrderData::CountAttack);
  } else if (type != OrderTargetType::Position) {
    Log::Error("[ERROR] Unssoported order type: {0}", EnumName(type));
    return false;
  }
  // The sequence matters. This event comes while the previous order is still stored, so that
  // FighterOrder can find it and withdraw its enemy's priority. The old one then leaves with
  // otherOrderAdded set, which keeps the new plan untouched, and only afterwards does the new one
  // enter the list, where GetOrder returns the first match.
  RegisterNewOrder.Raise(fighter, order);
  if (previous) RemoveOrder(previous, true);
  orders_.push_back(order);
  NewOrderRegistered.Raise(fighter, order);
  return true;
}

void SoftOrderSystem::RemoveOrder(const OrderPtr& given, bool otherOrderAdded) {
  // The copy keeps the order alive: the caller may pass a reference into orders_ itself, as the
  // loop in Enter does, and the erase would invalidate it.
  OrderPtr order = given;
  // An order that has already left the list raises no second OrderRemoved.
  if (std::erase(orders_, order) == 0) return;
  if (order->Fighter) order->Fighter->OnAttack.RemoveAll(order.get());
  OrderRemoved.Raise(order, otherOrderAdded);
}

void SoftOrderSystem::RemoveAllOrders(const AbstractFighter& fighter) {
  if (OrderPtr order = GetOrder(fighter)) RemoveOrder(order, false);
}

void SoftOrderSystem::CancelOrder(AbstractFighter& fighter) {
  if (!HasOrder(fighter)) return;
  // Raised before the removal, so listeners can still look the order up.
  OrderCancelled.Raise(fighter);
  RemoveAllOrders(fighter);
}

void SoftOrderSystem::Enter(Arena& arena) {
  MyArena = arena;
  arena.OnFighterRemoved.Add(this, [this](AbstractFighter& fighter, bool) { RemoveAllOrders(fighter); });
  arena.OnLastDeathState.Add(this, [this](bool, bool, bool) {  // giving up kills nobody
    while (!orders_.empty()) RemoveOrder(orders_.back(), false);
  });
}

void SoftOrderSystem::ResetOrderCounters(bool increaseCounters) {
  increaseCounters_ = increaseCounters;
  TapOrders = DragOrders = 0;
}

void SoftOrderSystem::OnDestroy() {
  // The events are static and outlive this component, so their subscribers are dropped with it.
  RegisterNewOrder.Clear();
  NewOrderRegistered.Clear();
  OrderRemoved.Clear();
  OrderCancelled.Clear();
}

void FighterOrder::OnEnable() {
  TurnsManager::OnTurnStepEnds.Add(this, &FighterOrder::StepEnds);
  AbstractFighter::OnKilled.Add(this, &FighterOrder::FighterKilled);
  SoftOrderSystem::RegisterNewOrder.Add(this, &FighterOrder::OrderGiven);
  SoftOrderSystem::OrderRemoved.Add(this, &FighterOrder::OrderTakenAway);
}
void FighterOrder::OnDisable() {
  TurnsManager::OnTurnStepEnds.Remove(this, &FighterOrder::StepEnds);
  AbstractFighter::OnKilled.Remove(this, &FighterOrder::FighterKilled);
  SoftOrderSystem::RegisterNewOrder.Remove(this, &FighterOrder::OrderGiven);
  SoftOrderSystem::OrderRemoved.Remove(this, &FighterOrder::OrderTakenAway);
}

void FighterOrder::OrderGiven(AbstractFighter& fighter, const OrderPtr& order) {
  // The event tells of orders for all fighters, hence the comparison with Me(). A position order
  // has no enemy and changes nothing here.
  if (&fighter == &Me() && order->Enemy) GiveAttackEnemyOrder(*order->Enemy);
}
void FighterOrder::OrderTakenAway(const OrderPtr& order, bool otherOrderAdded) {
  if (order->Fighter == &Me() && order->OrderType == OrderTargetType::Enemy)
    RemoveAttackEnemyOrder(order->Enemy, otherOrderAdded);
}

bool FighterOrder::IsMoving() const { return Me().IsIn(Me().movingState); }
bool FighterOrder::CanBeInterrupted() const { return Me().CanBeInterrupted() && !Me().IsExecutingASkill(); }
bool FighterOrder::HasToChangeAttackTarget(const AbstractFighter& enemy) const {
  // Once he has struck, the target stays as it is, even if the enemy of the order is within range.
  if (Me().fightingState.HasStruck()) return false;  // it is answered first
  return Me().IsIn(Me().fightingState) && enemy.IsPlayer() != Me().IsPlayer() &&
         HexCoord::Distance(enemy.GetPoint(), Me().GetPoint()) <= int(Me().GetStatValue(StatType::ATTACK_RANGE));
}
bool FighterOrder::MayCutStepShort() const {
  // A step that has been interrupted already is not cut again, and a skill under way is left to
  // finish.
  return Me().IsMyTurn() && CanBeInterrupted() && !Me().MyArena->TurnsManager->Interrupted;
}

void FighterOrder::GiveAttackEnemyOrder(AbstractFighter& enemy) {
  AbstractFighter& me = Me();
  OrderPtr pending = me.MyArena->SoftOrderSystem->GetOrder(me);
  // Repeating the order against the same enemy ends here, without a new interruption or
  // OrderReceived.
  if (pending && pending->Enemy == &enemy) return;
  // The enemy of the order that is being replaced must not win the new plan.
  if (pending && pending->Enemy) me.MyAI->RemoveEnemyPriority(*pending->Enemy, false);
  me.MyAI->SetPriorityEnemy(enemy, false);
  bool interrupted = false;
  if (MayCutStepShort()) {
    // A fighter in the middle of an attack chooses anew from where he stands, whereas a moving one
    // is given a new destination. In other states the priority alone is changed and shows in his
    // next choice.
    if (HasToChangeAttackTarget(enemy)) {
      me.InterruptStep(&me, "Order while attacking");
      me.ChangeStateSelectingTarget();
      interrupted = true;
    } else if (IsMoving()) {
      // Worked out before the interruption, from the cells offered for the step in progress, and
      // then handed to the new selection.
      HexCoord destination = CalculateNewDestinationAndAddMovPoints(enemy);
      me.InterruptStep(&me, "Order while moving");
      me.ChangeStateSelectingTarget(destination);
      interrupted = true;
    }
  }
  OrderReceived.Raise(me, enemy, interrupted);
}

std::vector<HexPathNode> FighterOrder::CandidatesOfThisStep() const {
  // After a redirection in this step the cells stored then are used again, so a further order
  // chooses from the same set. In another step the AI's own candidates count, or an empty list if
  // it has none.
  if (candidatesStep_ == Me().MyArena->TurnsManager->StepCount) return candidates_;
  return Me().MyAI->SelectTargetCandidatePoints.value_or(std::vector<HexPathNode>());
}

HexCoord FighterOrder::CalculateNewDestinationAndAddMovPoints(AbstractFighter& enemy) {
  AbstractFighter& me = Me();
  candidates_ = CandidatesOfThisStep();
  candidatesStep_ = me.MyArena->TurnsManager->StepCount;
  HexCoord cell = me.MyAI->GetBestCellAgainst(enemy, candidates_);
  auto path = me.MyGrid->GetAStarPath(me, cell, int(me.GetStatValue(StatType::NEAR_ENEMY_MOVEMENT_COST)));
  // The difference to the present points is passed, so that he ends up with the cost of the path
  // plus EXTRA_MOV_POINTS. With 1 point left and a path costing 4, the change is 3 plus that
  // extra. An absent or empty path leaves the points alone.
  if (path && !path->empty())
    me.ModifyConsumableStatPoints(StatType::MOVEMENT_POINTS, path->back().PathCost + EXTRA_MOV_POINTS -
                                                                 me.GetConsumableStatPoints(StatType::MOVEMENT_POINTS));
  return cell;
}

// From the cells among which he will choose.
bool FighterOrder::CanReachEnemy(const AbstractFighter& enemy, int costOfMovingInEnemyArea,
                                 int totalMovementPoints) const {
  AbstractFighter& me = Me();
  int range = int(me.GetStatValue(StatType::ATTACK_RANGE));
  auto strikesFrom = [&](HexCoord cell) { return HexCoord::Distance(cell, enemy.GetPoint()) <= range; };
  // An enemy already within range needs no search for cells.
  if (strikesFrom(me.GetPoint())) return true;
  std::vector<HexPathNode> cells;
  // In the middle of a move the choice is limited to this step's candidates, just as when an order
  // redirects him; otherwise the reachable cells are searched afresh.
  if (IsMoving() && MayCutStepShort()) {
    cells = CandidatesOfThisStep();
  } else {
    // Crippling halves the points in whole numbers, so 5 become 2.
    int points = me.IsConditionActive(DamageTypes::CRIPPLE) ? totalMovementPoints / 2 : totalMovementPoints;
    me.MyArena->ToggleCachePlayerAndEnemyFighters(true);  // as in his choice, where the fallen are in nobody's way
    cells = me.MyGrid->GetReachableCells(me, points, costOfMovingInEnemyArea, false);
    // Switched off again straight after the search, so that the cached lists serve this one query
    // only.
    me.MyArena->ToggleCachePlayerAndEnemyFighters(false);
  }
  return std::ranges::any_of(cells, [&](const HexPathNode& cell) { return strikesFrom(cell.Location); });
}

void FighterOrder::RemoveAttackEnemyOrder(AbstractFighter* enemy, bool otherOrderAdded) {
  AbstractFighter& me = Me();
  if (!enemy) return;
  if (otherOrderAdded) return;  // the new order has set the priorities already
  me.MyAI->RemoveEnemyPriority(*enemy, false);
  // The priority is gone by now in either case; the step is cut only if he is moving or could be
  // attacking this enemy.
  if (!MayCutStepShort() || !(IsMoving() || HasToChangeAttackTarget(*enemy))) return;
  me.InterruptStep(&me, "Order Removed");
  // The new choice waits for the end of the frame, unlike the one after a new order, which follows
  // at once.
  StartRoutine(SelectTargetAtEndOfFrame());
}

Routine FighterOrder::SelectTargetAtEndOfFrame() {
  co_await EndOfFrame();
  // Turn and life are checked again because both may have ended during the wait.
  if (Me().IsMyTurn() && !Me().IsDead()) Me().ChangeStateSelectingTarget();
}

void FighterOrder::StepEnds(ITurnTarget* target) {
  if (target != &Me()) return;
  SoftOrderSystem& orders = *Me().MyArena->SoftOrderSystem;
  OrderPtr order = orders.GetOrder(Me());
  if (!order) return;
  OrderEndMode mode = orders.GetEndOrderMode();
  // EndOfTurn drops the order after the fighter's own step whether or not he fought;
  // OrderFulfilled waits for at least one counted attack. In other modes it outlasts the step.
  if (mode == OrderEndMode::EndOfTurn || (mode == OrderEndMode::OrderFulfilled && order->FulfilledCount >= 1))
    orders.RemoveOrder(order, false);
}

void FighterOrder::FighterKilled(AbstractFighter& killed) {
  if (!Me().MyArena || !Me().MyArena->SoftOrderSystem) return;
  SoftOrderSystem& orders = *Me().MyArena->SoftOrderSystem;
  OrderPtr order = orders.GetOrder(Me());
  // The order ends with the death of its holder or of its target; other deaths leave it standing.
  if (order && (&killed == &Me() || order->Enemy == &killed)) orders.RemoveOrder(order, false);
}
