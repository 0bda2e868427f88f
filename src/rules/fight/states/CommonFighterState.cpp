/*
 * Gives the fighter states their typed owner, a default interrupt that breaks off the fighter's
 * turning, and the tick that marks a completed entry.
 */
#include "rules/fight/states/CommonFighterState.h"

#include "rules/fight/AbstractFighter.h"
#include "rules/fight/ReplayClock.h"

namespace FighterStates {

DESCRIBE(CommonFighterState) { type.Base<FSM::FSMState>(); }

// The cast is unchecked, so the machine's owner must be an AbstractFighter.
void CommonFighterState::Init() { myOwner = static_cast<AbstractFighter*>(owner); }
void CommonFighterState::Interrupt(ITurnTarget*) { myOwner->FighterMovementRotation->Interrupt(); }
void CommonFighterState::EnterDone() { ReplayClock::IncrementTickCount("StateEntered"); }

}  // namespace FighterStates
