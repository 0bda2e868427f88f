#pragma once
#include "rules/fight/skills/ActionController.h"

// Tells when a fighter's walk has really begun: its clip starts a little after it was asked for.
bool IsWalking(const AbstractFighter& fighter);

// An ordinary walk along a path, cell by cell: it pays movement points, reserves the cells that it is about to take,
// and turns a step away from an adjacent enemy into a dodge.
class MovementActionController : public ActionController {
 public:
  std::string animatorMoveBoolName = "move";
  std::string dodgeTriggerName = "dodge";
  float movementSpeed = 1.2f;  // of the clip's own speed
  int maxDodges = 1;
  float dodgeSpeedModifier = 0.8f;
  HexCoord TargetHextPoint;
  bool EnoughtMovementPoints = true;
  bool ThereIsPath = true;
  DESCRIBED_CLASS(MovementActionController)

  void InitializeAction(std::shared_ptr<SerializableAction> action, int level, AbstractFighter& executer,
                        AbstractFighter* target, vec3 targetPosition) override;
  void StartExecutingAction(Callback callback) override;
  void StepAction() override;
  void Interrupt() override;
  void EndAction() override;
  bool CanBeInterrupted() const override { return true; }

 private:
  void ToggleMove(bool on);
  void CheckDodgeMovement(HexCoord next);
  bool ConsumePoints();
  void StepDone();
  void ReserveCells();
  void CancelReserve();
  const HexPathNode* Node() const { return pathIndex_ < path_.size() ? &path_[pathIndex_] : nullptr; }

  std::vector<HexPathNode> path_;
  size_t pathIndex_ = 0;
  HexCoord currentPathPoint_, nextPoint_, previousPoint_;
  int nearEnemyMovementCost_ = 1;
  int dodgeCounter_ = 0;
  bool dodging_ = false;
  bool waitingMoving_ = true;
};

// Crosses an enemy's cell in one go, knocks it down and ends turned back to it.
class MoveThroughActionController : public ActionController {
 public:
  std::string animatorMoveBoolName = "move";
  float totalTime = 1;
  Curve traslationCurve;  // of the time that has passed, 0 to 1
  bool withHit = true;
  DESCRIBED_CLASS(MoveThroughActionController)

  void InitializeAction(std::shared_ptr<SerializableAction> action, int level, AbstractFighter& executer,
                        AbstractFighter* target, vec3 targetPosition) override;
  void StartExecutingAction(Callback callback) override;
  void StepAction() override;
  void Interrupt() override;
  void EndAction() override;
  bool CanBeInterrupted() const override;

 private:
  void ToggleMove(bool on);
  void OnHit(AbstractFighter*, AttackTypes, float) { Interrupt(); }
  HexCoord targetPoint_, originalPoint_, previousPoint_;
  std::array<QevGridCell*, 2> kept_{};  // where he will stand, and where he stood
  quat originalRotation_{1, 0, 0, 0}, targetRotation_{1, 0, 0, 0};
  float time_ = 0;  // normalised
  bool waitingMoving_ = true;
  bool enemyHitGround_ = false;
};

// Walks straight to a point; backwards when it lies close behind.
class ForceMoveActionController : public ActionController {
 public:
  static constexpr float UMBRAL_TO_WALK_BACKWARDS = 4;
  std::string animatorMoveBoolName = "move";
  float movementSpeed = 5.5f;
  DESCRIBED_CLASS(ForceMoveActionController)

  void StartExecutingAction(Callback callback) override;
  void StepAction() override;
  void Interrupt() override;
  void EndAction() override;

 private:
  void ToggleMove(bool on);
  bool waitingMoving_ = true;
  bool walkForwards_ = true;
};
