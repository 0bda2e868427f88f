/*
 * Shows or hides its own object by the player's subscription: VipAdvert while he has none, VipMark
 * while he has one. Both read the state once when created and then follow OnVIPSuscriptionChange.
 */
#include "windows/shop/VipAdvert.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/shop/ShopManager.h"
#include "windows/common/QevWindow.h"

DESCRIBE(VipAdvert) {
  type.Base<Component>();
  FIELDS(source, closesWindow);
}
DESCRIBE(VipMark) { type.Base<Component>(); }

void VipAdvert::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, &VipAdvert::OnClick);
  GameData::OnVIPSuscriptionChange.Add(this, &VipAdvert::Toggle);
  // Without game data he counts as no patron, so the advert shows.
  Toggle(CurrentGame::gameData && CurrentGame::gameData->GetImVIP());
}

void VipAdvert::OnClick(Object&) {
  if (closesWindow)
    if (auto* window = object->GetInParents<QevWindow>()) window->Close(false);
  ShopManager::OpenShopWindows(ShopOpenModes::VIP, source);
}

void VipMark::OnCreate() {
  GameData::OnVIPSuscriptionChange.Add(this, &VipMark::Toggle);
  Toggle(CurrentGame::gameData && CurrentGame::gameData->GetImVIP());
}
