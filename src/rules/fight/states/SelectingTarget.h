#pragma once
#include "rules/fight/states/CommonFighterState.h"

namespace FighterStates {

// The heart of a step: where to go and whether to attack, by the AI or by the player's taps.
class SelectingTarget : public CommonFighterState {
 public:
  struct Entry {
    std::optional<HexCoord> selectedPoint;
  };
  AUTO_MODE autoMode = AUTO_MODE::MANUAL;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;
  bool IsWaitingForPlayer() const override { return listening_; }
  // The next entry takes this destination and asks nobody.
  void SetManualPosition(HexCoord location) { manualLocation_ = location; }
  void GoToMoving(HexCoord point);
  void GoToFightingIfPossible(int attackPoints);
  void NoteBlow();  // his own
  void HandleOnCellClicked(HexCoord cell);
  void HandleOnEnemyCellClicked(HexCoord cell);
  DESCRIBED(SelectingTarget)

 private:
  void ListenToGrid(const std::vector<AbstractFighter*>& enemies, int movementPoints, int cost);
  void UnsuscribeFromGrid();
  bool HasLostPatience() const;
  HexCoord selectedPoint_;
  bool pointSelected_ = false;
  bool listening_ = false;
  int lastTurn_ = -1;
  int turnsWithoutBlow_ = 0;
  std::optional<HexCoord> manualLocation_;
};

}  // namespace FighterStates
