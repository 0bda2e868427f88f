/*
 * Shows a button only while the player has VIP and the chest it knows is unlocked; a click takes
 * the camera there.
 */
#include "windows/rewards/merchant/VipChestButton.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/city/view/CameraBehaviour.h"

DESCRIBE(VipChestButton) { type.Base<Component>(); }

// Subscribes here and not on enabling, because Refresh() switches this very object off and must
// still be called to switch it on again.
void VipChestButton::OnCreate() {
  MerchantFreeChestVIPController::OnStateChanged.Add(this, [this](MerchantFreeChestVIPController& chest) {
    chest_ = chest;
    Refresh();
  });
  GameData::OnVIPSuscriptionChange.Add(this, [this](bool) { Refresh(); });
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    if (chest_ && CameraBehaviour::Instance) CameraBehaviour::Instance->GoTo(chest_->object->Position(), 0, true, 1);
  });
  Refresh();
}

void VipChestButton::Refresh() {
  bool isPatron = CurrentGame::gameData && CurrentGame::gameData->GetImVIP();
  object->SetActive(isPatron && chest_ && chest_->CurrentState() == MerchantFreeChestVIPController::States::UNLOCKED);
}
