/*
 * Runs the screen over the war map: a sign on each arena, the rewards, the clan's newest order and
 * the window of a chosen arena. The factory puts the layout on screen; the HUD then makes its
 * signs from the map and updates them at news and by a timer. A tap on a sign goes through one
 * shared event to the HUD, which opens the arena and turns the map to it. Each refresh first looks
 * whether the war has ended, and may lead the player home.
 */
#include "windows/clan_wars/ClanWarsHud.h"

#include "core/InternetConnectionChecker.h"
#include "core/scenes/SceneSignals.h"
#include "core/texts/VeltrinLocalization.h"
#include "engine/base/log.h"
#include "engine/ui/motion.h"
#include "online/QevOnlineManager.h"
#include "rules/clans/Clan.h"
#include "windows/clan_wars/ClanWarsInfoWindow.h"
#include "windows/clan_wars/ClanWarsRankingWindow.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/TextWindows.h"

DESCRIBE(ClanWarsPointSign) {
  type.Base<Component>();
  FIELDS(attack, banner, target, number, perMinute);
}
DESCRIBE(ClanWarsRewardSection) {
  type.Base<Component>();
  FIELDS(bronzeRewardText, silverRewardText, goldRewardText);
}
DESCRIBE(ClanWarsHud) {
  type.Base<Component>();
  FIELDS(cityBtn, infoButton, rankingButton, capturePointWindow, rewards, spectatorMode, besideArena, order, signs);
}
DESCRIBE(ClanWarsHudFactory) { type.Base<Component>(); }

// Shared by all signs, so the HUD listens once, before any sign is made.
Event<ClanWarsCapturePointVisual&> ClanWarsPointSign::OnVisualCapturePointClicked;

void ClanWarsHudFactory::OnCreate() {
  Object* layout = Assets::Template("layouts/ClanWarsHud");
  if (!layout) return Log::Error("Prefab not found: {0}", "ClanWarsHud");
  World::Get().PutOnScreenClock(World::Get().Instantiate(*layout));
}

// ---- Signs

void ClanWarsPointSign::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    // OpenArena takes the point from the visual without asking again, so it relies on this check.
    if (visual_ && visual_->GetCapturePoint()) OnVisualCapturePointClicked.Raise(*visual_);
  });
}

void ClanWarsPointSign::Initialize(ClanWarsCapturePointVisual& visual) {
  // Set before Refresh, which hides a sign that has no visual.
  visual_ = visual;
  Get<Follow>()->target = visual.object;
  Refresh();
}

void ClanWarsPointSign::Refresh() {
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  const ClanWarsCapturePoint* point = visual_ ? visual_->GetCapturePoint() : nullptr;
  // A sign without a point is hidden but stays in the HUD's list, so a later refresh can bring it
  // back.
  object->SetActive(point != nullptr);
  if (!point) return;
  bool isTarget = wars.HasOrdersInThisCapturePoint(visual_->combatIndex);
  attack->object->SetActive(point->CanCombat());
  banner->object->SetActive(point->Owner != CapturePointOwner::NONE);
  // Whoever isn't the player's team counts as the enemy in the choice below, so an arena without a
  // holder must be kept out.
  if (point->Owner != CapturePointOwner::NONE)
    banner->RefreshContent(
        (point->Owner == CapturePointOwner::MYTEAM ? wars.MyTeam() : wars.EnemyTeam())->bannerBase64);
  target->SetActive(isTarget);
  constexpr float TARGET_SIZE = 1.3f;
  object->SetLocalScale(vec3(isTarget ? TARGET_SIZE : 1));
  number->text = std::to_string(visual_->combatIndex + 1);  // as orders call it
  number->fill = SignColour(point->Owner);
  perMinute->text = "+" + std::to_string(int(point->MyTeamOptions.multiplier));
}

void ClanWarsRewardSection::Initialize() {
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  // The pairs hold pointers to the Refs, hence the double dereference. Each text reads as won and
  // most, such as "3/10".
  for (auto& [text, type] : {std::pair{&bronzeRewardText, ResourceTypes::TOKEN_MULTIPLAYER_WOOD},
                             {&silverRewardText, ResourceTypes::TOKEN_MULTIPLAYER_SILVER},
                             {&goldRewardText, ResourceTypes::TOKEN_MULTIPLAYER_GOLD}})
    (*text)->text =
        std::to_string(wars.GetWinningResources(type)) + "/" + std::to_string(wars.GetMaxWinningResources(type));
}

// ---- The screen

void ClanWarsHud::OnCreate() {
  Instance = this;
  cityBtn->OnClickEvent.Add(this, [](Object&) { SceneSignals::WantsHome.Raise(); });
  infoButton->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<ClanWarsInfoWindow>().Open(); });
  rankingButton->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<ClanWarsRankingWindow>().Open(); });
  ClanWarsPointSign::OnVisualCapturePointClicked.Add(this, &ClanWarsHud::OpenArena);
  capturePointWindow->OnClose.Add(this, &ClanWarsHud::ArenaClosed);
  ClanWarsManager::OnRefresh.Add(this, &ClanWarsHud::Refresh);
  // Without the server nothing here is true for long.
  InternetConnectionChecker::OnInternetConnectionLost.Add(this, [] { SceneSignals::WantsHome.Raise(); });
}

