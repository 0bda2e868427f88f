#include "tutorials/TutorialDeeds.h"

#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/ProgressRecords.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "engine/world/object.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/Merchant.h"
#include "services/GamesService.h"
#include "services/Services.h"
#include "services/SignIn.h"
#include "tutorials/FirstChoices.h"
#include "tutorials/TutorialSubjects.h"
#include "tutorials/TutorialTarget.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/fight/NewCombatHud.h"

namespace {
// To that amount, above what the stores hold if need be.
void AddNeededResources(const QevResourcesCollection::List& resources) {
  for (auto [type, quantity] : resources) {
    int missing = quantity - QevResourcesManager::Instance->GetResource(type);
    if (missing > 0) QevResourcesManager::Instance->TryAdd(type, missing, nullptr, false, false, true);
  }
}

// Once for each lesson, however often it begins.
template <class Add>
void AddOnce(const std::string& stage, Add add) {
  if (CurrentGame::Progress().tutorialStages[stage].hasAddedResources) return;
  add();
  CurrentGame::Progress().MarkTutorialStageAddedResources(stage);
  SaveSoon();
}

void Report(const std::string& achievement) {
  if (Services::Get().signIn.IsSignedIn(SignInKind::Games))
    Services::Get().games.ReportProgress(achievement, 100, nullptr);
}
}  // namespace

bool TutorialDeeds::Do(const TutorialStep& step, const std::string& stage) {
  switch (step.kind) {
    case TutorialStep::Kind::Give:
      AddOnce(stage, [&] {
        if (auto type = EnumValue<ResourceTypes>(step.what)) return AddNeededResources({{*type, step.quantity}});
        CurrentGame::City().AddStatue(step.what, uint32_t(step.quantity));
      });
      return true;
    case TutorialStep::Kind::Fund:
      if (const Building* building = CityConstruction::FindTemplate(step.what))
        AddOnce(stage, [building] {
          for (auto [type, quantity] : building->GetLevelCosts(0)) QevResourcesManager::Instance->Earn(type, quantity);
        });
      return true;
    case TutorialStep::Kind::Afford: {
      auto seen = TutorialTarget::Find(step.what, step.beside);
      if (!seen) return false;
      if (auto* price = seen->object->GetInChildren<QevMultiResourceButton>(true)) {
        AddNeededResources(price->Costs);
        SaveSoon();
      }
      return true;
    }
    case TutorialStep::Kind::Heal:
      if (CityManager::Instance)
        for (CityFighter* gladiator : CityManager::Instance->gladiators.GetAllGladiators()) gladiator->InstantHeal();
      return true;
    case TutorialStep::Kind::NoAuto:
      if (NewCombatHud::Instance) NewCombatHud::Instance->ToggleAutoButton(false);
      return true;
    case TutorialStep::Kind::Achieve:
      Report(step.what);
      return true;
    case TutorialStep::Kind::Open:
      if (const Type* window = Type::Find(step.what)) QevWindow::Of(*window).Open();
      return true;
    case TutorialStep::Kind::Name:
      FirstChoices::NameCity();
      return true;
    case TutorialStep::Kind::Dress:
      FirstChoices::DressForNothing();
      return true;
    case TutorialStep::Kind::Unbar:
      if (auto* stall = dynamic_cast<Merchant*>(TutorialSubjects::StandingBuilding(step.what)))
        stall->RemoveKeeper(1);  // once he sees it
      return true;
    default:
      return true;
  }
}
