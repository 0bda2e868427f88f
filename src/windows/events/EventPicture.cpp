/*
 * Chooses one of three pictures for an event: landscape, champions or emblem. Show decides this
 * from the image name and the flags, and switches the other two off.
 */
#include "windows/events/EventPicture.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/files/assets.h"
#include "engine/ui/display.h"
#include "rules/events/SerializableLiveEvent.h"
#include "windows/common/displays/OnlinePicture.h"
#include "windows/gladiators/hiring/PreviewGladiatorWindow.h"

DESCRIBE(EventPicture) {
  type.Base<Component>();
  FIELDS(tellsExperience, isSmall, hasChampions, emblem, landscape, champions, medal, rays, experience);
}

void EventPicture::Show(const SerializableLiveEvent& event) {
  bool isRoad = event.m_imageUrl.find("-road") != std::string::npos, isLandscape = isRoad && !isSmall;
  landscape->object->SetActive(isLandscape);
  // Champions need an icon of that name among the assets, since the medal shows it.
  bool isStage = hasChampions && !isLandscape && Assets::Exists("icons/" + event.m_imageUrl);
  medal->object->SetActive(isStage);
  medal->icon = event.m_imageUrl;
  RosterRecords::Fighters best;
  // Otherwise the list stays empty, which clears the champions of an earlier event.
  if (isStage) best = CurrentGame::Roster().GetBest3Fighters(true);
  champions.Show(best, [](Thumbnail& place, const auto& fighter) {
    PreviewGladiatorWindow::DrawExample(place, fighter, "EVENT");
  });
  emblem->object->SetActive(!isLandscape && !isStage);
  rays->SetActive(!isLandscape);
  experience->Initialize(tellsExperience ? &event : nullptr);
  // A road picture has no room in a small frame, so the caravan takes its place in the emblem.
  OnlinePicture::Show(isLandscape ? *landscape : *emblem, isRoad && isSmall ? "caravan" : event.m_imageUrl, "event");
}
