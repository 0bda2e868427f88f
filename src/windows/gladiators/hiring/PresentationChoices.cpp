// The steps in which the player decides about the new gladiator.
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/files/files.h"
#include "engine/render/screen.h"
#include "rules/analytics/EventTracker.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/rewards/StatueSO.h"
#include "rules/shop/HardCoinsSavingsController.h"
#include "services/Services.h"
#include "services/Sharing.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/TextWindows.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/common/prices/QevBuySellWindow.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/fighter/FighterDetailView.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/hiring/GladiatorPresentationWindow.h"
#include "windows/gladiators/hiring/StatueOffer.h"
#include "windows/gladiators/skills/SkillSelectionWindow.h"
#include "windows/gladiators/skills/SkillsRevealController.h"

void GladiatorPresentationWindowSelectSkillState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  Offer();
}

// One after the other, where several places are open.
void GladiatorPresentationWindowSelectSkillState::Offer() {
  auto fighter = myOwner->fighterData;
  // Choices have to be generated before Find looks for one.
  FighterManager::Instance().skills.GenerateRandomSetOfSkillsToSelect(*fighter, false);
  auto choice = GladiatorSkillChoice::Find(*fighter);
  // This ends the round: with two places open, Offer runs three times, and the third finds nothing
  // and goes on.
  if (!choice) return GoOn();
  // The gladiator and the choice are copied into the callback, which runs long after this method
  // has returned.
  auto take = [this, fighter, choice = *choice](SkillScriptableObject& skill, int) {
    GladiatorSkillChoice::Take(*fighter, skill, choice);
    myOwner->skillsRevealController->ConfigSkills(fighter);
    // The next offer waits until the selection window is done with this one, since the same window
    // is opened again for it.
    myOwner->After(0, [this] { Offer(); });
  };
  QevWindow::Of<SkillSelectionWindow>().Open(choice->level, take, myOwner->skillsRevealController->Get<Rect>(),
                                             choice->skills);
}

// Handlers are added here and not in Enter, so a second visit to this step doesn't make one press
// count twice. The base call comes first because it sets myOwner.
void GladiatorPresentationWindowAddOrRetireState::Init() {
  PresentationState::Init();
  myOwner->hireFighterButton->OnClickEvent.Add(myOwner, [this](Object& o) { OnKeep(o); });
  myOwner->retireFighterButton->OnClickEvent.Add(myOwner, [this](Object& o) { OnSell(o); });
  myOwner->evolutionButton->OnClickEvent.Add(
      myOwner, [this](Object&) { QevWindow::Of<FighterWindow>().OpenEvolution(myOwner->fighterData); });
}

void GladiatorPresentationWindowAddOrRetireState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  GladiatorPresentationWindow& window = *myOwner;
  window.ShowFacts();
  // Recruits may come without a statue, and then its name is empty.
  EventTracker::GladiatorStatueOpen(*window.fighterData, window.statue ? window.statue->name : "");
  for (auto& button : {window.hireFighterButton, window.retireFighterButton, window.evolutionButton})
    button->object->SetActive(true);
  window.skillsRevealController->Initialize(window.fighterData);
  // There is no second opening without a statue, with one marked equipedStatue, or when it was
  // switched off for this showing.
  bool canOpenAgain = window.statue && !window.statue->equipedStatue && !window.m_openAgainButtonDisabled;
  window.reopenButton->object->SetActive(canOpenAgain);
  if (canOpenAgain)  // the question names who leaves
    window.reopenButton->Initialize(
        GladiatorWords::GetGladiatorName(*window.fighterData),
        [statue = window.statue, fighter = window.fighterData] { return StatueOffer::OfferAnother(*statue, *fighter); },
        [this] { OnOpenAgain(); }, "OPEN_STATUE_AGAIN_BUTTON");
}

// Takes back what Enter showed, also when Close ends the step early.
void GladiatorPresentationWindowAddOrRetireState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  myOwner->Hide({myOwner->hireFighterButton->object, myOwner->retireFighterButton->object,
                 myOwner->evolutionButton->object, myOwner->reopenButton->object});
  myOwner->skillsRevealController->ToggleRevealButtons(false);
}

// No longer waiting and at home, in one save.
void GladiatorPresentationWindowAddOrRetireState::OnKeep(Object&) {
  CurrentGame::Roster().RemovePendingFighterToHire();
  GladiatorCity::Get().AddGladiator(myOwner->fighterData);
  // Close reads this at the end of the steps and then opens the gladiator's own window.
  myOwner->isKept = true;
  GoOn();
}

