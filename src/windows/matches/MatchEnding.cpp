/*
 * Leads from the last blow to the rewards by listening to the combat's events. Results open the
 * end window once the camera has had its time; later the combat asks for a single chest or for
 * several. A single chest waits for a tap, opens, and then gives way to the rewards window.
 * Several chests are set down row by row and handed to their controller, whose window takes over.
 */
#include "windows/matches/MatchEnding.h"

#include "core/effects/ParticleSystemManager.h"
#include "engine/input/input.h"
#include "engine/ui/motion.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MatchRewards.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/banners/CombatModeInfo.h"
#include "windows/fight/playing/FighterWidgets.h"
#include "windows/fight/stage/camera/CombatDebugCamera.h"
#include "windows/matches/CombatChestRewardsWindow.h"
#include "windows/matches/EndGameWindow.h"
#include "windows/matches/multi_chests/MultiChestsAnchors.h"
#include "windows/matches/multi_chests/MultiChestsRewardsWindow.h"

DESCRIBE(MatchEnding) {
  type.Base<Component>();
  FIELDS(chestPositionAnchorTag, chestPrefab, levelUpParticles, tapToOpen);
}

namespace {
constexpr float CAMERA_IS_NEAR = 1.4f;  // then the chests fall
}

void MatchEnding::OnCreate() {
  tapToOpen->object->SetActive(false);
  CombatManager* combat = CombatManager::Instance;
  // Without a combat nothing is subscribed, and the component stays idle with its hint hidden.
  if (!combat) return;
  combat->Arena.OnShowingResults.Add(this, &MatchEnding::OnShowingResults);
  combat->OnShowingChest.Add(this, [this] { After(CAMERA_IS_NEAR, [this] { ShowChest(); }); });
  combat->OnShowingMultiChests.Add(this, &MatchEnding::OnShowingMultiChests);
  EndGameFighterInfo::OnLevelUp.Add(this, &MatchEnding::OnLevelUp);
}

// The window waits for the camera.
void MatchEnding::OnShowingResults() {
  if (auto* widgets = World::Get().Find<FighterWidgets>()) widgets->ToggleMarkers(false);
  CombatDebugCamera* camera = CombatDebugCamera::Main();
  // With no camera the wait is zero. The delayed action captures nothing and looks the combat up
  // again, because it may have ended in the meantime.
  After(camera ? camera->showingResultsState.animationTime : 0, [] {
    CombatManager* combat = CombatManager::Instance;
    if (!combat) return;
    if (NewCombatHud* hud = NewCombatHud::Instance) hud->combatModeInfo->object->SetActive(false);
    QevWindow::Of<EndGameWindow>().Open(combat->MatchResults, combat->IsReplayAvailable());
  });
}

void MatchEnding::OnLevelUp(const std::string& fighterId) {
  CombatManager& combat = *CombatManager::Instance;
  AbstractFighter* fighter = combat.GetFighter(fighterId, false);
  if (!fighter) return;
  ParticleSystemManager::Instance()->Emit(levelUpParticles, fighter->object->Position());
  // The confetti marks a new level after a defeat too, but the gesture is kept for a victory.
  if (combat.showingResultsState.HasWon()) fighter->MyAnimator->SetTrigger("doLevelUp");
}

// A row after the other.
Routine MatchEnding::ShowMultiChests() {
  constexpr float BETWEEN_ROWS = 0.3f;
  co_await Seconds(CAMERA_IS_NEAR);
  std::vector<Ref<ChestController>> chests;
  const Object* original = Assets::Template(chestPrefab);
  auto* anchors = World::Get().Find<MultiChestsAnchors>();
  // If the prefab or the anchors can't be found, no row is laid, and the window below still opens,
  // with an empty set of chests.
  for (size_t row = 0; original && anchors && row < anchors->rows.size(); ++row) {
    for (auto& place : anchors->rows[row].columns) chests.push_back(PlaceChest(*original, *place));
    co_await Seconds(BETWEEN_ROWS);
  }
  MultiChestsController& controller = MultiChestsController::Instance();
  // Handed over before the window opens, since the window is given this same controller.
  controller.SetChests(std::move(chests));
  QevWindow::Of<MultiChestsRewardsWindow>().Open(controller);
}

// It opens only for a key.
ChestController* MatchEnding::PlaceChest(const Object& original, Object& place) {
  ChestController* chest = World::Get().Instantiate(original, &place).Get<ChestController>();
  // Set up straight after creation, before the chest has landed. The handler belongs to the chest
  // itself, so it needs nothing from this component.
  chest->openAutomatically = false;
  chest->idleSound = {};
  chest->Animator()->SetBool("enableWait", true);
  chest->OnChestHitGround.Add(chest, [](ChestController& landed) { landed.ToggleCanBeOpened(false); });
  return chest;
}

void MatchEnding::ShowChest() {
  Object* place = World::Get().FindByTag(chestPositionAnchorTag);
  // The rewards may name a chest of their own; an empty path falls back to the default prefab.
  std::string itsOwn = MatchRewards::GetLoadedRandomRewards(*CombatManager::Instance->MatchResults)->chestPath;
  const Object* original = Assets::Template(itsOwn.empty() ? chestPrefab : itsOwn);
  // A missing anchor or prefab must not cost the player the rewards, so their window opens without
  // a chest.
  if (!place || !original) return ShowRewards();
  Object& chest = World::Get().Instantiate(*original, place->Position(), place->Rotation());
  // From here on OnFrame passes presses to the chest. Several chests never set this, so a tap
  // anywhere does not open them.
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
  // Leaves 0.7 seconds to see the open chest before the window covers it.
  After(LOOKS_INSIDE, [this] { ShowRewards(); });
}

void MatchEnding::ShowRewards() {
  QevWindow::Of<CombatChestRewardsWindow>().Open(*CombatManager::Instance->MatchResults);
}
