#pragma once
#include "engine/world/component.h"
#include "rules/fight/AttackResult.h"
#include "rules/fight/hex/HexSearch.h"

ENUM(OrderTargetType, int, None, Enemy, Cover, Position, ClearAll)
ENUM(OrderSystemMode, int, None, Drag, Tap, DragAndTap)
ENUM(OrderEndMode, int, None, UserControlled, OrderFulfilled, EndOfTurn)

class Arena;
class ITurnTarget;

// A pending order: attack that enemy, or go to that cell.
struct OrderData : Mortal {
  Ref<AbstractFighter> Fighter;
  OrderTargetType OrderType = OrderTargetType::None;
  Ref<AbstractFighter> Enemy;
  int FulfilledCount = 0;  // blows traded with the enemy since
  int StepCount = 0;       // of the fight, when it was given
  double TimeStampInSecondsWhenAdded = 0;
  HexCoord Location;
  HexCoord GetLocation() const;  // follows the enemy
  AttackResultPtr CountAttack(AttackResultPtr result);
};
using OrderPtr = std::shared_ptr<OrderData>;

// How the player steers: an order makes an enemy the first choice of a fighter's AI, and lasts until it is fulfilled,
// replaced or cancelled. At most one a fighter.
class SoftOrderSystem : public Component {
 public:
  bool allowPositionOrders = false;
  bool chooseNearestPlayerFighterOnTap = true;
  OrderEndMode m_orderEndMode = OrderEndMode::OrderFulfilled;
  float m_timeInSecondsBetweenOrdersInSameFighter = 0;  // a correction counts at once
  int TapOrders = 0;
  int DragOrders = 0;
  DESCRIBED_CLASS(SoftOrderSystem)

  static Event<AbstractFighter&, const OrderPtr&> RegisterNewOrder;  // before the previous one leaves
  static Event<AbstractFighter&, const OrderPtr&> NewOrderRegistered;
  static Event<const OrderPtr&, bool> OrderRemoved;  // replaced by another
  static Event<AbstractFighter&> OrderCancelled;     // by the player, before it leaves

  void Enter(Arena& arena);
  bool IsEnabled(OrderSystemMode mode) const;
  void ChangeMode(OrderSystemMode mode) { mode_ = mode; }
  OrderSystemMode GetMode() const { return mode_; }
  bool RegisterTapOrder(OrderTargetType type, HexCoord targetLocation);
  bool RegisterOrder(OrderTargetType type, AbstractFighter& follower, HexCoord targetLocation, int stepCount,
                     bool tapOrder);
  OrderPtr GetOrder(const AbstractFighter& fighter) const;
  bool HasOrder(const AbstractFighter& fighter) const { return GetOrder(fighter) != nullptr; }
  bool EnemyHasOrder(const AbstractFighter& enemy) const;
  const std::vector<OrderPtr>& GetAllOrders() const { return orders_; }
  void RemoveOrder(const OrderPtr& order, bool otherOrderAdded);
  void RemoveAllOrders(const AbstractFighter& fighter);
  void CancelOrder(AbstractFighter& fighter);  // as the player wants it
  bool PositionOrderEnabled() const { return allowPositionOrders; }
  OrderEndMode GetEndOrderMode() const { return m_orderEndMode; }
  void ResetOrderCounters(bool increaseCounters);

 protected:
  void OnDestroy() override;

 private:
  bool AddOrder(OrderTargetType type, AbstractFighter& fighter, HexCoord location, int stepCount);
  AbstractFighter* GetClosestPlayerFighter(HexCoord enemyLocation) const;
  OrderSystemMode mode_ = OrderSystemMode::DragAndTap;
  Ref<Arena> MyArena;
  std::vector<OrderPtr> orders_;
  bool increaseCounters_ = false;
};

// Turns orders into what a fighter's AI wants, and breaks off a step that no longer serves them.
class FighterOrder : public Component {
 public:
  static constexpr int EXTRA_MOV_POINTS = 1;
  static Event<AbstractFighter&, AbstractFighter&, bool> OrderReceived;  // fighter, enemy, step cut short
  DESCRIBED_CLASS(FighterOrder)
  void GiveAttackEnemyOrder(AbstractFighter& enemy);
  void RemoveAttackEnemyOrder(AbstractFighter* enemy, bool otherOrderAdded);
  bool CanBeInterrupted() const;
  // He can strike it in his next step, or in this one while he may still be redirected.
  bool CanReachEnemy(const AbstractFighter& enemy, int costOfMovingInEnemyArea, int totalMovementPoints) const;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  bool IsMoving() const;
  bool HasToChangeAttackTarget(const AbstractFighter& enemy) const;
  bool MayCutStepShort() const;
  std::vector<HexPathNode> CandidatesOfThisStep() const;
  HexCoord CalculateNewDestinationAndAddMovPoints(AbstractFighter& enemy);
  void StepEnds(ITurnTarget* target);
  void FighterKilled(AbstractFighter& killed);
  void OrderGiven(AbstractFighter& fighter, const OrderPtr& order);
  void OrderTakenAway(const OrderPtr& order, bool otherOrderAdded);
  Routine SelectTargetAtEndOfFrame();
  AbstractFighter& Me() const { return *Get<AbstractFighter>(); }
  std::vector<HexPathNode> candidates_;
  int candidatesStep_ = -1;
};
