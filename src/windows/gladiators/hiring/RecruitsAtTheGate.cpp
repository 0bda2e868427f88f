/*
 * Leads newcomers to the presentation window while the city is open. OnStart hooks into statues,
 * hero unlocks and finished level-ups, and starts a repeated look for a recruit who still waits.
 * Statues and the waiting recruit share one place: Present gives up while it is taken, and
 * PresentWaiting shows who stands there. The badge at the end counts the statues that could be
 * opened.
 */
#include "windows/gladiators/hiring/RecruitsAtTheGate.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/city/CityManager.h"
#include "rules/city/levels/TrainingLevelUpTraskProperty.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "rules/rewards/GroupUnlockStatueSO.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/hiring/GladiatorPresentationWindow.h"
#include "windows/gladiators/hiring/StatueOffer.h"

DESCRIBE(RecruitsAtTheGate) { type.Base<Component>(); }
DESCRIBE(StatuesBadge) { type.Base<CountingBadge>(); }

void RecruitsAtTheGate::OnStart() {
  // The Ref turns false with this component, so the answer doesn't depend on a dangling pointer.
  // Spectators count as not being in the city.
  StatueOpenedInCity::isInCity = [self = Ref(this)] { return bool(self) && !CurrentGame::isSpectator; };
  StatueOpenedInCity::presentNewGladiator = [](const StatueSO& statue) {
    if (!Present(statue)) StatueOffer::Add(statue);  // it keeps
  };
  HeroFigtherSO::OnUnlocked.Add(this, &RecruitsAtTheGate::PresentHero);
  TrainingLevelUpTraskProperty::OnLevelUpDone.Add(this, &RecruitsAtTheGate::Celebrate);
  constexpr float LOOKS = 1;  // the city is seen first
  After(LOOKS, [this] {
    Every(LOOKS, [] {
      CityManager* city = CityManager::Instance;
      // Also false while there is no city, because the null check comes first. A player who has
      // something selected isn't interrupted; the next look tries again.
      const bool isIdle = city && city->selection.Fsm->GetCurrentState() == &city->selection.idleState;
      if (isIdle && QevWindow::IsPlayerFree() && !FighterSurroundings::IsTutorialActive()) PresentWaiting();
    });
  });
}
void RecruitsAtTheGate::OnDestroy() { StatueOpenedInCity::isInCity = nullptr; }

void RecruitsAtTheGate::PresentHero(const std::shared_ptr<FighterData>& hero) {
  QevWindow::CloseAll();
  // The last flag is true for heroes alone; the two other calls in this file pass false.
  QevWindow::Of<GladiatorPresentationWindow>().Open(hero, false, nullptr, false, true);
}

// The promotion's page does it itself where it is open.
void RecruitsAtTheGate::Celebrate(const std::shared_ptr<FighterData>& grown) {
  auto& window = QevWindow::Of<FighterWindow>();
  if (!window.IsSeen()) window.OpenPromoteFighter(grown, true, false);
}

bool RecruitsAtTheGate::Present(const StatueSO& statue) {
  // Nobody is rolled while another recruit waits. Both that and an empty roll end in false, before
  // any window is closed, and OnStart then puts the statue among the owned ones.
  auto recruit = CurrentGame::gameData->ThereIsAPendingFighterToHire() ? nullptr : StatueOffer::Roll(statue);
  if (!recruit) return false;
  QevWindow::CloseAll();
  QevWindow::Of<GladiatorPresentationWindow>().Open(recruit, false, &statue, false, false);
  return true;
}

bool RecruitsAtTheGate::PresentWaiting() {
  GameData* game = CurrentGame::gameData.get();
  if (!game || CurrentGame::isSpectator || !game->ThereIsAPendingFighterToHire()) return false;
  QevWindow::CloseAll();
  // No statue is handed over here, unlike in Present: the game is asked for the recruit only.
  QevWindow::Of<GladiatorPresentationWindow>().Open(game->GetPendingFighterToHire(), false, nullptr, false, false);
  return true;
}

int StatuesBadge::Count() const {
  // Without a free bed no statue can be opened, so the badge shows 0 however many there are.
  // Otherwise 2 of one kind and 3 of another make 5.
  if (GladiatorCity::Get().WhyNoBed()) return 0;
  int count = 0;
  for (auto* statue : StatueOffer::GetStatues()) count += StatueOffer::Of(*statue).owned;
  return count;
}
