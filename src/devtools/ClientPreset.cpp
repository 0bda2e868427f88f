#include "devtools/ClientPreset.h"

#include "core/scenes/SceneSignals.h"
#include "data/resources/QevResourcesManager.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "engine/files/preferences.h"
#include "flow/GameFSM.h"
#include "services/LocalNotifications.h"
#include "services/Services.h"

DESCRIBE(DeveloperAutoConfigGameDataOptions) {
  type.Base<DataAsset>();
  FIELDS(useBuildCustomDataOptions, cityName, cityLevel, resourcesToAdd, pathToUnlock, missionToUnlock,
         enableTutorials);
}

DESCRIBE(DeveloperMenuAutoConfigForClientBuilds) { type.Base<Component>(); }

std::string DeveloperAutoConfigGameDataOptions::ToString() const {
  return Log::Fill(
      "CityName: {0}, CityLevel: {1}, ResourcesToAdd: {2}, PathToUnlock: {3}, MissionToUnlock: {4}, EnableTutorials: "
      "{5}",
      {cityName, std::to_string(cityLevel), std::to_string(resourcesToAdd.size()), std::to_string(pathToUnlock),
       std::to_string(missionToUnlock), enableTutorials ? "True" : "False"});
}

namespace {
// Kept as the menu's own switch is, or the next start would begin with lessons again.
void SwitchTutorials(bool on) {
  DeveloperMenu::TutorialEnabled = on;
  Preferences::SetInt("EnableTutorial", on);
  DeveloperMenu::ConfigureGameFSMBeforeExitting();
}
}  // namespace

void DeveloperMenuAutoConfigForClientBuilds::OnCreate() {
  m_customGameDataOptions = AssetRef<DeveloperAutoConfigGameDataOptions>(std::string("Developer/ClientBuild"));
  if (!m_customGameDataOptions || !m_customGameDataOptions->useBuildCustomDataOptions) return;
  SwitchTutorials(m_customGameDataOptions->enableTutorials);  // before the game decides how a new player begins
  SceneSignals::SceneInitialized.Add(this,
                                     [this](const UserInfo&) { After(SECONDS_BEFORE, [this] { DelayedChanges(); }); });
}

// A game that somebody has played already stays as it is.
void DeveloperMenuAutoConfigForClientBuilds::DelayedChanges() const {
  if (!GameFSM::Instance->FirstExecution) return;
  Log::Info("Modifying GameData for client: {0}", m_customGameDataOptions->ToString());
  if (std::string why = Cheats::Do("Client build"); !why.empty()) Log::Error("[ERROR] No client build: {0}", why);
}

namespace {
// Only the city's buildings are grown up: a grown player would have won more missions than the preset wants.
CHEAT("Client build", "") {
  auto* preset = Assets::Load<DeveloperAutoConfigGameDataOptions>("Developer/ClientBuild");
  if (!preset) throw Cheats::Fault{"there is no preset"};
  SwitchTutorials(preset->enableTutorials);
  Cheats::Must("Only buildings", {std::to_string(preset->cityLevel)});
  if (!preset->cityName.empty()) ThePlayer::User().customUsername = preset->cityName;
  for (const QevResourcesCollection& resource : preset->resourcesToAdd)
    QevResourcesManager::Instance->Earn(resource.type, resource.quantity);
  Cheats::Must("Won missions", {std::to_string(preset->pathToUnlock), std::to_string(preset->missionToUnlock + 1)});
}

CHEAT("Notification", "SECONDS") {
  Services::Get().notifications.Schedule(words.Number("seconds", 1, 86400), "Carvalon", "A notification for a test");
}
}  // namespace
