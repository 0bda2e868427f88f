/*
 * Runs the interface over the city and turns events of the rules into panels, bars and icons.
 * OnCreate makes the panels that are reused for whatever is chosen; Init then subscribes to
 * selection, tasks and experience and builds what already runs. Choosing a building swaps its
 * floating bar for the panel of buttons, and letting go swaps them back. The rules also reach the
 * player through it, with errors, missing resources and the buttons for placing. A guest gets only
 * the first part of Init and the spectator's hud.
 */
#include "windows/city/CityHud.h"

#include "core/scenes/SceneSignals.h"
#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "engine/input/pointer.h"
#include "engine/world/world.h"
#include "rules/analytics/EventTracker.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/ProductionBuilding.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "rules/season/SeasonPass.h"
#include "windows/city/AvailableBuildingsIcon.h"
#include "windows/city/BuildingActions.h"
#include "windows/city/BuildingSelectedButtons.h"
#include "windows/city/BuyHardWindowConstructionBecomeVIP.h"
#include "windows/city/CityLevelUpWindow.h"
#include "windows/city/GladiatorThumbnail.h"
#include "windows/city/HarvestIcon.h"
#include "windows/city/PlaceBuildingsButtons.h"
#include "windows/city/QevBuildingSelectedWindow.h"
#include "windows/city/QevBuildingsWindow.h"
#include "windows/city/SpectatorHud.h"
#include "windows/city/statues/StatueWords.h"
#include "windows/common/floats/FloatingLabelManager.h"
#include "windows/common/floats/QevProgressBar.h"
#include "windows/common/news/SupportDesk.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/prices/QevBuyHardWindow.h"

DESCRIBE(CityHud) {
  type.Base<ResourceHud>();
  FIELDS(buildButton, missions, feedback, vipPlayer, spectatorHud, profile, hostProfile, offersAndSavings);
}
DESCRIBE(BuyHardWindowConstructionBecomeVIP) { type.Base<QevBuyHardWindow>(); }
DESCRIBE(CityHudFactory) { type.Base<Component>(); }

using Veltrin::TaskManaging::TaskManager;

void CityHudFactory::OnCreate() {
  // A hud that is already there is kept, so a second factory adds none.
  if (!CityHud::Instance) Create();
}
void CityHudFactory::Create() {
  Object* layout = Assets::Template(std::string("layouts/") + k_prefabName);
  if (!layout) return Log::Error("Prefab not found: {0}", k_prefabName);
  Object& hud = World::Get().Instantiate(*layout);
  hud.name = k_prefabName;
  World::Get().PutOnScreenClock(hud);
}

void CityHud::OnCreate() {
  // Both pointers are set first, so that whatever the base class and the new panels run can
  // already reach the hud.
  Instance = this;
  CityScreen::current = this;
  ResourceHud::OnCreate();
  buildingSelectedButtons =
      AddFloating("BuildingSelectedButtons", CanvasLayer::FLOATING_FRONT).Get<BuildingSelectedButtons>();
  obstacleSelectedButtons =
      AddFloating("ObstacleSelectedButtons", CanvasLayer::FLOATING_FRONT).Get<ObstacleSelectedButtons>();
  placeBuildingsButtons =
      AddFloating("PlaceBuildingsButtons", CanvasLayer::FLOATING_FRONT).Get<PlaceBuildingsButtons>();
  if (buildButton) buildButton->OnClickEvent.Add(this, &CityHud::OpenBuildingSelection);
  if (feedback) feedback->OnClickEvent.Add(this, &CityHud::WriteYourOpinionClick);
  // Only raises the wish; changing the scene is left to whoever listens.
  if (missions) missions->OnClickEvent.Add(this, [](Object&) { SceneSignals::WantsMap.Raise(); });
}

// Hangs a new copy of the layout into the group of its layer. The name must belong to an existing
// layout, as the template is used without asking.
Object& CityHud::AddFloating(const char* layout, CanvasLayer layer) {
  return World::Get().Instantiate(*Assets::Template(std::string("layouts/") + layout), GetHudLayerGroup(layer)->object);
}

