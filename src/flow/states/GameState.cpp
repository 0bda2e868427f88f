#include "flow/states/GameState.h"

#include "flow/GameFSM.h"

void GameState::Init() { myOwner = static_cast<GameFSM*>(owner); }

void GameState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  if (!isLoadingState) myOwner->IsExitting = false;
  myOwner->lastEnteredState = this;
}

void GameState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  if (!isLoadingState) myOwner->IsExitting = true;
}

bool GameState::IsEnteredAgain() const { return myOwner->LastEnteredStateIsEqualTo(*this); }

void CommonInitializationState::Init() { myOwner = static_cast<GameFSM*>(owner); }

void CommonInitializationState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  interrupted = false;
}

void CommonInitializationState::Report(bool userIsAllowedToPlay, bool saveGameOverriden) {
  if (!interrupted) myOwner->ContinueInitBoostrap(this, userIsAllowedToPlay, saveGameOverriden);
}
