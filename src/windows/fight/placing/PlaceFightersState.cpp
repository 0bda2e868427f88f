/*
 * Lets the fight begin once somebody stands on the player's side. Fighters added or removed lead
 * to LineUpChanged, which sets the button and then refreshes powers and difficulty bar. A click on
 * the button ends in the start of combat or in the choice of a power-up. Enter and Exit have to
 * stay in balance for the click handler.
 */
#include "windows/fight/placing/PlaceFightersState.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/log.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/ShownPower.h"
#include "rules/matches/factory/MatchResults.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/popups/WhyNot.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/banners/CombatModeInfo.h"
#include "windows/fight/placing/DifficultyBar.h"
#include "windows/fight/placing/PlacementPanel.h"

namespace HudStates {

void PlaceFightersState::Enter(const FSMParameters& parameters) {
  BasePlaceFightersState::Enter(parameters);
  panel->toCombatButton->OnClickEvent.Add(this, &PlaceFightersState::ToCombatClicked);
  myOwner->ToggleSkillPoints(myOwner->Combat().Arena.RoundIndex > 0);
  LineUpChanged();
  // Has to follow LineUpChanged, which shows the bar at once if a team with power is already
  // placed.
  RecalculateDifficultyBar(false);  // until the team changes
}
void PlaceFightersState::Exit(FSMState* nextState) {
  BasePlaceFightersState::Exit(nextState);
  panel->toCombatButton->OnClickEvent.Remove(this, &PlaceFightersState::ToCombatClicked);
  myOwner->ToggleSkillPoints(false);
}

void PlaceFightersState::LineUpChanged() {
  panel->toCombatButton->SetInteractable(!myOwner->Combat().GetFighters(true).empty());
  WhyNot::Say(*panel->toCombatButton, VeltrinLocalization::Get("TAP_CARD_FIRST"));
  RecalculateDifficultyBar(ShownPower::OfTeam(myOwner->Combat(), true) > 0);
}

void PlaceFightersState::RecalculateDifficultyBar(bool isSeen) {
  const CombatManager& combat = myOwner->Combat();
  int power = 0;
  // This sum feeds the multiplier only; the powers on the panel come from ShownPower.
  for (AbstractFighter* f : combat.GetFighters(true)) power += f->MyStats->GetPower(false);
  float multiplier = MatchResults::GetXpMultiplierBasedOnDifficulty(combat.GetCombatPower(), power, combat.Match);
  panel->ShowPowers(ShownPower::OfTeamAsItIs(combat, true), ShownPower::OfTeamAsItIs(combat, false));
  if (isSeen) panel->difficultybar->SetXp(MatchResults::GetXpAtStake(combat));
  panel->difficultybar->Toggle(isSeen);
  // A hidden bar gets the largest float in place of a multiplier. TeachesNothing is asked last,
  // when the bar has its new values.
  panel->difficultybar->UpdateBar(isSeen ? multiplier : std::numeric_limits<float>::max());
  myOwner->combatModeInfo->GiveWay(panel->difficultybar->TeachesNothing());
}

void PlaceFightersState::ToCombatClicked(Object&) {
  CombatManager& combat = myOwner->Combat();
  if (!combat.CanStartCombat()) return Log::Warning("Can't start combat yet. Try again a bit later");
  // A second finger may have taken the last one back while the button was still springing.
  if (combat.GetFighters(true).empty()) return;
  // Rounds count from 0, so the first one starts directly, as does a retried one. Index 1 without
  // a retry goes through selectPowerUpState first.
  if (combat.Arena.RoundIndex < 1 || combat.IsRoundRetry) return myOwner->StartCombat();
  combat.Fsm->ChangeState(&combat.selectPowerUpState);
}

}  // namespace HudStates
