/*
 * Offers the paid step from looking around to placing fighters. Enter shows a button with the
 * costs from the match snapshot, and a press that can be afforded ends ExploreMode and goes to
 * PlaceFightersState.
 */
#include "windows/fight/placing/ExploringState.h"

#include "rules/matches/CombatManager.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/placing/PlaceFightersState.h"

namespace HudStates {

void ExploringState::Init() {
  HudState::Init();
  myOwner->toCombatButtonWithCosts->object->SetActive(false);
}

void ExploringState::Enter(const FSMParameters& parameters) {
  HudState::Enter(parameters);
  QevMultiResourceButton& button = *myOwner->toCombatButtonWithCosts;
  button.object->SetActive(true);
  button.Initialize(
      myOwner->Combat().Arena.MatchSnapshot->costs, 0, [this](bool affordable) { HandlePressed(affordable); },
      "TO_COMBAT");
  myOwner->ToggleSurrenderButton(true, "LEAVE_FIGHT");
}

void ExploringState::Exit(FSMState* nextState) {
  HudState::Exit(nextState);
  myOwner->toCombatButtonWithCosts->object->SetActive(false);
}

void ExploringState::HandlePressed(bool affordable) {
  bool& explores = myOwner->Combat().ExploreMode;
  // A second press finds the mode already ended and does nothing.
  if (!explores) return;
  // Checked before the flag is cleared, so the player goes on exploring and can press again.
  if (!affordable) return CombatFeedback::ShowError.Raise("NEED_RESOURCES_COMBAT_ERROR");
  explores = false;
  myOwner->GoTo<PlaceFightersState>();
}

}  // namespace HudStates
