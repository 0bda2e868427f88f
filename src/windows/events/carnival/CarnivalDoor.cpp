#include "windows/events/carnival/CarnivalDoor.h"

#include "rules/events/carnival/CarnivalChest.h"
#include "rules/events/carnival/CarnivalGround.h"
#include "rules/events/carnival/SpinController.h"
#include "windows/events/carnival/SeasonEventMerchantWindow.h"
#include "windows/events/carnival/SeasonEventSpinWindow.h"

DESCRIBE(CarnivalDoor) {
  type.Base<Component>();
  FIELDS(carnival, carnivalWaits);
}
DESCRIBE(CarnivalChestsBadge) { type.Base<CountingBadge>(); }

void CarnivalDoor::OnCreate() {
  carnival->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<SeasonEventSpinWindow>().Open(); });
  CarnivalBuilding::OnTapped.Add(this, [](CarnivalBuilding& tapped) {
    if (dynamic_cast<SeasonEventMerchant*>(&tapped)) return QevWindow::Of<SeasonEventMerchantWindow>().Open();
    QevWindow::Of<SeasonEventSpinWindow>().Open();
  });
}

void CarnivalDoor::OnEnable() {
  Every(1, [this] { Refresh(); });
}

void CarnivalDoor::Refresh() {
  if (QevWindow::GetOpenedWindows() == 0) SpinController::EndForgottenGame();
  Carnival now = Carnival::Get();
  carnival->object->SetActive(bool(now));
  if (!now) return;
  int waiting = CountWhatWaits();
  carnivalWaits->text = waiting > 0 ? std::to_string(waiting) : "";
}

int CarnivalDoor::CountWhatWaits() {
  SpinController wheel;
  bool isWheelReady = wheel.HasGame() || (wheel.Init() && wheel.OfferGame().CanBeTaken());
  return isWheelReady + CarnivalChestsBadge::CountChests();
}

int CarnivalChestsBadge::CountChests() {
  int count = 0;
  for (CarnivalChestType type : {CarnivalChestType::REGULAR, CarnivalChestType::SPECIAL})
    count += CarnivalChest(type).GetOffer().CanBeTaken();
  return count;
}
