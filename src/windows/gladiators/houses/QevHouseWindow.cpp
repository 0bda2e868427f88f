/*
 * Fills the list of gladiators that a house can work on and keeps it current. OpenFor takes the
 * building and makes the rows, and ShowRows is the one way by which rows are filled, whether on
 * opening or on a refresh. Between OnEnable and OnDisable the events of the task manager bring the
 * rows up to date. Work that waits to be finished by hand is completed only while the window is
 * seen; otherwise it waits for the return through OpenFromStack. The windows for training and
 * healing supply whom to list, and the latter also shows how full the house is.
 */
#include "windows/gladiators/houses/QevHouseWindow.h"

#include "core/tasks/TaskManager.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/gladiators/classes/FighterClasses.h"

DESCRIBE(QevHouseWindow) {
  type.Base<QevGladiatorsActionWindow>();
  FIELDS(minSlots, gladiatorListInfo, emptyInfo, bonusText, startSound);
}
DESCRIBE(QevTrainingWindow) { type.Base<QevHouseWindow>(); }
DESCRIBE(QevInfirmaryWindow) {
  type.Base<QevHouseWindow>();
  FIELDS(capacityText);
}

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

void QevHouseWindow::OpenFor(Building& building) {
  // For a building that is no ActionBuilding the cast gives null, and the window is not opened.
  myBuilding = dynamic_cast<ActionBuilding*>(&building);
  if (!myBuilding) return;
  Get<Panel>()->title = building.GetLocalizedName();
  if (auto* school = dynamic_cast<TrainingBuilding*>(&building))
    Get<Panel>()->icon = FighterClasses::GetClassSprite(school->type);
  Open();
  ShowRows(HouseWork::Order(*myBuilding, GetShown()));
}
void QevHouseWindow::OpenFromStack() {
  QevGladiatorsActionWindow::OpenFromStack();
  // The rows come first: this closes the window if its building is gone, and TakeFinished then
  // finds nothing to do.
  RefreshRows();
  // A level is celebrated on the gladiator's page, which is still closing when it lay over this one.
  After(0, [this] { TakeFinished(); });
}
// What ended behind another window. After the feast of a level the next one has its turn when the player is back.
void QevHouseWindow::TakeFinished() {
  if (!myBuilding || !TaskManager::Instance) return;
  for (CityFighter* gladiator : GetShown())
    for (auto& task : TaskManager::Instance->GetActiveTasks(gladiator, Status::WAITING_MANUAL_COMPLETE))
      if (IsSeen()) task->ChangeStatus(Status::COMPLETED, true);
}
// Whoever has changed keeps his place; only when one has left or joined they are put in order again.
void QevHouseWindow::RefreshRows() {
  if (!myBuilding) return Close(false);
  std::vector<CityFighter*> listed;
  for (int i = 0; i < gladiatorListInfo.Count(); ++i) listed.push_back(gladiatorListInfo[i].GetCityFighter());
  auto shown = GetShown();
  // The comparison ignores order: rows A, B, C stay so when GetShown now gives C, A, B, but a list
  // of A, B, D is ordered anew.
  ShowRows(std::ranges::is_permutation(listed, shown) ? listed : HouseWork::Order(*myBuilding, shown));
}
void QevHouseWindow::ShowRows(const std::vector<CityFighter*>& listed) {
  gladiatorListInfo.Show(
      listed, [this](QevGladiatorActionInfo& row, CityFighter* fighter) { row.Initialize(*fighter, *myBuilding); });
  // With 6 gladiators and 9 slots there are 3 fillers; with 12 the difference is negative and is
  // held at 0.
  emptyInfo->Resize(std::max(0, minSlots - gladiatorListInfo.Count()));
  SetBonusText();
  TaskStatusChanged();
  OnInitialize.Raise();
}
void QevHouseWindow::SetBonusText() {
  // The building gives the share of time that is left: 0.85 becomes a saving of 0.15. Rounding to
  // whole percents turns 0.996 into 0, which hides the text below.
  double saved = std::round((1 - myBuilding->GetTimeBonusReduction(BonusTypes::HEALING_TRAINING_TIME)) * 100) / 100;
  bonusText->object->SetActive(saved > 0);
  bonusText->text = Words::Key("_BONUS", {SignedPercent(saved)});
}

