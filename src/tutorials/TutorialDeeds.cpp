/*
 * Runs the deeds that a lesson's steps name. Do looks a step's word up in the same table that
 * Knows asks, so an entry there is both known and runnable. The two deeds that hand out resources,
 * "give" and "fund", share a mark in the player's progress, which keeps a lesson begun again from
 * paying twice. Afford uses neither table nor mark: it tops the stores up to a price found on the
 * screen.
 */
#include "tutorials/TutorialDeeds.h"

#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/ProgressRecords.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "engine/world/object.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/Merchant.h"
#include "rules/rewards/StatueSO.h"
#include "services/GamesService.h"
#include "services/Services.h"
#include "services/SignIn.h"
#include "tutorials/FirstChoices.h"
#include "tutorials/TutorialSubjects.h"
#include "tutorials/TutorialTarget.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/gladiators/hiring/GladiatorsHiringWindow.h"
#include "windows/gladiators/hiring/RecruitsAtTheGate.h"

namespace {
// To that amount, above what the stores hold if need be.
void AddNeededResources(const QevResourcesCollection::List& resources) {
  for (auto [type, quantity] : resources) {
    // With 100 wanted and 30 in store, 70 are added; with 100 or more in store, nothing is.
    int missing = quantity - QevResourcesManager::Instance->GetResource(type);
    if (missing > 0) QevResourcesManager::Instance->TryAdd(type, missing, nullptr, false, false, true);
  }
}

// Once for each lesson, however often it begins.
template <class Add>
void AddOnce(const std::string& stage, Add add) {
  // The mark belongs to the lesson, not the step: after one "give" or "fund" has paid, another in
  // that lesson adds nothing.
  if (CurrentGame::Progress().tutorialStages[stage].hasAddedResources) return;
  add();
  CurrentGame::Progress().MarkTutorialStageAddedResources(stage);
  SaveSoon();
}

void Report(const std::string& achievement) {
  if (Services::Get().signIn.IsSignedIn(SignInKind::Games))
    Services::Get().games.ReportProgress(achievement, 100, nullptr);
}

// Where statues are opened next, one that the player has is in the middle.
void ShowOwnedStatue() {
  auto& window = QevWindow::Of<GladiatorsHiringWindow>();
  // Dropping the handler of an earlier call keeps a repeated deed from adding a second one.
  window.OnInitialize.RemoveAll(&window);
  window.OnInitialize.Add(&window, [&window] {
    window.OnInitialize.RemoveAll(&window);
    const auto kinds = StatueOffer::GetStatues();
    auto isOwned = [](const StatueSO* kind) { return StatueOffer::Of(*kind).owned > 0; };
    // The distance from the start is the index: if the third kind is the first owned, it is 2.
    window.OnScrollChangeIndex(int(std::find_if(kinds.begin(), kinds.end(), isOwned) - kinds.begin()));
  });
}

using Deed = void (*)(const TutorialStep&, const std::string& lesson);
const std::map<std::string_view, Deed> DEEDS = {
    {"give",
     [](auto& step, auto& lesson) {
       if (auto type = EnumValue<ResourceTypes>(step.what))
         AddOnce(lesson, [&] { AddNeededResources({{*type, step.quantity}}); });
     }},
    {"fund",
     [](auto& step, auto& lesson) {
       if (const Building* building = CityConstruction::FindTemplate(step.what))
         AddOnce(lesson, [building] {
           // The whole cost of level 0 is paid out, whatever the stores hold, unlike "give", which
           // only fills up.
           for (auto [type, quantity] : building->GetLevelCosts(0)) QevResourcesManager::Instance->Earn(type, quantity);
         });
     }},
    {"heal",
     [](auto&, auto&) {
       if (CityManager::Instance)
         for (CityFighter* fighter : CityManager::Instance->gladiators.GetAllFighters()) fighter->InstantHeal();
     }},
    {"noAuto",
     [](auto&, auto&) {
       if (NewCombatHud::Instance) NewCombatHud::Instance->DisableAutoButton();
     }},
    {"achieve", [](auto& step, auto&) { Report(step.what); }},
    {"open",
     [](auto& step, auto&) {
       if (const Type* window = Type::Find(step.what)) QevWindow::Of(*window).Open();
     }},
    {"close", [](auto&, auto&) { QevWindow::CloseAll(); }},
    {"name", [](auto&, auto&) { FirstChoices::NameCity(); }},
    {"recruit",
     [](auto& step, auto&) {
       const StatueSO* statue = Assets::Load<StatueSO>("Statues/" + step.what);
       // Without such a statue PresentWaiting isn't even asked; with one, it is presented only if
       // that returns false.
       if (statue && !RecruitsAtTheGate::PresentWaiting()) RecruitsAtTheGate::Present(*statue);
     }},
    {"statue", [](auto&, auto&) { ShowOwnedStatue(); }},
    {"dress", [](auto&, auto&) { FirstChoices::DressForNothing(); }},
    {"unbar",
     [](auto& step, auto&) {
       TutorialSubjects::FlyTo(step);
       // The cast gives null for any other building, and then only the flight happens.
       if (auto* stall = dynamic_cast<Merchant*>(TutorialSubjects::StandingBuilding(step.what)))
         stall->RemoveKeeper(1);  // once he sees it
     }},
};
}  // namespace

bool TutorialDeeds::Knows(const std::string& deed) { return DEEDS.contains(deed); }

// The lookup throws for a word that isn't in the table, so ask Knows first.
void TutorialDeeds::Do(const TutorialStep& step, const std::string& lesson) { DEEDS.at(step.word)(step, lesson); }

bool TutorialDeeds::Afford(const TutorialStep& step) {
  auto seen = TutorialTarget::Find(step.what, step.beside);
  if (auto* price = seen ? seen->object->GetInChildren<QevMultiResourceButton>(true) : nullptr) {
    AddNeededResources(price->Costs);
    SaveSoon();
  }
  // Being found is enough, even with no price button inside.
  return seen.has_value();
}