void GladiatorPresentationWindowAddOrRetireState::OnSell(Object&) {
  const FighterData& fighter = *myOwner->fighterData;
  Offer sale = GladiatorCity::OfferSale(fighter);
  // A refused sale is explained at once, and the player never gets to the question.
  if (sale.refusal) return ErrorMessageManager::Tell(sale.refusal);
  QevBuySellWindow::Instance().Open(
      VeltrinLocalization::Get("SELL_GLADIATOR"),
      VeltrinLocalization::Get("SELL_GLADIATOR_DESCRITIPTION", {GladiatorWords::GetGladiatorName(fighter)}), sale,
      [this] {
        // A sale that fails leaves the window open with its recruit, who can still be kept.
        if (!GladiatorCity::Get().SellRecruit(myOwner->fighterData)) return;
        // Has to be set before Close, which decides by it whether to return to the statues.
        myOwner->fighterSold = true;
        myOwner->Close(true);
      });
}

// Another one of the same statue in its place. Nobody comes whom the player can't pay, and nobody pays when nobody
// comes.
void GladiatorPresentationWindowAddOrRetireState::OnOpenAgain() {
  GladiatorPresentationWindow& window = *myOwner;
  const StatueSO* statue = window.statue;
  // Worked out again at the press, because the button's offer may be older than the player's
  // purse.
  Offer another = StatueOffer::OfferAnother(*statue, *window.fighterData);
  // The roll comes before the payment: when it yields nobody, the method ends and nothing has been
  // taken.
  auto next = another.CanBeTaken() ? StatueOffer::Roll(*statue) : nullptr;
  if (!next) return;
  another.Take("Open statue again", [&] {
    // The savings, where there are any, grow by the price of the gladiator who leaves. This and
    // the id below must be read before Close empties fighterData.
    if (auto* savings = HardCoinsSavingsController::Instance.Get())
      savings->AddHardCoins(FighterClasses::GetFighterPrice(*window.fighterData, true).front().quantity);
    CurrentGame::Roster().RemovePendingSkills(window.fighterData->id);
    // With the recruit neither kept nor sold, Close opens no window after itself, and the steps
    // can start over.
    window.Close(false);
    // The offer has been paid already, so no statue is used up. Open puts the new recruit in the
    // waiting place of the old one.
    window.Open(next, false, statue, false, false);
  });
}

void GladiatorPresentationWindowSelectNameState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  auto& entry = QevWindow::Of<WriteTextWindow>();
  entry.Open(myOwner->fighterData->name, "NAME_FIGHTER_TITLE", FighterLevels::FIGHTER_NAME_MAX_LENGH, nullptr,
             {myOwner->fighterNameLabel});
  entry.OnWriteNameEnd.Add(this, &GladiatorPresentationWindowSelectNameState::OnNameWritten);
}

void GladiatorPresentationWindowSelectNameState::OnNameWritten(const std::string& name) {
  // The text window is shared. A listener left there would also catch names written for something
  // else.
  QevWindow::Of<WriteTextWindow>().OnWriteNameEnd.Remove(this,
                                                         &GladiatorPresentationWindowSelectNameState::OnNameWritten);
  // The presentation may have been closed while the name was being written.
  if (!myOwner->fighterData) return;
  FighterDetailView::Rename(*myOwner->fighterData, name);
  GoOn();
}

void GladiatorPresentationWindowShowOffState::Init() {
  PresentationState::Init();
  myOwner->exitButton->OnClickEvent.Add(myOwner, [this](Object&) { myOwner->Close(true); });
  myOwner->shareButton->OnClickEvent.Add(myOwner, [this](Object&) { myOwner->StartRoutine(Share()); });
}

void GladiatorPresentationWindowShowOffState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  myOwner->ShowFacts();
  myOwner->skillsRevealController->Initialize(myOwner->fighterData);
  // After the first part the model is usually there; whoever comes straight to this step needs one
  // built.
  if (!myOwner->cityFighter) myOwner->ShowModel();
  myOwner->exitButton->object->SetActive(true);
  myOwner->shareButton->object->SetActive(Services::Exist());
}

void GladiatorPresentationWindowShowOffState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  myOwner->Hide({myOwner->exitButton->object, myOwner->shareButton->object});
  myOwner->skillsRevealController->ToggleRevealButtons(false);
}

// Nothing but the gladiator is on the picture.
Routine GladiatorPresentationWindowShowOffState::Share() {
  constexpr float SETTLES = 1;
  // The buttons vanish first, and the wait gives the screen time to be drawn without them before
  // it is read.
  myOwner->Hide({myOwner->exitButton->object, myOwner->shareButton->object});
  myOwner->skillsRevealController->ToggleRevealButtons(false);
  co_await Seconds(SETTLES);
  std::string picture = Files::DataFolder() + "/gladiator.png";
  // Without a screen, or when the file can't be written, sharing goes ahead with an empty picture
  // path.
  bool isTaken = Screen::Get() && Screen::Get()->Read().WritePng(picture);
  Services::Get().sharing.Share("Carvalon", isTaken ? picture : "", {});
  co_await Seconds(SETTLES);
  myOwner->exitButton->object->SetActive(true);
  myOwner->skillsRevealController->Initialize(myOwner->fighterData);
}
