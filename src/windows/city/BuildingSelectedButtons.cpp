/*
 * Fills and drives the floating panel over the chosen building. Open ties it to a building,
 * Configure asks ActionsOf what can be done there and hands the answer to the bar, the harvest
 * icon and the buttons, and Close lets go of the building again. Task events and a change of
 * language run Configure anew, so what is shown follows from the present state. The statue focus
 * in focus_ lies on top of this: it overrides some of the buttons just set and leads the city's
 * selection from statue to statue.
 */
#include "windows/city/BuildingSelectedButtons.h"

#include "core/tasks/TaskManager.h"
#include "core/texts/LocalizationManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "core/trade/OrbManager.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/DecorationBuilding.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/city/statues/StatueWorkshop.h"
#include "rules/city/view/CameraBehaviour.h"
#include "windows/city/CityHud.h"
#include "windows/city/statues/StatueWords.h"
#include "windows/common/popups/YesNoWindow.h"

DESCRIBE(BuildingSelectedButtons) {
  type.Base<Component>();
  FIELDS(top, bottom, buildingName, buildingLevel, buildingGift, hqRequiredText, bar, harvestIcon, infoButton,
         upgradeButton, specialButton, secondButton, cancelButton, rotateButton, hardCoinButton, claimStatueButton,
         replaceButton, leftButton, rightButton, newBonusStatue);
}

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

void BuildingSelectedButtons::OnCreate() {
  auto listen = [this](const Ref<Tile>& button, void (BuildingSelectedButtons::*handler)(Object&)) {
    button->object->Get<VeltrinButton>()->OnClickEvent.Add(this, handler);
  };
  listen(infoButton, &BuildingSelectedButtons::OnClickEventedInfo);
  // Upgrade shares the handler of the info button: it opens the building's window and begins
  // nothing by itself.
  listen(upgradeButton, &BuildingSelectedButtons::OnClickEventedInfo);
  listen(specialButton, &BuildingSelectedButtons::OnClickEventedSpecial);
  listen(secondButton, &BuildingSelectedButtons::OnClickEventedSecond);
  listen(cancelButton, &BuildingSelectedButtons::OnClickEventCancel);
  listen(rotateButton, &BuildingSelectedButtons::OnRotateButton);
  listen(claimStatueButton, &BuildingSelectedButtons::ClaimStatueButton_OnClickEvent);
  listen(replaceButton, &BuildingSelectedButtons::OnReplaceButton);
  leftButton->OnClickEvent.Add(this, &BuildingSelectedButtons::OnLeftButtonClicked);
  rightButton->OnClickEvent.Add(this, &BuildingSelectedButtons::OnRightButtonClicked);
  bar->OnTaskSwitch.Add(this, &BuildingSelectedButtons::OnTaskSwitch);
  // Labels are set as finished words, so they have to be fetched again in the new language.
  // Without a chosen building Configure returns at once.
  LocalizationManager::getInstance().onLanguageChanged.Add(this, [this] { Configure(); });
  // Only noted here and used in OnFrame, so several windows closed within one frame cost one
  // refresh. A window closed while the panel is hidden leaves the note standing until the next
  // frame with a building.
  QevWindow::OnWindowsClose.Add(this, [this] { hasReturned_ = true; });
  object->SetActive(false);
}

// Listens to tasks only while the panel is shown; Open configures it anew, so nothing is lost in
// between. OnDisable has to remove the same four events, or each opening would add another
// handler.
void BuildingSelectedButtons::OnEnable() {
  TaskManager* tasks = TaskManager::Instance;
  if (!tasks) return;
  for (auto* event : {&tasks->OnTaskAdded, &tasks->OnTaskComplete, &tasks->OnTaskCancel, &tasks->OnManualTask})
    event->Add(this, &BuildingSelectedButtons::HandleOnTask);
}
void BuildingSelectedButtons::OnDisable() {
  TaskManager* tasks = TaskManager::Instance;
  if (!tasks) return;
  for (auto* event : {&tasks->OnTaskAdded, &tasks->OnTaskComplete, &tasks->OnTaskCancel, &tasks->OnManualTask})
    event->Remove(this, &BuildingSelectedButtons::HandleOnTask);
}

