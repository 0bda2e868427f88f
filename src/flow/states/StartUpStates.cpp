#include "flow/states/StartUpStates.h"

#include "core/CrashControl.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "flow/GameFSM.h"

void AndroidAskForPermissionsState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  AskForPermissionsIsDone = true;
  Report();
}

void DownloadContentState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  myOwner->IncreaseInitializationStep(false);
  Report();
}

void FinalInitCallBeforePlayingState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  if (CrashControl::Instance) CrashControl::Instance->Init();
  if (CurrentGame::hasServerTime && CurrentGame::hasServerTime())
    CurrentGame::gameData->SetVip(CurrentGame::ServerTime());
  Report();
}
