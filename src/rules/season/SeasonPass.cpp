#include "rules/season/SeasonPass.h"

#include "core/LandDrag.h"
#include "data/player/CurrentGame.h"
#include "rules/city/CityScreen.h"
#include "rules/season/SeasonPassManager.h"

Event<> SeasonPass::OnTapped;
Event<SeasonPass&, bool> SeasonPass::OnNotification;

DESCRIBE(SeasonPass) { type.Base<Building>(); }

void SeasonPass::OnStart() {
  InstantiateModel(1);
  Every(1, [this] {
    bool waits = SeasonPassManager::GetSeasonPassNotifications() > 0;
    if (std::exchange(m_isOpen, waits) != waits) OnNotification.Raise(*this, waits);
  });
}

void SeasonPass::OnPointerClick(const PointerEvent&) {
  bool isCovered = CityScreen::current && CityScreen::current->IsCovered();
  if (!CurrentGame::isSpectator && !isCovered && !LandDrag::WasLastPress()) OnTapped.Raise();
}
