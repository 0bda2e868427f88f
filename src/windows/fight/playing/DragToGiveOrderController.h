#pragma once
#include "core/FSM.h"
#include "rules/fight/CombatInput.h"
#include "rules/fight/SoftOrderSystem.h"
#include "windows/fight/playing/FighterWidgets.h"

// Draws an order: a line from the gladiator to the finger, a ring on what the order would be about. The fight runs
// slowly meanwhile.
class DragToGiveOrderState : public FSM::FSMState {
 public:
  struct Entry {
    AbstractFighter* fighter = nullptr;
  };
  Colour enemiesAtReachColor{0.05f, 0.3f, 0.1f, 0};  // added to theirs
  void Init() override;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;
  OrderTargetType IsNearValidTarget(HexCoord cell) const;
  // Enemies that the gladiator gets to in its next step shine.
  void SetReachableEnemiesColor(bool forceOff) const;

 private:
  void Aim();
  void LetGo();
  Ref<FighterWorldMarker> fingerMarker_;
  Ref<SkillLineController> lineController_;
  Ref<AbstractFighter> fighter_;
  Ref<AbstractFighter> enemy_;
  HexCoord selectedLocation_{-999, -999};
  OrderTargetType orderTargetType_ = OrderTargetType::None;
};

// Tells a drag that starts on one of the player's gladiators from a tap, and lets it become an order.
class DragToGiveOrderController : public Component {
 public:
  static constexpr float DRAG_UMBRAL = 0.06f;  // a share of the screen's width
  static inline bool Dragging = false;
  static inline bool DragDone = false;  // in this step
  DESCRIBED_CLASS(DragToGiveOrderController)

  AbstractFighter* CheckDragFromFighter();
  void StartDraggingToGiveOrder(AbstractFighter& fighter);
  void StopDrag();
  Ref<FSM> Fsm;

 protected:
  void OnCreate() override;
  void OnLateFrame() override;
  void OnDestroy() override;

 private:
  FSM::FSMState idleState_;
  DragToGiveOrderState dragState_;
  Ref<AbstractFighter> fighterAtStart_;
  vec2 dragStartScreenPosition_{0};
};
