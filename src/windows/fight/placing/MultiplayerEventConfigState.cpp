#include "windows/fight/placing/MultiplayerEventConfigState.h"

#include "rules/matches/CombatManager.h"
#include "windows/common/VeltrinButton.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/placing/DifficultyBar.h"
#include "windows/fight/placing/PlacementPanel.h"

namespace HudStates {

void MultiplayerEventConfigState::Enter(const FSMParameters& parameters) {
  BasePlaceFightersState::Enter(parameters);
  panel->title->text = Words::Key(CONFIGURE_EVENT_TITLE_KEY);
  panel->difficultybar->ToggleOff();
  panel->toCombatButton->object->SetActive(false);
  panel->saveConfigButton->object->SetActive(true);
  panel->saveConfigButton->OnClickEvent.Add(this, &MultiplayerEventConfigState::SaveClicked);
  LineUpChanged();
}

void MultiplayerEventConfigState::Exit(FSMState* nextState) {
  BasePlaceFightersState::Exit(nextState);
  panel->saveConfigButton->OnClickEvent.Remove(this, &MultiplayerEventConfigState::SaveClicked);
  panel->saveConfigButton->object->SetActive(false);
  panel->toCombatButton->object->SetActive(true);
}

void MultiplayerEventConfigState::LineUpChanged() {
  bool hasDefenders = !myOwner->Combat().GetFighters(true).empty();
  panel->saveConfigButton->SetInteractable(hasDefenders);
  if (hasDefenders) OnSaveButtonActive.Raise();
}

void MultiplayerEventConfigState::SaveClicked(Object&) {
  myOwner->DisableAll();
  myOwner->Combat().UploadDefensiveConfigurationAndExit();
}

}  // namespace HudStates