// Subscribes before it builds, so a task added later reaches the handlers, while those already
// running get their bars from InitializeProgressBars. Without a city only the base class is set
// up.
void CityHud::Init(const UserInfo& user) {
  ResourceHud::Init(user);
  CityManager* city = CityManager::Instance;
  if (!city) return;
  city->totals.OnAddXp.Add(this, &CityHud::HandleOnAddXp);
  // The other half of HandleOnAddXp: the bar moves when the flying experience lands.
  flights->OnArrived.Add(this, &CityHud::ShowXp);
  city->selection.OnSelectedBuilding.Add(this, &CityHud::HandleOnSelectedBuilding);
  city->selection.OnUnselectedBuilding.Add(this, &CityHud::HandleOnUnselectedBuilding);
  city->selection.OnSelectedObstacle.Add(this, &CityHud::HandleOnSelectedObstacle);
  city->selection.OnUnselectedObstacle.Add(this, &CityHud::HandleOnUnselectedObstacle);
  if (TaskManager* tasks = TaskManager::Instance) {
    tasks->OnTaskAdded.Add(this, &CityHud::HandleOnTaskAdded);
    tasks->OnManualTask.Add(this, &CityHud::HandleOnManualTask);
    tasks->OnTaskComplete.Add(this, &CityHud::HandleOnTaskComplete);
  }
  GameData::OnVIPSuscriptionChange.Add(this, &CityHud::RefreshVipStatus);
  FighterTypeUnlockSO::OnUnlocked.Add(this, &CityHud::UpdateAvailableBuildingsIcon);
  // The event tells only of changes, so the first state is fetched by hand. The argument isn't
  // used.
  RefreshVipStatus(false);
  // Belongs before the loop below, which asks ManualTaskIcon for icons that already exist.
  ManualTaskIcon::ClearCache();
  InitializeProgressBars();
  ToggleCanvasLayer(CanvasLayer::HUD, !CurrentGame::isSpectator);
  // Harvest icons, manual task icons and trainees hang in this layer, so one that a later event
  // makes during a visit stays hidden too. The front layer, with the bars and the panels of the
  // selection, isn't switched here.
  ToggleCanvasLayer(CanvasLayer::FLOATING_BACK, !CurrentGame::isSpectator);
  if (CurrentGame::isSpectator) {
    DisableResourcesHud();
    return spectatorHud->Init(user);
  }
  spectatorHud->object->SetActive(false);
  for (Building* building : city->entities.GetBuildings()) {
    CreateHarvestIcon(*building);
    CreateManualTaskIconIfNeeded(*building);
  }
}

bool CityHud::IsCovered() const {
  return QevWindow::GetOpenedWindows() > 0 || BlockInputHelperForWindows::IsBlockingInput();
}
bool CityHud::IsInterfacePressed() const {
  Object* pressed = Pointers::Get().Selected();
  return pressed && pressed->Get<Rect>();
}
void CityHud::IgnoreClicks() { QevUIFloat::IgnoreClicks(); }
void CityHud::ShowError(const std::string& text) { ErrorMessageManager::Instance().ShowError(text, true); }
void CityHud::AskForMissing(const Need& need, Answer answer) {
  // One answer serves both windows: the total in hard coins when he paid, 0 when he didn't. The
  // callback reads the total from the window itself, so the window must still hold it at that
  // moment.
  auto& window = need.offersVip ? QevWindow::Of<BuyHardWindowConstructionBecomeVIP>() : QevBuyHardWindow::Instance();
  window.Open(
      need.message, [&window, answer](bool paid) { answer(paid, paid ? window.TotalHardCost() : 0); },
      need.blockingTasks, need.differences);
}
void CityHud::ShowPlaceButtons(Building& building, std::function<void()> ok, std::function<void()> no) {
  placeBuildingsButtons->Setup(building, std::move(ok), std::move(no));
}
void CityHud::ToggleBonusLabels(const SculptorStatue* statue, Building* building, bool toggle) {
  constexpr float SECONDS = 0.3f;
  FloatingLabelManager* labels = FloatingLabelManager::Instance();
  if (!labels) return;
  if (!toggle) {
    // The map is emptied first and the labels that stay are put back. Switched off for B among A,
    // B and C, only B's label ends; without a building all of them end.
    for (auto& [at, label] : std::exchange(bonusesLabels, {}))
      if (building && at != building)
        bonusesLabels[at] = label;
      else if (label)
        label->ForceFinish();
    return;
  }
  // One label for each building: asking again while it is there changes nothing.
  if (!statue || !building || bonusesLabels.contains(building)) return;
  FloatingLabel& label = labels->ShowLabel(StatueWords::Strength(statue->GetBonusOf(*building)), bonusTextColor,
                                           *building->object, SECONDS, false, {});
  // It stays until it is switched off above, which ends it with ForceFinish.
  label.autoDisable = false;
  bonusesLabels[building] = label;
}
void CityHud::ClosePlaceButtons() {
  if (placeBuildingsButtons->object->IsActiveSelf()) placeBuildingsButtons->Close();
}

