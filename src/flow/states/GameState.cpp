/*
 * Holds what the two kinds of state have in common: those in which the player is somewhere, and
 * the steps of the start-up. The first kind records itself as lastEnteredState and the second
 * doesn't, so a state that is entered again after a start-up still finds itself there. Steps hand
 * their result to startUp through Report.
 */
#include "flow/states/GameState.h"

#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserLocalData.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"

void GameState::Init() { myOwner = static_cast<GameFSM*>(owner); }

void GameState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  // IsExitting stays true through a loading state, from leaving one place until the next one is
  // entered.
  if (!isLoadingState) myOwner->IsExitting = false;
  myOwner->lastEnteredState = this;
}

void GameState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  if (!isLoadingState) myOwner->IsExitting = true;
}

// Has to be asked before GameState::Enter, which records this state and would turn the answer into
// yes.
bool GameState::IsEnteredAgain() const { return myOwner->LastEnteredStateIsEqualTo(*this); }

void GameState::ShowScene(const UserInfo& whose) {
  SceneSignals::SceneInitialized.Raise(whose);
  SceneOperations::EndLoadingScreen();
}

void GameState::PlayMusic(const std::string& piece) {
  SoundManager& sound = *SoundManager::Instance();
  bool isOn = CurrentGame::userSaveGame && CurrentGame::userSaveGame->music;
  // Music that is switched off is still started, at volume 0.
  sound.SetMusicVolume(isOn ? sound.defaultMusicVolume : 0);
  if (!piece.empty()) sound.PlayMusic(AssetRef<SoundClip>(piece));
}

void CommonInitializationState::Init() { myOwner = static_cast<GameFSM*>(owner); }

void CommonInitializationState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  interrupted = false;
}

// Whoever goes elsewhere meanwhile gets there first.
void CommonInitializationState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  if (nextState == &myOwner->loadingState && !myOwner->startUp.IsInitializationDone) myOwner->startUp.Interrupt();
}

void CommonInitializationState::Report(bool userIsAllowedToPlay, bool saveGameOverriden) {
  // Interrupt sets the flag and Enter clears it, so the late end of an interrupted step can't push
  // the start-up on.
  if (!interrupted) myOwner->startUp.ContinueInitBoostrap(this, userIsAllowedToPlay, saveGameOverriden);
}
