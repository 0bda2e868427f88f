/*
 * Adds the opponent's panel to the placing of fighters in multiplayer matches. Enter shows the
 * opponent and redirects the difficulty bar to his panel, and LineUpChanged keeps powers, fame and
 * the search button in step with the team. The search button leaves this match for the next
 * opponent.
 */
#include "windows/fight/placing/MultiplayerState.h"

#include "rules/league/OpponentSearch.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/ShownPower.h"
#include "rules/matches/definitions/MultiplayerEvent.h"
#include "rules/matches/factory/MatchResults.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/placing/DifficultyBar.h"
#include "windows/fight/placing/OpponentPanel.h"
#include "windows/fight/placing/PlacementPanel.h"

namespace HudStates {

void MultiplayerState::Init() {
  PlaceFightersState::Init();
  myOwner->multiplayerParent->object->SetActive(false);
}

MultiplayerEvent* MultiplayerState::MatchEvent() const {
  // Null when the match is not a multiplayer event; then there is no search for another opponent.
  return dynamic_cast<MultiplayerEvent*>(myOwner->Combat().Match);
}

void MultiplayerState::Enter(const FSMParameters& parameters) {
  constexpr float BESIDE_OPPONENT = 178;
  OpponentPanel& opponent = *myOwner->multiplayerParent;
  panel->difficultybar->object->SetActive(false);
  // Replaces the pointer before the base state enters, so code that writes to the panel's bar
  // reaches the one beside the opponent.
  panel->difficultybar = opponent.difficultybar;
  panel->limitsAndBonuses->size.x = BESIDE_OPPONENT;
  opponent.object->SetActive(true);
  opponent.Show(*myOwner->Combat().Arena.MatchSnapshot, MatchEvent());
  ConfigureNextButton();
  PlaceFightersState::Enter(parameters);
  // The height is read after the base state has entered, so what that puts into the limits and
  // bonuses is counted.
  opponent.StandBelow(panel->limitsAndBonuses->Wanted().y);
  // Hidden until LineUpChanged finds somebody on the player's side.
  panel->difficultybar->object->SetActive(false);
}

void MultiplayerState::Exit(FSMState* nextState) {
  PlaceFightersState::Exit(nextState);
  myOwner->multiplayerParent->object->SetActive(false);
}

void MultiplayerState::LineUpChanged() {
  const CombatManager& combat = myOwner->Combat();
  bool hasTeam = !combat.GetFighters(true).empty();
  panel->difficultybar->object->SetActive(hasTeam);
  PlaceFightersState::LineUpChanged();
  const MultiplayerEvent* event = MatchEvent();
  OpponentPanel& opponent = *myOwner->multiplayerParent;
  // A revenge is tied to its opponent, so it offers no other one.
  bool canChangeEnemy = event && event->canChangeEnemy && !combat.Arena.MatchSnapshot->IsRevenge();
  // The button goes away as soon as one fighter stands and returns when the last is removed.
  opponent.nextButton->object->SetActive(canChangeEnemy && !hasTeam);
  opponent.ShowPowers(ShownPower::OfTeamAsItIs(combat, true), ShownPower::OfTeamAsItIs(combat, false));
  opponent.ShowFame(MatchResults::GetFameAtStake(combat, true), MatchResults::GetFameAtStake(combat, false));
}

// A search has its price, which is paid when somebody is found. Where searches are limited, the last one says so.
void MultiplayerState::ConfigureNextButton() {
  const MultiplayerEvent* event = MatchEvent();
  if (!event) return;
  MatchDifficulties difficulty = myOwner->Combat().Arena.MatchSnapshot->difficulty;
  const OpponentSearch& search = OpponentSearch::Instance();
  OpponentPanel& opponent = *myOwner->multiplayerParent;
  // Counts the search that the button would start: after two searches with a limit of five it
  // reads 3/5. Without a limit the text is empty.
  opponent.searches->text = event->HasOpponentSearchLimit(difficulty)
                                ? std::to_string(search.GetNewOpponentCounter() + 1) + "/" +
                                      std::to_string(event->GetOpponentSearchLimit(difficulty))
                                : "";
  QevMultiResourceButton& next = *opponent.nextButton;
  // Holds a Ref and tests it on the press, since the button may outlast the match.
  auto findNext = [combat = Ref(&myOwner->Combat())] {
    if (combat) combat->ExitAndFindNextMultiplayerEnemy();
  };
  Offer offer{.cost = event->GetCosts(MatchDifficulties::NORMAL)};
  next.Initialize(offer, "NEXT_ENEMY", findNext, "BUY_RESOURCES_TO_COMBAT");
  next.Toggle(!search.IsLastSearch());
}
}  // namespace HudStates