// The building is set before Configure, which does nothing without one. A statue focus isn't
// restored here: ChangeStatueFocus does that after its selection.
void BuildingSelectedButtons::Open(Building& building) {
  QevUIFloat::IgnoreClicks();
  myBuilding = building;
  object->SetActive(true);
  top->offset = building.selectedButtonsTopOffset;
  bottom->offset = building.selectedButtonsBottomOffset;
  top->Open(building.object);
  bottom->Open(building.object);
  Configure();
}
// Ends the statue focus as well, which is why ChangeStatueFocus works on a copy of it. OnFrame
// also comes here when the building is gone.
void BuildingSelectedButtons::Close() {
  QevUIFloat::IgnoreClicks();
  if (bar) bar->Reset();
  focus_.reset();
  myBuilding = nullptr;
  object->SetActive(false);
}

void BuildingSelectedButtons::Configure() {
  if (!myBuilding) return;
  BuildingActions actions = ActionsOf(*myBuilding);
  if (CurrentGame::isSpectator) actions.upgrades = actions.works = {};  // a guest can't end them
  // The bar comes first: whether it has an active task decides on its own visibility, and the hard
  // coin button takes its task from it.
  bar->InitBar(*myBuilding, actions.upgrades, actions.works);
  bar->object->SetActive(bar->HasAnActiveTask());
  ShowHardButton(bar->HasAnActiveTask());
  harvestIcon->Setup(CurrentGame::isSpectator ? nullptr : myBuilding->GetProduction());
  ShowActions(actions);
}

// Leaves the bar and the hard coin button alone, so OnFrame can refresh the buttons after a window
// closes without starting the bar again. An empty text hides its label. ShowStatueFocus has to
// stay last, because it overrides what is set here.
void BuildingSelectedButtons::ShowActions(const BuildingActions& actions) {
  buildingName->text = actions.name;
  buildingLevel->text = actions.level;
  buildingLevel->object->SetActive(!actions.level.empty());
  buildingGift->text = actions.gift;
  buildingGift->object->SetActive(!actions.gift.empty());
  hqRequiredText->text = actions.neededHq;
  hqRequiredText->object->SetActive(!actions.neededHq.empty());
  infoButton->object->SetActive(actions.info);
  upgradeButton->object->SetActive(actions.upgrade);
  cancelButton->object->SetActive(actions.cancel);
  // Set each time, because a statue focus borrows this button for the orb and would leave its icon
  // and label behind.
  cancelButton->icon = "close";
  cancelButton->label = Words::Key("_CANCEL");
  rotateButton->object->SetActive(actions.rotate);
  claimStatueButton->object->SetActive(!actions.claim.empty());
  claimStatueButton->icon = actions.claim;
  ShowDoor(*specialButton, actions.special);
  ShowDoor(*secondButton, actions.second);
  ShowStatueFocus();
}

// No window name means no door, and the button vanishes. A door that isn't ready stays visible but
// can't be pressed.
void BuildingSelectedButtons::ShowDoor(Tile& button, const BuildingDoor& door) {
  button.object->SetActive(!door.window.empty());
  if (door.window.empty()) return;
  button.icon = door.icon;
  button.label = Words::Key(door.labelKey);
  button.object->Get<VeltrinButton>()->SetInteractable(door.ready);
}

