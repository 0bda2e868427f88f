/*
 * Switches the HUD's widgets as a fight goes from its intro through combat, rounds and power-ups
 * to its end, or through a replay. The states hold no data of their own: they read the director
 * through myOwner->Combat() and work on widgets that NewCombatHud holds. Not everything shown in
 * an Enter is hidden in the matching Exit. The combat panel stays until DisableAll, and
 * ReplayIdleState leaves its panel to ReplayState.
 */
#include "windows/fight/MatchStates.h"

#include "engine/world/tween.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "rules/matches/power_ups/CombatPowerUpManager.h"
#include "windows/fight/CombatToggle.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/ReplayPanel.h"
#include "windows/fight/banners/CombatModeInfo.h"
#include "windows/fight/banners/NextRoundAnimatedUI.h"
#include "windows/fight/power_ups/SelectPowerUpWindow.h"
#include "windows/fight/stage/ArenaStage.h"
#include "windows/fight/stage/intros/MatchIntro.h"

namespace HudStates {

void IntroState::Enter(const FSMParameters& parameters) {
  HudState::Enter(parameters);
  ArenaStage* stage = ArenaStage::Instance();
  // Without a stage, or on a stage without an intro, the mode is announced at once and with
  // animation; otherwise it waits for the intro to end.
  if (MatchIntro* intro = stage ? stage->Intro() : nullptr)
    intro->OnIntroEnds.Add(this, &IntroState::OnIntroEnds);
  else
    CombatModeIntro(true);
}

// Large in the middle first, then small above the arena; at once in its place after an intro of the match.
void IntroState::CombatModeIntro(bool withAnimation) {
  CombatModeInfo& mode = *myOwner->combatModeInfo;
  const MatchSnapshot& match = *myOwner->Combat().Arena.MatchSnapshot;
  mode.object->SetActive(CombatModeInfo::CanBeToggled(match));
  // Reads back the flag just set, so a match whose mode isn't to be shown stops before anything is
  // filled in or timed.
  if (!mode.object->IsActiveSelf()) return;
  mode.Initialize(match, myOwner->Combat().Arena.RoundIndex, withAnimation);
  if (!withAnimation) return mode.PlaceLogoInFinalPosition();
  mode.PlaceInMiddle();
  Timeline t(mode);
  t.Interval(CombatModeInfo::ENTER_TIME).Call([&mode] { mode.OutAnimation(); });
  // The logo changes its place between the two animations, once OutAnimation has had OUT_TIME to
  // run.
  t.Interval(CombatModeInfo::OUT_TIME).Call([&mode] {
    mode.PlaceLogoInFinalPosition();
    mode.InAnimation();
  });
}

// Subscribes here and not in Enter, which runs again for later rounds and would add the handlers
// anew. The toggle therefore also follows changes made while another state is on. The base goes
// first because it sets myOwner.
void CombatState::Init() {
  HudState::Init();
  myOwner->autoButton->OnClickEvent.Add(this, &CombatState::AutoButtonClicked);
  myOwner->Combat().OnAutoModeModified.Add(this, &CombatState::OnAutoModeModified);
}
// Only asks the director; the button changes its look when OnAutoModeModified reports back.
void CombatState::AutoButtonClicked(Object&) { myOwner->Combat().SwitchAutoMode(); }
void CombatState::OnAutoModeModified(bool enabled) { myOwner->autoButton->Get<CombatToggle>()->Toggle(enabled); }

void CombatState::Enter(const FSMParameters& parameters) {
  HudState::Enter(parameters);
  CombatManager& combat = myOwner->Combat();
  myOwner->combatModeInfo->object->SetActive(false);
  // A fight without a Match can be surrendered.
  myOwner->ToggleSurrenderButton(!combat.Match || combat.Match->canSurrender);
  // The event tells only of changes, so the toggle is brought in line with the present mode by
  // hand.
  OnAutoModeModified(combat.IsAutoModeEnabled());
  myOwner->ToggleAutoButton(true);
  myOwner->ToggleSpeedButton(true);
  myOwner->ToggleCombatPanel(true);
}
// The panel and the surrender button stay on for whatever follows.
void CombatState::Exit(FSMState* nextState) {
  HudState::Exit(nextState);
  myOwner->ToggleAutoButton(false);
  myOwner->ToggleSpeedButton(false);
}

namespace {
// Small above the arena.
void ShowMode(const NewCombatHud& hud) {
  // Unlike CombatModeIntro this runs no timeline: the logo goes straight to its final place.
  CombatModeInfo& mode = *hud.combatModeInfo;
  const Arena& arena = hud.Combat().Arena;
  mode.object->SetActive(CombatModeInfo::CanBeToggled(*arena.MatchSnapshot));
  mode.PlaceLogoInFinalPosition();
  mode.Initialize(*arena.MatchSnapshot, arena.RoundIndex, true);
}
}  // namespace

void NextRoundState::Enter(const FSMParameters& parameters) {
  HudState::Enter(parameters);
  CombatManager& combat = myOwner->Combat();
  // The director also passes through this state when the match is over; then no next round is
  // announced and no skill points are shown.
  if (!combat.nextRoundState.GameOver) {
    myOwner->nextRoundAnimatedUI->NextRoundAnimation(combat.Arena.RoundIndex);
    myOwner->ToggleSkillPoints(true);
  }
  ShowMode(*myOwner);
  // Changes only how the button looks, not the speed itself.
  myOwner->speedButton->Get<CombatToggle>()->ToggleOff();
}

void NextRoundState::Exit(FSMState* nextState) {
  HudState::Exit(nextState);
  myOwner->ToggleSkillPoints(false);
}

void SelectPowerUpState::Enter(const FSMParameters& parameters) {
  HudState::Enter(parameters);
  CombatManager& combat = myOwner->Combat();
  myOwner->ToggleSkillPoints(true);
  myOwner->ToggleHardCoins(true);
  SelectPowerUpWindow& picker = *myOwner->selectPowerUpWindow;
  picker.OnCombatButtonClicked.Add(this, &SelectPowerUpState::GoOn);
  picker.Open(*combat.Get<CombatPowerUpManager>(), combat.Arena.RoundIndex);
}
void SelectPowerUpState::Exit(FSMState* nextState) {
  HudState::Exit(nextState);
  // Pairs with the Add in Enter. Without it, one press in a later round would call GoOn several
  // times.
  myOwner->selectPowerUpWindow->OnCombatButtonClicked.Remove(this, &SelectPowerUpState::GoOn);
  myOwner->selectPowerUpWindow->Close();
  myOwner->ToggleSkillPoints(false);
  myOwner->ToggleHardCoins(false);
}
void SelectPowerUpState::GoOn() { myOwner->StartCombat(); }

// Has no Exit of its own: the panel stays open for ReplayState, which hides only its start button.
// The stored result must be loaded by now, as it is dereferenced.
void ReplayIdleState::Enter(const FSMParameters& parameters) {
  HudState::Enter(parameters);
  ReplayPanel& panel = *myOwner->replayPanel;
  panel.object->SetActive(true);
  panel.startReplay->object->SetActive(true);
  panel.ConfigurePlayerAndEnemyInfo(*myOwner->Combat().ReplayMatchResult);
  myOwner->ToggleSurrenderButton(true, "GO_BACK");
}

void ReplayState::Enter(const FSMParameters& parameters) {
  HudState::Enter(parameters);
  myOwner->ToggleSpeedButton(true);
  myOwner->replayPanel->object->SetActive(true);
  myOwner->replayPanel->startReplay->object->SetActive(false);
  myOwner->ToggleSurrenderButton(true, "GO_BACK");
}
void ReplayState::Exit(FSMState* nextState) {
  HudState::Exit(nextState);
  myOwner->ToggleSpeedButton(false);
  myOwner->replayPanel->object->SetActive(false);
}

void GameOverState::Enter(const FSMParameters& parameters) {
  HudState::Enter(parameters);
  myOwner->DisableAll();
  // DisableAll leaves the auto and speed buttons alone, so they are hidden one by one.
  myOwner->ToggleAutoButton(false);
  myOwner->ToggleSpeedButton(false);
  ShowMode(*myOwner);  // until the results are shown
}

}  // namespace HudStates
