/*
 * Compares the device's platform name with the two flags once, on creation. Without Services the
 * object is left as it is.
 */
#include "windows/common/displays/HideObjectByPlatform.h"

#include "services/Device.h"
#include "services/Services.h"

DESCRIBE(HideObjectByPlatform) {
  type.Base<Component>();
  FIELDS(hideIfAndroid, hideIfIOS);
}

void HideObjectByPlatform::OnCreate() {
  if (!Services::Exist()) return;
  const std::string& platform = Services::Get().device.GetFacts().platform;
  if ((hideIfAndroid && platform == "Android") || (hideIfIOS && platform == "iOS")) object->SetActive(false);
}