std::shared_ptr<BuildingSelectedButtons::Task> BuildingSelectedButtons::SelectedTask() const {
  return bar->HasAnActiveTask() ? bar->GetSelectedTask() : nullptr;
}
// Needs both the wish and a selected task. A switch of task on the bar comes here directly, so
// that the button is set up for the task now selected; its callback configures the whole panel
// again.
void BuildingSelectedButtons::ShowHardButton(bool isNeeded) {
  auto task = SelectedTask();
  hardCoinButton->object->SetActive(isNeeded && task);
  if (isNeeded && task)
    hardCoinButton->Initialize(task, myBuilding->nameKey, "Building Selected Quick Complete", [this] { Configure(); });
}
void BuildingSelectedButtons::OnFrame() {
  if (!myBuilding) return Close();
  // Without a new statue the old ones stay.
  if (focus_ && focus_->newStatue && !StatueWorkshop::GetSculptorStatue())
    return CityManager::Instance->selection.GoIdle();
  // Whom he has hired and what he has begun or ended there opens doors and shuts others.
  if (std::exchange(hasReturned_, false)) ShowActions(ActionsOf(*myBuilding));
  KeepApart();
}

// At the edge of the screen the buttons stay below the name, and that as high as it can: it hides less of a tall roof.
void BuildingSelectedButtons::KeepApart() {
  constexpr float GAP = 8, BELOW_COUNTERS = 66;
  // Remembered before the margins are overwritten below. Reading them anew each frame would add
  // the room for the buttons again and again.
  if (free_ == Margins()) free_ = top->taken;
  const Rect& name = *top->Get<Rect>();
  const bool isFree = CityHud::Instance && CityHud::Instance->IsFreeBelowCounters(name.OnCanvas());
  top->taken.top = isFree ? BELOW_COUNTERS : free_.top;
  // The name keeps clear of the buttons under it: a free margin of 20 and buttons 90 high give 20
  // + 90 + 8 = 118.
  top->taken.bottom = free_.bottom + bottom->Get<Rect>()->Size().y + GAP;
  // Uses the top margin chosen just above. Where the space below the counters is free, a name 40
  // high puts the buttons at 66 + 40 + 8 = 114 at least.
  bottom->taken.top = top->taken.top + name.Size().y + GAP;
}

void BuildingSelectedButtons::OnClickEventedInfo(Object&) {
  if (myBuilding) CityHud::Instance->OpenSelectedBuildingWindow(*myBuilding);
}
void BuildingSelectedButtons::OnClickEventedSpecial(Object&) {
  if (myBuilding) OpenSpecialBuildingWindow(*myBuilding);
}
void BuildingSelectedButtons::OnClickEventedSecond(Object&) {
  if (myBuilding) OpenSecondBuildingWindow(*myBuilding);
}
void BuildingSelectedButtons::OnRotateButton(Object&) {
  // For a building that isn't a decoration the cast gives null and nothing turns.
  if (auto* decoration = dynamic_cast<DecorationBuilding*>(myBuilding.Get())) decoration->Rotate();
}
void BuildingSelectedButtons::OnClickEventCancel(Object&) {
  // While a statue is being replaced this button stands for the new statue's orb, so it opens the
  // claim window for that one and cancels no task.
  if (focus_ && focus_->newStatue) return OpenBuildingDoor(*focus_->newStatue, "ClaimStatueWindow");
  auto& window = QevWindow::Of<YesNoWindow>();
  window.Open([this](bool yes) { CancelTask(yes); }, "ARE_YOU_SURE", "CANCEL_TASK_RECOVER_ALL", true,
              YesNoWindow::Yes::Ends);
}
void BuildingSelectedButtons::CancelTask(bool yes) {
  if (!yes) return;
  // The task is looked up only after the answer, since it may have ended while the question was
  // open; then there is nothing to cancel but an entry in the log.
  if (auto task = SelectedTask()) return task->ChangeStatus(Status::CANCELLED, true);
  Log::Error("Something is wrong, you are cancelling taks but no active tasks are available for this entity: {0}",
             myBuilding ? myBuilding->object->name : "none");
}

// ---- Statues

void BuildingSelectedButtons::ClaimStatueButton_OnClickEvent(Object&) {
  if (myBuilding) OpenBuildingDoor(*myBuilding, "ClaimStatueWindow");
}

