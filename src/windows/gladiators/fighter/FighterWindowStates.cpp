/*
 * Turns the entering and leaving of states into the opening and closing of the window's pages.
 * Each Enter first lets the shared base set the back buttons, then opens its page with the fighter
 * of the entry or, without one, the window's current fighter; Exit closes that page again. The
 * main page and the growth page also store the fighter in the window, which is where a later entry
 * without one finds it.
 */
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/ui/surface.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "windows/gladiators/fighter/FighterDetailView.h"
#include "windows/gladiators/fighter/FighterEvolutionView.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/fighter/MoreInfoView.h"
#include "windows/gladiators/growth/FighterPromoteView.h"

void FighterWindow::FighterDetailState::Init() { parent = static_cast<FighterWindow*>(owner); }

void FighterWindow::FighterDetailState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  bool goesBack = given.Get<Entry>().showBackButton;
  // Sets the button on each child that has one, not just on the page about to open.
  for (Object* page : parent->object->Children())
    if (Object* back = page->Find("backBtn")) back->SetActive(goesBack);
}

FighterWindow::Gladiator FighterWindow::FighterDetailState::Fighter() const {
  Gladiator fighter = parameters.Get<Entry>().fighter;
  return fighter ? fighter : parent->CurrentFighter();
}

void FighterWindow::FighterViewState::Enter(const FSMParameters& given) {
  FighterDetailState::Enter(given);
  Gladiator fighter = Fighter();
  // Leaves before the page opens, so OnInitialize is not raised.
  if (!fighter) return parent->Close(false);  // nobody was shown yet
  parent->SetCurrentFighter(fighter);
  parent->detailPage->Open(fighter);
  OnInitialize.Raise();
}
void FighterWindow::FighterViewState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  parent->detailPage->Close();
}
// Takes the window's current fighter rather than that of the entry, so a change made through
// SetCurrentFighter shows on return.
void FighterWindow::FighterViewState::ReOpen() {
  if (parent->CurrentFighter()) parent->detailPage->Open(parent->CurrentFighter());
}

void FighterWindow::PromoteViewState::Enter(const FSMParameters& given) {
  FighterDetailState::Enter(given);
  Gladiator fighter = Fighter();
  if (!fighter) return parent->Close(false);
  parent->SetCurrentFighter(fighter);
  bool celebrates = given.Get<Entry>().levelUpAnimation, isNew = given.Get<Entry>().newFighter;
  auto level = fighter->lvlData;
  // After the step the fighter already carries its new level, so the question is put one rank and
  // one level lower: at rank 2 and metaLvl 20 it asks about rank 1 and 19.
  isPromotion = celebrates ? FighterLevels::CanPromote(level.rank - 1, level.metaLvl - 1)
                           : FighterLevels::CanPromote(level.rank, level.metaLvl);
  parent->promotePage->Get<Panel>()->title = Words::Key(isNew ? "NEW_FIGHTER" : isPromotion ? "_PROMOTE" : "LEVEL_UP");
  parent->ToggleClosing(!celebrates && !isNew);
  // Has to follow ToggleClosing, which also governs the press beside the window and would allow it
  // again.
  if (!CurrentGame::Roster().pendingSkillsToSelect.empty()) parent->ToggleCloseIfBackgroundClicked(false);
  parent->promotePage->Open(fighter, celebrates, isNew);
  ReOpen();
}
void FighterWindow::PromoteViewState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  parent->promotePage->Close();
  // Lifts the lock that a celebration set on entering; otherwise the next page could not be closed
  // either.
  parent->ToggleClosing(true);
}
void FighterWindow::PromoteViewState::ReOpen() { parent->promotePage->ReOpen(); }

void FighterWindow::MoreInfoViewState::Enter(const FSMParameters& given) {
  FighterDetailState::Enter(given);
  parent->moreInfoPage->Open(Fighter());
  ReOpen();
}
void FighterWindow::MoreInfoViewState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  parent->moreInfoPage->Close();
}
void FighterWindow::MoreInfoViewState::ReOpen() { parent->moreInfoPage->ReOpen(); }

void FighterWindow::FighterEvolutionState::Enter(const FSMParameters& given) {
  FighterDetailState::Enter(given);
  parent->evolutionPage->Open(Fighter());
}
void FighterWindow::FighterEvolutionState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  parent->evolutionPage->Close();
}
