#include "windows/events/EventPicture.h"

#include "engine/ui/display.h"
#include "rules/events/SerializableLiveEvent.h"
#include "windows/common/displays/OnlinePicture.h"

DESCRIBE(EventPicture) {
  type.Base<Component>();
  FIELDS(tellsExperience, isSmall, emblem, landscape, rays, experience);
}

void EventPicture::Show(const SerializableLiveEvent& event) {
  bool isRoad = event.m_imageUrl.find("-road") != std::string::npos, isLandscape = isRoad && !isSmall;
  landscape->object->SetActive(isLandscape);
  emblem->object->SetActive(!isLandscape);
  rays->SetActive(!isLandscape);
  experience->Initialize(tellsExperience ? &event : nullptr);
  OnlinePicture::Show(isLandscape ? *landscape : *emblem, isRoad && isSmall ? "caravan" : event.m_imageUrl, "event");
}