void ClanWarsHud::OnStart() {
  // Without a map no signs are made, and the rest of the HUD still works.
  if (ClanWarsMap* map = ClanWarsMap::Instance)
    for (auto& visual : map->VisualCapturePoints()) {
      auto& sign = *World::Get()
                        .Instantiate(*Assets::Template("layouts/ClanWarsPointSign"), signs->object)
                        .Get<ClanWarsPointSign>();
      sign.Initialize(*visual);
      signs_.emplace_back(sign);
    }
  Refresh();
  constexpr float SECONDS_BETWEEN_LOOKS = 2;  // a place may be attacked again
  // The signs alone are looked at by time; rewards and the order wait for news from the manager.
  Every(SECONDS_BETWEEN_LOOKS, [this] {
    for (auto& sign : signs_) sign->Refresh();
  });
}

void ClanWarsHud::Refresh() {
  const ClanWarsManager* wars = ClanWarsManager::Instance;
  if (!wars) return;
  // Goes before the check for a team, because a player thrown out of his clan may have none and
  // must still be told.
  CheckIfClanWarsHasEnded();
  if (!wars->MyTeam()) return;
  for (auto& sign : signs_) sign->Refresh();
  bool isSpectator = wars->IsSpectator();
  spectatorMode->SetActive(isSpectator);
  rewards->object->SetActive(!isSpectator);
  if (!isSpectator) rewards->Initialize();
  ShowOrder();
}

// The newest one of the clan's officers.
void ClanWarsHud::ShowOrder() {
  const ClanWarDetails::WarOrder* newest = nullptr;
  // Of two orders given at the same tick, the first in the list stays.
  for (auto& given : ClanWarsManager::Instance->MyTeam()->orders)
    if (!newest || given.timeInTicks > newest->timeInTicks) newest = &given;
  // An order whose giver is no longer found in the clan isn't shown, as there is no name to put to
  // it.
  const ClanMember* officer = newest && Clan::HasClan() ? Clan::Current()->FindMember(newest->playerId) : nullptr;
  order->object->SetActive(officer);
  if (officer) order->text = Words::Key("CLAN_WARS_ORDER", {officer->name, std::to_string(newest->targetIndex + 1)});
}

void ClanWarsHud::OpenArena(ClanWarsCapturePointVisual& visual) {
  if (!QevOnlineManager::IsOnline()) return ErrorMessageManager::Tell({"MP_BUTTON_CONNECTION_ERROR"});
  // Opened before the rest of the HUD is hidden; closing raises OnClose, and ArenaClosed undoes
  // both steps below.
  capturePointWindow->Open(*visual.GetCapturePoint());
  besideArena->SetActive(false);
  ClanWarsMap::Instance->LookAt(&visual);
}

void ClanWarsHud::ArenaClosed() {
  besideArena->SetActive(true);
  // Unlike in OpenArena, which a sign on the map has called, the map may be gone by now.
  if (ClanWarsMap* map = ClanWarsMap::Instance) map->LookAt(nullptr);
}

// How it went is told at home.
void ClanWarsHud::CheckIfClanWarsHasEnded() {
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  ClanWarState state = wars.GetState();
  // Tells each change of state once. Searching returns before the exchange and isn't remembered,
  // so going from InWar to Searching and back tells nothing. As toldState_ starts at InWar,
  // entering a running war is silent too.
  if (state == ClanWarState::Searching || std::exchange(toldState_, state) == state) return;
  auto& dialog = QevWindow::Of<ErrorInfoWindow>();
  if (wars.IsAtWar()) {  // the next one may have begun
    // A dialog on the last war's end would be out of date now.
    if (dialog.IsOpened()) dialog.Close(false);
    return;
  }
  // Goes before any message, so that the arena's window doesn't stay open over a war that has
  // ended. It does nothing if none is open.
  capturePointWindow->Close();
  if (!Clan::HasClan() || state == ClanWarState::None) {  // he was thrown out
    constexpr float TO_READ_IT = 2.5f;                    // seconds
    ErrorMessageManager::Tell({WarRefusals::NO_CLAN});
    After(TO_READ_IT, [] { SceneSignals::WantsHome.Raise(); });
    return;
  }
  bool counts = state == ClanWarState::CalculateWarResults;
  dialog.Open(VeltrinLocalization::Get("CLAN_WAR_FINISHED_TITLE"),
              VeltrinLocalization::Get(counts ? "CLAN_WAR_CALCULATING_BODY" : "CLAN_WAR_FINISHED_BODY"), [] {
                // Asked again when the dialog is answered: if a new war has begun in the meantime,
                // the player stays on the map.
                if (!ClanWarsManager::Instance->IsAtWar()) SceneSignals::WantsHome.Raise();
              });
}
