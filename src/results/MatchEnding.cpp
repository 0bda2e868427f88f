#include "results/MatchEnding.h"

#include "engine/input/input.h"
#include "engine/ui/motion.h"
#include "matches/CombatManager.h"
#include "results/CombatChestRewardsWindow.h"
#include "results/EndGameWindow.h"

DESCRIBE(MatchEnding) {
  type.Base<Component>();
  FIELDS(chestPositionAnchorTag, chestPrefab, tapToOpen);
}

void MatchEnding::OnCreate() {
  tapToOpen->object->SetActive(false);
  CombatManager* combat = CombatManager::Instance;
  if (!combat) return;
  combat->OnShowingResults.Add(this, &MatchEnding::OnShowingResults);
  combat->OnShowingChest.Add(this, &MatchEnding::OnShowingChest);
}

void MatchEnding::OnShowingResults() {
  CombatManager& combat = *CombatManager::Instance;
  QevWindow::Of<EndGameWindow>().Open(combat.MatchResults, combat.IsReplayAvailable());
}

void MatchEnding::OnShowingChest() {
  Object* place = World::Get().FindByTag(chestPositionAnchorTag);
  const Object* original = Assets::Template(chestPrefab);
  if (!place || !original) return ShowRewards();
  Object& chest = World::Get().Instantiate(*original, place->Position(), place->Rotation());
  singleChest = chest.Get<ChestController>();
  singleChest->OnChestOpened.Add(this, &MatchEnding::OnChestOpened);
  tapToOpen->object->SetActive(true);
  Motion::Fade(*tapToOpen, 0, 0.3f).From().Delay(0.8f);
}

// A tap anywhere will do.
void MatchEnding::OnFrame() {
  if (singleChest && Input::Get().WasPressed(GetClock())) singleChest->Tap();
}

void MatchEnding::OnChestOpened(ChestController&) {
  constexpr float LOOKS_INSIDE = 0.7f;
  tapToOpen->object->SetActive(false);
  After(LOOKS_INSIDE, [this] { ShowRewards(); });
}

void MatchEnding::ShowRewards() {
  QevWindow::Of<CombatChestRewardsWindow>().Open(*CombatManager::Instance->MatchResults);
}
