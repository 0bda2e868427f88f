/*
 * Looks again and again whether anything in the season waits for the player, and raises
 * OnNotification only when that has changed.
 */
#include "rules/season/SeasonPass.h"

#include "rules/season/SeasonPassManager.h"

Event<SeasonPass&, bool> SeasonPass::OnNotification;

DESCRIBE(SeasonPass) { type.Base<Building>(); }

void SeasonPass::OnStart() {
  ManuallyInitializeBuilding("SeasonPass");
  Every(1, [this] {
    bool waits = SeasonPassManager::GetSeasonPassNotifications() > 0;
    if (std::exchange(m_isOpen, waits) != waits) OnNotification.Raise(*this, waits);
  });
}
