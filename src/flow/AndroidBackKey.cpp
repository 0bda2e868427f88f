#include "flow/AndroidBackKey.h"

#include "engine/input/input.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/matches/CombatManager.h"
#include "rules/shop/ShopManager.h"
#include "services/Device.h"
#include "services/Services.h"
#include "windows/city/PlaceBuildingsButtons.h"
#include "windows/clan_wars/ClanWarsCapturePointWindows.h"
#include "windows/clans/UIClanChat.h"
#include "windows/common/popups/YesNoWindow.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/common/visits/VisitCityManager.h"
#include "windows/fight/SurrenderButton.h"
#include "windows/fight/playing/FightHud.h"
#include "windows/map/MapNotifications.h"

DESCRIBE(AndroidBackKey) { type.Base<Component>(); }

void AndroidBackKey::OnLateFrame() {
  if (Input::Get().Take(GetClock(), Key::Back)) OnBackKeyPush();
}

void AndroidBackKey::OnBackKeyPush() {
  GameFSM* game = GameFSM::Instance;
  if (!game || !game->fsm || GameFSM::IsTutorialActive() || SceneOperations::IsTransitionAcitve()) return;
  if (ShopManager::Instance && ShopManager::Instance->PendingTransactions()) return;  // the store has the word
  if (QevTooltip* tip = QevTooltip::Opened()) {
    tip->Hide(true);
  } else if (QevWindow* window = QevWindow::GetUppermost()) {
    window->PressCross();
  } else if (auto* talk = World::Get().Find<UIClanChat>()) {
    talk->Close();
  } else if (auto* arena = World::Get().Find<ClanWarsCapturePointWindows>()) {
    arena->Close();
  } else if (VisitCityManager::IsVisiting()) {
    VisitCityManager::LeaveCity();
  } else if (game->fsm->GetCurrentState() == &game->cityState) {
    auto* placing = World::Get().Find<PlaceBuildingsButtons>();
    if (!placing || !placing->Cancel()) AskToLeave();
  } else if (game->fsm->GetCurrentState() == &game->mapState) {
    auto* news = World::Get().Find<MapNotifications>();
    if (!news || !news->Close()) SceneOperations::GoToCityScene();
  } else if (game->fsm->GetCurrentState() == &game->combatState) {
    LeaveFight();
  }
}

void AndroidBackKey::LeaveFight() {
  if (auto* hud = World::Get().Find<FightHud>(); hud && hud->LetSkillGo()) return;
  CombatManager* combat = CombatManager::Instance;
  auto* surrender = World::Get().Find<SurrenderButton>();
  if (combat && surrender && (combat->IsInCombat() || combat->IsIn(combat->idleState)))
    surrender->OnClickFromBackButton();
}

void AndroidBackKey::AskToLeave() {
  auto leave = [](bool yes) {
    if (yes) Services::Get().device.MoveToBackground();
  };
  QevWindow::Of<YesNoWindow>().Open(leave, "EXIT_TITLE", "EXIT_CONTENT", true);
}
