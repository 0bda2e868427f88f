/*
 * Keeps the event's sign on the map up to date and registers what a press on it does. Setup fills
 * in the name, and a tick every second chooses between a countdown, a gift for a waiting reward,
 * and removing the event from the map.
 */
#include "windows/events/SinglePlayerEventMissionButton.h"

#include "data/player/CurrentGame.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/events/LiveEventOnMap.h"
#include "rules/events/LiveEventRun.h"
#include "windows/events/SinglePlayerEventWindow.h"
#include "windows/map/MapHud.h"

DESCRIBE(SinglePlayerEventMissionButton) {
  type.Base<AbstractMissionButton>();
  FIELDS(icon, title, timeLeftLabel, time);
}

namespace {
using Mode = LiveEventRun::Mode;

// Set up during static initialization, so the map knows this kind of mission without a call from
// elsewhere.
[[maybe_unused]] const bool isOnMap = [] {
  MapHud::Kinds()[MatchTypes::SINGLE_PLAYER_EVENT] = {
      "EventSign", [](MapMission&) { SinglePlayerEventWindow::OpenForCurrentEvent(); }};
  return true;
}();
}  // namespace

void SinglePlayerEventMissionButton::Setup(MapMission& mission) {
  AbstractMissionButton::Setup(mission);
  title->text = Words::Key(static_cast<RandomMapMission&>(mission).RandomMatchSnapshot->missionNameKey);
  RefreshTime();
}

void SinglePlayerEventMissionButton::OnEnable() {
  Every(1, [this] { RefreshTime(); });
}

// What is over without a reward leaves the map, but not behind a window.
void SinglePlayerEventMissionButton::RefreshTime() {
  const auto event = LiveEventManager::Current();
  // The timer starts with OnEnable and doesn't depend on Setup, so there may be no mission yet.
  if (!mapMission || !event) return;
  Mode mode = LiveEventRun::GetMode();
  bool isOver = mode == Mode::Finished || mode == Mode::None;
  if (isOver && !LiveEventRun::HasRewardToBeClaimed())
    return QevWindow::GetOpenedWindows() == 0 ? LiveEventOnMap::Disappear() : void();
  // Whatever is over and still gets here has a reward to claim, hence the gift.
  icon->icon = isOver ? "gift" : LiveEventOnMap::LookOf(*event).icon;
  std::string why;
  bool isBarred = event->HasStarted() && !event->MeetPublicPreRequiremenets(why);  // no time runs for him
  time->SetActive(!isOver && !isBarred);
  timeLeftLabel->text = CurrentGame::TimeUntil(event->GetNextTurn());
}
