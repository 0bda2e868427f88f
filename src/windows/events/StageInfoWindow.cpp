/*
 * Shows one stage of the current event: its mode, power, opponents and rewards. All is looked up
 * before the first field is written, so a stage that can't be shown leaves the window closed.
 */
#include "windows/events/StageInfoWindow.h"

#include "engine/base/figures.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/events/LiveEventRun.h"
#include "windows/common/tooltips/QevTooltipButton.h"

DESCRIBE(StageInfoWindow) {
  type.Base<QevWindow>();
  FIELDS(eventBackground, shield, mode, number, power, rewardsTitle, combatFrame);
}

void StageInfoWindow::Open(int index) {
  const auto event = LiveEventManager::Current();
  // Null for a missing event or a stage it doesn't have; the lookup below is then skipped too.
  const BaseMatch* match = event && event->GetStage(index) ? event->m_chainedMatch->GetConfiguredMatch(index) : nullptr;
  auto snapshot = match ? LiveEventRun::LookAhead(index) : nullptr;
  if (!snapshot) return;
  Get<Panel>()->title = Words::Key(event->m_titleKey);
  eventBackground->Show(*event);
  // Stages count from 0 and fights from 1, so index 2 is shown as fight 3.
  number->text = Words::Key("EVENT_FIGHT_NUMBER", {std::to_string(index + 1)});
  std::string logo = BaseMatch::GetMatchModeLogo(match->mode);
  shield->icon = logo.empty() ? "attack" : logo;
  mode->text = BaseMatch::GetLocalizedMatchMode(match->mode);
  power->text = Grouped(snapshot->totalPower);
  object->Find("what")->Get<MissionTitleAndDescriptionTooltupButton>()->Initialize(match->mode);
  rewardsTitle->text = Words::Key(LiveEventRun::IsEarned(index) ? "EVENT_FIGHT_WON" : "MISSION_YOU_WIN");
  combatFrame->Initialize(index, snapshot);
  QevWindow::Open();
  // Keeps a copy of the ID, not the event, which may be replaced while the window is open.
  Every(1, [this, id = event->GetEventDataID()] {
    if (LiveEventRun::IsOver(id)) Close(true);  // the window below says why
  });
}
