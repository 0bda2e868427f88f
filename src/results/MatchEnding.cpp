#include "results/MatchEnding.h"

#include "matches/CombatManager.h"
#include "results/EndGameWindow.h"

DESCRIBE(MatchEnding) { type.Base<Component>(); }

void MatchEnding::OnCreate() {
  CombatManager* combat = CombatManager::Instance;
  if (!combat) return;
  combat->OnShowingResults.Add(this, &MatchEnding::OnShowingResults);
  combat->OnShowingChest.Add(this, &MatchEnding::OnShowingChest);
}

void MatchEnding::OnShowingResults() {
  CombatManager& combat = *CombatManager::Instance;
  QevWindow::Of<EndGameWindow>().Open(combat.MatchResults, combat.IsReplayAvailable());
}

void MatchEnding::OnShowingChest() { CombatManager::Instance->Exit(EXIT_REASON::MATCH_ENDED); }
