#include "windows/events/EventPicture.h"

#include "engine/ui/display.h"
#include "rules/events/SerializableLiveEvent.h"

DESCRIBE(EventPicture) {
  type.Base<Component>();
  FIELDS(tellsExperience, emblem, landscape, rays, experience);
}

void EventPicture::Show(const SerializableLiveEvent& event) {
  bool isLandscape = event.m_imageUrl.ends_with("-road");
  landscape->object->SetActive(isLandscape);
  emblem->object->SetActive(!isLandscape);
  rays->SetActive(!isLandscape);
  experience->Initialize(tellsExperience ? &event : nullptr);
  (isLandscape ? landscape : emblem)->icon = event.m_imageUrl;
}
