/*
 * Shows a challenge of the map with the power of its enemies, its difficulty and the time it has
 * left. The base Setup calls back into GenerateMatchSnapshot here, and the texts are then filled
 * from the snapshot that this returned. The countdown starts with Open and reads the end date from
 * the same snapshot, not from the place on the map.
 */
#include "windows/map/RandomMissionWindow.h"

#include "data/player/CurrentGame.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/matches/ShownPower.h"
#include "rules/matches/factory/MatchsFactory.h"

DESCRIBE(RandomMissionWindow) {
  type.Base<MissionInfoWindow>();
  FIELDS(power, difficulty, timeLeft, difficultyIcon);
}

namespace {
const RandomMapMission& PlaceOf(MapMission& mission) { return static_cast<const RandomMapMission&>(mission); }
}  // namespace

bool RandomMissionWindow::Setup(MapMission& mission) {
  // A place that is free is refused before the base Setup would try to copy its snapshot.
  if (PlaceOf(mission).ItsFree() || !MissionInfoWindow::Setup(mission)) return false;
  // The index counts from zero, so index 0 is shown as challenge 1.
  Get<Panel>()->title = Words::Key("CHALLENGE_NUMBER", {std::to_string(PlaceOf(mission).MissionIndex + 1)});
  const BaseMatch& match = *mission.GetMission();
  power->text = Words::Key("MISSION_ENEMIES", {Grouped(MatchSnapshot->totalPower)});
  ShowAdvice(ShownPower::Advised(match, MatchSnapshot->totalPower));
  ShowDifficulty(MatchSnapshot->difficulty);
  return true;
}

void RandomMissionWindow::ShowDifficulty(MatchDifficulties level) {
  difficultyIcon->icon = BadgeOf(level);
  difficulty->text = Words::Key("DIFFICULTY_" + EnumName(level));
}

void RandomMissionWindow::Open() {
  MissionInfoWindow::Open();
  Every(1, [this] { RefreshTime(); });
}

// It can still be fought once its place has left the map.
void RandomMissionWindow::RefreshTime() {
  if (!MatchSnapshot) return;  // a developer looks at the window alone
  const auto& challenge = static_cast<const RandomMatchSnapshot&>(*MatchSnapshot);
  // Measured against the server's time and held at zero, so a challenge that ended 5 seconds ago
  // shows no negative time.
  double left = std::max(0.0, (challenge.GetEndDate() - CurrentGame::ServerTime()).TotalSeconds());
  timeLeft->text = Words::Key("CHALLENGE_GONE_IN", {Veltrin::TaskManaging::Task::GetFormatedDate(float(left))});
}

// A copy: the one on the map stays as it was made, whatever happens in the fight.
std::shared_ptr<::MatchSnapshot> RandomMissionWindow::GenerateMatchSnapshot(MatchDifficulties) {
  // The difficulty asked for is ignored, as the challenge brings its own; Setup reads that back
  // from the copy.
  auto match = PlaceOf(*selectedMission).RandomMatchSnapshot->Clone<RandomMatchSnapshot>();
  MatchsFactory::CompleteSnapshotWithCombatMode(*selectedMission->GetMission(), *match, true);
  return match;
}