void CityHud::ShowTrainee(Building& building, const std::shared_ptr<FighterData>& fighter) {
  // A reference into the map, so setting it below changes the entry itself. The entry for this
  // building is made if there was none.
  Ref<GladiatorThumbnail>& shown = trainees_[&building];
  // The old picture goes in any case, even for the same fighter; with no fighter the place then
  // stays empty.
  if (shown) shown->object->Destroy();
  shown = nullptr;
  if (!fighter) return;
  shown = AddFloating("GladiatorThumbnail", CanvasLayer::FLOATING_BACK).Get<GladiatorThumbnail>();
  shown->Setup(building, fighter);
}

void CityHud::RefreshVipStatus(bool) {
  // Without game data the player counts as no VIP.
  if (vipPlayer) vipPlayer->SetActive(CurrentGame::gameData && CurrentGame::gameData->GetImVIP());
}

void CityHud::OpenBuildingSelection(Object&) {
  // Ends the selection first, so that its buttons don't stand over the city while the catalogue is
  // open.
  if (CityManager* city = CityManager::Instance) city->selection.GoIdle();
  constructionWindow->Open();
}
void CityHud::OpenSelectedBuildingWindow(Building& building) {
  using enum BuildingCategories;
  if (building.category == SCULPTOR_STATUE || building.category == DECORATION)
    return OpenBuildingDoor(building, "QevSculptorStatueSelectedWindow");
  buildingSelectedWindow->Open(building);
}
void CityHud::UpdateAvailableBuildingsIcon() {
  for (auto* icon : object->GetAllInChildren<AvailableBuildingsIcon>(true)) icon->RefreshBuildings();
}
// Compares left and right only, never the height: the question is whether something beside the
// counters shares the same columns of the screen. Hidden elements and those without a width don't
// count.
bool CityHud::IsFreeBelowCounters(const Area& wide) const {
  constexpr float GAP = 12;
  for (const Rect* other : {profile.Get(), hostProfile.Get(), offersAndSavings.Get()}) {
    if (!other || !other->object->IsActive()) continue;
    const Area taken = other->OnCanvas();
    // Overlap with a gap on both sides. For something from 0 to 200, a name that starts at 205 is
    // in its way, since 212 > 205; one that starts at 212 is free.
    if (taken.w > 0 && taken.x < wide.Right() + GAP && taken.Right() + GAP > wide.x) return false;
  }
  return true;
}
void CityHud::WriteYourOpinionClick(Object& source) {
  // Cleared at once, without waiting for the conversation to open.
  if (auto* badge = source.GetInChildren<UnreadAnswersBadge>(true)) badge->UpdateBadge("0");
  SupportDesk::ShowConversation();
  EventTracker::SimpleEvent("Mailto CityHud");
}

void CityHud::HandleOnSelectedBuilding(Building& building) {
  // The season pass also shows only a window button, yet a guest may choose it. For the others the
  // handler leaves before anything is marked as selected.
  const bool isHostsOwn = building.showOnlyWindowButton && !dynamic_cast<SeasonPass*>(&building);
  if (CurrentGame::isSpectator && isHostsOwn) return;  // a host's merchant serves nobody else
  selectedBuilding = building;
  // The panel has a bar of its own, so the floating one would show the same work twice.
  // HandleOnUnselectedBuilding brings it back.
  if (QevProgressBar* bar = QevProgressBar::EntityHasAProgressBar(building)) bar->Close();
  buildingSelectedButtons->Open(building);
}
void CityHud::HandleOnUnselectedBuilding(Building& building, bool) {
  selectedBuilding = nullptr;
  buildingSelectedButtons->Close();
  // Builds the bar from the building's present actions, so work that ended while it was chosen
  // gets none.
  InitializeProgressBar(building);
}
void CityHud::HandleOnSelectedObstacle(CityObstacle& obstacle) { obstacleSelectedButtons->Open(obstacle.object); }
void CityHud::HandleOnUnselectedObstacle(CityObstacle&) { obstacleSelectedButtons->Close(); }

