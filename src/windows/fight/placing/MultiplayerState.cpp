#include "windows/fight/placing/MultiplayerState.h"

#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/MultiplayerEvent.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/placing/OpponentPanel.h"

namespace HudStates {

void MultiplayerState::Init() {
  PlaceFightersState::Init();
  myOwner->multiplayerParent->object->SetActive(false);
}

void MultiplayerState::Enter(const FSMParameters& parameters) {
  OpponentPanel& opponent = *myOwner->multiplayerParent;
  opponent.object->SetActive(true);
  opponent.Show(*myOwner->Combat().MatchSnapshot);
  opponent.nextButton->OnClickEvent.Add(this, &MultiplayerState::NextClicked);
  PlaceFightersState::Enter(parameters);
}

void MultiplayerState::Exit(FSMState* nextState) {
  PlaceFightersState::Exit(nextState);
  myOwner->multiplayerParent->nextButton->OnClickEvent.Remove(this, &MultiplayerState::NextClicked);
  myOwner->multiplayerParent->object->SetActive(false);
}

void MultiplayerState::LineUpChanged() {
  PlaceFightersState::LineUpChanged();
  const CombatManager& combat = myOwner->Combat();
  bool canChangeEnemy = dynamic_cast<const MultiplayerEvent*>(combat.Match) && !combat.MatchSnapshot->IsRevenge();
  myOwner->multiplayerParent->nextButton->object->SetActive(canChangeEnemy && combat.GetFighters(true).empty());
}

void MultiplayerState::NextClicked(Object&) { myOwner->Combat().ExitAndFindNextMultiplayerEnemy(); }

}  // namespace HudStates