void BuildingSelectedButtons::UpdateButtonForRemoveStatue(const Statues& statues) {
  focus_ = StatueFocus{{statues.begin(), statues.end()}};
  // Direction 0 stays at the index, here the first statue, but still moves the camera and selects.
  ChangeStatueFocus(0);
}
void BuildingSelectedButtons::UpdateButtonForReplaceStatue(const Statues& statues, SculptorStatue& newStatue) {
  focus_ = StatueFocus{{statues.begin(), statues.end()}, 0, newStatue};
  ChangeStatueFocus(0);
}

void BuildingSelectedButtons::ChangeStatueFocus(int direction) {
  constexpr float ZOOM = 0.5f, SECONDS = 0.5f;
  if (!focus_) return;
  StatueFocus focus = *focus_;  // which ends as soon as something else is chosen
  // Statues may have gone since the focus began. They are dropped before counting, and with none
  // left the selection stays as it is.
  std::erase_if(focus.statuesInCity, [](auto& statue) { return !statue; });
  int count = int(focus.statuesInCity.size());
  if (count == 0) return;
  // Adding the count keeps the sum from going below zero: with 4 statues, a step back from 0 gives
  // (0 - 1 + 4) % 4 = 3, and a step on from 3 gives 8 % 4 = 0. The remainder also brings an index
  // back into range after statues were dropped.
  focus.statueIndex = (focus.statueIndex + direction + count) % count;
  SculptorStatue& statue = *focus.statuesInCity[size_t(focus.statueIndex)];
  CitySelection& selection = CityManager::Instance->selection;
  // CityHud answers an unselected building with Close, which clears focus_; from here on only the
  // copy holds the list.
  selection.UnselectBuilding();
  if (selection.cityCameraBehaviour)
    selection.cityCameraBehaviour->GoTo(statue.object->Position(), ZOOM, true, SECONDS);
  selection.SelectBuildingManually(statue);
  // Put back after the new selection, then configured once more, because the panel was opened for
  // this statue while there was no focus.
  focus_ = focus;
  Configure();
}

// Knows three states. Without a focus it hides the arrows and the replacing parts and leaves the
// rest as ShowActions set it; with one it offers either taking down or replacing.
void BuildingSelectedButtons::ShowStatueFocus() {
  bool replaces = focus_ && focus_->newStatue;
  for (auto& arrow : {leftButton, rightButton}) arrow->object->SetActive(focus_.has_value());
  replaceButton->object->SetActive(replaces);
  newBonusStatue->object->SetActive(replaces);
  if (!focus_) return;
  infoButton->object->SetActive(false);
  // Taking down offers the claim button; replacing offers the replace button and the borrowed
  // cancel button instead.
  claimStatueButton->object->SetActive(!replaces);
  cancelButton->object->SetActive(replaces);
  if (!replaces) return;
  // Who wants neither looks elsewhere. This is for the new one, which waits.
  OrbCollection orb = focus_->newStatue->GetClaimOrbs();
  cancelButton->icon = OrbManager::GetSprite(orb.orbColor, orb.orbSize);
  cancelButton->label = Words::Key("STATUE_AS_ORB");
  const SculptorStatue& next = *focus_->newStatue;
  std::string gain = VeltrinLocalization::Get(
      "STATUE_SHORT",
      {StatueWords::Of(next, next.GetShownBonusData().get()).property, StatueWords::Strength(next.GetShownBonus())});
  newBonusStatue->text = Words::Key("STATUE_NEW_BONUS", {gain});
}

void BuildingSelectedButtons::OnReplaceButton(Object&) {
  auto* old = dynamic_cast<SculptorStatue*>(myBuilding.Get());
  if (!old || !focus_ || !focus_->newStatue) return;
  // Fetched before the old statue is claimed, so focus_ isn't read again, whatever the claim does
  // to the selection.
  const Building& next = *focus_->newStatue;
  old->ClaimStatue();
  CityManager::Instance->construction.PlaceTempBuilding(next);
}
