#pragma once
#include "windows/fight/placing/PlaceFightersState.h"

class MultiplayerEvent;

namespace HudStates {

// Before an attack on another player: who that is and what there is to win, and the way to somebody else as long as
// nobody has been placed.
class MultiplayerState : public PlaceFightersState {
 public:
  void Init() override;
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;

 protected:
  void LineUpChanged() override;

 private:
  MultiplayerEvent* MatchEvent() const;
  void ConfigureNextButton();
};

}  // namespace HudStates
