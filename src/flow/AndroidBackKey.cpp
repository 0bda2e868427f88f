/*
 * Turns a press of the back key into one action. The uppermost window closes; without one, the
 * city asks whether to leave, the map leads home and a fight goes to the surrender button. During
 * a tutorial or a transition between scenes a press does nothing.
 */
#include "flow/AndroidBackKey.h"

#include "engine/input/input.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/matches/CombatManager.h"
#include "rules/shop/ShopManager.h"
#include "services/Device.h"
#include "services/Services.h"
#include "windows/common/popups/YesNoWindow.h"
#include "windows/fight/SurrenderButton.h"
#include "windows/shop/ShopWindow.h"

DESCRIBE(AndroidBackKey) { type.Base<Component>(); }

void AndroidBackKey::OnLateFrame() {
  if (Input::Get().Take(GetClock(), Key::Back)) OnBackKeyPush();
}

void AndroidBackKey::OnBackKeyPush() {
  GameFSM* game = GameFSM::Instance;
  // GameFSM makes its fsm only after the splash delay, so it is tested before the states are
  // compared.
  if (!game || !game->fsm || GameFSM::IsTutorialActive() || SceneOperations::IsTransitionAcitve()) return;
  QevWindow* window = QevWindow::GetUppermost();
  const ShopManager* shop = ShopManager::Instance;
  // Holds back the key only while the shop is open.
  if (shop && shop->PendingTransactions() && QevWindow::Of<ShopWindow>().IsOpened()) return;  // the store has the word
  if (window)
    window->TryToClose();
  else if (game->fsm->GetCurrentState() == &game->cityState)
    AskToLeave();
  else if (game->fsm->GetCurrentState() == &game->mapState)
    SceneOperations::GoToCityScene();
  else if (game->fsm->GetCurrentState() == &game->combatState)
    LeaveFight();
}

void AndroidBackKey::LeaveFight() {
  CombatManager* combat = CombatManager::Instance;
  // Find counts active objects only, so a hidden button leaves the key without effect.
  auto* surrender = World::Get().Find<SurrenderButton>();
  if (combat && surrender && (combat->IsInCombat() || combat->IsIn(combat->idleState)))
    surrender->OnClickFromBackButton();
}

void AndroidBackKey::AskToLeave() {
  auto leave = [](bool yes) {
    // A yes only sends the app to the background; World::Quit isn't called.
    if (yes) Services::Get().device.MoveToBackground();
  };
  QevWindow::Of<YesNoWindow>().Open(leave, "EXIT_TITLE", "EXIT_CONTENT", true);
}
