#pragma once
#include "windows/fight/placing/BasePlaceFightersState.h"

namespace HudStates {

// The ordinary preparation: once somebody stands on the arena, the fight can begin.
class PlaceFightersState : public BasePlaceFightersState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;

 protected:
  void OnFighterAdded(AbstractFighter&, bool) override { LineUpChanged(); }
  void OnFighterRemoved(AbstractFighter&, bool) override { LineUpChanged(); }
  virtual void LineUpChanged();

 private:
  void RecalculateDifficultyBar(bool isSeen);
  void ToCombatClicked(Object& source);
};

}  // namespace HudStates
