#include "devtools/ClientPreset.h"

#include "data/resources/QevResourcesManager.h"
#include "devtools/ThePlayer.h"
#include "flow/GameFSM.h"
#include "services/LocalNotifications.h"
#include "services/Services.h"

DESCRIBE(DeveloperAutoConfigGameDataOptions) {
  type.Base<DataAsset>();
  FIELDS(useBuildCustomDataOptions, cityName, cityLevel, resourcesToAdd, pathToUnlock, missionToUnlock,
         enableTutorials);
}

namespace {
// The city last: with it the game starts anew, and everything else is in its records by then.
CHEAT("Client build", "") {
  auto* preset = Assets::Load<DeveloperAutoConfigGameDataOptions>("Developer/ClientBuild");
  if (!preset) throw Cheats::Fault{"there is no preset"};
  GameFSM::Instance->enableTutorial = preset->enableTutorials;
  Cheats::Must("City", {std::to_string(preset->cityLevel)});
  if (!preset->cityName.empty()) ThePlayer::User().customUsername = preset->cityName;
  for (const QevResourcesCollection& resource : preset->resourcesToAdd)
    QevResourcesManager::Instance->TryAdd(resource.type, resource.quantity, nullptr, false, true, true);
  Cheats::Must("Won missions", {std::to_string(preset->pathToUnlock), std::to_string(preset->missionToUnlock + 1)});
}

CHEAT("Notification", "SECONDS") {
  Services::Get().notifications.Schedule(words.Number("seconds", 1, 86400), "Carvalon", "A notification for a test");
}
}  // namespace