// Looks for the same object, by address, so a row is found only while it holds this very fighter.
QevGladiatorActionInfo* QevHouseWindow::FindGladiator(const CityFighter& fighter) const {
  for (int i = 0; i < gladiatorListInfo.Count(); ++i)
    if (gladiatorListInfo[i].GetCityFighter() == &fighter) return &gladiatorListInfo[i];
  return nullptr;
}
void QevHouseWindow::PointOut(const CityFighter& fighter) {
  QevGladiatorActionInfo* row = FindGladiator(fighter);
  if (!row) return;
  constexpr float FRAME = 4;
  ScrollView& list = *object->GetInChildren<ScrollView>();
  // The place of a row is read next, so the list has to be laid out before. A row at 300 then
  // gives an offset of 296.
  list.LayOut();
  list.SetOffset(row->Get<Rect>()->Place().y - FRAME);  // on top, where one presses without reading
  row->Highlight();
}

void QevHouseWindow::OnEnable() {
  QevGladiatorsActionWindow::OnEnable();
  // The store may answer when the player is back from it.
  GameData::OnVIPSuscriptionChange.Add(this, [this](bool) {
    // Without a building RefreshRows would close the window, so the answer is passed over until
    // there is one.
    if (myBuilding) RefreshRows();
  });
  TaskManager* tasks = TaskManager::Instance;
  // Without a task manager the window still opens and hears the subscription, but no task.
  if (!tasks) return;
  tasks->OnTaskAdded.Add(this, &QevHouseWindow::HandleOnTaskAdded);
  for (auto* event : {&tasks->OnTaskComplete, &tasks->OnTaskCancel}) event->Add(this, &QevHouseWindow::HandleOnTask);
  tasks->OnManualTask.Add(this, &QevHouseWindow::HandleOnManual);
}
// Mirrors OnEnable. The manager is asked for again, as it may be absent by now, and whatever is
// left subscribed would call a window that is disabled, and add up at the next enabling.
void QevHouseWindow::OnDisable() {
  if (TaskManager* tasks = TaskManager::Instance) {
    tasks->OnTaskAdded.Remove(this, &QevHouseWindow::HandleOnTaskAdded);
    for (auto* event : {&tasks->OnTaskComplete, &tasks->OnTaskCancel})
      event->Remove(this, &QevHouseWindow::HandleOnTask);
    tasks->OnManualTask.Remove(this, &QevHouseWindow::HandleOnManual);
  }
  GameData::OnVIPSuscriptionChange.RemoveAll(this);
  QevGladiatorsActionWindow::OnDisable();
}
void QevHouseWindow::HandleOnTaskAdded(Task& task) {
  auto* fighter = dynamic_cast<CityFighter*>(task.target.Get());
  // The sound is kept for gladiators with a row here; the update that follows runs for a fighter
  // without one too.
  if (fighter && FindGladiator(*fighter)) SoundManager::PlayUI(startSound);
  HandleOnTask(task);
}
void QevHouseWindow::HandleOnTask(Task& task) {
  auto* fighter = dynamic_cast<CityFighter*>(task.target.Get());
  if (!fighter) return;
  // The rows are all updated, not just his, and this happens before the highlight.
  for (int i = 0; i < gladiatorListInfo.Count(); ++i) gladiatorListInfo[i].UpdateStatus();
  // A cancelled task brings its row up to date but does not draw attention to it.
  if (auto* row = FindGladiator(*fighter); row && task.status != Status::CANCELLED) row->Highlight();
  TaskStatusChanged();
}
void QevHouseWindow::HandleOnManual(Task& task) {
  auto* fighter = dynamic_cast<CityFighter*>(task.target.Get());
  if (!fighter || !FindGladiator(*fighter)) return;
  // Those that end together are taken one after the other: each level has its feast, and this window then waits.
  After(0, [this, id = task.id] {
    auto ended = IsSeen() && TaskManager::Instance ? TaskManager::Instance->GetTask(id) : nullptr;
    if (ended && ended->status == Status::WAITING_MANUAL_COMPLETE) ended->ChangeStatus(Status::COMPLETED, true);
  });
}

std::vector<CityFighter*> QevTrainingWindow::GetShown() const {
  return CityManager::Instance->gladiators.GetAllGladiators();
}
std::vector<CityFighter*> QevInfirmaryWindow::GetShown() const {
  return CityManager::Instance->gladiators.GetAllFighters();
}
// Runs after the rows are filled and after each change of a gladiator's task. With 2 healing and
// room for 5 the text gets "2/5".
void QevInfirmaryWindow::TaskStatusChanged() {
  if (!myBuilding) return;
  int taken = myBuilding->GetActiveActionsInThisBuilding(TaskTypes::HEALING);
  capacityText->text = Words::Key(
      "INFIRMARY_CAPACITY", {std::to_string(taken) + "/" + std::to_string(myBuilding->GetMaxGladiatorsHealing())});
}
