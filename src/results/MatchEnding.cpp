/*
 * Takes the fight's HUD through the end of a match, driven by events of CombatManager. Showing the
 * results opens their window; showing the chest places one in the world, which waits for a tap.
 * Once it has opened, the rewards window follows with the same MatchResults.
 */
#include "results/MatchEnding.h"

#include "combat_hud/fight/FighterWidgets.h"
#include "core/effects/ParticleSystemManager.h"
#include "engine/input/input.h"
#include "engine/ui/motion.h"
#include "matches/CombatManager.h"
#include "results/CombatChestRewardsWindow.h"
#include "results/EndGameWindow.h"

DESCRIBE(MatchEnding) {
  type.Base<Component>();
  FIELDS(chestPositionAnchorTag, chestPrefab, levelUpParticles, tapToOpen);
}

void MatchEnding::OnCreate() {
  tapToOpen->object->SetActive(false);
  CombatManager* combat = CombatManager::Instance;
  // Without a match nothing is subscribed, which the handlers rely on: they use the CombatManager
  // without asking whether there is one.
  if (!combat) return;
  combat->OnShowingResults.Add(this, &MatchEnding::OnShowingResults);
  combat->OnShowingChest.Add(this, &MatchEnding::OnShowingChest);
  EndGameFighterInfo::OnLevelUp.Add(this, &MatchEnding::OnLevelUp);
}

void MatchEnding::OnShowingResults() {
  CombatManager& combat = *CombatManager::Instance;
  if (auto* widgets = World::Get().Find<FighterWidgets>()) widgets->ToggleMarkers(false);
  QevWindow::Of<EndGameWindow>().Open(combat.MatchResults, combat.IsReplayAvailable());
}

void MatchEnding::OnLevelUp(const std::string& fighterId) {
  CombatManager& combat = *CombatManager::Instance;
  AbstractFighter* fighter = combat.GetFighter(fighterId, false);
  // The id may belong to nobody in this fight; then there is no place for the particles.
  if (!fighter) return;
  ParticleSystemManager::Instance()->Emit(levelUpParticles, fighter->object->Position());
  // Particles appear after a defeat too, but the gesture is for winners.
  if (combat.showingResultsState.HasWon()) fighter->MyAnimator->SetTrigger("doLevelUp");
}

void MatchEnding::OnShowingChest() {
  Object* place = World::Get().FindByTag(chestPositionAnchorTag);
  const Object* original = Assets::Template(chestPrefab);
  // Without a place or a chest to put there he goes straight to the rewards, rather than waiting
  // for a tap that could open nothing.
  if (!place || !original) return ShowRewards();
  Object& chest = World::Get().Instantiate(*original, place->Position(), place->Rotation());
  singleChest = chest.Get<ChestController>();
  singleChest->OnChestOpened.Add(this, &MatchEnding::OnChestOpened);
  tapToOpen->object->SetActive(true);
  // The hint starts to fade in after 0.8 seconds and is done at 1.1.
  Motion::Fade(*tapToOpen, 0, 0.3f).From().Delay(0.8f);
}

// A tap anywhere will do.
void MatchEnding::OnFrame() {
  if (singleChest && Input::Get().WasPressed(GetClock())) singleChest->Tap();
}

void MatchEnding::OnChestOpened(ChestController&) {
  constexpr float LOOKS_INSIDE = 0.7f;
  tapToOpen->object->SetActive(false);
  // The pause leaves the open chest in view for 0.7 seconds before the window opens.
  After(LOOKS_INSIDE, [this] { ShowRewards(); });
}

void MatchEnding::ShowRewards() {
  QevWindow::Of<CombatChestRewardsWindow>().Open(*CombatManager::Instance->MatchResults);
}
