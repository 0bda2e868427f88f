#include "windows/map/MissionInfoWindow.h"

#include "core/scenes/QevSceneLoader.h"
#include "core/scenes/SceneSignals.h"
#include "core/sound/SoundManager.h"
#include "engine/files/assets.h"
#include "rules/matches/EntryCost.h"
#include "windows/common/prices/QevMultiResourceButton.h"

DESCRIBE(MissionInfoWindow) {
  type.Base<QevWindow>();
  FIELDS(costButton, rewards, counters);
}

void MissionInfoWindow::OnCreate() { QevWindow::OnCreate(); }

bool MissionInfoWindow::Setup(MapMission& mission) {
  selectedMission = mission;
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
  costButton->Get<QevMultiResourceButton>()->Initialize(
      EntryCost::OfferMission(MatchSnapshot->costs), "WORLD_MAP_ATTACK", [this] { GoToCombat(); },
      "BUY_RESOURCES_TO_COMBAT");
  rewards->ConfigureRewards(*selectedMission->GetMission(), MatchSnapshot->difficulty, MatchSnapshot);
}

// Given back to whoever leaves before the fight.
void MissionInfoWindow::GoToCombat() {
  if (!QevSceneLoader::CanLoad() || !Assets::Exists("scenes/" + MatchSnapshot->scene)) return;
  if (!EntryCost::PayAhead(EntryCost::OfferMission(MatchSnapshot->costs))) return;
  SoundManager::Instance()->Play2DSound(AssetRef<SoundClip>(std::string("sounds/horn")), SoundMangerAudiomixers::UI);
  auto match = MatchSnapshot;
  CloseAll();
  SceneSignals::WantsCombat.Raise(match);
}

void MissionInfoWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  rewards->CleanRewards();
  selectedDifficulty = MatchDifficulties::NONE;
}
