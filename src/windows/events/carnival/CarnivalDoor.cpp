#include "windows/events/carnival/CarnivalDoor.h"

#include "data/tasks/Task.h"
#include "rules/events/carnival/CarnivalChest.h"
#include "rules/events/carnival/SpinController.h"
#include "windows/events/carnival/SeasonEventSpinWindow.h"

DESCRIBE(CarnivalDoor) {
  type.Base<Component>();
  FIELDS(carnival, carnivalTime, carnivalWaits);
}

void CarnivalDoor::OnCreate() {
  carnival->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<SeasonEventSpinWindow>().Open(); });
}

void CarnivalDoor::OnEnable() {
  Every(1, [this] { Refresh(); });
}

void CarnivalDoor::Refresh() {
  if (QevWindow::GetOpenedWindows() == 0) SpinController::EndForgottenGame();
  Carnival now = Carnival::Get();
  carnival->object->SetActive(bool(now));
  if (!now) return;
  carnivalTime->text = Veltrin::TaskManaging::Task::GetFormatedDate(float(now.GetSecondsLeft()));
  int waiting = CountWhatWaits();
  carnivalWaits->text = waiting > 0 ? std::to_string(waiting) : "";
}

int CarnivalDoor::CountWhatWaits() {
  SpinController wheel;
  int waiting = wheel.HasGame() || (wheel.Init() && wheel.OfferGame().CanBeTaken());
  for (CarnivalChestType type : {CarnivalChestType::REGULAR, CarnivalChestType::SPECIAL})
    waiting += CarnivalChest(type).GetOffer().CanBeTaken();
  return waiting;
}
