/*
 * Prepares a mission of the map for the player and sends him into its arena. Setup takes the
 * place, has the subclass make a snapshot through GenerateMatchSnapshot, and fills price, rewards
 * and counters from it. That one snapshot is shared by the whole window: it is what gets paid for,
 * and what is handed on when the player attacks or explores. The buttons and ShowAdvice
 * dereference the mission or the snapshot, so a successful Setup has to come before them.
 */
#include "windows/map/MissionInfoWindow.h"

#include "core/scenes/QevSceneLoader.h"
#include "core/scenes/SceneSignals.h"
#include "core/sound/SoundManager.h"
#include "engine/base/figures.h"
#include "engine/files/assets.h"
#include "engine/ui/display.h"
#include "engine/ui/text.h"
#include "rules/matches/EntryCost.h"
#include "rules/matches/PlayersReserve.h"
#include "windows/common/prices/QevMultiResourceButton.h"

DESCRIBE(MissionInfoWindow) {
  type.Base<QevWindow>();
  FIELDS(costButton, exploreBtn, advice, adviceBar, rewards, counters);
}

void MissionInfoWindow::OnCreate() {
  QevWindow::OnCreate();
  exploreBtn->OnClickEvent.Add(this, &MissionInfoWindow::OnExploreTouch);
}

void MissionInfoWindow::OnEnable() {
  QevWindow::OnEnable();
  Every(1, [this] {  // the wounded heal
    // Asks for the team again with the power advised last. Both checks are needed because
    // ShowAdvice dereferences the mission.
    if (selectedMission && selectedMission->GetMission()) ShowAdvice(advisedPower_);
  });
}

const char* MissionInfoWindow::BadgeOf(MatchDifficulties difficulty) {
  return difficulty == MatchDifficulties::EPIC ? "epic" : difficulty == MatchDifficulties::HARD ? "hard" : "normal";
}

bool MissionInfoWindow::Setup(MapMission& mission) {
  selectedMission = mission;
  // Without this, a window that already stood at NORMAL would take the next call for no change and
  // keep the snapshot of the former mission.
  selectedDifficulty = MatchDifficulties::NONE;
  ChangeDifficultyAndRegenerateSnapshot(MatchDifficulties::NORMAL);
  if (!MatchSnapshot) return false;
  counters->Initialize(*mission.GetMission());
  return true;
}

void MissionInfoWindow::ChangeDifficultyAndRegenerateSnapshot(MatchDifficulties difficulty) {
  if (difficulty == selectedDifficulty) return;
  selectedDifficulty = difficulty;
  MatchSnapshot = GenerateMatchSnapshot(difficulty);
  if (!MatchSnapshot) return;
  const BaseMatch& match = *selectedMission->GetMission();
  // Goes by the snapshot's own difficulty, since a subclass may ignore the one asked for. The
  // costs must be cleared before EntryCost::Of reads them; GoToCombat later pays from the same
  // snapshot.
  if (match.IsAlreadyPlayed(MatchSnapshot->difficulty)) MatchSnapshot->costs.clear();  // it brings nothing new either
  costButton->Get<QevMultiResourceButton>()->Initialize(
      EntryCost::Of(*MatchSnapshot), "WORLD_MAP_ATTACK", [this] { GoToCombat(); }, "BUY_RESOURCES_TO_COMBAT");
  rewards->ConfigureRewards(match, MatchSnapshot->difficulty, MatchSnapshot);
}

void MissionInfoWindow::ShowAdvice(int advisedPower) {
  advisedPower_ = advisedPower;
  auto team = PlayersReserve::FindFitTeam(*selectedMission->GetMission());
  advice->text = Words::Key("MISSION_YOUR_POWER", {Grouped(team.power), Grouped(advisedPower)});
  advice->tone = team.isFull ? Tone::Plain : Tone::Loss;
  // A team of 750 against an advised 1000 fills three quarters in saffron; 1200 is capped at a
  // full bar in green. An advised power of 0 gives a full bar without dividing.
  adviceBar->value = advisedPower > 0 ? std::min(1.0f, float(team.power) / float(advisedPower)) : 1;
  adviceBar->fill = team.power < advisedPower ? "saffron" : "green";
  // A team that isn't full replaces the text and the colour set above, while the length of the bar
  // stays.
  if (team.isFull) return;
  advice->text = Words::Key("MISSION_WOUNDED", {std::to_string(team.wounded)});
  adviceBar->fill = "red";
}

namespace {
bool IsThereAnArena(const MatchSnapshot& match) {
  return QevSceneLoader::CanLoad() && Assets::Exists("scenes/" + match.scene);
}
}  // namespace

void MissionInfoWindow::PlayAttack() {
  SoundManager::Instance()->Play2DSound(AssetRef<SoundClip>("sounds/blade-on-shield"), false, 1, 1,
                                        SoundMangerAudiomixers::UI, true);
}

// The price is given back to whoever leaves before the fight.
void MissionInfoWindow::GoToCombat() {
  // The arena is checked first, so that nothing is paid for a scene that can't be loaded. When the
  // payment is refused, the window stays open.
  if (!IsThereAnArena(*MatchSnapshot) || !EntryCost::PayAhead(*MatchSnapshot)) return;
  PlayAttack();
  LeaveFor(SceneSignals::WantsCombat);
}

void MissionInfoWindow::OnExploreTouch(Object&) {
  if (IsThereAnArena(*MatchSnapshot)) LeaveFor(SceneSignals::WantsToExplore);
}

void MissionInfoWindow::LeaveFor(Event<std::shared_ptr<::MatchSnapshot>>& wish) {
  // This copy of the pointer keeps the snapshot alive until the event is raised, whatever closing
  // does to the member.
  auto match = MatchSnapshot;
  CloseAll();
  wish.Raise(match);
}

void MissionInfoWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  rewards->CleanRewards();
  selectedDifficulty = MatchDifficulties::NONE;
}