void CityHud::InitializeProgressBars() {
  if (TaskManager* tasks = TaskManager::Instance)
    for (auto& [id, task] : tasks->GetAllActiveTasks())
      if (task->source && task->source.Get() != selectedBuilding.Get()) InitializeProgressBar(*task->source);
}
// Can be called again at any time: an existing bar is found and set up anew. It doesn't ask
// whether the building is chosen; its callers do.
void CityHud::InitializeProgressBar(AbstractEntity& source) {
  auto* building = dynamic_cast<Building*>(&source);
  if (!building || !TaskManager::Instance) return;
  BuildingActions actions = ActionsOf(*building);
  if (actions.upgrades.empty() && actions.works.empty()) return;
  QevProgressBar* bar = QevProgressBar::EntityHasAProgressBar(source);
  if (!bar) bar = AddFloating("QevProgressBar", CanvasLayer::FLOATING_FRONT).Get<QevProgressBar>();
  bar->object->SetSiblingIndex(0);  // behind the buttons of whatever is chosen
  // The floating things share one offset in different parts: of an offset of 4 the bar takes 3,
  // the harvest icon 3.2 and the manual task icon 3.6, while the name in the panel has the full 4.
  bar->offset = building->selectedButtonsTopOffset * 0.75f;
  bar->InitBar(source, actions.upgrades, actions.works);
}

void CityHud::HandleOnTaskAdded(Task& task) {
  // Production gets no bar from here, and a task without a source has nothing to hang one on.
  bool isSeen = task.type != TaskTypes::PRODUCTION && task.source;
  if (isSeen && task.source.Get() != selectedBuilding.Get()) InitializeProgressBar(*task.source);
}
void CityHud::HandleOnManualTask(Task& task) {
  if (auto* building = dynamic_cast<Building*>(task.source.Get())) CreateManualTaskIconIfNeeded(*building);
}
void CityHud::HandleOnTaskComplete(Task& task) {
  auto* building = dynamic_cast<Building*>(task.target.Get());
  // Level 1 after an upgrade means just built. Until then CreateHarvestIcon refuses the building,
  // so Init made no icon for it; at higher levels it has one already.
  if (task.type == TaskTypes::UPGRADE && building && building->GetLevel() == 1) CreateHarvestIcon(*building);
  // Of the finished task only type and source are read, and the bar itself is built from what the
  // building does now.
  if (task.type == TaskTypes::LEVELING_UP) HandleOnTaskAdded(task);  // the training that it broke off goes on
}
// Makes a new icon at each call, so it must run once for a building: in Init if it stands already,
// otherwise when it reaches level 1.
void CityHud::CreateHarvestIcon(Building& building) {
  ProductionBuilding* production = building.GetProduction();
  if (!production || building.GetLevel() < 1) return;
  auto& icon = *AddFloating("HarvestIcon", CanvasLayer::FLOATING_BACK).Get<HarvestIcon>();
  icon.offset = building.selectedButtonsTopOffset * 0.8f;
  icon.Setup(production);
}
// Unlike the harvest icon this one is looked up first and reused, so each manual task may call it.
// A new icon is made whether or not a task is waiting.
void CityHud::CreateManualTaskIconIfNeeded(Building& building) {
  ManualTaskIcon* icon = ManualTaskIcon::GetManualTaskIcon(building);
  if (!icon) {
    icon = AddFloating("ManualTaskIcon", CanvasLayer::FLOATING_BACK).Get<ManualTaskIcon>();
    icon->offset = building.selectedButtonsTopOffset * 0.9f;
  }
  icon->Setup(building);
}

void CityHud::HandleOnAddXp(int xp, int level, float, bool newLevel, Object* source) {
  if (xp < 1) return;
  // The bar waits for the flight if there is one. Without a source, or when nothing could be
  // launched, no arrival will follow, so it is brought up to date at once.
  if (xpBar && (!source || !flights->Launch(ResourceTypes::XP, *source, *xpBar, xp))) ShowXp(ResourceTypes::XP);
  if (!newLevel) return;
  // Nothing interrupts a lesson: what the level brings comes as a gift.
  if (FighterSurroundings::ActiveTutorialStage().empty()) return levelUpWindow->Open(level);
  // Reached only during a lesson: the rewards are given here directly, with a short message in
  // place of the level-up window.
  CityManager::Instance->totals.GenerateCityLevelUpRewards(level, true);
  EventTracker::CityLevelUpRewardClaim();
  ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get("CITY_LEVEL_UP"));
}
void CityHud::ShowXp(ResourceTypes type) {
  // Arrivals of other resources come here too and are passed over. Experience still in the air is
  // taken off the total, which holds it already: with 500 in all and 30 flying the bar shows 470,
  // and 500 once they land.
  if (type == ResourceTypes::XP && xpBar)
    xpBar->ManualUpdate(CityTotals::GetCityTotalXP() - flights->InTheAir(type), false);
}
